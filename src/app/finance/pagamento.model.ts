import type { Timestamp } from 'firebase/firestore';
import type { SituacoesPagamento } from '../core/enums/financeiro';
import type { Arquivo } from '../core/files/arquivo.model';
import type { Imagem } from '../core/files/imagem.model';
import type { Opcao } from '../core/utils/opcao.model';

/** How a booking, an order or an entry was paid: its field `pgto`. */
export interface Pagamento {
  /** Id of the payment method. */
  formaPagamento?: string | null;
  comprovante?: Comprovante | null;
}

/** The proof of an online payment. */
export interface Comprovante {
  /** A new file until the record is saved. */
  arquivo?: Imagem | Arquivo | null;
  /** What the client was asked for when he sent it. */
  valor?: number | null;
  /** When the client sent it. */
  data?: Timestamp | null;
  /** Null while it waits for the staff. */
  validacao?: { data: Timestamp; usuario: string | null } | null;
}

/** A way to pay that the establishment offers: its Pix key, its card machine. */
export interface FormaPagamento {
  id: string;
  /** The payment situation that it belongs to. */
  formaPadrao: SituacoesPagamento;
  nome?: string | null;
  descricao?: string | null;
  /** What the payer needs: `valor` is the caption, `label` the text to copy. */
  informacoes?: Opcao<string>[] | null;
  /** Fee in percent. */
  tarifa?: number | null;
  /** Clients may pay with it in the app. */
  publica?: boolean;
  ativa?: boolean;
}

export type OpcaoFormaPagamento = Opcao<
  string,
  Pick<FormaPagamento, 'formaPadrao' | 'publica' | 'descricao' | 'informacoes'>
>;

/** A payment situation with the establishment's ways to pay like that, where it keeps any. */
export type OpcaoSituacaoPagamento = Opcao<
  SituacoesPagamento,
  { cor?: string; icone?: string; formasPagamento?: OpcaoFormaPagamento[] }
>;

/** How one booking or entry was paid, as the payment dialog hands it to the row that stores it. */
export interface RetornoPagamento {
  data: Date;
  /** By service; empty for what has none. */
  valores: Record<string, number | null>;
  valor: number;
  /** Points earned; below 0 what the client spends. */
  fidelizacao?: { pontos?: number | null } | null;
  /** Only where the establishment keeps ways to pay. */
  pgto?: Pagamento;
}

/** Stores the answer of the payment dialog; resolves with nothing when it was not stored. */
export type GravarPagamento = (retorno: RetornoPagamento) => Promise<unknown>;
