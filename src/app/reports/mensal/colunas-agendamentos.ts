/*
 * Describes the grid columns of the bookings report and works out its total row. One list of
 * columns serves as it is, and the other adds a numbering at its end. The total is a partial row
 * of the same shape as the others, so the columns draw it without a case of their own.
 */
import type { ColunaGrade } from '../../core/display/utils-grade/utils-grade.component';
import { somarReais } from '../../core/format/money';
import type { LinhaRelatorioAgendamentos } from '../../scheduling/relatorio-agendamentos.model';

/** "dd/MM/yyyy" as a number that grows with the day. */
const ordemDoDia = (data: string) => Number(data.slice(6) + data.slice(3, 5) + data.slice(0, 2));

/** On a small desk all of them are in sight; what is left over goes to names. */
export const COLUNAS_CONTINUOS: ColunaGrade<LinhaRelatorioAgendamentos>[] = [
  {
    headerName: 'Data',
    field: 'data',
    width: 106,
    // "31/12/2026" becomes 20261231 and "01/01/2027" becomes 20270101; the difference of -8870
    // puts the old year first.
    comparator: (a, b) => ordemDoDia(a) - ordemDoDia(b),
  },
  { headerName: 'Início', field: 'inicio', width: 66 },
  { headerName: 'Término', field: 'termino', width: 80 },
  { headerName: 'Cliente', field: 'cliente', flex: 1, minWidth: 144 },
  { headerName: 'Agendas', field: 'agendas', width: 107 },
  { headerName: 'Serviços', field: 'servicos', flex: 1, minWidth: 129 },
  { headerName: 'Situação', field: 'situacao', width: 145 },
  { headerName: 'Valor', field: 'valor', type: 'valor', width: 130 },
  { headerName: 'Sit. Pag.', field: 'situacaoPagamento', width: 120 },
  {
    headerName: 'Data Pagamento (Caixa)',
    field: 'dataSituacaoPagamento',
    type: 'dataHoraMes',
    width: 148,
  },
];

export const COLUNAS_AGENDAMENTOS: ColunaGrade<LinhaRelatorioAgendamentos>[] = [
  ...COLUNAS_CONTINUOS,
  {
    headerName: '#',
    width: 70,
    type: 'direita',
    // Rows that are not charged stay without a number. The total row passes the same test and
    // shows its count here.
    valueGetter: ({ data }) => (data?.cobrado ? data.linha : null),
  },
];

/** How many are charged, and what they come to. */
export function totalAgendamentos(
  linhas: readonly LinhaRelatorioAgendamentos[] = [],
): Partial<LinhaRelatorioAgendamentos>[] {
  // Bookings that are not charged count neither in the number nor in the sum.
  const cobradas = linhas.filter(({ cobrado }) => cobrado);
  const valor = somarReais(cobradas.map((linha) => linha.valor));
  // `cobrado: true` is what lets the "#" column show the count held in `linha`. With nothing
  // charged there is no total row, rather than one of zero.
  return cobradas.length
    ? [{ situacao: 'Totalizador', cobrado: true, linha: cobradas.length, valor }]
    : [];
}
