/*
 * Shows a form's number as formatted text and turns what is typed back into a number. `texto` is
 * what the field displays, and the inherited `valor` is the number. What the form writes comes in
 * through `converter`, typing through `onIonChange` and the sign button through `alternarSinal`;
 * each of them has to update the text along with the number. Selection and the place of the digits
 * are left to the mask of `DigitacaoNumero`.
 */
import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { addIcons } from 'ionicons';
import { add, remove } from 'ionicons/icons';
import { formatarValor, formatarValorSys, type TipoValor } from '../../core/format/numbers';
import { compondo, mascararDigitacao } from '../mascarar-digitacao';
import { ValueControl } from '../value-control';
import { DigitacaoNumero } from './digitacao-numero';

/** A number with the fixed decimals of its kind, typed digit by digit: "1234" of kind "valor" is 12.34. */
@Component({
  selector: 'form-campo-numerico',
  imports: [IonButton, IonIcon, IonInput],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (btnNegativoPositivo() && valor()) {
      <ion-button
        fill="outline"
        aria-label="Trocar o sinal"
        [disabled]="desabilitado()"
        (click)="alternarSinal()"
      >
        <ion-icon name="add" aria-hidden="true" [class.atual]="valor()! > 0" />
        <ion-icon name="remove" aria-hidden="true" [class.atual]="valor()! < 0" />
      </ion-button>
    }
    <ion-input
      type="tel"
      [attr.aria-labelledby]="linha?.idRotulo"
      [clearInput]="foco()"
      [disabled]="desabilitado()"
      [value]="texto()"
      (ionInput)="onIonChange($event.detail.value ?? '', compondo($event))"
      (focusin)="foco.set(true)"
      (focusout)="aoSair($event)"
    />
  `,
  styleUrl: './form-campo-numerico.component.css',
})
export class FormCampoNumericoComponent extends ValueControl<number> {
  /** Decides the decimals; without a kind the number is whole. */
  readonly tipo = input<TipoValor | (string & {})>();
  /**
   * Even when asked for, the button appears only while there is a number other than 0, since there
   * is no sign to change on zero or on an empty field.
   */
  readonly btnNegativoPositivo = input(false, { transform: booleanAttribute });

  readonly foco = signal(false);
  protected readonly compondo = compondo;
  /**
   * Computed again only when the kind changes: -12.34 goes from "-12,34" to "-12,340" when "valor"
   * becomes "peso". `valor` is read untracked, because following it would overwrite the raw text
   * during composition.
   */
  protected readonly texto = linkedSignal(() => formatarValor(untracked(this.valor), this.tipo()));

  private readonly campo = viewChild.required<unknown, ElementRef<HTMLIonInputElement>>(IonInput, {
    read: ElementRef,
  });

  constructor() {
    super();
    addIcons({ add, remove });
    const destroyRef = inject(DestroyRef);
    const { mascara } = new DigitacaoNumero(this.tipo);
    // The element exists only after rendering, and by then `inject` is no longer allowed, hence
    // the `destroyRef` taken beforehand. The mask receives the signal `tipo` and not its value, so
    // it keeps up with a change of kind.
    afterNextRender(() => void mascararDigitacao(this.campo().nativeElement, mascara, destroyRef));
  }

  protected override converter(escrito: unknown): number | null {
    const valor = formatarValorSys(escrito);
    this.texto.set(formatarValor(valor, this.tipo()));
    return valor;
  }

  protected onIonChange(digitado: string, compondo: boolean): void {
    const texto = formatarValor(digitado, this.tipo());
    // While a keyboard is still composing, the text stays as typed; the number is taken from the
    // formatted text in either case.
    this.texto.set(compondo ? digitado : texto);
    const valor = formatarValorSys(texto);
    // "-0,00", where a negative number begins, is no number of its own.
    this.mudar(valor === 0 ? 0 : valor);
  }

  /** The button that clears the field is reached with the keyboard too. */
  protected aoSair({ currentTarget, relatedTarget }: FocusEvent): void {
    // `relatedTarget` is what receives the focus next. It is null when the focus goes nowhere on
    // the page, and then `foco` becomes false.
    this.foco.set((currentTarget as Element).contains(relatedTarget as Node | null));
  }

  protected alternarSinal(): void {
    const valor = -this.valor()!;
    this.texto.set(formatarValor(valor, this.tipo()));
    this.mudar(valor);
  }
}
