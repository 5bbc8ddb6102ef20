import type { BandeirasCartao, SituacoesPagamento } from '../core/enums/financeiro';
import type { Regiao } from '../core/format/dates';
import type { Lancamento } from './lancamento.model';
import type { Pagamento } from './pagamento.model';
import type { RegistroFinanceiro } from './registro-financeiro.model';

/** In full, in part, in instalments that are still owed, or in instalments of a credit card. */
export type ModoPagamento = 'total' | 'parcial' | 'parcelado' | 'cartao';

export interface Parcela {
  /** "yyyy-MM-dd" */
  data: string;
  valor: number;
}

/** Several records paid at once, as the client's finance dialog gives them. */
export interface DadosPagamento {
  /**
   * Made for one payment and kept until it is stored: sent again after a lost answer, it is known again instead of being
   * booked twice.
   */
  id: string;
  /** The client; none when a tab is paid. */
  usuario?: string | null;
  /** The tab that is paid. What is ticked on it is paid in full. */
  comanda?: string | null;
  registros: RegistroFinanceiro[];
  tipo: ModoPagamento;
  situacaoPagamento: SituacoesPagamento;
  dataSituacaoPagamento: Date;
  /** Taken now, or split into the instalments. */
  valorPago: number;
  /** Of a partial payment: still owed. What is neither paid nor owed is a discount. */
  valorRestante?: number | null;
  parcelas?: Parcela[] | null;
  pgto?: Pagamento | null;
}

/** What the payment depends on besides the form. */
export interface ContextoPagamento {
  estabelecimento: string;
  regiao: Regiao;
  /** Clients get receipts: every payment says what it pays. */
  recibo: boolean;
  imprimirRecibo: boolean;
  historicoSituacoes: boolean;
  /** Author and time of the new entries. */
  autoria: Pick<Lancamento, 'usuario' | 'dataCadastro'>;
}

/** What an order gets, item by item; the server books it. */
export interface PagamentoPedido {
  pedido: string;
  formaPagamento: SituacoesPagamento;
  /** Now, when it is not given. */
  data?: Date;
  /** After the discount. */
  valor: number;
  desconto?: number;
  bandeiraCartao?: BandeirasCartao;
  /** By the id of an item: what is paid of what it owed, before the discount. */
  itens: Record<string, number>;
  /** By item: what had been paid of it when it was shown. Who pays for it at the same time is told. */
  pagos?: Record<string, number>;
}
