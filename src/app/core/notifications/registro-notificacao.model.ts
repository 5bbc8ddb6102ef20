import type { TipoNotificacaoCliente, VexaStatus } from '../enums/notificacao';

/** What was sent to a client. Moments are texts by the establishment's clock. */
export interface RegistroRelatorioNotificacao {
  id: string;
  data: string;
  tipo: TipoNotificacaoCliente;
  titulo?: string | null;
  conteudo?: string | null;
  cliente?: { nome?: string | null; telefone?: string | null };
  /** The booking or order that it is about. */
  info?: { id?: string | null } | null;
  // In the app
  dataVisualizacao?: string | null;
  // By WhatsApp
  status?: VexaStatus | null;
  dataStatus?: string | null;
  respostas?: string[];
}
