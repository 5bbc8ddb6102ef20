/*
 * Shows a title beside the total of a group and, below that total, what `pendente` works out from
 * the two amounts of the same input.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import { restoReais } from '../../../core/format/money';

/** The heading of a week, a client or a day: what it comes to, and what of it is still owed. */
@Component({
  selector: 'app-valor-grupo',
  imports: [UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <strong>{{ titulo() }}</strong>
    <span>
      {{ grupo().vlTotal | utilsFormatarValor }}
      @if (pendente(); as pendente) {
        <small>Pendente: {{ pendente | utilsFormatarValor }}</small>
      }
    </span>
  `,
  styles: `
    :host {
      display: flex;
      gap: 12px;
      align-items: center;
      justify-content: space-between;
    }
    span {
      font-variant-numeric: tabular-nums;
      text-align: end;
      white-space: nowrap;
    }
    small {
      display: block;
      font-size: 0.8125rem;
    }
  `,
})
export class ValorGrupoComponent {
  readonly titulo = input.required<string>();
  readonly grupo = input.required<{ vlTotal: number; vlPago: number | null }>();

  protected readonly pendente = computed(() => {
    const { vlTotal, vlPago } = this.grupo();
    return vlPago === null ? 0 : restoReais(vlTotal, vlPago);
  });
}
