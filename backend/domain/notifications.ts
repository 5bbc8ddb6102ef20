import { TipoNotificacaoCliente, type TipoNotificacao } from '../../src/app/core/enums/notificacao';
import type { Data, Documents, Write } from '../types';
import { on } from './on';
import * as read from './reading';

export interface Notification {
  tipo: TipoNotificacao;
  titulo: string;
  conteudo: string;
  estabelecimento: string;
  info: Data;
  /** Afterwards it is no news. Of a visit's reminders and questions: its start. */
  dataValidade?: Date;
}

/** The next user of a phone must not get the pushes of the one before. */
export const triggers = [
  on('/notificacoes/info/tokens', (_, changes, db) =>
    changes.flatMap(({ after }) => {
      if (!after?.['token']) return [];
      return db
        .entries('/notificacoes/info/tokens', ['token', '==', after['token']])
        .filter(([, { usuario }]) => usuario !== after['usuario'])
        .map(([id]) => ({ delete: `/notificacoes/info/tokens/${id}` }));
    }),
  ),
];

export const INBOX = '/notificacoes/metodos/aplicativo';

const FOR_CLIENTS: readonly string[] = Object.values(TipoNotificacaoCliente);

/** Of what establishments send to their clients; other kinds are for the staff, or for both sides of a chat. */
export const isForClient = (tipo: unknown): boolean => FOR_CLIENTS.includes(String(tipo));

/** Puts a notification into a person's inbox. */
export function notify(usuario: string, notification: Notification, db: Documents): Write {
  const id = db.newId();
  return {
    set: `${INBOX}/${id}`,
    value: { id, ...notification, usuario, data: new Date() },
  };
}

/** A notice with its id in the inbox. */
export type Notice = [id: string, Notification & Data];

/** What nobody has seen yet of what this establishment has said about a record, or to a person. */
export const unseen = (
  e: string,
  about: { id: string } | { usuario: string },
  db: Documents,
): Notice[] =>
  db
    .entries<Notification & Data>(
      INBOX,
      'id' in about ? ['info.id', '==', about.id] : ['usuario', '==', about.usuario],
      ['estabelecimento', '==', e],
    )
    .filter(([, { usuario, dataVisualizacao }]) => usuario && !dataVisualizacao);

export const markSeen = (notices: readonly Notice[]): Write[] =>
  notices.map(([id]) => ({
    update: `${INBOX}/${id}`,
    value: { dataVisualizacao: new Date() },
  }));

/**
 * Takes notices out of their inbox. What an establishment has sent to its clients, and may have paid for, stays in its
 * report.
 */
export const withdraw = (notices: readonly Notice[]): Write[] =>
  notices.flatMap(([id, notice]): Write[] => {
    const { tipo, usuario, data } = notice;
    const kept = `${id}-${Number(data)}`;
    return [
      { delete: `${INBOX}/${id}` },
      ...(isForClient(tipo)
        ? [
            {
              set: `${INBOX}/${kept}`,
              value: { ...notice, id: kept, usuario: null, cliente: usuario },
            },
          ]
        : []),
    ];
  });

/** What one of the staff has decided about a record, nobody else of those told has to look at. */
export const noticesSeen = (
  e: string,
  id: string,
  tipo: TipoNotificacao,
  db: Documents,
  concerns: (info: Data) => boolean = () => true,
): Write[] =>
  markSeen(unseen(e, { id }, db).filter(([, one]) => one.tipo === tipo && concerns(one.info)));

/** Who has left the staff is told no more of its clients: what he has not seen yet goes, but for what he got as a client. */
export const withdrawStaffNotices = (e: string, usuario: string, db: Documents): Write[] =>
  withdraw(
    unseen(e, { usuario }, db).filter(
      ([, { tipo, info }]) =>
        !isForClient(tipo) && (info as Data | undefined)?.['cliente'] !== usuario,
    ),
  );

/** Those who work on one of the agendas, each with the agenda; without any, the administrators. */
export function staffOfAgendas(
  e: string,
  agendas: string[],
  db: Documents,
): { usuario: string; agenda?: string }[] {
  const path = `/estabelecimentos/${e}`;
  const staff = read
    .all(db, `${path}/profissionais`, read.member)
    .flatMap(({ id, agendas: own }) => {
      const agenda = agendas.find((one) => own?.includes(one));
      return agenda ? [{ usuario: id, agenda }] : [];
    });
  return staff.length ? staff : db.ids(`${path}/administradores`).map((usuario) => ({ usuario }));
}
