import type { Timestamp } from 'firebase/firestore';
import type { Observable } from 'rxjs';
import type { StatusMensagem } from '../core/enums/cliente';
import type { Opcao } from '../core/utils/opcao.model';

/** One line of the chat between an establishment and a client, in a collection below the client's file. */
export interface Mensagem {
  id: string;
  /** Profile of the sender. */
  usuario: string;
  /** Written by the staff, as the sender's app saw it; the rules go by `usuario`. */
  estabelecimento: boolean;
  mensagem: string;
  /** What the conversation was opened from. */
  ref?: ReferenciaMensagem | null;
  /** When the server received it; until then the device's estimate. */
  dataCadastro?: Timestamp;
  /** When the other side read it; only the server writes it. */
  dataVisualizacao?: Timestamp | null;
}

export interface ReferenciaMensagem {
  tipo: 'pedido' | 'agendamento';
  id: string;
}

/** A message as the chat shows it. */
export type MensagemChat = Mensagem & {
  status: StatusMensagem;
  /** The sender with name and picture. */
  usuario$: Observable<Opcao | null>;
};
