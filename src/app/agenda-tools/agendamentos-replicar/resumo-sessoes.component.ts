/*
 * Shows a ResumoSessoes as one row per month, followed by the sessions generated and wanted. The
 * parent hands in the summary, and meses turns its nested records into rows that the template can
 * loop over. With a total of 0 the heading and the months are left out, but both totals remain.
 * The shortfall appears only above zero: 16 of 20 gives "Restando 4 sessões", while a surplus
 * shows nothing.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { DIAS_SEMANA, type ResumoSessoes } from './sessoes.rules';

/** How many sessions each month got, and how many are missing. */
@Component({
  selector: 'app-resumo-sessoes',
  imports: [UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let valores = resumo();
    @if (valores.total) {
      <h2>Resumo c/ Totais de Repetições</h2>
      @for (mes of meses(); track mes.mes) {
        <div class="mes">
          <strong>{{ mes.mes | utilsFormatarData: 'MMM yy' }}</strong>
          <span>{{ mes.dias }}</span>
          <span class="total">Total: {{ mes.total }}</span>
        </div>
      }
    }
    <p>
      Total de sessões geradas: <strong>{{ valores.total }}</strong>
    </p>
    <p>
      Total de sessões desejadas: <strong>{{ valores.totalDesejado }}</strong>
    </p>
    @if (valores.totalDesejado - valores.total; as faltam) {
      @if (faltam > 0) {
        <p class="faltam">
          *** Restando {{ faltam }} {{ faltam === 1 ? 'sessão' : 'sessões' }} para completar as
          {{ valores.totalDesejado }} desejadas.
        </p>
      }
    }
  `,
  styles: `
    :host {
      display: block;
      font-variant-numeric: tabular-nums;
    }
    h2 {
      margin: 0 0 8px;
      font-size: 1.0625rem;
      font-weight: 600;
    }
    .mes {
      display: flex;
      gap: 12px;
      padding: 10px 0;
      border-bottom: 1px solid var(--ion-border-color);
    }
    .total {
      margin-inline-start: auto;
      white-space: nowrap;
    }
    p {
      margin: 8px 0 0;
    }
    .faltam {
      color: var(--ion-color-warning);
      font-weight: 600;
    }
  `,
})
export class ResumoSessoesComponent {
  readonly resumo = input.required<ResumoSessoes>();

  /**
   * Counts of { 1: 4, 4: 4 } become "Seg: 4, Qui: 4". Integer-like keys are listed in ascending
   * order, so the weekdays run from Sunday whatever was counted first, while months such as
   * "2024-03" keep the order in which they were added.
   */
  protected readonly meses = computed(() =>
    Object.entries(this.resumo().meses).map(([mes, { dias, total }]) => ({
      mes,
      total,
      dias: Object.entries(dias)
        .map(([dia, vezes]) => `${DIAS_SEMANA[Number(dia)].slice(0, 3)}: ${vezes}`)
        .join(', '),
    })),
  );
}
