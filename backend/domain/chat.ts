import { isDeepStrictEqual } from 'node:util';
import { ehDoEstabelecimento, naoLidas } from '../../src/app/clients/conversa.rules';
import { TipoNotificacao } from '../../src/app/core/enums/notificacao';
import { PermissoesProfissional } from '../../src/app/core/enums/profissional';
import type { PermissaoUsuario } from '../../src/app/core/identity/permissao-usuario.model';
import { ehDaEquipe } from '../../src/app/core/identity/permissoes.rules';
import { idOf } from '../documents/path';
import type { Change, Data, Documents, Write } from '../types';
import { documentId, ErroNegocio, type Call, type ServerFunction } from './call';
import { MINUTE } from './clock';
import { markSeen, notify, type Notice, staffOfAgendas, unseen } from './notifications';
import { on } from './on';
import { firstFile } from './people';
import * as read from './reading';
import { callerProfile } from './rights';

/** The chat: who has read what, the counts that lists show of it, and who hears of a new message. */
export const functions: Record<string, ServerFunction> = { setarVisualizacaoMensagens };

const E = '/estabelecimentos/{e}';

export const triggers = [
  on(`${E}/clientes/{client}/mensagens`, ({ e, client }, changes, db) => [
    // The list of conversations is one of files.
    ...(changes.some(({ before, after }) => !before && readMessage(after).usuario === client)
      ? firstFile(e, client, db)
      : []),
    ...summary(e, client, db),
    ...counts(e, client, changes, db),
    ...changes.flatMap(({ before, after }) => (before ? [] : tell(e, client, after, db))),
  ]),
  // Whoever saves a client's file may bring back what it showed before.
  on(`${E}/clientes`, ({ e }, changes, db) =>
    changes.flatMap(({ path, before, after }) =>
      after && SUMMARY.some((field) => !before || !isDeepStrictEqual(before[field], after[field]))
        ? summary(e, idOf(path), db)
        : [],
    ),
  ),
];

const SUMMARY = ['dataUltimaMensagem', 'ultimaMensagem', 'mensagensNovasParaEstabelecimento'];

const readMessage = read.record({
  usuario: read.text,
  mensagem: read.text,
  dataCadastro: read.date,
  dataVisualizacao: read.date,
  ref: read.record({ tipo: read.text, id: read.id }),
});

const conversation = (e: string, client: string) =>
  `/estabelecimentos/${e}/clientes/${client}/mensagens`;

const messagesOf = (e: string, client: string, db: Documents) =>
  read
    .all(db, conversation(e, client), readMessage)
    .map((message) => ({ ...message, usuario: message.usuario ?? '' }));

const sentAt = ({ dataCadastro }: { dataCadastro?: Date }): number => dataCadastro?.getTime() ?? 0;

/** What the list of conversations shows; nothing before the first message. */
function summary(e: string, client: string, db: Documents): Write[] {
  const file = `/estabelecimentos/${e}/clientes/${client}`;
  if (!db.get(file)) return [];
  const messages = messagesOf(e, client, db);
  const latest = messages.reduce<(typeof messages)[number] | undefined>(
    (newest, message) => (newest && sentAt(newest) > sentAt(message) ? newest : message),
    undefined,
  );
  const value = {
    dataUltimaMensagem: latest?.dataCadastro,
    ultimaMensagem: latest?.mensagem,
    mensagensNovasParaEstabelecimento: latest && naoLidas(messages, client, true).length > 0,
  };
  return [{ update: file, value }];
}

/** On the bookings and orders that the messages are about. */
function counts(e: string, client: string, changes: Change[], db: Documents): Write[] {
  const about = new Map(
    changes.flatMap(({ before, after }) => {
      const { ref } = readMessage(after ?? before);
      const path = recordOf(e, client, ref, db);
      return path ? [[path, ref!.id!]] : [];
    }),
  );
  if (!about.size) return [];
  const messages = messagesOf(e, client, db);
  return [...about].map(([path, id]) => {
    const own = messages.filter(({ ref }) => ref?.id === id);
    const mensagens = {
      novasParaEstabelecimento: naoLidas(own, client, true).length,
      novasParaCliente: naoLidas(own, client, false).length,
    };
    return { update: path, value: { mensagens } };
  });
}

type Reference = ReturnType<typeof readMessage>['ref'];

const REFERENCES = new Map([
  ['agendamento', { collection: 'agendamentos', owner: 'usuario' }],
  ['pedido', { collection: 'restaurante/pedidos/realizados', owner: 'cliente' }],
]);

/** The client's own booking or order: the reference comes from whoever wrote the message. */
function recordOf(e: string, client: string, ref: Reference, db: Documents): string | null {
  const kind = REFERENCES.get(ref?.tipo ?? '');
  if (!kind || !ref?.id) return null;
  const path = `/estabelecimentos/${e}/${kind.collection}/${ref.id}`;
  return db.get(path)?.[kind.owner] === client ? path : null;
}

/** For so long after the server received it. */
const NEWS = MINUTE;

function tell(e: string, client: string, stored: Data | null, db: Documents): Write[] {
  const message = readMessage(stored);
  const { usuario = '', mensagem = '', dataCadastro, ref } = message;
  // One that was moved or restored is no news.
  if (!stored || Date.now() - Number(dataCadastro) > NEWS) return [];
  const name = (path: string) => read.named(db.get(path)).nome ?? '';
  const notification = (titulo: string) => ({
    tipo: TipoNotificacao.NovaMensagemCliente,
    titulo,
    conteudo: mensagem,
    estabelecimento: e,
    info: { cliente: client, ref: ref ?? null },
  });
  if (ehDoEstabelecimento({ usuario }, client)) {
    // A file that the staff made is nobody's account.
    const hasAccount = db.get(`/usuarios/${client}`) !== null;
    return hasAccount ? [notify(client, notification(name(`/estabelecimentos/${e}`)), db)] : [];
  }
  const from = notification(
    name(`/estabelecimentos/${e}/clientes/${client}`) || name(`/usuarios/${client}`),
  );
  return answering(e, client, ref, db).map((member) => notify(member, from, db));
}

/** Whoever looks after the chat, and of a booking those whose agendas it is on, else the administrators. */
function answering(e: string, client: string, ref: Reference, db: Documents): string[] {
  const path = recordOf(e, client, ref, db);
  const { agendas = [] } = readAgendas(path && db.get(path));
  const chatting = read
    .all(db, `/estabelecimentos/${e}/profissionais`, read.member)
    .filter(({ permissoes }) => permissoes?.includes(PermissoesProfissional.podeVisualizarChat));
  const concerned = staffOfAgendas(e, agendas, db).map(({ usuario }) => usuario);
  return [...new Set([...concerned, ...chatting.map(({ id }) => id)])];
}

const readAgendas = read.record({ agendas: read.listOf(read.id) });

/**
 * Either side marks what the other one wrote, with all that came before it: the chat shows the latest messages only, and
 * a long row of them would wait for ever. Platform administrators look in without leaving a trace.
 */
async function setarVisualizacaoMensagens(params: Data, call: Call): Promise<void> {
  const { db } = call;
  const e = documentId(params['estabelecimento']);
  const client = documentId(params['cliente']);
  const reader = callerProfile(call);
  const ofStaff = reader !== client;
  const roles = db.get<PermissaoUsuario>(`/permissoes/${reader}`);
  if (ofStaff && !ehDaEquipe(roles, e, { ignorarAdministradorGeral: true })) {
    throw new ErroNegocio('Você não possui permissão para fazer isso!');
  }
  const ids = Array.isArray(params['mensagens']) ? params['mensagens'].map(documentId) : [];
  const messages = messagesOf(e, client, db);
  const latest = Math.max(...messages.filter(({ id }) => ids.includes(id)).map(sentAt));
  const value = { dataVisualizacao: new Date() };
  const marked = naoLidas(messages, client, ofStaff)
    .filter((message) => sentAt(message) <= latest)
    .map(({ id }) => ({ update: `${conversation(e, client)}/${id}`, value }));
  await db.commit([...marked, ...markSeen(announced(e, client, reader, db))]);
}

/** The reader's own notifications of this conversation: what was read needs no bell any more. */
const announced = (e: string, client: string, reader: string, db: Documents): Notice[] =>
  unseen(e, { usuario: reader }, db).filter(
    ([, { tipo, info }]) =>
      tipo === TipoNotificacao.NovaMensagemCliente && readInfo(info).cliente === client,
  );

const readInfo = read.record({ cliente: read.text });
