import { isDeepStrictEqual } from 'node:util';
import { centavos, reais, somarCentavos } from '../../../src/app/core/format/money';
import { TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { compararPor } from '../../../src/app/core/utils/comparar';
import { idOf } from '../../documents/path';
import type { Change, Condition, Data, Documents, Write } from '../../types';
import { on } from '../on';
import * as read from '../reading';
import { booking, collectionOf, entry, isPending, type Entry } from './records';

/** What is settled, and what is left of packages: the records that pay each other decide it together. */
export const triggers = [
  on(
    [collectionOf('{e}', 'agendamento'), collectionOf('{e}', 'lancamento')],
    ({ e }, changes, db) => {
      const { bookings, entries } = concerned(e, changes, db);
      return [
        ...withoutPackage(e, changes, db),
        ...bookingsSettled(e, bookings, db),
        ...entriesSettled(e, entries, db),
      ];
    },
  ),
];

/** The visits of a package that was deleted have none. */
function withoutPackage(e: string, changes: Change[], db: Documents): Write[] {
  const collection = collectionOf(e, 'agendamento');
  const gone = changes.filter(
    ({ before, after }) => !after && entry(before).tipo === TipoLancamento.Pacote,
  );
  return gone.flatMap(({ path }) =>
    db
      .entries(collection, ['pacote', '==', idOf(path)])
      .map(([id]) => ({ update: `${collection}/${id}`, value: { pacote: null } })),
  );
}

/**
 * The money of a card comes on its day, and settles what it was taken for.
 *
 * @param since when it was last looked at; null for never, then at all that is not settled
 */
export function settleDue(e: string, since: Date | null, now: Date, db: Documents): Write[] {
  const ofEntries = (...conditions: Condition[]) =>
    read.all(db, collectionOf(e, 'lancamento'), entry, ...conditions);
  const concerned = since
    ? withPaid(
        e,
        ofEntries(['dataSituacaoPagamento', '>', since], ['dataSituacaoPagamento', '<=', now]),
        db,
      )
    : ofEntries(['quitado', '==', false]);
  return entriesSettled(e, new Set(concerned.map(({ id }) => id)), db, now);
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
  const visits = [...ids].flatMap((id) => {
    const data = db.get(`${collection}/${id}`);
    return data ? { id, quitado: data['quitado'], paid: !isPending(booking(data)) } : [];
  });
  const paid = visits.filter((visit) => visit.paid).map(({ id }) => id);
  const owed = owedOf(payersOf(e, paid, db));
  return visits
    .map(({ id, quitado, paid }) => ({ id, before: quitado, quitado: paid && !owed.has(id) }))
    .filter(({ before, quitado }) => before !== quitado)
    .map(({ id, quitado }) => ({ update: `${collection}/${id}`, value: { quitado } }));
}

/** The entries that pay these visits, and those that pay them in turn. */
export function payersOf(e: string, visits: string[], db: Documents): Map<string, Entry> {
  const found = new Map<string, Entry>();
  let paid = visits;
  for (let field = 'agendamentos'; paid.length; field = 'lancamentos') {
    const payers = read
      .all(db, collectionOf(e, 'lancamento'), entry, [field, 'array-contains-any', paid])
      .filter(({ id }) => !found.has(id));
    for (const one of payers) found.set(one.id, one);
    paid = payers.map(({ id }) => id);
  }
  return found;
}

/** What pending entries are to pay, themselves or through others. */
function owedOf(payers: Map<string, Entry>): Set<string> {
  const owed = new Set<string>();
  const pending = new Set([...payers.values()].filter(isPending));
  for (const { valor, valores = {} } of pending) {
    for (const [id, share] of Object.entries(valores)) {
      // Left at nothing, it stands for a debt that was waived.
      if (valor === 0 || !share) continue;
      owed.add(id);
      const paid = payers.get(id);
      if (paid) pending.add(paid);
    }
  }
  return owed;
}

function entriesSettled(e: string, ids: Set<string>, db: Documents, now = new Date()): Write[] {
  const collection = collectionOf(e, 'lancamento');
  const known = new Map<string, boolean>();
  return [...ids].flatMap((id) => {
    const data = db.get(`${collection}/${id}`);
    if (!data) return [];
    const one = { ...entry(data), id };
    const value: Data = { quitado: isSettled(e, one, db, now, known) };
    if (one.tipo === TipoLancamento.Pacote) Object.assign(value, packageBalance(e, one, data, db));
    const changed = Object.keys(value).some((name) => !isDeepStrictEqual(data[name], value[name]));
    return changed ? [{ update: `${collection}/${id}`, value }] : [];
  });
}

/**
 * Paid, and what other entries had to pay of it has come by now.
 *
 * @param known what was found out for others before: each is looked at once, however many ways lead to it
 */
function isSettled(
  e: string,
  one: Entry,
  db: Documents,
  now: Date,
  known: Map<string, boolean>,
): boolean {
  const before = known.get(one.id);
  if (before !== undefined) return before;
  // Entries that pay each other are never settled.
  known.set(one.id, false);
  const settled = !isPending(one) && restHasCome(e, one, db, now, known);
  known.set(one.id, settled);
  return settled;
}

function restHasCome(
  e: string,
  { id, valorPendente = 0 }: Entry,
  db: Documents,
  now: Date,
  known: Map<string, boolean>,
): boolean {
  if (valorPendente <= 0) return true;
  const paying = read
    .all(db, collectionOf(e, 'lancamento'), entry, ['lancamentos', 'array-contains', id])
    .filter(
      (other) =>
        (other.dataSituacaoPagamento ?? new Date(0)) <= now && isSettled(e, other, db, now, known),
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
