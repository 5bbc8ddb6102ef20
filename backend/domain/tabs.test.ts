/*
 * Commits tabs, visits and orders to a test server and checks the fields that its triggers then
 * write to the tabs. The tests share one server and one establishment, so each takes days of its
 * own for its tabs; otherwise their numbers would run on from one test to the next.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../testing/server';
import type { Data, Write } from '../types';

let back: TestServer;
const E = '/estabelecimentos/e';

beforeAll(async () => {
  back = await startTestServer();
  await back.db.commit([{ set: E, value: { id: 'e' } }]);
});
afterAll(() => back.stop());

const open = (id: string, data = '2027-01-10'): Write => ({
  set: `${E}/comandas/${id}`,
  value: { id, data, situacao: 'Aberta' },
});
/**
 * On tab a unless the given value says otherwise, as that is spread last.
 */
const visit = (id: string, value: Data): Write => ({
  set: `${E}/agendamentos/${id}`,
  value: { id, comanda: 'a', situacao: 'Confirmado', situacaoPagamento: 'Pendente', ...value },
});
const tab = (id: string) => back.db.get(`${E}/comandas/${id}`)!;

test('tabs are numbered from 1 each day, and keep their number when they are written anew', async () => {
  await back.db.commit([open('n1'), open('n2'), open('n3', '2027-01-11')]);
  // Here n1 is set without its number and must get 1 back, while n4 goes on with 3.
  await back.db.commit([open('n4'), open('n1')]);
  expect(['n1', 'n2', 'n3', 'n4'].map((id) => tab(id)['numero'])).toEqual([1, 2, 1, 3]);
});

test('a tab knows what is on it, and is paid once nothing of that is owed', async () => {
  const { db } = back;
  const order = `${E}/restaurante/pedidos/realizados/p`;
  await db.commit([open('a', '2027-01-12'), visit('free', { valor: null })]);
  expect(tab('a')).toMatchObject({ situacao: 'Aberta', total: 0 });

  await db.commit([
    visit('cut', { valor: 50.1, fidelizacao: { pontos: -10 } }),
    visit('off', { valor: 30, situacao: 'Cancelado' }),
    { set: order, value: { id: 'p', comanda: 'a', valor: 20.2, situacao: 'Confirmado' } },
  ]);
  // 50.1 and 20.2 make 70.3; the 10 points taken off the visit leave 60.3 to pay. The cancelled 30
  // counts in neither.
  expect(tab('a')).toMatchObject({ situacao: 'Aberta', total: 70.3, valorPendente: 60.3 });
  // The cancelled visit and the free one are listed all the same.
  expect(tab('a')['registros']).toHaveLength(4);

  const cut = `${E}/agendamentos/cut`;
  await db.commit([
    { update: cut, value: { situacaoPagamento: 'Pix', situacao: 'Realizado' } },
    { update: order, value: { valorPago: 20.2, situacao: 'Realizado' } },
  ]);
  expect(tab('a')).toMatchObject({ situacao: 'Quitada', total: 70.3, valorPendente: 0 });

  await db.commit([visit('beard', { valor: 25 })]);
  expect(tab('a')).toMatchObject({ situacao: 'Aberta', valorPendente: 25 });
  // The visit now names no tab, so only its state before the change leads to tab a.
  await db.commit([visit('beard', { valor: 25, comanda: null })]);
  expect(tab('a')).toMatchObject({ situacao: 'Quitada', total: 70.3 });
});
