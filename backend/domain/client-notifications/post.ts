import { preencherVariaveis } from '../../../src/app/admin/notifications/tipos-notificacao.rules';
import {
  MetodoNotificacao,
  TipoNotificacaoCliente,
  VexaStatus,
} from '../../../src/app/core/enums/notificacao';
import type { Data, Documents, Write } from '../../types';
import { DAY } from '../clock';
import { INBOX } from '../notifications';
import * as read from '../reading';
import { coversClient, goesByWhatsapp, type Kind, type Rule } from './rules';

/** What a rule has to say to somebody. */
export interface Message {
  rule: Rule;
  kind: Kind;
  /** What it is sent for: for each occasion it goes out once. Without one, it is news of this very moment. */
  occasion?: string;
  /** The client's file, or what the staff typed in of somebody without one. */
  client?: string;
  guest?: { nome?: string; telefone?: string };
  /** In place of the variables; asked only if it goes out. */
  values: () => Record<string, string>;
  /** Where a tap on it leads. */
  info?: Data;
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
export function toldSince({ rule, kind, client }: Message, since: Date, db: Documents): boolean {
  return db
    .entries(
      goesByWhatsapp(rule) ? WHATSAPP : INBOX,
      ['usuario', '==', client ?? ''],
      ['data', '>', since],
    )
    .some(([id]) => id.startsWith(idFor(rule, kind, '')));
}

const idFor = (rule: Rule, kind: Kind, occasion: string) =>
  `${rule.id}-${MEMBERS.get(kind.tipo)}-${occasion}`;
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
  { rule, kind, occasion, client, guest, values, info = {}, until }: Message,
  { e, estabelecimento, now, db }: { e: string; estabelecimento: string; now: Date; db: Documents },
): Letter | null {
  if (!coversClient(rule, client)) return null;
  const whatsapp = goesByWhatsapp(rule);
  const id = occasion === undefined ? db.newId() : idFor(rule, kind, occasion);
  if (db.get(`${whatsapp ? WHATSAPP : INBOX}/${id}`)) return null;

  const stored =
    client &&
    (db.get(`/estabelecimentos/${e}/clientes/${client}`) ?? db.get(`/usuarios/${client}`));
  const { nome = '', telefone, dataUltimoAcesso } = clientFile(stored || guest);
  if (whatsapp) {
    const usesApp = !!dataUltimoAcesso && now.getTime() - dataUltimoAcesso.getTime() < LATELY;
    if (!telefone || (rule.whatsapp?.somenteNaoCadastrados !== false && usesApp)) return null;
  } else if (!client || !db.get(`/usuarios/${client}`)) {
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
    usuario: client ?? null,
    estabelecimento: e,
    info,
    ...(until && { dataValidade: until }),
    ...(whatsapp && {
      telefone,
      nome,
      anexo: rule.anexo ?? null,
      respostas: [],
      contato: { nome: rule.whatsapp?.contato ?? null, telefone: rule.whatsapp?.telefone ?? null },
    }),
  };
  return { id, whatsapp, value };
}

/** Messages by WhatsApp need a credit. Those in the app use one up where there is one, and go out without. */
function deliver(e: string, letters: readonly Letter[], now: Date, db: Documents): Write[] {
  return [true, false].flatMap((whatsapp) => {
    const own = letters.filter((letter) => letter.whatsapp === whatsapp);
    const method = whatsapp ? MetodoNotificacao.Whatsapp : MetodoNotificacao.Aplicativo;
    const { paid, writes } = charge(e, method, own.length, db);
    const sent = own.map(({ id, value }, i): Write => {
      const status = i < paid ? VexaStatus.AguardandoEnvio : VexaStatus.SemSaldo;
      return {
        set: `${whatsapp ? WHATSAPP : INBOX}/${id}`,
        value: { ...value, data: now, ...(whatsapp && { status, dataStatus: now }) },
      };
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
