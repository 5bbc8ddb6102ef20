/*
 * Shows a select whose options may come as an array or as a record of labels by number. The select
 * works with text keys while the form works with numbers: the current number becomes a key on the
 * way to the screen, and a chosen key is parsed back by the same conversion that reads values
 * written by the form.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
} from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import type { SelectInterface } from '@ionic/core';
import type { Opcao } from '../../core/utils/opcao.model';
import { ValueControl } from '../value-control';

/** Chooses one of some whole numbers by their labels; the form holds the number itself. */
@Component({
  selector: 'form-campo-selecao',
  imports: [IonSelect, IonSelectOption],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-select
      cancelText="Fechar"
      okText="Selecionar"
      placeholder="Selecione"
      [disabled]="desabilitado()"
      [interface]="interface()"
      [value]="chave() || null"
      (ionChange)="onIonChange($event.detail.value)"
    >
      @if (!obrigatorio()) {
        <ion-select-option value="">&nbsp;</ion-select-option>
      }
      @for (opcao of lista(); track opcao.valor) {
        <ion-select-option [value]="opcao.valor + ''">{{ opcao.label }}</ion-select-option>
      }
    </ion-select>
  `,
  styles: `
    ion-select::part(container) {
      flex: 1;
    }
  `,
})
export class FormCampoSelecaoComponent extends ValueControl<number> {
  readonly obrigatorio = input(false, { transform: booleanAttribute });
  /** Options, or labels by number. */
  readonly opcoes = input<Opcao<number>[] | Readonly<Record<number, string>> | null>();
  readonly interface = input<SelectInterface>('popover');

  /**
   * An array keeps the caller's order. A record's keys arrive as text, so they are parsed and
   * sorted as numbers: { 2: 'Dois', 1: 'Um' } lists Um, then Dois. JavaScript itself orders only
   * non-negative integer keys, so without the sort a key such as -1 would come after them.
   */
  protected readonly lista = computed<Opcao<number>[]>(() => {
    const opcoes = this.opcoes() ?? [];
    return Array.isArray(opcoes)
      ? opcoes
      : Object.entries(opcoes)
          .map(([chave, label]) => ({ valor: parseInt(chave, 10), label }))
          .sort((a, b) => a.valor - b.valor);
  });
  /**
   * Text, to match the option values in the template. Zero becomes '0', which is truthy, so the
   * template's fallback to null applies to an empty choice only.
   */
  protected readonly chave = computed(() => String(this.valor() ?? ''));

  protected override converter(escrito: unknown): number | null {
    // parseInt reads leading digits, so '2' gives 2, while '' gives NaN and ends as null. Other
    // types, such as an option object, are null as well.
    const numero = typeof escrito === 'string' ? parseInt(escrito, 10) : escrito;
    return typeof numero === 'number' && !isNaN(numero) ? numero : null;
  }

  protected onIonChange(chave: string): void {
    // The blank option carries '', which the conversion turns into null; that is how a choice is
    // cleared.
    this.mudar(this.converter(chave));
  }
}
