import type { Timestamp } from 'firebase/firestore';
import type { BandeirasCartao, SituacoesPagamento } from '../core/enums/financeiro';
import type { FormaRetirada, SituacoesPedido } from '../core/enums/pedido';
import type { RespostaInformativo } from '../core/establishment/servico.model';
import type { Endereco } from '../core/location/endereco.model';
import type { Pagamento } from '../finance/pagamento.model';
import type { VariacaoEscolhida } from './cardapio.model';

/** An order. The one that a customer is putting together has the same shape. */
export interface Pedido {
  id: string;
  /** Given by the server. */
  numero?: number;
  /** Of a cart: when it was last saved. */
  dataCadastro?: Timestamp | Date;
  /** Profile id of the member of the staff who took the order. */
  usuarioCadastro?: string | null;
  /** "yyyy-MM-dd", the day that it is for. */
  data?: string | null;
  /** "HH:mm" */
  horario?: string | null;
  situacao?: SituacoesPedido;
  dataSituacao?: Timestamp;
  /** When the customer can expect it. */
  dataPrevisaoEntrega?: Timestamp | null;
  cliente?: string | null;
  clienteNaoCadastrado?: ClienteNaoCadastrado | null;
  formaRetirada?: FormaRetirada;
  mesa?: string | null;
  localRetirada?: string | null;
  teleEntrega?: TeleEntregaPedido | null;
  /** By id. Null when there are none. */
  itens?: Record<string, ItemPedido> | null;
  /** Where they are prepared, each area once; null for what needs none. */
  areas?: (string | null)[] | null;
  valor?: number;
  /** With the cashback that was spent on it. */
  valorPago?: number | null;
  /** What of it was cashback; the server keeps it. */
  cashbackPago?: number | null;
  pgto?: Pagamento | null;
  dataSituacaoPagamento?: Timestamp | null;
  /** Kept by the server. */
  quitado?: boolean;
  cancelado?: boolean;
  pronto?: boolean;
  justificativaCancelamento?: string | null;
  /** Unread messages of its chat; kept by the server. */
  mensagens?: { novasParaEstabelecimento?: number; novasParaCliente?: number } | null;
  emDestaque?: boolean;
  /** Null: waits for the print agent of an establishment without print settings. */
  dataImpressao?: Timestamp | null;
  /** For that agent: one ticket for all of it, else one for each area. */
  impressaoCompleta?: boolean;
  /** The tab that it is on. */
  comanda?: string | null;
  /** A negative number is cashback taken off the order. */
  fidelizacao?: { pontos?: number | null } | null;
  observacoes?: string | null;
  informativos?: RespostaInformativo[] | null;
  /** When and where the customer accepted the establishment's terms. */
  termosServicos?: unknown;
  /** The order that this one corrects. */
  pedidoOriginal?: string | null;
  /** The agenda that is credited with it. */
  agenda?: string | null;
}

/** Somebody without a client file. */
export interface ClienteNaoCadastrado {
  nome?: string | null;
  telefone?: string | null;
  /** Answer of a guest on the web; it is checked, and not stored. */
  captcha?: string | null;
}

export interface TeleEntregaPedido {
  /** Id of the delivery option. */
  opcao?: string | null;
  endereco?: Partial<Endereco> | null;
  formaPagamento?: string | null;
  /** What the customer will hand over in cash. */
  valorDinheiro?: number | null;
}

export interface ItemPedido {
  /** Ids of one order sort as the items were added. */
  id: string;
  /** Id of the menu's category; `CategoriaTeleEntrega` for the item that charges the delivery. */
  categoria?: string;
  nomeCategoria?: string | null;
  /** Id of the menu's item, or of the delivery option. */
  item?: string;
  /** Where it is prepared. */
  area?: string | null;
  nome?: string;
  variacao?: VariacaoEscolhida | null;
  /** Of one unit; null for a free delivery. */
  valor?: number | null;
  /** Only above 1; `total` is then the value of all. */
  quantidade?: number | null;
  total?: number | null;
  valorPago?: number | null;
  /** 0 is removed, 1 the standard, more are extra portions. */
  ingredientes?: IngredienteItem[] | null;
  upgrades?: IngredienteItem[] | null;
  sabores?: SaborItem[] | null;
  /** Id of the combo that it is ordered with, or a part of. */
  combo?: string | null;
  /** Of a part of a combo: the id of the item that the combo was ordered with. It costs nothing by itself. */
  itemCombo?: string | null;
  observacoes?: string | null;
  fidelizacao?: { pontos?: number | null } | null;
  /** Done in the kitchen. */
  realizado?: boolean;
}

export interface IngredienteItem {
  id: string;
  nome: string;
  quantidade: number;
  /** Of all portions that are paid. */
  valor: number;
}

/** Repeats are allowed. */
export interface SaborItem {
  id: string;
  nome: string;
  /** With its ingredients; null when it costs nothing. */
  valor?: number | null;
  ingredientes?: IngredienteItem[] | null;
}

/** What was paid of an order; kept by the server. */
export interface PagamentoRealizado {
  id: string;
  data: Timestamp;
  pedido: string;
  /** After the discount. */
  valor: number;
  desconto?: number | null;
  formaPagamento: SituacoesPagamento;
  bandeiraCartao?: BandeirasCartao | null;
  /** By item, before the discount. */
  itens: Record<string, number>;
  /** The tax invoice that it stands on. */
  nfce?: string | null;
}
