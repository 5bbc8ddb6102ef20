import type { ColunaGrade } from '../../core/display/utils-grade/utils-grade.component';
import { somarReais } from '../../core/format/money';
import type { LinhaRelatorioAgendamentos } from '../../scheduling/relatorio-agendamentos.model';

export const COLUNAS_CONTINUOS: ColunaGrade<LinhaRelatorioAgendamentos>[] = [
  { headerName: 'Data', field: 'data', width: 110 },
  { headerName: 'Início', field: 'inicio', width: 80 },
  { headerName: 'Término', field: 'termino', width: 90 },
  { headerName: 'Cliente', field: 'cliente', width: 170 },
  { headerName: 'Agendas', field: 'agendas', width: 120 },
  { headerName: 'Serviços', field: 'servicos', width: 170 },
  { headerName: 'Situação', field: 'situacao', width: 220 },
  { headerName: 'Valor', field: 'valor', type: 'valor', width: 130 },
  { headerName: 'Sit. Pag.', field: 'situacaoPagamento', width: 130 },
  {
    headerName: 'Data Pagamento (Caixa)',
    field: 'dataSituacaoPagamento',
    type: 'dataHoraMes',
    width: 180,
  },
];

export const COLUNAS_AGENDAMENTOS: ColunaGrade<LinhaRelatorioAgendamentos>[] = [
  ...COLUNAS_CONTINUOS,
  {
    headerName: '#',
    width: 70,
    type: 'direita',
    valueGetter: ({ data }) => (data?.cobrado ? data.linha : null),
  },
];

/** How many are charged, and what they come to. */
export function totalAgendamentos(
  linhas: readonly LinhaRelatorioAgendamentos[] = [],
): Partial<LinhaRelatorioAgendamentos>[] {
  const cobradas = linhas.filter(({ cobrado }) => cobrado);
  const valor = somarReais(cobradas.map((linha) => linha.valor));
  return cobradas.length
    ? [{ situacao: 'Totalizador', cobrado: true, linha: cobradas.length, valor }]
    : [];
}
