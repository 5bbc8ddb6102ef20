import type { Timestamp } from 'firebase/firestore';
import type {
  MetodoNotificacao,
  TipoNotificacao,
  TipoNotificacaoCliente,
} from '../../core/enums/notificacao';
import type { Anexo } from '../../core/files/imagem.model';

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
  tiposNotificacao: TipoNotificacaoCliente[];
  /** Sent along with it. */
  anexo?: Anexo | null;
}
