/*
 * Loads the orders for the filter and shows them in the shared grid, which also offers them as a
 * file. No totals are passed, so the grid keeps its empty default. A pressed row hands its id to
 * `visualizarRegistro`, and the grid refreshes the query when the returned promise is done, so
 * that a change to the order is seen in its row.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { consultar } from '../../core/data/consultar';
import { ModaisService } from '../../core/dialogs/modais.service';
import type { ColunaGrade } from '../../core/display/utils-grade/utils-grade.component';
import { FormatarDados } from '../../core/format/formatar-dados';
import { abrirRegistroPedido } from '../../orders/modals';
import { PedidosService } from '../../restaurant/pedidos.service';
import type { LinhaRelatorioPedidos, RelatorioMensal } from '../relatorios.model';
import { RelatorioGradeComponent } from './relatorio-grade.component';

/** The orders, with their payment and who took them. */
@Component({
  selector: 'app-relatorio-mensal-pedidos',
  imports: [RelatorioGradeComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-relatorio-grade
      arquivo="Pedidos.csv"
      [colunas]="colunas"
      [consulta]="consulta"
      [abrir]="visualizarRegistro"
    />
  `,
  styles: ':host { display: contents; }',
})
export class RelatorioMensalPedidosComponent {
  private readonly formatar = inject(FormatarDados);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);

  readonly filtro = input.required<RelatorioMensal>();

  /**
   * Gets the filter as a signal, so a new filter can bring a new answer without this class
   * watching for it.
   */
  protected readonly consulta = consultar(this.filtro, (filtro) =>
    this.pedidos.obterDadosRelatorioMensal(filtro),
  );
  /**
   * Built for each instance, unlike a constant beside the class, because the column of the number
   * needs the injected `formatar`. Entries with `children` have no field of their own: they are
   * headings over their columns. "Data" and "Usuário" appear in both groups, so the group tells
   * the reader which is meant, and the `field` tells the grid.
   */
  protected readonly colunas: ColunaGrade<LinhaRelatorioPedidos>[] = [
    { headerName: 'Data', field: 'data', type: 'dia', width: 110 },
    { headerName: 'Horario', field: 'horario', type: 'centro', width: 90 },
    {
      headerName: 'Número',
      field: 'numero',
      type: 'centro',
      width: 110,
      // Changes the text that is shown, not the value in the row. The arrow function keeps `this`,
      // as the grid calls it later.
      valueFormatter: ({ value }) => this.formatar.formatarInformacao('pedido', value),
    },
    { headerName: 'Cliente', field: 'nmCliente', width: 200 },
    { headerName: 'Forma Retirada', field: 'formaRetirada', width: 150 },
    { headerName: 'Situação', field: 'situacao', width: 220 },
    { headerName: 'Data Situação', field: 'dataSituacao', type: 'dataHoraMes', width: 160 },
    {
      headerName: 'Data Prev. Entrega',
      field: 'dataPrevisaoEntrega',
      type: 'dataHoraMes',
      width: 160,
    },
    { headerName: 'Qtd. Ítens', field: 'qtItens', type: 'inteiro', width: 100 },
    { headerName: 'Total Ítens', field: 'vlItens', type: 'valor', width: 110 },
    { headerName: 'Valor Total Pedido', field: 'total', type: 'valor', width: 110 },
    {
      headerName: 'Pagamento',
      children: [
        { headerName: 'Data', field: 'dataPagamento', type: 'dataHoraMes', width: 160 },
        { headerName: 'Forma', field: 'formaPagamento', width: 150 },
        { headerName: 'Usuário', field: 'nmUsuarioPagamento', width: 150 },
        { headerName: 'Valor', field: 'valor', type: 'valor', width: 100 },
        { headerName: 'Desconto', field: 'desconto', type: 'valor', width: 110 },
      ],
    },
    {
      headerName: 'Cadastro Pedido',
      children: [
        { headerName: 'Data', field: 'dataCadastro', type: 'dataHoraMes', width: 160 },
        { headerName: 'Usuário', field: 'nmUsuarioCadastro', width: 200 },
      ],
    },
  ];

  /**
   * Returns what the dialog call returns instead of dropping it: the grid awaits it before it
   * refreshes, and without that the rows would be read again while the order is still open.
   */
  protected readonly visualizarRegistro = (pedido: string) =>
    abrirRegistroPedido(this.modais, pedido);
}
