/*
 * Loads the entries for the filter and shows them in the shared grid, with a total worked out from
 * the same answer. A pressed row opens its entry by id; once that is done the grid refreshes the
 * query, and rows and total follow.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { abrirLancamentos } from '../../agenda/modals';
import { consultar } from '../../core/data/consultar';
import { ModaisService } from '../../core/dialogs/modais.service';
import type { ColunaGrade } from '../../core/display/utils-grade/utils-grade.component';
import { ConsultasFinanceirasService } from '../../finance/consultas-financeiras.service';
import type { LinhaRelatorioLancamentos, RelatorioMensal } from '../relatorios.model';
import { RelatorioGradeComponent } from './relatorio-grade.component';
import { totalLancamentos } from './total-lancamentos.rules';

/**
 * Fixed widths take 951 pixels, and the two columns with `flex` share the rest as 1 to 2: in a
 * table 1401 wide, 150 go to the categories and 300 to the description. Their `minWidth` holds
 * when less is left, so below 1236 the columns no longer fit side by side.
 */
const COLUNAS: ColunaGrade<LinhaRelatorioLancamentos>[] = [
  { headerName: 'Data Lançamento', field: 'dataLancamento', type: 'dataHoraMes', width: 148 },
  { headerName: 'Tipo', field: 'tipo', type: 'centro', width: 160 },
  { headerName: 'Categoria(s)', field: 'categorias', flex: 1, minWidth: 125 },
  { headerName: 'Destino Financeiro', field: 'nmAgenda', width: 105 },
  { headerName: 'Cliente', field: 'nmCliente', width: 140 },
  { headerName: 'Descrição do Lançamento', field: 'descricao', flex: 2, minWidth: 160 },
  { headerName: 'Valor', field: 'valor', type: 'valor', width: 130 },
  { headerName: 'Situação Pagamento', field: 'situacaoPagamento', width: 120 },
  {
    headerName: 'Data Pagamento (Caixa)',
    field: 'dataSituacaoPagamento',
    type: 'dataHoraMes',
    width: 148,
  },
];

/** The entries of the cash book. */
@Component({
  selector: 'app-relatorio-mensal-lancamentos',
  imports: [RelatorioGradeComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-relatorio-grade
      arquivo="Entradas e Saídas.csv"
      [colunas]="colunas"
      [consulta]="consulta"
      [totais]="totais()"
      [abrir]="visualizarRegistro"
    />
  `,
  styles: ':host { display: contents; }',
})
export class RelatorioMensalLancamentosComponent {
  private readonly consultas = inject(ConsultasFinanceirasService);
  private readonly modais = inject(ModaisService);

  readonly filtro = input.required<RelatorioMensal>();

  protected readonly consulta = consultar(this.filtro, (filtro) =>
    this.consultas.obterDadosLancamentosRelatorioMensal(filtro),
  );
  /**
   * This answer is handed over whole, without a `registros` inside. It also runs before there is
   * one, so `totalLancamentos` has to take missing data.
   */
  protected readonly totais = computed(() => totalLancamentos(this.consulta.resposta().dados));
  protected readonly colunas = COLUNAS;

  /**
   * The dialog takes a list of ids, so the single one from the row is wrapped.
   */
  protected readonly visualizarRegistro = (lancamento: string) =>
    abrirLancamentos(this.modais, [lancamento]);
}
