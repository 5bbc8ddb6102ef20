/*
 * Loads the statement of the agendas for the filter and shows it twice: its sums as boxes, its
 * rows in the shared grid. Both read the same query, so one request serves them. The grid gets
 * neither a file name nor a way to open records, so there is no download button and pressing a row
 * does nothing.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { consultar } from '../../core/data/consultar';
import type { ColunaGrade } from '../../core/display/utils-grade/utils-grade.component';
import { somarReais } from '../../core/format/money';
import { ConsultasFinanceirasService } from '../../finance/consultas-financeiras.service';
import type { LinhaExtratoAgenda } from '../../finance/extrato-agendas.model';
import {
  CaixasTotaisComponent,
  type CaixaTotal,
} from '../../finance/widgets/caixas-totais.component';
import { COLUNAS, CORES_EXTRATO } from '../../finance/widgets/colunas-extrato';
import type { RelatorioMensal } from '../relatorios.model';
import { RelatorioGradeComponent } from './relatorio-grade.component';

/**
 * Splits off the first shared column so that another can go in behind it. This relies on the order
 * of `COLUNAS`: whatever stands first there stays first here.
 */
const [DATA, ...OUTRAS] = COLUNAS;

/** What agendas earned, and what of it was paid to them. */
@Component({
  selector: 'app-relatorio-mensal-extrato-agendas',
  imports: [CaixasTotaisComponent, RelatorioGradeComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (totais(); as totais) {
      <app-caixas-totais [totais]="totais" />
    }
    <app-relatorio-grade [colunas]="colunas" [consulta]="consulta" [opcoes]="cores" />
  `,
  styles: ':host { display: contents; }',
})
export class RelatorioMensalExtratoAgendasComponent {
  private readonly consultas = inject(ConsultasFinanceirasService);

  readonly filtro = input.required<RelatorioMensal>();

  protected readonly consulta = consultar(this.filtro, (filtro) =>
    this.consultas.obterDadosExtratoPagamentoAgendas(filtro),
  );
  protected readonly totais = computed((): CaixaTotal[] | undefined => {
    const totais = this.consulta.resposta().dados?.totais;
    if (!totais) return undefined;
    const { vlBloqueado, vlLiberado, vlVales, vlPago } = totais;
    // Added here, as it is not taken from the answer: 100 blocked and 50 released make 150.
    const juntos = somarReais([vlBloqueado, vlLiberado]);
    return [
      { titulo: 'Total Bloqueado', valor: vlBloqueado, cor: 'danger' },
      { titulo: 'Total Liberado', valor: vlLiberado, cor: 'success' },
      { titulo: 'Total Bloqueado + Liberado', valor: juntos, cor: 'dark' },
      { titulo: 'Total Vales', valor: vlVales, cor: 'warning' },
      { titulo: 'Total Pago', valor: vlPago, cor: 'dark' },
    ];
  });
  /**
   * The shared columns with the agenda as the second one, as rows of several agendas can stand in
   * one table here.
   */
  protected readonly colunas: ColunaGrade<LinhaExtratoAgenda>[] = [
    DATA,
    { headerName: 'Agenda', field: 'nmAgenda', width: 95 },
    ...OUTRAS,
  ];
  protected readonly cores = CORES_EXTRATO;
}
