import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  signal,
  viewChildren,
} from '@angular/core';
import { ValueControl } from '../value-control';

const TAMANHO = 6;

/** The code of a text message, a digit a box; null until all six are there. */
@Component({
  selector: 'form-campo-codigo',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (digito of digitos(); track $index) {
      <input
        #caixa
        type="tel"
        [attr.aria-label]="'Dígito ' + ($index + 1)"
        [attr.autocomplete]="$first ? 'one-time-code' : 'off'"
        [disabled]="desabilitado()"
        [value]="digito"
        (focus)="caixa.select()"
        (input)="digitar($index, caixa)"
        (keydown.backspace)="apagarAnterior($index, $event)"
        (keydown.delete)="apagarAnterior($index, $event)"
      />
    }
  `,
  styleUrls: ['../native-input.css', './form-campo-codigo.component.css'],
})
export class FormCampoCodigoComponent extends ValueControl<string> {
  protected readonly digitos = signal(separar(''));
  private readonly caixas = viewChildren<ElementRef<HTMLInputElement>>('caixa');

  protected override converter(escrito: unknown): string | null {
    const valor = super.converter(escrito);
    this.digitos.set(separar(valor ?? ''));
    return valor;
  }

  /** Phones tell no keys but only the text; a whole code may also be pasted, or filled in from the message. */
  protected digitar(indice: number, caixa: HTMLInputElement): void {
    const anterior = this.digitos()[indice];
    let novos = caixa.value.replace(/\D/g, '');
    if (novos.length === 2) novos = novos.replace(anterior, '');
    const inicio = novos.length >= TAMANHO ? 0 : indice;

    const digitos = [...this.digitos()];
    digitos[indice] = '';
    [...novos].slice(0, TAMANHO - inicio).forEach((digito, i) => (digitos[inicio + i] = digito));
    this.atualizarValor(digitos);
    // Also where the box holds the same digit as before, and something else was typed.
    caixa.value = digitos[indice];
    if (novos) this.focarCaixa(Math.min(inicio + novos.length, TAMANHO - 1));
  }

  /** From an empty box the key goes back to the digit before. */
  protected apagarAnterior(indice: number, evento: Event): void {
    if (this.digitos()[indice] || indice === 0) return;
    evento.preventDefault();
    this.atualizarValor(this.digitos().with(indice - 1, ''));
    this.focarCaixa(indice - 1);
  }

  private atualizarValor(digitos: string[]): void {
    this.digitos.set(digitos);
    const codigo = digitos.join('');
    const valor = codigo.length === TAMANHO ? codigo : null;
    if (valor !== this.valor()) this.mudar(valor);
  }

  private focarCaixa(indice: number): void {
    this.caixas()[indice].nativeElement.focus();
  }
}

const separar = (codigo: string): string[] =>
  Array.from({ length: TAMANHO }, (_, i) => codigo.charAt(i));
