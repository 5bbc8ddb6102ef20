import type { Timestamp } from 'firebase/firestore';
import type { FrequenciaAgendamento, SituacoesAgendamento } from '../core/enums/agendamento';
import type { RespostaInformativo } from '../core/establishment/servico.model';
import type { Pagamento } from '../finance/pagamento.model';

/**
 * One visit of a client: document "/estabelecimentos/", the establishment's id, "/agendamentos/" and its own.
 * Times and durations are "HH:mm", `data` is "yyyy-MM-dd".
 */
export interface Agendamento extends CamposDoServidor {
  id: string;
  estabelecimento: string;
  /** A registered client; also the id of the client's file. */
  usuario: string | null;
  /** A client without an account, as the staff typed it in. */
  cliente?: { nome?: string | null; telefone?: string | null; pet?: string | null } | null;
  pet?: string | null;
  data: string;
  inicio: string;
  /** What the client was told; the agendas are busy for `duracao`, or by the stages. */
  termino: string;
  duracao: string;
  duracaoCliente?: string | null;
  /** Every agenda kept busy, those of the stages included. */
  agendas: string[];
  /** In the order chosen. */
  servicos: string[];
  /** Who does what when; null when one agenda does every service whole. */
  etapas?: EtapaAgendamento[] | null;
  /** Price of each service. */
  valores?: Record<string, number> | null;
  valor?: number | null;
  /** Cashback used for it. */
  valorPago?: number | null;
  /** The package that pays it. */
  pacote?: string | null;
  informativos?: RespostaInformativo[] | null;
  /** The person served when the booking is for somebody else. */
  extras?: { nomePessoa?: string | null } | null;
  comanda?: string | null;
  /** Points earned; negative for those spent. */
  fidelizacao?: { pontos?: number | null } | null;
  termosServicos?: unknown;
  situacao: SituacoesAgendamento;
  dataSituacao?: Timestamp;
  /** The newest first. */
  historicoSituacoes?: { situacao: SituacoesAgendamento; data: Timestamp | null }[] | null;
  /** "Pendente" when absent. */
  situacaoPagamento?: string | null;
  dataSituacaoPagamento?: Timestamp;
  pgto?: Pagamento | null;
  replica?: ReplicaAgendamento | null;
  dataCadastro?: Timestamp;
  /** The member of the staff who made it. */
  usuarioCadastro?: string | null;
}

interface CamposDoServidor {
  /** The start as a moment; every query by time uses it. */
  dataHoraInicio?: Timestamp;
  quitado?: boolean;
  /** With a lower price nothing was left to pay of it; with a higher one it is owed again. */
  restanteZerado?: boolean;
  /** Its situation is one that the establishment charges. */
  cobrado?: boolean;
  /** Unread messages of its chat. */
  mensagens?: { novasParaEstabelecimento?: number; novasParaCliente?: number } | null;
  dataAlteracaoCliente?: Timestamp;
  /** When more points were spent on it than with the booking itself. */
  dataUsoPontos?: Timestamp;
  dataConfirmacaoPresenca?: Timestamp;
  motivoCancelamento?: string | null;
  realizado?: boolean;
  prontuarioAtendimento?: unknown;
}

/** One stage, or one whole service, on one agenda. */
export interface EtapaAgendamento {
  /** The stage's id, or the service's when it has no stages. */
  id: string;
  nome: string;
  servico: string;
  nomeServico: string;
  inicio: string;
  termino: string;
  /** As the client sees it. */
  duracao: string;
  agenda: string;
  /** False for the room or resource that the service always needs. */
  editavel: boolean;
}

/** Membership in a series of repeated bookings. */
export interface ReplicaAgendamento {
  /** The first booking of the series. */
  original: string;
  frequencia: FrequenciaAgendamento;
  /** On the last booking of a series that goes on by itself. */
  automatico?: boolean;
  /** How far such a series was made, where its newest bookings were deleted: they don't come back. */
  ultimaData?: string;
}

/** Extra hours of an agenda on one day, or hours taken away. */
export interface ExcecaoAgenda {
  id: string;
  data: string;
  inicio: string;
  termino: string;
  disponivel: boolean;
}

/** A client's bookings from the first day of this month on. */
export interface AgendamentosFuturosCliente {
  quantidade: number;
  /** Bookings whose series goes on by itself. */
  continuos: string[];
  grupos: GrupoAgendamentosFuturos[];
}

/** Those of a month, "yyyy-MM", or those that one package pays. */
export interface GrupoAgendamentosFuturos {
  mes?: string;
  pacote?: string;
  agendamentos: string[];
}
