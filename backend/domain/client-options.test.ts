/*
 * Tests the list of clients as choices that the triggers publish beside the client records, as
 * JSON text split over numbered documents. Each test starts from newly opened stores with one
 * establishment, commits clients, bookings or entries, and reads all parts back joined. Changes to
 * a client show at once, while those to the latest visit need the followed clock to pass a minute
 * first.
 */
import { beforeEach, expect, test } from 'vitest';
import type { OpcaoCliente } from '../../src/app/clients/cliente.model';
import { openStores } from '../documents/stores';
import type { Data, Documents } from '../types';
import { followClock } from './passing-time';
import { triggers } from './triggers';

const E = '/estabelecimentos/e';
let db: Documents;
beforeEach(async () => {
  db = (await openStores(null, triggers)).get('teste').documents;
  await db.commit([{ set: E, value: { id: 'e', nome: 'E' } }]);
});

/** As the app puts them together. */
function published() {
  const { particoes, opcoes } = db.get<{ particoes: number; opcoes: string }>(
    `${E}/opcoes/clientes`,
  )!;
  // The count includes the first part, whose path has no number: with `particoes` 3 the others are
  // `clientes-1` and `clientes-2`. Joining them in this order keeps the sorting across parts.
  const others = Array.from({ length: particoes - 1 }, (_, i) =>
    String(db.get(`${E}/opcoes/clientes-${i + 1}`)!['opcoes']),
  );
  const texts = [opcoes, ...others];
  return { texts, options: texts.flatMap((text) => JSON.parse(text) as OpcaoCliente[]) };
}
const names = () => published().options.map(({ label }) => label);
const save = (id: string, value: Data) =>
  db.commit([{ set: `${E}/clientes/${id}`, value: { usuario: id, ...value } }]);

test('the staff gets every client as a choice, by name', async () => {
  await save('+5551999998888', {
    nome: 'Bia "B" Melo',
    telefone: '+5551999998888',
    diaMesAniversario: '02/01',
    foto: { id: 'f', url: '/f.jpeg', doc: 'x' },
    observacoes: 'private',
  });
  // Only this client has a last access, which is why only this one is expected as `cadastrado`.
  await save('ana', { nome: 'Ána', dataUltimoAcesso: new Date(), apelido: 'Nana' });
  await save('zoe', { nome: 'Zoé', telefone: '+393201234567' });
  // Exact equality also proves what stays out: `observacoes` and the photo's `doc` must not reach
  // the choices.
  expect(published().options).toEqual([
    { valor: 'ana', label: 'Ána', extras: { cadastrado: true, apelido: 'Nana' } },
    {
      valor: '+5551999998888',
      label: 'Bia "B" Melo',
      avatar: { id: 'f', url: '/f.jpeg' },
      extras: {
        cadastrado: false,
        diaMesAniversario: '02/01',
        telefone: '+5551999998888',
        strTelefone: '(51) 99999-8888',
      },
    },
    {
      valor: 'zoe',
      label: 'Zoé',
      extras: { cadastrado: false, telefone: '+393201234567', strTelefone: '320 123 4567' },
    },
  ]);
  // The new name must move the client from first place to last.
  await save('ana', { nome: 'Wanda' });
  await db.commit([{ delete: `${E}/clientes/zoe` }]);
  expect(names()).toEqual(['Bia "B" Melo', 'Wanda']);
});

test('the latest visit follows within a minute', async () => {
  const latest = () => published().options.map(({ extras }) => extras!.dataUltimoRegistro);
  const everyMinute = followClock(db);
  await save('ana', { nome: 'Ana' });
  // The later date is written first, so the result must be the greatest date and not the last one
  // written.
  for (const [id, data] of [
    ['1', '2026-05-02'],
    ['2', '2026-04-01'],
  ])
    await db.commit([{ set: `${E}/agendamentos/${id}`, value: { id, usuario: 'ana', data } }]);
  // An entry for a client without a file must not add a choice.
  await db.commit([{ set: `${E}/lancamentos/3`, value: { cliente: 'gone', data: '2026-06-01' } }]);
  await everyMinute();
  expect(latest()).toEqual(['2026-05-02']);
  // Saving the client again must keep the visit already found, without waiting for another minute.
  await save('ana', { nome: 'Ana Maria' });
  expect(latest()).toEqual(['2026-05-02']);

  // Who enters a sale is no visitor, and a year that was mistyped does not stay.
  const sale = { usuario: 'ana', cliente: 'gone', data: '2026-06-01' };
  await db.commit([{ set: `${E}/lancamentos/4`, value: sale }]);
  await db.commit([{ set: `${E}/agendamentos/5`, value: { usuario: 'ana', data: '2062-01-01' } }]);
  // Corrected before the minute passes, so 2062 must not win as the greatest date ever seen.
  await db.commit([{ update: `${E}/agendamentos/5`, value: { data: '2026-05-20' } }]);
  await everyMinute();
  expect(latest()).toEqual(['2026-05-20']);
  // With the latest booking gone the date must go back, which keeping only a running maximum could
  // not do.
  await db.commit([{ delete: `${E}/agendamentos/5` }]);
  await everyMinute();
  expect(latest()).toEqual(['2026-05-02']);
});

test('ten thousand clients: one that changes costs milliseconds and one document', async () => {
  // 7919 shares no factor with 10,000, so each number comes up once, out of order: 1 gives 7919, 2
  // gives 5838.
  const value = (i: number) => ({
    usuario: `c${i}`,
    nome: `Cliente ${(i * 7919) % 10_000}`,
    telefone: '+5551999998888',
    foto: { id: 'x'.repeat(20), url: 'u'.repeat(200) },
  });
  for (let from = 0; from < 10_000; from += 500) {
    const batch = Array.from({ length: 500 }, (_, i) => from + i);
    await db.commit(batch.map((i) => ({ set: `${E}/clientes/c${i}`, value: value(i) })));
  }
  const { texts } = published();
  expect(names()).toHaveLength(10_000);
  expect(names()).toEqual(names().sort(new Intl.Collator('pt-BR').compare));
  // The photos alone make over two million characters, so this bound holds only if the list is
  // split.
  expect(Math.max(...texts.map((text) => text.length))).toBeLessThan(450_000);

  await save('c5000', { ...value(5000), apelido: 'Novo' });
  const now = published().texts;
  // Parts are compared by position: the name is unchanged, so the client keeps its place and no
  // neighbouring part may shift.
  expect(now.filter((text, i) => text !== texts[i])).toHaveLength(1);

  // Of the fifty sorted times the one at index 25 is judged, about the median, so a few slow saves
  // do not fail the test.
  const times: number[] = [];
  for (let i = 0; i < 50; i++) {
    const start = performance.now();
    await save(`c${i * 190}`, { ...value(i * 190), apelido: `Novo ${i}` });
    times.push(performance.now() - start);
  }
  // Measured: 1 ms.
  expect(times.sort((a, b) => a - b)[25]).toBeLessThan(20);
});
