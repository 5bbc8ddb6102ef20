import type { Timestamp } from 'firebase/firestore';
import type {
  MetodoNotificacao,
  TipoNotificacao,
  TipoNotificacaoCliente,
} from '../enums/notificacao';
import type { Anexo } from '../files/imagem.model';

/** What the server tells one person. The same record comes as a push message, where its dates are texts. */
export interface Notificacao {
  id: string;
  tipo: TipoNotificacao;
  titulo: string;
  conteudo: string;
  data: Timestamp | string;
  /** Absent while it has not been seen. */
  dataVisualizacao?: Timestamp | null;
  /** Afterwards it stays in the list, but is no longer news. */
  dataValidade?: Timestamp | string | null;
  /** Profile id of the recipient. */
  usuario: string;
  estabelecimento: string;
  /** What it is about; each kind has its own of these. */
  info?: {
    /** Of the booking, the order or the report entry. */
    id?: string;
    agenda?: string;
    cliente?: string;
    /** The record that a chat message refers to. */
    ref?: { tipo: string; id: string } | null;
  } | null;
}

/** One the person has chosen to open. */
export interface NotificacaoAberta extends Notificacao {
  /** False only marks it as seen. */
  navegacao: boolean;
}

/** The device on which a person gets the pushes of one app. */
export interface TokenNotificacao {
  id: string;
  data: Timestamp;
  /** The establishment that the app belongs to; null in the directory of all. */
  estabelecimento: string | null;
  usuario: string;
  token: string;
  /** The sign-in project of an establishment's own app. */
  projeto: string | null;
  plataforma: string | null;
  deviceId: string | null;
}

/** Notifications that an establishment has bought. */
export interface CreditoNotificacao {
  id: string;
  estabelecimento: string;
  metodo: MetodoNotificacao;
  dataCadastro: Timestamp;
  quantidade: number;
  /** Lowered by the server alone. */
  saldo: number;
  ativo: boolean;
}

/** A rule by which an establishment notifies its clients. */
export interface ConfigNotificacao {
  id: string;
  estabelecimento: string;
  nome: string;
  metodo: MetodoNotificacao;
  /** "HH:mm": the part of the day in which it may be sent. */
  horario: { inicio: string; termino: string };
  /** Whom it is about; null for all. */
  agendas?: string[] | null;
  servicos?: string[] | null;
  clientes?: string[] | null;
  /** Kept, but of no effect, while it is sent through the app. */
  whatsapp?: {
    /** Not to those who have used the app lately. */
    somenteNaoCadastrados?: boolean;
    /** To whom clients answer. */
    contato?: string | null;
    telefone?: string | null;
  } | null;
  /** Sent along with it. */
  anexo?: Anexo | null;
  tiposNotificacao: TipoNotificacaoCliente[];
  /** One for each of `tiposNotificacao`, in their order. */
  tipos?: TipoNotificacaoConfig[] | null;
}

/** What a rule sends of one kind, and when. Each kind has only some of the fields below the message. */
export interface TipoNotificacaoConfig {
  tipo: TipoNotificacaoCliente;
  notificacao: { titulo: string | null; conteudo: string | null };
  situacoes?: string[] | null;
  minutosUltimaAtualizacao?: number | null;
  /** Minutes for an open cart, hours for the question whether somebody will come. */
  frequenciaReenvio?: number | null;
  frequenciaReenvioDias?: number | null;
  horasAntecedencia?: number | null;
  diasAntecedencia?: number | null;
  diasAposUltimoAtendimento?: number | null;
  /** "HH:mm" */
  horarioEnvio?: string | null;
  dataEnvio?: Timestamp | null;
  /** By the platform: without it a message to all is not sent. */
  aprovada?: boolean;
}
