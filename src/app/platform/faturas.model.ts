import type { FaturaPlataforma } from '../finance/lancamento.model';

/** What the establishment owes the platform, and has paid. */
export interface ConsultaFaturas {
  emAberto: {
    total: number;
    meses: MesFaturas[];
    abertas: number;
    vencidas: number;
    /** "yyyy-MM-dd" of the earliest open one. */
    vencimento: string | null;
  };
  pago: { meses: MesFaturas[] };
  transacoes: TransacaoFaturas[];
  /** The invoices that transactions name. */
  faturasTransacoes: Record<string, Fatura>;
  /** The notice about them may be hidden for today. */
  ocultar: boolean;
}

export interface MesFaturas {
  /** "yyyy-MM" */
  mes: string;
  valor: number;
  faturas: Fatura[];
}

export interface Fatura {
  id: string;
  mes: string;
  dataLancamento: string;
  descricao: string;
  valor: number;
  aberto: boolean;
  situacaoPagamento: string;
  dataSituacaoPagamento?: string;
  fatura: Pick<FaturaPlataforma, 'recorrente'>;
}

/** A payment that is under way. */
export interface TransacaoFaturas {
  id: string;
  dataCadastro: string;
  /** 1 Pix, 2 boleto, 3 card. */
  metodo: 1 | 2 | 3;
  /** By invoice. */
  valores: Record<string, number>;
  valor: number;
  linkPagamento?: string;
  codigoPagamento?: string;
  status: number;
}

export interface PagamentoFaturas {
  integracao: 'safe2pay';
  faturas: Fatura[];
  valor: number;
  /** 4 is a card that is charged every month. */
  metodo: 1 | 2 | 3 | 4;
  cartao: string | null;
  cvv: string | null;
}
