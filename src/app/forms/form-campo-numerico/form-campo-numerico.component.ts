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
import { mascaraCampo } from '../../core/format/mask-input';
import {
  formatarValor,
  formatarValorSys,
  PRECISAO_VALOR,
  type TipoValor,
} from '../../core/format/numbers';
import { mascararDigitacao } from '../mascarar-digitacao';
import { ValueControl } from '../value-control';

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
      (ionInput)="onIonChange($event.detail.value ?? '')"
      (focusin)="foco.set(true)"
      (focusout)="aoSair($event)"
    />
  `,
  styleUrl: './form-campo-numerico.component.css',
})
export class FormCampoNumericoComponent extends ValueControl<number> {
  /** Decides the decimals; without a kind the number is whole. */
  readonly tipo = input<TipoValor | (string & {})>();
  readonly btnNegativoPositivo = input(false, { transform: booleanAttribute });

  readonly foco = signal(false);
  protected readonly texto = linkedSignal(() => formatarValor(untracked(this.valor), this.tipo()));

  private readonly campo = viewChild.required<unknown, ElementRef<HTMLIonInputElement>>(IonInput, {
    read: ElementRef,
  });

  /** Of a whole number: what is typed now are its decimals. */
  private aposVirgula = false;

  constructor() {
    super();
    addIcons({ add, remove });
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      const mascara = mascaraCampo((texto) => formatarValor(texto, this.tipo()), true);
      void mascararDigitacao(
        this.campo().nativeElement,
        {
          ...mascara,
          preprocessors: [
            ({ elementState, data }, acao) => {
              const [inicio, fim] = elementState.selection;
              // What is deleted or replaced may be the comma's place.
              if (acao.startsWith('delete') || inicio < fim) this.aposVirgula = false;
              return { elementState, data: this.semDecimais(this.completarDecimais(data)) };
            },
          ],
        },
        destroyRef,
      );
    });
  }

  protected override converter(escrito: unknown): number | null {
    const valor = formatarValorSys(escrito);
    this.texto.set(formatarValor(valor, this.tipo()));
    return valor;
  }

  protected onIonChange(digitado: string): void {
    const texto = formatarValor(digitado, this.tipo());
    this.texto.set(texto);
    const valor = formatarValorSys(texto);
    // "-0,00", where a negative number begins, is no number of its own.
    this.mudar(valor === 0 ? 0 : valor);
  }

  /** "12,5" is pasted as a whole: read digit by digit like typing, it would be 1,25. */
  private completarDecimais(colado: string): string {
    const precisao = PRECISAO_VALOR[this.tipo() as TipoValor] ?? 0;
    return colado
      .trim()
      .replace(
        /(\d)(?:,(\d+)|\.(\d{1,2}))$/,
        (_, inteiro: string, decimais?: string, aposPonto?: string) =>
          inteiro + (decimais ?? aposPonto!).padEnd(precisao, '0').slice(0, precisao),
      );
  }

  /** "12,5" typed as a whole number is 12: read digit by digit, it would be 125. */
  private semDecimais(digitado: string): string {
    if (PRECISAO_VALOR[this.tipo() as TipoValor]) return digitado;
    if (digitado === ',') this.aposVirgula = true;
    return this.aposVirgula ? '' : digitado;
  }

  /** The button that clears the field is reached with the keyboard too. */
  protected aoSair({ currentTarget, relatedTarget }: FocusEvent): void {
    this.aposVirgula = false;
    this.foco.set((currentTarget as Element).contains(relatedTarget as Node | null));
  }

  protected alternarSinal(): void {
    const valor = -this.valor()!;
    this.texto.set(formatarValor(valor, this.tipo()));
    this.mudar(valor);
  }
}
