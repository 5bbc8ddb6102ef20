/*
 * Defines the grid of sent notifications: the columns for each way of sending and the height of
 * the rows. Row height and the cell of client replies share the same text and the same two
 * measures, so they have to change together.
 */
import type { GridOptions } from 'ag-grid-community';
import type { ColunaGrade } from '../../core/display/utils-grade/utils-grade.component';
import { MetodoNotificacao, VexaLabelStatus } from '../../core/enums/notificacao';
import type { FormatarDados } from '../../core/format/formatar-dados';
import type { RegistroRelatorioNotificacao } from '../../core/notifications/registro-notificacao.model';

type Coluna = ColunaGrade<RegistroRelatorioNotificacao>;

/**
 * In pixels, both for the height of a row and for the style of the replies cell.
 */
const LINHA = 20;
const MARGEM = 12;

/**
 * A row without replies, or no row at all, gives an empty text.
 */
const mensagens = (registro: RegistroRelatorioNotificacao | undefined): string =>
  registro?.respostas?.join('\n') ?? '';

/** Each reply has a line of its own. */
export const ALTURAS: GridOptions<RegistroRelatorioNotificacao> = {
  // Two one-line replies give 20 * 2 + 2 * 12 = 64. Without replies the split still yields one
  // piece, so a row is never lower than 44. A line break inside a reply counts as a further line,
  // just as the cell shows it.
  getRowHeight: ({ data }) => LINHA * mensagens(data).split('\n').length + 2 * MARGEM,
};

/** Each way of sending tells something else about its delivery. */
export function colunasNotificacoes(
  metodo: MetodoNotificacao,
  formatar: Pick<FormatarDados, 'formatarInformacao'>,
): Coluna[] {
  const comuns: Coluna[] = [
    { headerName: 'Data', field: 'data', type: 'momento', width: 168 },
    { headerName: 'Tipo', field: 'tipo', width: 195 },
    { headerName: 'Titulo', field: 'titulo', width: 140 },
    { headerName: 'Conteúdo', field: 'conteudo', width: 190 },
    { headerName: 'Cliente', field: 'cliente.nome', width: 150 },
    {
      headerName: 'Telefone',
      field: 'cliente.telefone',
      width: 140,
      valueFormatter: ({ value }) => formatar.formatarInformacao('celular', value),
    },
  ];
  // The delivery columns follow the common ones. Any method other than Aplicativo gets the status
  // and the replies.
  return metodo === MetodoNotificacao.Aplicativo
    ? [
        ...comuns,
        { headerName: 'Visualizada', field: 'dataVisualizacao', type: 'momento', width: 168 },
      ]
    : [
        ...comuns,
        {
          headerName: 'Status',
          field: 'status',
          width: 200,
          // A status without a label shows as an empty cell.
          valueFormatter: ({ value }) => VexaLabelStatus[value] ?? '',
        },
        { headerName: 'Data Status', field: 'dataStatus', type: 'momento', width: 168 },
        {
          headerName: 'Mensagens',
          width: 300,
          valueGetter: ({ data }) => mensagens(data),
          cellStyle: { whiteSpace: 'pre', lineHeight: `${LINHA}px`, paddingBlock: `${MARGEM}px` },
        },
      ];
}
