import { isDeepStrictEqual } from 'node:util';
import { centavos, reais, somarCentavos } from '../../../src/app/core/format/money';
import { SituacoesPagamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { compararPor } from '../../../src/app/core/utils/comparar';
import { idOf } from '../../documents/path';
import type { Change, Data, Documents, Write } from '../../types';
import { on } from '../on';
import * as read from '../reading';
import { booking, collectionOf, entry, isPending, type Entry } from './records';

/** What is settled, and what is left of packages: the records that pay each other decide it together. */
export const triggers = [
  on(
    [collectionOf('{e}', 'agendamento'), collectionOf('{e}', 'lancamento')],
    ({ e }, changes, db) => {
      const { bookings, entries } = concerned(e, changes, db);
      return [...bookingsSettled(e, bookings, db), ...entriesSettled(e, entries, db)];
    },
  ),
];

/** The money of a card comes on its day, and settles what it was taken for. */
export function settleDue(e: string, since: Date, now: Date, db: Documents): Write[] {
  const come = read.all(
    db,
    collectionOf(e, 'lancamento'),
    entry,
    ['dataSituacaoPagamento', '>', since],
    ['dataSituacaoPagamento', '<=', now],
  );
  return entriesSettled(e, new Set(withPaid(e, come, db).map(({ id }) => id)), db, now);
}

const storedEntries = (e: string, ids: Iterable<string>, db: Documents): Entry[] =>
  [...ids].flatMap((id) => {
    const data = db.get(`${collectionOf(e, 'lancamento')}/${id}`);
    return data ? { ...entry(data), id } : [];
  });

/** The entries and all that they pay in turn: what is left of one may be paid in instalments again. */
function withPaid(e: string, entries: Entry[], db: Documents): Entry[] {
  const found = new Map(entries.map((one) => [one.id, one]));
  for (const { lancamentos = [] } of found.values()) {
    const more = lancamentos.filter((id) => !found.has(id));
    for (const one of storedEntries(e, more, db)) found.set(one.id, one);
  }
  return [...found.values()];
}

/** The changed records, and those that they pay or are paid by, before and after. */
function concerned(e: string, changes: Change[], db: Documents) {
  const bookings = new Set<string>();
  const entries = new Set<string>();
  for (const { path, before, after } of changes) {
    const states = [before, after].filter((state) => state !== null);
    if (path.startsWith(collectionOf(e, 'agendamento'))) {
      bookings.add(idOf(path));
      for (const { pacote } of states.map(booking)) if (pacote) entries.add(pacote);
    } else {
      entries.add(idOf(path));
      for (const { agendamentos = [], lancamentos = [] } of states.map(entry)) {
        for (const id of agendamentos) bookings.add(id);
        for (const id of lancamentos) entries.add(id);
      }
    }
  }
  for (const { id, agendamentos = [] } of withPaid(e, storedEntries(e, entries, db), db)) {
    entries.add(id);
    for (const visit of agendamentos) bookings.add(visit);
  }
  return { bookings, entries };
}

/** Paid, and nothing of it is owed through an entry. */
function bookingsSettled(e: string, ids: Set<string>, db: Documents): Write[] {
  const collection = collectionOf(e, 'agendamento');
  const visits = [...ids].map((id) => ({ id, data: db.get(`${collection}/${id}`) }));
  const paid = visits.some(({ data }) => data && !isPending(booking(data)));
  const pending = paid ? withPaid(e, pendingEntries(e, db), db) : [];
  const owed = new Set(pending.flatMap(({ valores }) => Object.keys(valores ?? {})));
  return visits.flatMap(({ id, data }) => {
    const quitado = data && !isPending(booking(data)) && !owed.has(id);
    return data && data['quitado'] !== quitado
      ? [{ update: `${collection}/${id}`, value: { quitado } }]
      : [];
  });
}

const pendingEntries = (e: string, db: Documents): Entry[] =>
  read.all(db, collectionOf(e, 'lancamento'), entry, [
    'situacaoPagamento',
    '==',
    SituacoesPagamento.Pendente,
  ]);

function entriesSettled(e: string, ids: Set<string>, db: Documents, now = new Date()): Write[] {
  const collection = collectionOf(e, 'lancamento');
  return [...ids].flatMap((id) => {
    const data = db.get(`${collection}/${id}`);
    if (!data) return [];
    const one = { ...entry(data), id };
    const value: Data = { quitado: isSettled(e, one, db, now) };
    if (one.tipo === TipoLancamento.Pacote) Object.assign(value, packageBalance(e, one, data, db));
    const changed = Object.keys(value).some((name) => !isDeepStrictEqual(data[name], value[name]));
    return changed ? [{ update: `${collection}/${id}`, value }] : [];
  });
}

/**
 * Paid, and what other entries had to pay of it has come by now.
 *
 * @param paid what the entry pays itself: entries that pay each other are never settled
 */
function isSettled(e: string, one: Entry, db: Documents, now: Date, paid: string[] = []): boolean {
  const { id, valorPendente = 0 } = one;
  if (isPending(one) || paid.includes(id)) return false;
  if (valorPendente <= 0) return true;
  const paying = read
    .all(db, collectionOf(e, 'lancamento'), entry, ['lancamentos', 'array-contains', id])
    .filter(
      (other) =>
        (other.dataSituacaoPagamento ?? new Date(0)) <= now &&
        isSettled(e, other, db, now, [...paid, id]),
    );
  const come = somarCentavos(paying.map(({ valores }) => centavos(valores?.[id])));
  // Each share was rounded by itself when a payment that others shared was taken back.
  return centavos(valorPendente) <= come + paying.length;
}

/** A package is used up by the charged visits that name it. */
function packageBalance(e: string, { id, valor }: Entry, stored: Data, db: Documents): Data {
  const visits = read
    .all(db, collectionOf(e, 'agendamento'), booking, ['pacote', '==', id])
    .sort(compararPor('data', 'inicio'));
  const charged = visits.filter(({ cobrado }) => cobrado);
  const pacote = (stored['pacote'] ?? {}) as Data;
  const { sessoes } = pacote;
  const used = somarCentavos(charged.map((visit) => centavos(visit.valor)));
  return {
    agendamentos: visits.map((visit) => visit.id),
    pacote: {
      ...pacote,
      sessoesSaldo: typeof sessoes === 'number' ? sessoes - charged.length : null,
      valorSaldo: reais(centavos(valor) - used),
    },
  };
}
