/*
 * Commits changes to a small barbershop and checks the day documents that the triggers write in
 * answer. `barbershop` opens new stores for each test, with two agendas that work from 09:00 to
 * 10:00 every day, and hands back a log of changed paths beside them. The tests read the days
 * through `days` and `times`, mostly counted from the establishment's own today.
 */
import { expect, test, vi } from 'vitest';
import type { HorarioAgenda } from '../../src/app/scheduling/horario.model';
import { openStores } from '../documents/stores';
import { worked } from '../testing/worked';
import type { Data, Documents, Write } from '../types';
import { addDays, clockOf } from './clock';
import { followClock } from './passing-time';
import { on } from './on';
import { triggers } from './triggers';

/**
 * Slots as one line of text, such as "09:30, 09:45"; what a slot lacks is dropped, and no slots
 * give an empty text.
 */
const shown = (slots: HorarioAgenda[]) =>
  slots
    .map(({ horario, servicos, atende, servico, disponivel }) =>
      [
        horario,
        servicos && `${atende ? 'only' : 'not'} ${servicos}`,
        servico && `${servico} ${disponivel}`,
      ]
        .filter(Boolean)
        .join(' '),
    )
    .join(', ');

const E = '/estabelecimentos/e';

async function barbershop(zone = 'America/Sao_Paulo') {
  // The watch answers with no writes of its own, but also hears of those that the triggers add to
  // a commit.
  const written: string[] = [];
  const watch = on('/{...}', (_, changes) => void written.push(...changes.map(({ path }) => path)));
  const db = (await openStores(null, [watch, ...triggers])).get('teste').documents;
  const agenda = (id: string) => ({
    set: `${E}/agenda/${id}`,
    value: { id, nome: id, ativa: true, tamanhoAgenda: 7 },
  });
  await db.commit([
    { set: E, value: { id: 'e', nome: 'E', fusoHorario: zone } },
    agenda('a'),
    agenda('b'),
    {
      set: `${E}/horariosAtendimento/h`,
      value: {
        id: 'h',
        agendas: ['a', 'b'],
        dias: [0, 1, 2, 3, 4, 5, 6],
        inicio: '09:00',
        termino: '10:00',
      },
    },
  ]);
  return { db, written };
}

const days = (db: Documents, agenda = 'a') =>
  db.list<{ data: string }>(`${E}/agenda/${agenda}/dias`).map(({ data }) => data);
/**
 * A day without free times has no document and reads as an empty text here, so whether it is gone
 * must be asked of the store.
 */
const times = (db: Documents, date: string, agenda = 'a') =>
  shown(JSON.parse(String(db.get(`${E}/agenda/${agenda}/dias/${date}`)?.['horarios'] ?? '[]')));

test('each change rebuilds what it touches, and nothing else', async () => {
  const { db, written } = await barbershop();
  const { today } = clockOf(db.get(E));
  const [one, two] = [addDays(today, 1), addDays(today, 2)];
  expect(days(db)).toEqual(Array.from({ length: 8 }, (_, i) => addDays(today, i)));

  // The log is emptied in place, as the watch keeps pushing to the same array. Sorting makes the
  // order of the writes irrelevant.
  const touched = async (path: string, value: Data | null) => {
    written.length = 0;
    await db.commit([value ? { set: path, value } : { delete: path }]);
    // What fills a day is told wherever its free times are.
    return [...new Set(written)]
      .filter((changed) => changed !== path && !changed.includes('/ocupacao/'))
      .sort();
  };
  const day = (agenda: string, date: string) => `${E}/agenda/${agenda}/dias/${date}`;
  const booking = {
    id: '1',
    estabelecimento: 'e',
    data: one,
    inicio: '09:00',
    duracao: '00:30',
    agendas: ['a'],
    servicos: ['x'],
    situacao: 'Confirmado',
    situacaoPagamento: 'Pendente',
  };
  const path = `${E}/agendamentos/1`;
  expect(await touched(path, booking)).toEqual([day('a', one)]);
  expect(times(db, one)).toBe('09:30, 09:45');
  // The staff moves it: both days are right again.
  expect(await touched(path, { ...booking, data: two })).toEqual([day('a', one), day('a', two)]);
  expect([times(db, one), times(db, two)]).toEqual(['09:00, 09:15, 09:30, 09:45', '09:30, 09:45']);
  // Free times don't depend on messages, so no day is written.
  expect(await touched(path, { ...booking, data: two, mensagens: {} })).toEqual([]);
  expect(await touched(path, { ...booking, data: two, situacao: 'Cancelado' })).toEqual([
    day('a', two),
  ]);
  // Through the night.
  const late = { ...booking, data: one, inicio: '23:30', duracao: '10:00' };
  // Ten hours from 23:30 last until 09:30 of the next day, which loses 09:00 and 09:15. The first
  // day closes at 10:00 and stays as it was.
  expect(await touched(path, late)).toEqual([day('a', two)]);
  expect([times(db, one), times(db, two)]).toEqual(['09:00, 09:15, 09:30, 09:45', '09:30, 09:45']);
  expect(await touched(path, null)).toEqual([day('a', two)]);

  expect(await touched(`${E}/feriados/${one}`, { data: one })).toEqual([
    day('a', one),
    day('b', one),
  ]);
  expect(db.get(day('a', one))).toBeNull();
  await db.commit([{ delete: `${E}/feriados/${one}` }]);
  const closed = { data: one, inicio: '09:00', termino: '09:45', disponivel: false };
  expect(await touched(`${E}/agenda/b/excecoes/x`, closed)).toEqual([day('b', one)]);
  expect(times(db, one, 'b')).toBe('09:45');

  await db.commit([{ update: `${E}/agenda/a`, value: { ativa: false } }]);
  expect([days(db, 'a').length, days(db, 'b').length]).toEqual([0, 8]);
});

// Each value replaces the barbershop's own hours; a missing end may be null or an empty text.
// Times of today that have passed are still listed, so the hour of the run doesn't matter.
test.each([
  ['only a start lasts until midnight', { inicio: '23:30', termino: '' }, '23:30, 23:45'],
  ['only an end begins at midnight', { inicio: null, termino: '00:30' }, '00:00, 00:15'],
  ['neither opens nothing', { inicio: '', termino: '' }, ''],
])('working hours: %s', async (_, value, expected) => {
  const { db } = await barbershop();
  await db.commit([{ update: `${E}/horariosAtendimento/h`, value }]);
  expect(times(db, clockOf(db.get(E)).today)).toBe(expected);
});

test('hours for a service go on for the specialisations that it is given later', async () => {
  const { db } = await barbershop();
  const { today } = clockOf(db.get(E));
  const service = (id: string, idServicoPai: string | null): Write => ({
    set: `${E}/servicos/${id}`,
    value: { id, nome: id, ativo: true, idServicoPai, agendas: ['a'], duracao: '00:30' },
  });
  const limits = { servicos: ['corte'], atendeServicos: true };
  await db.commit([
    service('corte', null),
    { update: `${E}/horariosAtendimento/h`, value: limits },
  ]);
  // The hours still name corte alone, and franja stands two levels below it: here the change of
  // services has to rebuild the days.
  await db.commit([service('tesoura', 'corte'), service('franja', 'tesoura')]);
  expect(db.get(`${E}/agenda/a/dias/${today}`)).toMatchObject({
    servicos: ['corte', 'tesoura', 'franja'],
    atende: true,
  });
});

test('a new day begins by the clock of the establishment', async () => {
  const { db } = await barbershop('America/Manaus');
  // In São Paulo, the default zone here, the 10th begins at 03:00 UTC, so the first expectation
  // fails if the establishment's zone is ignored.
  const follow = followClock(db);
  const first = async (now: string) => {
    await follow(new Date(now));
    return days(db)[0];
  };
  // Midnight in Manaus is 04:00 in UTC.
  expect(await first('2030-03-10T03:59:00Z')).toBe('2030-03-09');
  expect(await first('2030-03-10T04:00:00Z')).toBe('2030-03-10');
  // The day that is over went, and another opened at the far end.
  expect(days(db)).toHaveLength(8);
});

test('an agenda that opens a million days ahead keeps nobody waiting', async () => {
  const { db } = await barbershop();
  const { today } = clockOf(db.get(E));
  const start = worked();
  const value = { tamanhoAgenda: 1_000_000, fatorHorariosAgenda: '00:01' };
  await db.commit([{ update: `${E}/agenda/b`, value }]);
  // The next days are there at once, the others follow; what changes meanwhile counts for all of them.
  expect(days(db, 'b')).toHaveLength(60);
  // Both agendas keep these hours, so the work starts over from the first day for the two
  // together: 30 dates at once, the others by timer.
  await db.commit([{ update: `${E}/horariosAtendimento/h`, value: { inicio: '09:58' } }]);
  await vi.waitFor(() => expect(days(db, 'b')).toHaveLength(731));
  // Measured: 0.1 s.
  expect(worked() - start).toBeLessThan(3000);
  // Closing stays at 10:00: steps of one minute give b two times, while a, in quarters of an hour,
  // has only 09:58.
  const last = [times(db, addDays(today, 730), 'b'), times(db, addDays(today, 7))];
  expect(last).toEqual(['09:58, 09:59', '09:58']);
});
