/*
 * Stores a visit, an entry or an order for each of several clients and asks the route who is
 * pending. A client's name tells his case, and the answer is compared as a whole, so one client
 * too many fails the test just like one missing.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../../testing/server';
import type { Data } from '../../types';

let back: TestServer;
beforeAll(async () => void (back = await startTestServer()));
afterAll(() => back.stop());

test('clients with a due and unpaid visit, entry or order are pending', async () => {
  const { db, url } = back;
  const E = '/estabelecimentos/e';
  const { token } = await back.person({ e: { profissional: true } });
  // The client's id serves as the document's id, too, so each has one visit; by default it is past
  // and owes 50.
  const visit = (usuario: string, value: Data = {}) => ({
    set: `${E}/agendamentos/${usuario}`,
    value: {
      id: usuario,
      usuario,
      data: '2026-01-05',
      inicio: '09:00',
      duracao: '00:30',
      situacao: 'Realizado',
      situacaoPagamento: 'Pendente',
      valor: 50,
      ...value,
    },
  });
  const entry = (cliente: string, value: Data = {}) => ({
    set: `${E}/lancamentos/${cliente}`,
    value: {
      id: cliente,
      cliente,
      tipo: 'Entrada',
      situacaoPagamento: 'Pendente',
      valor: 9.5,
      dataLancamento: new Date('2026-01-05'),
      ...value,
    },
  });
  const order = (cliente: string, value: Data = {}) => ({
    set: `${E}/restaurante/pedidos/realizados/${cliente}`,
    value: { id: cliente, cliente, data: '2026-01-05', valor: 30, valorPago: 10, ...value },
  });
  // The fields cobrado, dataHoraInicio and quitado, by which the route filters, are not set here:
  // they have to be derived from these values. Dates in 2999 are not due yet, and covered has 20
  // of cashback against a price of 20.
  await db.commit([
    { set: E, value: { id: 'e', nome: 'E' } },
    visit('owes'),
    visit('paid', { situacaoPagamento: 'Pix' }),
    visit('free', { valor: null }),
    visit('covered', { valor: 20, fidelizacao: { pontos: -20 } }),
    visit('cancelled', { situacao: 'Cancelado' }),
    visit('comes', { situacao: 'Confirmado', data: '2999-01-05' }),
    entry('owesPackage', { tipo: 'Pacote' }),
    entry('supplier', { tipo: 'Saída' }),
    entry('later', { dataLancamento: new Date('2999-01-05') }),
    order('owesOrder', { itens: { 1: { id: '1', valor: 30, valorPago: 10 } } }),
    order('settled', { valorPago: 30, itens: { 1: { id: '1', valor: 30, valorPago: 30 } } }),
    order('tonight', { data: '2999-01-05', itens: { 1: { id: '1', valor: 30 } } }),
  ]);
  const ask = (e: string) => fetch(`${url}/api/financeiro/clientes/pendentes/${e}/${token}`);
  expect(await (await ask('e')).json()).toEqual({
    owes: true,
    owesPackage: true,
    owesOrder: true,
  });
  // The person has rights in e alone.
  expect((await ask('other')).status).toBe(400);
});
