/** The answer of the monthly and the continuous report. */
export interface RelatorioAgendamentos {
  registros?: LinhaRelatorioAgendamentos[];
}

/** Texts ready to be shown. */
export interface LinhaRelatorioAgendamentos {
  id: string;
  data: string;
  inicio: string;
  termino: string;
  cliente: string;
  agendas: string;
  servicos: string;
  situacao: string;
  valor: number | null;
  situacaoPagamento: string;
  dataSituacaoPagamento?: string | null;
  cobrado?: boolean;
  /** Number among the rows that are charged. */
  linha?: number;
}
