import type { GridOptions } from 'ag-grid-community';
import type { ColunaGrade } from '../../core/display/utils-grade/utils-grade.component';
import { MetodoNotificacao, VexaLabelStatus } from '../../core/enums/notificacao';
import type { FormatarDados } from '../../core/format/formatar-dados';
import type { RegistroRelatorioNotificacao } from '../../core/notifications/registro-notificacao.model';

type Coluna = ColunaGrade<RegistroRelatorioNotificacao>;

const LINHA = 20;
const MARGEM = 12;

const mensagens = (registro: RegistroRelatorioNotificacao | undefined): string =>
  registro?.respostas?.join('\n') ?? '';

/** Each reply has a line of its own. */
export const ALTURAS: GridOptions<RegistroRelatorioNotificacao> = {
  getRowHeight: ({ data }) => LINHA * mensagens(data).split('\n').length + 2 * MARGEM,
};

/** Each way of sending tells something else about its delivery. */
export function colunasNotificacoes(
  metodo: MetodoNotificacao,
  formatar: Pick<FormatarDados, 'formatarInformacao'>,
): Coluna[] {
  const comuns: Coluna[] = [
    { headerName: 'Data', field: 'data', type: 'momento', width: 170 },
    { headerName: 'Tipo', field: 'tipo', width: 200 },
    { headerName: 'Titulo', field: 'titulo', width: 180 },
    { headerName: 'Conteúdo', field: 'conteudo', width: 260 },
    { headerName: 'Cliente', field: 'cliente.nome', width: 170 },
    {
      headerName: 'Telefone',
      field: 'cliente.telefone',
      width: 150,
      valueFormatter: ({ value }) => formatar.formatarInformacao('celular', value),
    },
  ];
  return metodo === MetodoNotificacao.Aplicativo
    ? [
        ...comuns,
        { headerName: 'Visualizada', field: 'dataVisualizacao', type: 'momento', width: 170 },
      ]
    : [
        ...comuns,
        {
          headerName: 'Status',
          field: 'status',
          width: 180,
          valueFormatter: ({ value }) => VexaLabelStatus[value] ?? '',
        },
        { headerName: 'Data Status', field: 'dataStatus', type: 'momento', width: 170 },
        {
          headerName: 'Mensagens',
          width: 300,
          valueGetter: ({ data }) => mensagens(data),
          cellStyle: { whiteSpace: 'pre', lineHeight: `${LINHA}px`, paddingBlock: `${MARGEM}px` },
        },
      ];
}
