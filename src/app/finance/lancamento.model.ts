import type { Timestamp } from 'firebase/firestore';
import type { TipoLancamento } from '../core/enums/financeiro';
import type { Pagamento } from './pagamento.model';

/** An entry of the cash book: document "/estabelecimentos/", its id, "/lancamentos/" and its own. */
export interface Lancamento {
  id: string;
  tipo: TipoLancamento;
  descricao?: string | null;
  /** When it counts; `data` is its day, "yyyy-MM-dd". */
  dataLancamento: Timestamp;
  data?: string;
  dataCadastro?: Timestamp;
  /** The client's file. */
  cliente?: string | null;
  /** The agenda that it belongs to. */
  agendaDestino?: string | null;
  valor?: number | null;
  situacaoPagamento?: string | null;
  pgto?: Pagamento | null;
  pacote?: PacoteLancamento | null;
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

export interface CategoriaLancamento {
  id: string;
  nome: string;
  tipo: TipoLancamento;
  /** Suggested when the category is chosen. */
  valor?: number | null;
  ativa?: boolean;
}
