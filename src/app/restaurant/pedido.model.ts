import type { Timestamp } from 'firebase/firestore';
import type { FormaRetirada, SituacoesPedido } from '../core/enums/pedido';
import type { Pagamento } from '../finance/pagamento.model';

/** An order. The one that a customer is putting together has the same shape. */
export interface Pedido {
  id: string;
  /** Given by the server. */
  numero?: number;
  dataCadastro?: Timestamp;
  /** "yyyy-MM-dd" */
  data?: string | null;
  situacao?: SituacoesPedido;
  dataSituacao?: Timestamp;
  /** When the customer can expect it. */
  dataPrevisaoEntrega?: Timestamp | null;
  cliente?: string | null;
  /** Somebody without a client file. */
  clienteNaoCadastrado?: { nome?: string | null; telefone?: string | null } | null;
  formaRetirada?: FormaRetirada;
  mesa?: string | null;
  localRetirada?: string | null;
  teleEntrega?: {
    endereco?: { endereco?: string | null; pontoReferencia?: string | null } | null;
    formaPagamento?: string | null;
  } | null;
  itens?: Record<string, ItemPedido> | null;
  valor?: number;
  /** With the cashback that was spent on it. */
  valorPago?: number | null;
  pgto?: Pagamento | null;
  dataSituacaoPagamento?: Timestamp | null;
  /** Kept by the server. */
  quitado?: boolean;
  cancelado?: boolean;
  /** The tab that it is on. */
  comanda?: string | null;
  /** A negative number is cashback taken off the order. */
  fidelizacao?: { pontos?: number | null } | null;
  observacoes?: string | null;
}

/** The category of the item that charges the delivery. */
export const CATEGORIA_TELE_ENTREGA = 'tele-entrega';

export interface ItemPedido {
  /** Ids of one order sort as the items were added. */
  id: string;
  categoria?: string;
  nomeCategoria?: string | null;
  /** Where it is prepared. */
  area?: string | null;
  nome?: string;
  /** Of a composite choice, one value for each group. */
  variacao?: string | Record<string, string> | null;
  valor?: number | null;
  /** Only above 1; `total` is then the value of all. */
  quantidade?: number | null;
  total?: number | null;
  valorPago?: number | null;
  /** 0 is removed, 1 the standard, more are extra portions. */
  ingredientes?: IngredienteItem[] | null;
  upgrades?: IngredienteItem[] | null;
  sabores?: { nome: string; ingredientes?: IngredienteItem[] | null }[] | null;
  combo?: string | null;
  /** The combo that it is a part of. */
  itemCombo?: string | null;
  observacoes?: string | null;
}

export interface IngredienteItem {
  nome: string;
  quantidade: number;
}
