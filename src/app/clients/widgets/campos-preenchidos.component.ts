/*
 * Draws label and value pairs as a definition list. The parent passes in the pairs, a computed
 * signal drops those without a value, and the template renders what is left.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

export type Campo = readonly [rotulo: string, valor: unknown];

/** What is known of a record, line by line; fields without a value are left out. */
@Component({
  selector: 'app-campos-preenchidos',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <dl>
      @for (campo of preenchidos(); track campo[0]) {
        <dt>{{ campo[0] }}</dt>
        <dd>{{ campo[1] }}</dd>
      }
    </dl>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: minmax(0, 2fr) minmax(0, 3fr);
      gap: 8px var(--espaco);
      margin: 0;
    }
    dt {
      color: var(--ion-color-medium);
    }
    dd {
      margin: 0;
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
  `,
})
export class CamposPreenchidosComponent {
  /**
   * The label is also the key by which the loop tracks a row, so labels should differ within one
   * list.
   */
  readonly campos = input.required<readonly Campo[]>();

  /**
   * Tests for truthiness, so 0 and false are dropped just as null and '' are; a zero that must be
   * seen has to come as the text '0'.
   */
  protected readonly preenchidos = computed(() => this.campos().filter(([, valor]) => valor));
}
