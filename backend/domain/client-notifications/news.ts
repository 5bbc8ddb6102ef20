/*
 * Changes of stored records become withdrawals of outdated notices and, for bookings and finished
 * orders, new messages to the client. While a rule is open, the trigger builds them at once;
 * outside its hours, what the client knew is kept under WAITING, one entry for each rule and
 * record. sendDue calls release before it looks for anything else, and release compares such an
 * entry with the record as it is by then. Both ways use the same news functions, so several
 * changes overnight become one message, and a change that was undone becomes none.
 */
import { TipoNotificacaoCliente } from '../../../src/app/core/enums/notificacao';
import { clienteEsperado } from '../../../src/app/scheduling/cancelamento.rules';
import type { Agendamento } from '../../../src/app/scheduling/agendamento.model';
import { idOf } from '../../documents/path';
import type { Change, Data, Documents, Write } from '../../types';
import { clockOf } from '../clock';
import { type Notice, withdraw } from '../notifications';
import { on } from '../on';
import * as read from '../reading';
import {
  aboutBooking,
  aboutOrder,
  booking,
  ofBooking,
  ofOrder,
  order,
  personOf,
  when,
} from './about';
import { outdated, SOURCES } from './outdated';
import { type Message, post } from './post';
import { coversBooking, isOpen, type Kind, type Rule, rulesOf } from './rules';

/** Clients are told when a booking or an order of theirs has changed. */

interface Changed {
  path: string;
  /** What the client knows of it; maybe only the fields that he is told of. */
  before: Data;
  after: Data;
}
type News = (e: string, change: Changed, rule: Rule, now: Date, db: Documents) => Message[];

/**
 * One change can give both a situation and a new time, if the client is still expected. Whether
 * the rule covers the booking is asked of the new state, since the old one may hold no more than
 * situacao, data and inicio; nothing else may be read from it.
 */
const bookingNews: News = (e, { path, before, after }, rule, now, db) => {
  const [old, one] = [before, after].map((stored) => ({ ...booking(stored), id: idOf(path) }));
  if (!coversBooking(rule, one)) return [];
  const about = aboutBooking(e, one, db);
  const start = clockOf(db.get(`/estabelecimentos/${e}`)).moment(one.data, one.inicio);
  const expected = clienteEsperado(one as Pick<Agendamento, 'situacao'>);
  // A booking moved from 10:00 to 14:00 is no news at 15:00, nor for a client who need not come.
  // Without a start that the clock can work out, no new time is told.
  const moved = when(old) !== when(one) && expected && !!start && start > now;
  return [
    ...(old.situacao === one.situacao
      ? []
      : kindsOf(rule, TipoNotificacaoCliente.SituacaoAgendamento)
          .filter((kind) => kind.situacoes?.includes(one.situacao ?? ''))
          .map((kind) => ({
            ...about,
            rule,
            kind,
            // Who need not come any more was never told of another time.
            values: () => ({ ...about.values(), horario: when(expected ? one : old) }),
          }))),
    ...(moved
      ? kindsOf(rule, TipoNotificacaoCliente.HorarioAgendamento).map((kind) => ({
          ...about,
          rule,
          kind,
          until: start,
          values: () => ({
            ...about.values(),
            horarioAnterior: when(old),
            horarioNovo: when(one),
          }),
        }))
      : []),
  ];
};

const orderNews: News = (e, { path, before, after }, rule, now, db) => {
  const one = { ...order(after), id: idOf(path) };
  // An order has only its situation to tell. For release this is also where a change that was
  // taken back ends without a message.
  if (order(before).situacao === one.situacao) return [];
  const clock = clockOf(db.get(`/estabelecimentos/${e}`), now);
  return kindsOf(rule, TipoNotificacaoCliente.SituacaoPedido)
    .filter((kind) => kind.situacoes?.includes(one.situacao ?? ''))
    .map((kind) => ({ ...aboutOrder(one, clock), rule, kind }));
};

/**
 * A rule may hold several kinds of one tipo, for instance with a text for each situation, so all
 * of them are returned.
 */
const kindsOf = ({ tipos = [] }: Rule, tipo: TipoNotificacaoCliente): Kind[] =>
  tipos.filter((kind) => kind.tipo === tipo);

/** The records by their collection, with the fields that clients are told of. */
const NEWS: Record<string, Source> = {
  agendamentos: {
    fields: ['situacao', 'data', 'inicio'],
    person: (stored) => personOf(ofBooking(booking(stored))) ?? null,
    kinds: [TipoNotificacaoCliente.SituacaoAgendamento, TipoNotificacaoCliente.HorarioAgendamento],
    news: bookingNews,
  },
  'restaurante/pedidos/realizados': {
    fields: ['situacao'],
    person: (stored) => personOf(ofOrder(order(stored))) ?? null,
    kinds: [TipoNotificacaoCliente.SituacaoPedido],
    news: orderNews,
  },
};

/**
 * A change outside `fields` is not noticed, and nothing else is kept while a rule is closed.
 * Whatever a news function reads from the earlier state must therefore be listed there.
 */
interface Source {
  fields: string[];
  /**
   * Nobody is null and not undefined, because the result is compared strictly with a stored
   * usuario that falls back to null.
   */
  person: (stored: Data) => string | null;
  kinds: TipoNotificacaoCliente[];
  news: News;
}

export const triggers = SOURCES.map((source) =>
  on(`/estabelecimentos/{e}/${source}`, ({ e }, changes, db) => {
    // This comes before the news because tell learns from it which situations were withdrawn.
    // Sources without an entry in NEWS only withdraw.
    const gone = outdated(e, source, changes, db);
    const news = Object.hasOwn(NEWS, source) ? tell(e, source, changes, gone, db) : [];
    return [...withdraw(gone), ...news];
  }),
);

/** Changes that a rule may not tell of before its hours begin: what the client knew of the record until then. */
export const WAITING = '/notificacoes/info/pendentes';

/**
 * An entry that cannot be read gives nothing: tell then goes by the present change, and release
 * deletes it without a message.
 */
const waiting = read.whole(
  { regra: read.id, origem: read.text, registro: read.id, antes: read.anything },
  { usuario: read.id },
);

function tell(
  e: string,
  source: string,
  changes: Change[],
  gone: readonly Notice[],
  db: Documents,
): Write[] {
  const { fields, person, kinds, news } = NEWS[source];
  // Records that were just created or deleted have one side missing and are no news here.
  const changed = changes.filter(
    (change): change is Changed =>
      !!change.before &&
      !!change.after &&
      fields.some((field) => change.before![field] !== change.after![field]),
  );
  const rules = changed.length
    ? rulesOf(e, db).filter((rule) => kinds.some((kind) => kindsOf(rule, kind).length))
    : [];
  if (!rules.length) return [];
  const now = new Date();
  const time = clockOf(db.get(`/estabelecimentos/${e}`), now).read(now, 'HH:mm');
  const messages: Message[] = [];
  const writes: Write[] = [];
  for (const { path, before: stored, after } of changed) {
    const registro = idOf(path);
    const usuario = person(after);
    // Whoever is given it never knew of another time.
    const known = person(stored) === usuario ? stored : { ...after, situacao: stored['situacao'] };
    // The situation is told again where nobody has read it with the time that it had.
    const untold = gone.some(
      ([, { tipo, info }]) =>
        tipo === TipoNotificacaoCliente.SituacaoAgendamento && info['id'] === registro,
    );
    // Without a situation the earlier state differs from any present one. A confirmed booking
    // moved from 10:00 to 14:00, whose confirmation was withdrawn, is thus announced as confirmed
    // once more, now with 14:00.
    const before = untold ? { ...known, situacao: null } : known;
    for (const rule of rules) {
      const place = `${WAITING}/${rule.id}-${registro}`;
      const kept = waiting(db.get(place));
      // The oldest state known to the same person wins. Moved at 23:00 from 10:00 to 11:00 and at
      // 23:30 to 12:00, the booking is told as a move from 10:00 to 12:00. If it now belongs to
      // somebody else, the entry is written over or, with the rule open, deleted.
      const earlier = kept && (kept.usuario ?? null) === usuario ? (kept.antes as Data) : null;
      if (isOpen(rule, time)) {
        messages.push(...news(e, { path, before: earlier ?? before, after }, rule, now, db));
        if (kept) writes.push({ delete: place });
      } else if (!earlier) {
        // Missing fields are stored as null, so the entry has the same shape for each record of a
        // source.
        const antes = Object.fromEntries(fields.map((field) => [field, before[field] ?? null]));
        const value = { regra: rule.id, origem: source, registro, usuario, antes };
        writes.push({ set: place, value: { estabelecimento: e, ...value } });
      }
    }
  }
  return [...writes, ...post(e, messages, now, db)];
}

/** Tells what has become of the changes that had to wait, by the rules whose hours have begun. */
export function release(e: string, now: Date, db: Documents): Write[] {
  const kept = db.entries(WAITING, ['estabelecimento', '==', e]);
  if (!kept.length) return [];
  const time = clockOf(db.get(`/estabelecimentos/${e}`), now).read(now, 'HH:mm');
  const rules = new Map(rulesOf(e, db).map((rule) => [rule.id, rule]));
  // Entries whose rule is still closed stay. Those whose rule is gone are taken along, so that
  // they are deleted instead of waiting for ever.
  const due = kept.flatMap(([id, stored]) => {
    const found = waiting(stored);
    const rule = found && rules.get(found.regra);
    return rule && !isOpen(rule, time) ? [] : [{ id, found, rule }];
  });
  const messages = due.flatMap(({ found, rule }) => {
    const source = found && NEWS[found.origem];
    if (!rule || !source) return [];
    const path = `/estabelecimentos/${e}/${found.origem}/${found.registro}`;
    // The record is read as it is now, not as it was when the entry was made; this is what turns
    // several changes into one.
    const after = db.get(path);
    // It was deleted, or is somebody else's by now.
    if (!after || source.person(after) !== (found.usuario ?? null)) return [];
    return source.news(e, { path, before: found.antes as Data, after }, rule, now, db);
  });
  // An entry goes whether or not it led to a message. Deletion and message are returned together
  // for one commit, so the next call does not tell it again.
  return [...due.map(({ id }) => ({ delete: `${WAITING}/${id}` })), ...post(e, messages, now, db)];
}
