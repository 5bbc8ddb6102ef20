import {
  MetodoNotificacao,
  TipoNotificacaoCliente,
  type TipoNotificacao,
} from '../../src/app/core/enums/notificacao';
import { PermissoesProfissional } from '../../src/app/core/enums/profissional';
import { pode } from '../../src/app/core/identity/equipe.rules';
import type { Data, Documents, Write } from '../types';
import type { Route } from '../wire/rest';
import { documentId } from './call';
import { addDays, clockOf } from './clock';
import { on } from './on';
import { Pace } from './pace';
import * as read from './reading';
import { checkPermission, staffMember } from './rights';

export interface Notification {
  tipo: TipoNotificacao;
  titulo: string;
  conteudo: string;
  estabelecimento: string;
  info: Data;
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

/** What the report tells of the delivery, besides the message. */
const SENT_BY = new Map<
  string,
  { collection: string; delivery: (sent: Data, read: (moment: unknown) => string | null) => Data }
>([
  [
    MetodoNotificacao.Aplicativo,
    {
      collection: INBOX,
      delivery: ({ dataVisualizacao }, read) => ({ dataVisualizacao: read(dataVisualizacao) }),
    },
  ],
  [
    MetodoNotificacao.Whatsapp,
    {
      collection: '/notificacoes/metodos/whatsapp',
      delivery: ({ status, dataStatus, respostas }, read) => ({
        status,
        dataStatus: read(dataStatus),
        respostas: respostas ?? [],
      }),
    },
  ],
]);

const FOR_CLIENTS: string[] = Object.values(TipoNotificacaoCliente);

/** How far back the report goes. */
const DAYS = 90;

export const routes: Route[] = [
  {
    // What an establishment has sent to its clients lately.
    method: 'POST',
    path: '/n/relatorio/:token',
    async answer({ body, db, session }) {
      const e = documentId(body['e']);
      const permission = PermissoesProfissional.notificacoesPodeVisualizarRelatorio;
      checkPermission(e, permission, { db, session });
      const seesPhones = pode(
        staffMember(e, { db, session }),
        PermissoesProfissional.clientesPodeVisualizarTelefone,
      );
      const method = SENT_BY.get(String(body['metodo']));
      if (!method) return [];

      const path = `/estabelecimentos/${e}`;
      const clock = clockOf(db.get(path));
      const time = (moment: unknown) => clock.time(read.date(moment));
      const since = clock.moment(addDays(clock.today, -DAYS), '00:00');
      const found = db
        .list<Data>(method.collection, ['estabelecimento', '==', e], ['data', '>=', since])
        .filter(({ tipo }) => FOR_CLIENTS.includes(String(tipo)))
        .sort((a, b) => Number(b['data']) - Number(a['data']));
      const rows: Data[] = [];
      await new Pace().each(found, (sent) => {
        const { id, data, tipo, titulo, conteudo, usuario, info } = sent;
        const client = db.get(`${path}/clientes/${usuario}`) ?? db.get(`/usuarios/${usuario}`);
        rows.push({
          id,
          tipo,
          titulo,
          conteudo,
          info,
          data: time(data),
          ...method.delivery(sent, time),
          cliente: {
            nome: client?.['nome'] ?? sent['nome'] ?? null,
            telefone: (seesPhones && (client?.['telefone'] ?? sent['telefone'])) || null,
          },
        });
      });
      return rows;
    },
  },
];

/** Puts a notification into a person's inbox. */
export function notify(usuario: string, notification: Notification, db: Documents): Write {
  const id = db.newId();
  return {
    set: `${INBOX}/${id}`,
    value: { id, ...notification, usuario, data: new Date() },
  };
}

/** What one of the staff has decided about a record, nobody else of those told has to look at. */
export const noticesSeen = (
  e: string,
  id: string,
  tipo: TipoNotificacao,
  db: Documents,
  concerns: (info: Data) => boolean = () => true,
): Write[] =>
  db
    .entries<Notification & Data>(INBOX, ['info.id', '==', id], ['estabelecimento', '==', e])
    .filter(([, one]) => one.tipo === tipo && !one['dataVisualizacao'] && concerns(one.info))
    .map(([notice]) => ({
      update: `${INBOX}/${notice}`,
      value: { dataVisualizacao: new Date() },
    }));

/** Who has left the staff is told no more of its clients: what he has not seen yet goes, but for what he got as a client. */
export function withdrawStaffNotices(e: string, usuario: string, db: Documents): Write[] {
  return db
    .entries(INBOX, ['usuario', '==', usuario], ['estabelecimento', '==', e])
    .filter(([, { tipo, info, dataVisualizacao }]) => {
      const asClient =
        FOR_CLIENTS.includes(String(tipo)) || (info as Data | undefined)?.['cliente'] === usuario;
      return !dataVisualizacao && !asClient;
    })
    .map(([id]) => ({ delete: `${INBOX}/${id}` }));
}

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
