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
      const { bookings, entries } = concerned(e, changes);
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
  return entriesSettled(e, new Set(come.flatMap(({ lancamentos = [] }) => lancamentos)), db, now);
}

/** The changed records, and those that they pay or are paid by, before and after. */
function concerned(e: string, changes: Change[]) {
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
  return { bookings, entries };
}

/** Paid, and nothing of it is owed through an entry. */
function bookingsSettled(e: string, ids: Set<string>, db: Documents): Write[] {
  const collection = collectionOf(e, 'agendamento');
  const stored = [...ids].map((id) => ({ id, data: db.get(`${collection}/${id}`) }));
  const paid = stored.some(({ data }) => data && !isPending(booking(data)));
  const owed = new Set(
    (paid ? pendingEntries(e, db) : []).flatMap(({ valores }) => Object.keys(valores ?? {})),
  );
  return stored.flatMap(({ id, data }) => {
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
    const value: Data = { quitado: !isPending(one) && openLater(e, one, db, now) <= 0 };
    if (one.tipo === TipoLancamento.Pacote) Object.assign(value, packageBalance(e, one, data, db));
    const changed = Object.keys(value).some((name) => !isDeepStrictEqual(data[name], value[name]));
    return changed ? [{ update: `${collection}/${id}`, value }] : [];
  });
}

/** In cents: what other entries have to pay of it, less what they have paid by now. */
function openLater(e: string, { id, valorPendente = 0 }: Entry, db: Documents, now: Date): number {
  if (valorPendente <= 0) return 0;
  const paying = read
    .all(db, collectionOf(e, 'lancamento'), entry, ['lancamentos', 'array-contains', id])
    .filter((one) => !isPending(one) && (one.dataSituacaoPagamento ?? new Date(0)) <= now);
  return (
    centavos(valorPendente) - somarCentavos(paying.map(({ valores }) => centavos(valores?.[id])))
  );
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
