import type { TipoNotificacao } from '../../src/app/core/enums/notificacao';
import type { Data, Documents, Write } from '../types';

export interface Notification {
  tipo: TipoNotificacao;
  titulo: string;
  conteudo: string;
  estabelecimento: string;
  info: Data;
}

/** Puts a notification into a person's inbox. */
export function notify(usuario: string, notification: Notification, db: Documents): Write {
  const id = db.newId();
  return {
    set: `/notificacoes/metodos/aplicativo/${id}`,
    value: { id, ...notification, usuario, data: new Date() },
  };
}

/** Those who work on one of the agendas, each with the agenda; without any, the administrators. */
export function staffOfAgendas(
  e: string,
  agendas: string[],
  db: Documents,
): { usuario: string; agenda?: string }[] {
  const path = `/estabelecimentos/${e}`;
  const staff = db
    .list<{ usuario: string; agendas?: string[] | null }>(`${path}/profissionais`)
    .flatMap(({ usuario, agendas: own }) => {
      const agenda = agendas.find((id) => own?.includes(id));
      return agenda ? [{ usuario, agenda }] : [];
    });
  return staff.length ? staff : db.list<{ usuario: string }>(`${path}/administradores`);
}
