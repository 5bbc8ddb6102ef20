/*
 * Keeps a whole number in `valor` and the field's text apart in `texto`, so that the field can be
 * empty while the number stays. A value from the form or from `valorInicial` enters through
 * `converter` and is not announced by `mudanca`. The user's changes end in `escolher`, directly
 * from the buttons, or through `atualizarValor` after a pause in typing or on leaving the field.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
  type OnChanges,
  output,
  signal,
  type SimpleChanges,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { add, remove } from 'ionicons/icons';
import { debounceTime, filter, Subject } from 'rxjs';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { formatarValorSys } from '../../core/format/numbers';
import { ValueControl } from '../value-control';

/**
 * Milliseconds without a key before the typed text counts as a number.
 */
const PAUSA_DIGITACAO = 150;

/** A whole number with minus and plus. It also works without a form, by `valorInicial` and `mudanca`. */
@Component({
  selector: 'form-campo-quantidade',
  imports: [BotaoIconeDirective, IonButton, UtilsClickDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (exibirBotoes()) {
      <ion-button
        icone="remove"
        nome="Diminuir"
        class="menos"
        fill="outline"
        delay="100"
        [disabled]="desabilitado() || noMinimo()"
        (utilsClick)="decrementar()"
      />
    }
    <input
      #campo
      type="number"
      inputmode="numeric"
      [attr.aria-label]="linha ? null : 'Quantidade'"
      [attr.aria-labelledby]="linha?.idRotulo"
      [disabled]="desabilitado()"
      [value]="texto()"
      (focus)="limpar()"
      (input)="digitar(campo.value)"
      (blur)="sair(campo.value)"
    />
    @if (exibirBotoes()) {
      <ion-button
        icone="add"
        nome="Aumentar"
        class="mais"
        fill="outline"
        delay="100"
        [disabled]="desabilitado() || noMaximo()"
        (utilsClick)="incrementar()"
      />
    }
  `,
  styleUrls: ['../native-input.css', './form-campo-quantidade.component.css'],
})
export class FormCampoQuantidadeComponent extends ValueControl<number> implements OnChanges {
  /**
   * Null takes the lower limit away, and negative numbers become possible.
   */
  readonly valorMinimo = input<number | null>(0);
  readonly valorMaximo = input<number | null>();
  readonly exibirBotoes = input(true, { transform: booleanAttribute });
  readonly valorInicial = input<number | null>();
  /** Each value that the user makes. */
  readonly mudanca = output<number>();

  protected readonly noMinimo = computed(() => this.valor()! <= (this.valorMinimo() ?? -Infinity));
  protected readonly noMaximo = computed(() => this.valor()! >= (this.valorMaximo() || Infinity));
  /** Empty while a new number is typed. */
  protected readonly texto = signal('1');
  private readonly digitados$ = new Subject<string>();
  private digitou = false;

  constructor() {
    super();
    // In step with the "1" in `texto`, so the buttons have a number to count from before anything
    // is written.
    this.valor.set(1);
    addIcons({ add, remove });
    // Text that is empty or no longer in the field is dropped after the pause. With a maximum of
    // 10, "25" followed by leaving the field at once already shows "10", so the late "25" is
    // ignored.
    this.digitados$
      .pipe(
        debounceTime(PAUSA_DIGITACAO),
        filter((texto) => !!texto && texto === this.texto()),
        takeUntilDestroyed(),
      )
      .subscribe((texto) => this.atualizarValor(texto));
  }

  ngOnChanges({ valorInicial }: SimpleChanges): void {
    if (valorInicial) this.writeValue(this.valorInicial());
  }

  /**
   * What gives no number becomes 0 and fractions are rounded. The limits are not applied here, so
   * a form can write a number beyond them.
   */
  protected override converter(escrito: unknown): number {
    const valor = Math.round(formatarValorSys(escrito) || 0);
    this.texto.set(String(valor));
    return valor;
  }

  /**
   * Does not check the minimum itself: its button is disabled while `noMinimo` holds.
   */
  protected decrementar(): void {
    this.escolher(this.valor()! - 1);
  }

  protected incrementar(): void {
    this.escolher(this.valor()! + 1);
  }

  /** For a new number to be typed. */
  protected limpar(): void {
    // `valor` is left as it is, so that `sair` can bring the number back.
    this.digitou = false;
    this.texto.set('');
  }

  protected digitar(texto: string): void {
    this.digitou = true;
    this.texto.set(texto);
    this.digitados$.next(texto);
  }

  /** Who only passed through has changed nothing. */
  protected sair(texto: string): void {
    // With 5 in the field, entering and leaving shows 5 again, but typing a digit and erasing it
    // gives the minimum.
    if (this.digitou) this.atualizarValor(texto);
    else this.texto.set(String(this.valor()));
  }

  /** A number beyond the limits becomes the limit; none at all becomes the least. */
  protected atualizarValor(texto: string): void {
    const minimo = this.valorMinimo() ?? -Infinity;
    const maximo = this.valorMaximo() ?? Infinity;
    const digitado = parseInt(texto, 10);
    const numero = isNaN(digitado) ? (this.valorMinimo() ?? 0) : digitado;
    // The minimum is applied last and wins if the two limits contradict each other.
    const valor = Math.max(Math.min(numero, maximo), minimo);
    // An unchanged number only has its text put right, so leaving the field after the pause does
    // not announce it a second time.
    if (valor === this.valor()) this.texto.set(String(valor));
    else this.escolher(valor);
  }

  private escolher(valor: number): void {
    this.texto.set(String(valor));
    // Listeners run before `mudar` is called, so one that needs the new number should use the one
    // it is given.
    this.mudanca.emit(valor);
    this.mudar(valor);
  }
}
