/*
 * Runs the clock by hand against stores opened with the real triggers, and compares what is stored
 * afterwards. A test sets up its own shop, commits bookings, agendas or ledger entries, and then
 * either calls the clock or relies on the triggers that act within a commit. The clock remembers
 * per establishment which day it has dealt with: a newly created one does the daily work again, as
 * after a server start, while one that is kept does only the work of the minute. Dates are mostly
 * counted in days from the shop's own today, so the tests hold on whatever day they run.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import type { Agendamento } from '../../src/app/scheduling/agendamento.model';
import { openStores } from '../documents/stores';
import type { Data } from '../types';
import { addDays, clockOf } from './clock';
import { followClock } from './passing-time';
import { triggers } from './triggers';

const E = '/estabelecimentos/e';

/**
 * One establishment in Manaus, four hours behind UTC, with a single agenda that is open for 30
 * days. The argument becomes the booking settings of the establishment.
 */
async function shop(agendamentos: Data = {}) {
  const db = (await openStores(null, triggers)).get('teste').documents;
  await db.commit([
    { set: E, value: { id: 'e', nome: 'E', fusoHorario: 'America/Manaus', agendamentos } },
    { set: `${E}/agenda/a`, value: { id: 'a', nome: 'a', ativa: true, tamanhoAgenda: 30 } },
  ]);
  // Today by the establishment's clock. Around midnight the machine's date may be another one, and
  // the offsets would be a day out.
  const { today } = clockOf(db.get(E));
  // Returns the write without committing it, so that several visits can go into one commit. Fields
  // in `value` replace the defaults.
  const visit = (id: string, value: Data) => ({
    set: `${E}/agendamentos/${id}`,
    value: {
      id,
      estabelecimento: 'e',
      inicio: '09:00',
      termino: '09:30',
      duracao: '00:30',
      agendas: ['a'],
      servicos: ['x'],
      situacao: 'Confirmado',
      situacaoPagamento: 'Pendente',
      usuario: 'ana',
      ...value,
    },
  });
  // Commits a single visit, so the triggers run for it alone.
  const book = (id: string, value: Data) => db.commit([visit(id, value)]);
  return { db, today, visit, book };
}

test('a series goes on as far as the agenda is open, without holidays, and only once', async () => {
  const { db, today, book } = await shop();
  // With 30 days open, a weekly series reaches day 28; day 35 lies beyond.
  const dates = [7, 14, 21, 28].map((days) => addDays(today, days));
  // Day 14 is a holiday, so the series has to skip it and still go on to day 21.
  await db.commit([{ set: `${E}/feriados/${dates[1]}`, value: { data: dates[1] } }]);
  await book('1', { data: today, replica: { frequencia: 'Semanal', automatico: true } });
  // The second round creates a new clock, which does the daily work again, and must end with the
  // same four visits instead of doubling them.
  for (const start of [1, 2]) {
    await followClock(db)();
    const series = db
      .list<Agendamento>(`${E}/agendamentos`, ['usuario', '==', 'ana'])
      .sort((a, b) => a.data.localeCompare(b.data))
      .map(({ data, replica }) => [data, replica!.automatico, replica!.original]);
    // The mark for going on has moved to the newest visit, and all of them name the first booking
    // as their origin.
    expect(series, `start ${start}`).toEqual([
      [today, false, '1'],
      [dates[0], false, '1'],
      [dates[2], false, '1'],
      [dates[3], true, '1'],
    ]);
    // Somebody saved the first booking as an app had read it, mark and all.
    const replica = { frequencia: 'Semanal', automatico: true };
    // This replaces the replica without an origin and puts the mark back on the first booking, so
    // the next round starts from two marked visits.
    await db.commit([{ update: `${E}/agendamentos/1`, value: { replica } }]);
  }
});

test('a series goes on at its own time in all its agendas, also after a visit whose stages stood elsewhere', async () => {
  const { db, today, book } = await shop();
  const stage = (inicio: string, termino: string) => ({
    agenda: 'a',
    nome: 'Aula',
    inicio,
    termino,
  });
  const replica = { frequencia: 'Semanal', automatico: true };
  // The visit is at 09:00, but its stage stands at 07:00 to 07:45.
  await book('1', { data: today, replica, etapas: [stage('07:00', '07:45')] });
  await followClock(db)();
  const next = db.list<Agendamento>(`${E}/agendamentos`, ['data', '>', today]);
  expect(next).toHaveLength(4);
  // The new stages start at the visit's 09:00 and keep their 45 minutes.
  for (const { etapas } of next) expect(etapas).toEqual([stage('09:00', '09:45')]);
});

test('a series goes on in the commit that opens its days, and only where somebody works', async () => {
  const { db, today, book } = await shop();
  const agenda = (value: Data) => db.commit([{ update: `${E}/agenda/a`, value }]);
  // Offsets in days from today. Strings with only a date are parsed as UTC midnight, so the
  // differences are whole days whatever the clocks do in summer.
  const days = () =>
    db
      .list<Agendamento>(`${E}/agendamentos`)
      .map(({ data }) => (Date.parse(data) - Date.parse(today)) / 86_400_000)
      .sort((a, b) => a - b);
  await book('1', { data: today, replica: { frequencia: 'Semanal', automatico: true } });
  await followClock(db)();
  // The closed time from 09:15 overlaps the visit from 09:00 to 09:30 on day 35.
  const closed = { data: addDays(today, 35), inicio: '09:15', termino: '12:00', disponivel: false };
  await db.commit([{ set: `${E}/agenda/a/excecoes/x`, value: closed }]);

  // This opens day 35, which is closed at that time. The clock isn't called, so whatever happens
  // here happens in the commit.
  await agenda({ tamanhoAgenda: 36 });
  expect(days()).toEqual([0, 7, 14, 21, 28]);
  // Day 42 would now be open, but the agenda is inactive: neither the commit nor the daily work
  // may add a visit.
  await agenda({ ativa: false, tamanhoAgenda: 43 });
  await followClock(db)();
  expect(days(), 'deactivated').toHaveLength(5);
  // By now somebody else may have taken the day that was closed.
  await db.commit([{ delete: `${E}/agenda/a/excecoes/x` }]);
  // The commit that activates the agenda adds day 42. Day 35 stays empty although its closed time
  // is gone, because the series has already passed it.
  await agenda({ ativa: true });
  expect(days()).toEqual([0, 7, 14, 21, 28, 42]);
});

describe('a series that goes on by itself, when its newest visit is deleted', () => {
  // Four weeks are open: today's visit, and those in 7, 14, 21 and 28 days.
  test.each<[string, { deleted: number[]; holiday?: number; generated?: boolean }, number[]]>([
    ['goes on after it', { deleted: [28] }, [0, 7, 14, 21, 35, 42]],
    ['goes on after a holiday', { deleted: [28], holiday: 28 }, [0, 7, 14, 21, 35, 42]],
    ['brings back none of several', { deleted: [28, 21, 14] }, [0, 7, 35, 42]],
    [
      'goes on when it was generated at once',
      { deleted: [28], generated: true },
      [0, 7, 14, 21, 35, 42],
    ],
    ['ends when no visit is left to come', { deleted: [28, 7, 14, 21] }, [0]],
  ])('%s', async (_, { deleted, holiday, generated }, left) => {
    const { db, today, visit } = await shop();
    const replica = { frequencia: 'Semanal', automatico: true };
    // Either the whole series is stored from the start, or just its first visit, from which the
    // clock makes the others. The mark goes on the last one stored.
    const made = generated ? [0, 7, 14, 21, 28] : [0];
    await db.commit(
      made.map((days) =>
        visit(`${days}`, {
          data: addDays(today, days),
          ...(days === made.at(-1) && { replica }),
        }),
      ),
    );
    // A new clock on each call, so that the daily work runs again on the same day.
    const follow = () => followClock(db)();
    const visits = () => db.list<Agendamento>(`${E}/agendamentos`, ['usuario', '==', 'ana']);
    await follow();
    if (holiday) {
      const data = addDays(today, holiday);
      await db.commit([{ set: `${E}/feriados/${data}`, value: { data } }]);
    }
    // One commit per visit, in the order listed. The mark has to survive several deletions in a
    // row, such as 28, then 21, then 14.
    for (const days of deleted) {
      // Found by date, since the test doesn't choose the ids of visits that the clock made.
      const visit = visits().find(({ data }) => data === addDays(today, days))!;
      await db.commit([{ delete: `${E}/agendamentos/${visit.id}` }]);
    }
    // The daily work runs once before further days open; it must not bring back what was deleted.
    await follow();
    // Opens days 35 and 42, the next two dates of the weekly series.
    await db.commit([{ update: `${E}/agenda/a`, value: { tamanhoAgenda: 42 } }]);
    await follow();
    expect(
      visits()
        .map(({ data }) => data)
        .sort(),
    ).toEqual(left.map((days) => addDays(today, days)));
  });

  test.each([
    ['visits of a package take its place', [7, 14, 21, 28], false],
    ['its visits are moved to another weekday', [8, 15, 22], true],
  ])('ends when %s', async (_, instead, ofSeries) => {
    const { db, today, visit } = await shop();
    const old = [7, 14, 21, 28];
    const replica = { original: '7', frequencia: 'Semanal' };
    await db.commit(
      old.map((days) =>
        visit(`${days}`, {
          data: addDays(today, days),
          replica: { ...replica, automatico: days === 28 },
        }),
      ),
    );
    // The new visits arrive in the same commit that deletes the old ones. Moved visits still carry
    // the series, but without the mark; those of a package carry none.
    await db.commit([
      ...instead.map((days) =>
        visit(`new ${days}`, { data: addDays(today, days), replica: ofSeries ? replica : null }),
      ),
      ...old.map((days) => ({ delete: `${E}/agendamentos/${days}` })),
    ]);
    await db.commit([{ update: `${E}/agenda/a`, value: { tamanhoAgenda: 42 } }]);
    await followClock(db)();
    // Days 35 and 42 were open, so a series that went on would have added to the four or three new
    // visits.
    expect(db.list(`${E}/agendamentos`)).toHaveLength(instead.length);
  });

  test('stays at its time when only that visit is moved, and else moves along at once', async () => {
    const { db, today, visit } = await shop();
    const replica = { original: '21', frequencia: 'Semanal' };
    await db.commit(
      [21, 28].map((days) =>
        visit(`${days}`, {
          data: addDays(today, days),
          replica: { ...replica, automatico: days === 28 },
        }),
      ),
    );
    const days = () =>
      db
        .list<Agendamento>(`${E}/agendamentos`)
        .map(({ data }) => (Date.parse(data) - Date.parse(today)) / 86_400_000)
        .sort((a, b) => a - b);
    // Changes just the date; the time and the replica stay as stored.
    const move = (id: number, to: number) =>
      db.commit([{ update: `${E}/agendamentos/${id}`, value: { data: addDays(today, to) } }]);
    // Day 21 still stands on the old weekday, so the next visit comes on day 35. Day 36, a week
    // after the moved visit, would have been open as well.
    await move(28, 29);
    await db.commit([{ update: `${E}/agenda/a`, value: { tamanhoAgenda: 37 } }]);
    expect(days()).toEqual([21, 29, 35]);

    await db.commit([{ delete: `${E}/agendamentos/28` }]);
    // The mark is now on the visit of day 35, whose id the test has to look up. Entries are pairs,
    // with the id first.
    const [last] = db.entries(`${E}/agendamentos`, ['replica.automatico', '==', true]);
    await db.commit([{ delete: `${E}/agendamentos/21` }]);
    // With day 21 deleted, no other visit holds the old weekday. Moving the last one to day 23
    // therefore takes the series along, and days 30 and 37 follow in the same commit.
    await db.commit([
      { update: `${E}/agendamentos/${last[0]}`, value: { data: addDays(today, 23) } },
    ]);
    expect(days()).toEqual([23, 30, 37]);
  });

  test('goes on at both times of a client who comes twice a week', async () => {
    const { db, today, visit } = await shop();
    const replica = { original: '7', frequencia: 'Semanal' };
    // Two weekly rows, from day 7 and from day 10, share one origin. Each has its own mark, on
    // days 28 and 31.
    const made = [7, 14, 21, 28, 10, 17, 24, 31];
    await db.commit(
      made.map((days) =>
        visit(`${days}`, {
          data: addDays(today, days),
          replica: { ...replica, automatico: days === 28 || days === 31 },
        }),
      ),
    );
    await db.commit([{ delete: `${E}/agendamentos/28` }]);
    // Opens the next date of both rows: 35 for the one whose newest visit was deleted, and 38 for
    // the other.
    await db.commit([{ update: `${E}/agenda/a`, value: { tamanhoAgenda: 38 } }]);
    await followClock(db)();
    const days = db.list<Agendamento>(`${E}/agendamentos`).map(({ data }) => data);
    expect(days.sort().slice(-3)).toEqual([31, 35, 38].map((days) => addDays(today, days)));
  });

  test('goes on when a holiday took the only visit to come, and ends when staff end it', async () => {
    const { db, today, book } = await shop();
    const replica = { original: '1', frequencia: 'Mensal' };
    const next = addDays(today, 28);
    await book('1', { data: today, replica });
    await book('2', { data: next, replica: { ...replica, automatico: true } });
    // The holiday and the deletion come in one commit, and the past holds the only visit that is
    // left.
    await db.commit([
      { delete: `${E}/agendamentos/2` },
      { set: `${E}/feriados/${next}`, value: { data: next } },
    ]);
    const first = () => db.get(`${E}/agendamentos/1`);
    // The mark goes back to the first booking, along with the date of the lost visit, so that the
    // series can go on after that date.
    expect(first()).toMatchObject({ replica: { automatico: true, ultimaData: next } });
    // Saving the replica without the mark ends the series. The 90 open days that follow would have
    // room for more monthly visits, yet one booking remains.
    await db.commit([{ update: `${E}/agendamentos/1`, value: { replica } }]);
    await db.commit([{ update: `${E}/agenda/a`, value: { tamanhoAgenda: 90 } }]);
    await followClock(db)();
    expect(db.list(`${E}/agendamentos`)).toHaveLength(1);
  });
});

test('a package pays as many visits of a series as are left of it, and the others are owed', async () => {
  const { db, today, book } = await shop();
  // Three sessions at 26.66 make 79.98, so 0.02 of the 80 paid is left over for the last one.
  const pacote = { servico: 'x', sessoes: 3, valorSessao: 26.66 };
  const value = { tipo: 'Pacote', valor: 80, situacaoPagamento: 'Pix', pacote };
  await db.commit([
    { set: `${E}/lancamentos/p`, value },
    { set: `${E}/servicos/x`, value: { nome: 'x', ativo: true, valor: 35 } },
  ]);
  await book('1', {
    data: today,
    pacote: 'p',
    valor: 26.66,
    replica: { frequencia: 'Semanal', automatico: true },
  });
  await followClock(db)();
  const visits = db
    .list<Agendamento>(`${E}/agendamentos`, ['usuario', '==', 'ana'])
    .sort((a, b) => a.data.localeCompare(b.data))
    .map(({ pacote, situacaoPagamento, valor }) => [pacote, situacaoPagamento, valor]);
  const owed = [null, 'Pendente', 35];
  // The first visit was booked by hand and is left out. The second session costs 26.66 and the
  // third takes the remaining 26.68, which brings the package to zero. The other two visits are
  // owed at the service's price of 35.
  expect(visits.slice(1)).toEqual([['p', 'Pago', 26.66], ['p', 'Pago', 26.68], owed, owed]);
  const left = { sessoesSaldo: 0, valorSaldo: 0 };
  expect(db.get(`${E}/lancamentos/p`)).toMatchObject({ pacote: left });
});

test('two series share a package, also where only visits that took place are charged', async () => {
  // With the second list, a confirmed visit isn't charged yet, but it must still take up a
  // session.
  for (const situacoesCobranca of [['Confirmado', 'Realizado'], ['Realizado']]) {
    const { db, today, book } = await shop();
    const value = { tipo: 'Pacote', valor: 100, situacaoPagamento: 'Pix', pacote: { sessoes: 5 } };
    await db.commit([
      { update: E, value: { situacoesCobranca } },
      { set: `${E}/lancamentos/p`, value },
    ]);
    const replica = { frequencia: 'Semanal', automatico: true };
    await book('1', { data: today, pacote: 'p', valor: 20, replica });
    // An hour later in the same agenda, so that the two series don't get in each other's way.
    await book('2', { data: today, inicio: '10:00', termino: '10:30', pacote: 'p', replica });
    await followClock(db)();
    const visits = db.list<Agendamento>(`${E}/agendamentos`, ['usuario', '==', 'ana']);
    // Two series with visits on days 0, 7, 14, 21 and 28 make ten, and the five sessions cover
    // exactly half of them.
    expect(visits).toHaveLength(10);
    expect(visits.filter(({ pacote }) => pacote === 'p')).toHaveLength(5);
  }
});

test('bookings are done and paid when they are over, if the establishment wants it so', async () => {
  // With the setting off, the same steps must leave the bookings as they were.
  for (const registrarPagamentoAutomaticamente of [true, false]) {
    const { db, book } = await shop({ registrarPagamentoAutomaticamente });
    await book('1', { data: '2030-05-06' });
    // Paid by Pix beforehand: the booking becomes done, but its payment must not be overwritten.
    await book('2', { data: '2030-05-06', situacaoPagamento: 'Pix' });
    // Still open when the establishment switches it on.
    await book('3', { data: '2030-04-06' });
    const open = { situacao: 'Confirmado', situacaoPagamento: 'Pendente' };
    // One clock for both moments, as on a server that keeps running.
    const follow = followClock(db);
    const stored = () => db.list(`${E}/agendamentos`);
    // 09:29 and 09:30 in Manaus.
    await follow(new Date('2030-05-06T13:29:00Z'));
    // A minute before the end nothing has changed.
    expect(stored()).toMatchObject([open, { situacao: 'Confirmado' }, open]);
    // The booking counts as over at the very minute it ends, and that moment is stored as the time
    // of payment. The third booking began more than two days earlier and stays open.
    const end = new Date('2030-05-06T13:30:00Z');
    await follow(end);
    expect(stored()).toMatchObject(
      registrarPagamentoAutomaticamente
        ? [
            { situacao: 'Realizado', situacaoPagamento: 'Pago', dataSituacaoPagamento: end },
            { situacao: 'Realizado', situacaoPagamento: 'Pix' },
            open,
          ]
        : [open, { situacao: 'Confirmado' }, open],
    );
  }
});

test('a package paid by card is settled on the day of its last instalment', async () => {
  // Registered first, so that the real time comes back even if the test fails.
  onTestFinished(() => void vi.useRealTimers());
  const { db } = await shop();
  const due = new Date('2030-05-06T13:00:00Z');
  const paid = { tipo: 'Entrada', situacaoPagamento: 'Cartão Crédito', valor: 50 };
  // The package still lacks 50, and the card entry of 50 that points to it falls due at `due`.
  await db.commit([
    {
      set: `${E}/lancamentos/p`,
      value: { ...paid, tipo: 'Pacote', valor: 100, valorPago: 50, valorPendente: 50 },
    },
    {
      set: `${E}/lancamentos/i`,
      value: { ...paid, lancamentos: ['p'], valores: { p: 50 }, dataSituacaoPagamento: due },
    },
  ]);
  // Kept for both rounds: it hands the time of its last run to the settlement, which then looks at
  // what has come due since.
  const follow = followClock(db);
  for (const [minutes, settled] of [
    [-1, false],
    [0, true],
  ] as const) {
    // Only Date is faked, so timers that the stores may wait for still run.
    vi.useFakeTimers({ toFake: ['Date'], now: due.getTime() + minutes * 60_000 });
    await follow();
    expect(db.get(`${E}/lancamentos/p`)).toMatchObject({ quitado: settled });
  }
});

test('a corrected time zone moves the bookings that are still to come, a few at a time', async () => {
  const { db, today, book } = await shop();
  // Spread over the next 20 days, six bookings to a day.
  const coming = Array.from({ length: 120 }, (_, i) => `${i}`);
  await book('past', { data: addDays(today, -1) });
  for (const id of coming) await book(id, { data: addDays(today, 1 + (+id % 20)) });
  const start = (id: string) => db.get(`${E}/agendamentos/${id}`)!['dataHoraInicio'] as Date;
  // The distinct UTC hours, so a single value proves that the bookings agree.
  const utc = (ids: string[]) => [...new Set(ids.map((id) => start(id).getUTCHours()))];
  // 09:00 in Manaus is 13:00 UTC; in Rio Branco, one hour further behind, it is 14:00 UTC.
  expect(utc(coming)).toEqual([13]);

  await db.commit([{ update: E, value: { fusoHorario: 'America/Rio_Branco' } }]);
  // Deletes a booking while the move may still be under way. pop also takes it off the list, since
  // the check below couldn't read its start.
  await db.commit([{ delete: `${E}/agendamentos/${coming.pop()}` }]);
  // The bookings are moved after the commit has returned, so the test has to wait for them.
  await vi.waitFor(() => expect(utc(coming)).toEqual([14]));
  // A visit that is over keeps the moment at which it took place.
  expect(utc(['past'])).toEqual([13]);
});

test('what is charged changes for the unpaid visits of today and later', async () => {
  const { db, today, book } = await shop();
  const coming = addDays(today, 2);
  await book('past', { data: addDays(today, -1) });
  await book('today', { data: today });
  await book('coming', { data: coming });
  await book('paid', { data: coming, situacaoPagamento: 'Pix' });
  // In a fixed order: past, today, coming, paid.
  const charged = () =>
    ['past', 'today', 'coming', 'paid'].map((id) => db.get(`${E}/agendamentos/${id}`)!['cobrado']);
  expect(charged()).toEqual([true, true, true, true]);

  const lists = { situacoesCobranca: ['Realizado'], situacoesRealizacao: ['Realizado'] };
  await db.commit([{ update: E, value: lists }]);
  // Confirmed visits are no longer charged, but that reaches just the unpaid ones from today on.
  // The past and the paid visit keep their flag.
  await vi.waitFor(() => expect(charged()).toEqual([true, false, false, true]));
  expect(db.get(`${E}/agendamentos/coming`)).toMatchObject({ realizado: false });

  // Once the past visit is itself saved, its flag is worked out by the new lists.
  await db.commit([{ update: `${E}/agendamentos/past`, value: { valor: 10 } }]);
  expect(charged()[0]).toBe(false);
});
