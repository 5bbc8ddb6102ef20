import type { Timestamp } from 'firebase/firestore';
import type { SituacoesComanda } from '../core/enums/comanda';

/** A tab, on which a client's bookings and orders of a day are collected; they name it in their field `comanda`. */
export interface Comanda extends CamposDoServidor {
  id: string;
  /** "yyyy-MM-dd"; it never changes. */
  data: string;
  /** Those that are to serve the client. */
  agendas?: string[] | null;
  /** A client with a file. */
  cliente?: string | null;
  clienteNaoCadastrado?: ClienteComanda | null;
  observacoes?: string | null;
  situacao: SituacoesComanda;
  dataSituacao?: Timestamp;
  dataCadastro?: Timestamp;
  /** Profile id of the member of the staff who opened it. */
  usuarioCadastro?: string | null;
}

/** Somebody without a file; of a registered client only `dependente`, the person for whom the tab is. */
export interface ClienteComanda {
  nome?: string | null;
  telefone?: string | null;
  dependente?: string | null;
}

interface CamposDoServidor {
  numero?: number;
  registros?: { tipo: 'agendamento' | 'pedido'; id: string }[];
  total?: number;
  /** What of the total is not paid yet. */
  valorPendente?: number;
}
