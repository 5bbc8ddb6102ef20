/*
 * Grid settings for a statement of agenda lines: its columns, the colour of each row and the rules
 * for selecting rows. `SELECAO` spreads `CORES_EXTRATO` into itself, so a grid that takes the
 * selection has the colours too. Both lead to `estiloLinha`, which picks the style from the line's
 * own data.
 */
import type { GridOptions } from 'ag-grid-community';
import type { ColunaGrade } from '../../core/display/utils-grade/utils-grade.component';
import { TipoLinhaExtrato, type LinhaExtratoAgenda } from '../extrato-agendas.model';

export const COLUNAS: ColunaGrade<LinhaExtratoAgenda>[] = [
  { headerName: 'Data/Início', field: 'data', type: 'dataHora', width: 130 },
  { headerName: 'Tipo', field: 'tipo', width: 90 },
  { headerName: 'Categoria', field: 'categorias', width: 125 },
  { headerName: 'Descrição', field: 'descricao', flex: 1, minWidth: 160 },
  { headerName: 'Cliente', field: 'cliente', flex: 1, minWidth: 150 },
  { headerName: 'Forma Pgto', field: 'formaPagamento', width: 120 },
  { headerName: 'Vl. Bloqueado', field: 'vlBloqueado', type: 'valor', width: 100 },
  { headerName: 'Vl. Liberado', field: 'vlLiberado', type: 'valor', width: 100 },
  { headerName: 'Data Pagamento', field: 'dataPagamentoAgenda', type: 'dataHora', width: 130 },
];

/** Each line in the colour of its state. */
export const CORES_EXTRATO: GridOptions<LinhaExtratoAgenda> = {
  // A row without data gets no style.
  getRowStyle: ({ data }) => data && estiloLinha(data),
};

/** A press on a line marks it, when it can be paid out. The marks stay in sight on a phone. */
export const SELECAO: GridOptions<LinhaExtratoAgenda> = {
  rowSelection: {
    mode: 'multiRow',
    enableClickSelection: true,
    enableSelectionWithoutKeys: true,
    hideDisabledCheckboxes: true,
    // The double negation turns a missing row or a missing `liberado` into a plain false.
    isRowSelectable: ({ data }) => !!data?.liberado,
  },
  selectionColumnDef: { pinned: 'right', width: 60 },
  ...CORES_EXTRATO,
};

function estiloLinha(linha: LinhaExtratoAgenda): { color?: string; background?: string } {
  const cor = (nome: string) => `var(--ion-color-${nome})`;
  // The order of the checks decides: a blocked amount wins over a payment date, and the date over
  // the type. A blocked 0 still counts, because the type of the value is tested and not its truth.
  if (typeof linha.vlBloqueado === 'number') return { color: cor('danger') };
  if (linha.dataPagamentoAgenda) {
    return { background: cor('light'), ...(linha.vale && { color: cor('facebook') }) };
  }
  const cores: Partial<Record<string, string>> = {
    [TipoLinhaExtrato.Horario]: 'success',
    [TipoLinhaExtrato.Pedido]: 'tertiary',
  };
  // A `Pedido` line becomes `var(--ion-color-tertiary)`; a type that is not in the map falls back
  // to `warning`.
  return { color: cor(cores[linha.tipo] ?? 'warning') };
}
