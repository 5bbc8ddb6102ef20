import { preencherVariaveis } from '../../../src/app/admin/notifications/tipos-notificacao.rules';
import {
  MetodoNotificacao,
  TipoNotificacaoCliente,
  VexaStatus,
} from '../../../src/app/core/enums/notificacao';
import type { Data, Documents, Write } from '../../types';
import { DAY } from '../clock';
import { INBOX, type Notice, unseen, withdraw } from '../notifications';
import * as read from '../reading';
import { type Person, personOf } from './about';
import { coversClient, goesByWhatsapp, type Kind, type Rule } from './rules';

/** What a rule has to say to somebody. */
export interface Message extends Person {
  rule: Rule;
  kind: Kind;
  /** What it is sent for: each person hears of an occasion once. Without one, it is news of this very moment. */
  occasion?: string;
  /** In place of the variables; asked only if it goes out. */
  values: () => Record<string, string>;
  /** The record that it is about, where a tap on it leads. */
  info?: { id: string };
  /** Afterwards it is of no use. */
  until?: Date;
}

/** Nothing leaves this server: what would go out by WhatsApp stands here, with its state of delivery. */
export const WHATSAPP = '/notificacoes/metodos/whatsapp';
const CREDITS = '/notificacoes/info/creditos';

const LATELY = 30 * DAY;

interface Letter {
  id: string;
  whatsapp: boolean;
  value: Data;
  /** It could not be paid for before. */
  failed: boolean;
  /** What it says anew. */
  replaces: Notice[];
}

/** Sends the messages, which must be of rules that may send now. */
export function post(e: string, messages: readonly Message[], now: Date, db: Documents): Write[] {
  if (!messages.length) return [];
  const estabelecimento = read.named(db.get(`/estabelecimentos/${e}`)).nome ?? '';
  const letters = messages.flatMap(
    (message) => write(message, { e, estabelecimento, now, db }) ?? [],
  );
  // Two bookings of a client may be one occasion.
  return deliver(e, [...new Map(letters.map((letter) => [letter.id, letter])).values()], now, db);
}

/** Whether the rule has told this client so, of whatever occasion, since that moment. */
export function toldSince(message: Message, since: Date, db: Documents): boolean {
  return db
    .entries(
      goesByWhatsapp(message.rule) ? WHATSAPP : INBOX,
      ['usuario', '==', personOf(message) ?? ''],
      ['data', '>', since],
    )
    .some(([id, sent]) => id.startsWith(beginning(message)) && !hasFailed(sent));
}

/** The records of whose time to come the rule has told somebody. */
export function toldAhead(by: Pick<Message, 'rule' | 'kind'>, now: Date, db: Documents) {
  const sent = db
    .entries(goesByWhatsapp(by.rule) ? WHATSAPP : INBOX, ['dataValidade', '>', now])
    .filter(([id, one]) => id.startsWith(beginning(by)) && !hasFailed(one));
  return new Set(sent.flatMap(([, { info }]) => read.id((info as Data)['id']) ?? []));
}

const hasFailed = ({ status }: Data): boolean => status === VexaStatus.SemSaldo;

/** Of the ids of all that a rule sends of a kind. */
const beginning = ({ rule, kind }: Pick<Message, 'rule' | 'kind'>) =>
  `${rule.id}-${MEMBERS.get(kind.tipo)}-`;
const MEMBERS = new Map<string, string>(
  Object.entries(TipoNotificacaoCliente).map(([member, tipo]) => [tipo, member]),
);

const clientFile = read.record({
  nome: read.text,
  telefone: read.text,
  dataUltimoAcesso: read.date,
});

/** Null for whom it is not meant, or doesn't reach, and when it was sent before. */
function write(
  message: Message,
  { e, estabelecimento, now, db }: { e: string; estabelecimento: string; now: Date; db: Documents },
): Letter | null {
  const { rule, kind, occasion, guest, values, info, until } = message;
  const person = personOf(message);
  if (!person || !coversClient(rule, person)) return null;
  const whatsapp = goesByWhatsapp(rule);
  const id = beginning(message) + (occasion === undefined ? db.newId() : `${occasion}-${person}`);
  const before = db.get(`${whatsapp ? WHATSAPP : INBOX}/${id}`);
  if (before && !hasFailed(before)) return null;

  const stored =
    db.get(`/estabelecimentos/${e}/clientes/${person}`) ?? db.get(`/usuarios/${person}`);
  const { nome = '', telefone, dataUltimoAcesso } = clientFile(stored ?? guest);
  if (whatsapp) {
    const usesApp = !!dataUltimoAcesso && now.getTime() - dataUltimoAcesso.getTime() < LATELY;
    if (!telefone || (rule.whatsapp?.somenteNaoCadastrados !== false && usesApp)) return null;
  } else if (!db.get(`/usuarios/${person}`)) {
    return null;
  }

  const variables = { ...values(), cliente: nome, estabelecimento };
  const [titulo, conteudo] = [kind.titulo, kind.conteudo].map((text) =>
    preencherVariaveis(text, variables),
  );
  if (!titulo && !conteudo) return null;
  const value = {
    id,
    tipo: kind.tipo,
    titulo,
    conteudo,
    usuario: person,
    estabelecimento: e,
    info: info ?? {},
    ...(until && { dataValidade: until }),
    ...(whatsapp && {
      telefone,
      nome,
      anexo: rule.anexo ?? null,
      respostas: [],
      contato: { nome: rule.whatsapp?.contato ?? null, telefone: rule.whatsapp?.telefone ?? null },
    }),
  };
  const replaces =
    whatsapp || !info
      ? []
      : unseen(e, info, db).filter(
          ([other, { usuario }]) => usuario === person && other.startsWith(beginning(message)),
        );
  return { id, whatsapp, value, failed: !!before, replaces };
}

/** Messages by WhatsApp need a credit. Those in the app use one up where there is one, and go out without. */
function deliver(e: string, letters: readonly Letter[], now: Date, db: Documents): Write[] {
  return [true, false].flatMap((whatsapp) => {
    const own = letters.filter((letter) => letter.whatsapp === whatsapp);
    const method = whatsapp ? MetodoNotificacao.Whatsapp : MetodoNotificacao.Aplicativo;
    const { paid, writes } = charge(e, method, own.length, db);
    const sent = own.flatMap(({ id, value, failed, replaces }, i): Write[] => {
      if (failed && i >= paid) return [];
      const status = i < paid ? VexaStatus.AguardandoEnvio : VexaStatus.SemSaldo;
      return [
        ...withdraw(replaces),
        {
          set: `${whatsapp ? WHATSAPP : INBOX}/${id}`,
          value: { ...value, data: now, ...(whatsapp && { status, dataStatus: now }) },
        },
      ];
    });
    return [...sent, ...writes];
  });
}

const credit = read.record({ metodo: read.text, dataCadastro: read.date, saldo: read.number(0) });

/** Uses up the oldest credits first. */
function charge(e: string, method: MetodoNotificacao, count: number, db: Documents) {
  let paid = 0;
  const writes: Write[] = [];
  if (!count) return { paid, writes };
  const credits = read
    .all(db, CREDITS, credit, ['estabelecimento', '==', e], ['ativo', '==', true])
    .filter(({ metodo }) => metodo === method)
    .sort((a, b) => Number(a.dataCadastro ?? 0) - Number(b.dataCadastro ?? 0));
  for (const { id, saldo = 0 } of credits) {
    const used = Math.min(Math.floor(saldo), count - paid);
    if (!used) continue;
    paid += used;
    writes.push({ update: `${CREDITS}/${id}`, value: { saldo: saldo - used } });
  }
  return { paid, writes };
}
