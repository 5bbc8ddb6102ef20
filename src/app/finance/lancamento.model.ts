import type { Timestamp } from 'firebase/firestore';
import type { SituacoesPagamento, TipoLancamento } from '../core/enums/financeiro';
import type { Opcao } from '../core/utils/opcao.model';
import type { Pagamento } from './pagamento.model';

/** An entry of the cash book: document "/estabelecimentos/", its id, "/lancamentos/" and its own. */
export interface Lancamento extends LancamentoQuePaga {
  id: string;
  tipo: TipoLancamento;
  categorias?: string[] | null;
  descricao?: string | null;
  /** When it counts; `mes` "yyyy-MM" and `data` "yyyy-MM-dd" are derived from it. */
  dataLancamento: Timestamp;
  mes?: string;
  data?: string;
  valor?: number | null;
  /** After a partial payment, or one in instalments: what was paid of it, and what later entries pay. */
  valorPago?: number | null;
  valorPendente?: number | null;
  situacaoPagamento?: SituacoesPagamento | null;
  /** The day on which the money comes. */
  dataSituacaoPagamento?: Timestamp | null;
  pgto?: Pagamento | null;
  /** Kept by the server: nothing of it is owed any more. */
  quitado?: boolean;
  /** The client's file. */
  cliente?: string | null;
  /** The agenda that gets all of it. Without one the house does, and shares it with the agendas of its bookings. */
  agendaDestino?: string | null;
  agendas?: string[] | null;
  pacote?: PacoteLancamento | null;
  pagamento?: RegistrosPagosAgenda | null;
  fatura?: FaturaPlataforma | null;
  /** Null asks for its receipt to be printed. */
  dataImpressao?: Timestamp | null;
  /** Who made it. */
  usuario?: string | null;
  dataCadastro?: Timestamp;
}

/** What an entry says about the records that it pays, or belongs to. */
interface LancamentoQuePaga {
  agendamentos?: string[] | null;
  /** Other entries: the package whose instalment this is. */
  lancamentos?: string[] | null;
  /** By the id of a booking, entry or order: how much of this entry belongs to it. */
  valores?: Record<string, number> | null;
  /** Sold along with its one booking, instead of paying it. */
  itemExtra?: boolean;
}

/** What a client paid in advance, in an entry of kind "Pacote". */
export interface PacoteLancamento {
  /** Days "yyyy-MM-dd", for a monthly package. */
  inicio?: string | null;
  termino?: string | null;
  servico?: string | null;
  sessoes?: number | null;
  valorSessao?: number | null;
  /** What is left, kept by the server. */
  sessoesSaldo?: number | null;
  valorSaldo?: number | null;
}

/** What an entry of kind "Pagamento Agenda" pays out. Without it the entry is an advance. */
export interface RegistrosPagosAgenda {
  /** By booking: the services paid for. */
  servicos: Record<string, string[]>;
  /** Advances that were deducted. */
  vales: string[];
  pedidos: string[];
}

/** The platform's bill for one of its establishments, among the entries of its operator. */
export interface FaturaPlataforma {
  estabelecimento?: string | null;
  recorrente?: boolean | null;
  assinatura?: string | null;
  transacao?: string | null;
}

export interface CategoriaLancamento {
  id: string;
  nome: string;
  tipo: TipoLancamento;
  /** Suggested when the category is chosen. */
  valor?: number | null;
  ativa?: boolean;
}

export type OpcaoCategoria = Opcao<string, Pick<CategoriaLancamento, 'tipo' | 'valor'>>;

export type OpcaoPacote = Opcao<
  string,
  Omit<PacoteLancamento, 'inicio' | 'termino'> & {
    valorTotal?: number | null;
    /** Its period, or when it was bought. */
    dataLancamento: string;
  }
>;
