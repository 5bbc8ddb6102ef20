/*
 * Checks that accounts kept up change by change agree with accounts filled from scratch. A seeded
 * run of 400 puts and removals goes through one Accounts; after each, a second one takes over the
 * records that the first holds, and parts, ledger lines, day searches, payouts and months of both
 * must match. Asking the first in every round also fills what it keeps, so anything not forgotten
 * in time shows up as a difference.
 */
import { expect, test } from 'vitest';
import { somarCentavos } from '../../../src/app/core/format/money';
import { openStores } from '../../documents/stores';
import { Accounts, type Part } from './accounts';
import { Ledger } from './ledger';
import type { Booking, Entry, Order, OrderPayment } from './records';

test('after any changes all is worth what it would be if it were read anew', async () => {
  let state = 7;
  // The fixed seed repeats the same run, so a failure can be followed again. dice(3) gives 0, 1 or
  // 2, as the state stays below 2 ** 32.
  const dice = (below: number) => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return Math.floor((state / 2 ** 32) * below);
  };
  const ids = ['b1', 'b2', 'o1', 'o2', 'e1', 'e2', 'e3', 'e4'];
  const amount = () => 1 + dice(9000) / 100;
  const data = () => `2026-0${4 + dice(3)}-15`;
  const made = {
    bookings: (id: string): Booking => ({
      id,
      data: data(),
      valor: amount(),
      cobrado: dice(4) > 0,
      agendas: ['ana'],
      servicos: ['corte'],
    }),
    orders: (id: string): Order => ({ id, valor: amount(), cancelado: !dice(4) }),
    entries: (id: string): Entry => {
      const common = { id, data: data(), valor: amount() };
      if (dice(5)) {
        // Each id has a chance of one in four, the entry's own included, so chains and circles of
        // payers turn up.
        const paid = ids.filter(() => !dice(4)).map((one) => [one, amount()]);
        return { ...common, tipo: 'Entrada', valores: Object.fromEntries(paid) };
      }
      const visit = id.replace('e', 'b');
      const valores = { [`${visit}-corte`]: amount() };
      const pagamento = { servicos: { [visit]: ['corte'] } };
      return { ...common, tipo: 'Pagamento Agenda', agendaDestino: 'bia', valores, pagamento };
    },
    orderPayments: (id: string): OrderPayment => ({
      id,
      pedido: dice(2) ? 'o1' : 'o2',
      valor: amount(),
    }),
  };
  const kinds = { b: 'bookings', o: 'orders', e: 'entries', p: 'orderPayments' } as const;
  // Sorted, as a record that is put again moves to the end of the payers but keeps its place in
  // its map: with e1 put once more after e2, these accounts have e2 before e1, the new ones e1
  // before e2.
  const partsOf = (accounts: Accounts) =>
    ids.map((id) => accounts.partsOf(id).map(told).sort().join(' '));
  const inMay = (accounts: Accounts) =>
    (['bookings', 'entries'] as const).map((kind) =>
      [...accounts.around(kind, '2026-05-02', '2026-05-30')].map(({ id }) => id).sort(),
    );
  const told = ({ cents, entry, paid }: Part) => `${entry} ${cents} ${paid}`;

  const db = (await openStores(null)).get('teste').documents;
  const linesOf = (accounts: Accounts) => {
    const ledger = new Ledger('e', accounts, db);
    return ids.map((id) => {
      const lines = ledger.ofRecord(id);
      // Which line has the odd cent of a share depends on the order in which they were paid.
      const share = somarCentavos(lines.map(({ share }) => share ?? 0));
      const each = lines.map(({ agenda, cents, payer }) => `${agenda} ${cents} ${payer}`);
      return `${share}: ${each.sort().join()}`;
    });
  };

  const accounts = new Accounts();
  for (let change = 0; change < 400; change++) {
    const id = [...ids, 'p1', 'p2'][dice(10)];
    const kind = kinds[id[0] as keyof typeof kinds];
    accounts.put(kind, id, dice(5) ? made[kind](id) : null);
    // Written to the documents alone: no put tells the accounts, yet the lines must still match.
    if (!dice(9)) {
      const value = { comissaoEstabelecimento: dice(100) };
      await db.commit([{ set: '/estabelecimentos/e/agenda/ana', value }]);
    }

    const anew = new Accounts();
    for (const one of Object.values(kinds)) {
      for (const [id, record] of accounts[one]) anew.put(one, id, record);
    }
    expect(partsOf(accounts)).toEqual(partsOf(anew));
    expect(linesOf(accounts)).toEqual(linesOf(anew));
    expect(inMay(accounts)).toEqual(inMay(anew));
    expect([...accounts.payouts.keys()].sort()).toEqual([...anew.payouts.keys()].sort());
    const days = [...accounts.bookings.values(), ...accounts.entries.values()];
    expect(accounts.monthsWithRecords()).toEqual(
      new Set(days.map(({ data }) => data!.slice(0, 7))),
    );
  }
});

test('a record of a day that does not exist is found, and breaks nothing', () => {
  const accounts = new Accounts();
  accounts.put('bookings', 'b1', { id: 'b1', data: '2026-02-31' } as Booking);
  // Where such a date is invalid, its day is NaN, which neither bound excludes; where it is read
  // as 3 March, the upper bound moves along with it.
  expect([...accounts.around('bookings', '2026-02-01', '2026-02-31')]).toHaveLength(1);
  expect(accounts.monthsWithRecords()).toEqual(new Set());
});
