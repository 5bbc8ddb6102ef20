/*
 * Runs the client search and the list of days against three fixed orders, finding each route by
 * its path and handing it to `askReport` with parameters and records.
 */
import { expect, test } from 'vitest';
import { askReport } from '../../testing/report';
import { routes } from './order-queries';

const order = (data: string, placed: string, whose: object) => ({
  data,
  dataCadastro: new Date(placed),
  ...whose,
});
/**
 * Order 2 is for the latest day but was placed first, so the search, which sorts by
 * `dataCadastro`, names it last.
 */
const RECORDS = {
  'clientes/ana': { nome: 'Ana Conceição', apelido: 'Nina' },
  'restaurante/pedidos/realizados/1': order('2026-01-05', '2026-01-05', { cliente: 'ana' }),
  'restaurante/pedidos/realizados/2': order('2026-01-07', '2026-01-04', {
    clienteNaoCadastrado: { nome: 'Conceição Lima' },
  }),
  'restaurante/pedidos/realizados/3': order('2026-01-05', '2026-01-06', { cliente: 'ana' }),
};

test.each([
  ['conceicao', ['3', '1', '2']],
  ['nina', ['3', '1']],
  ['pedro', []],
])('orders of "%s" are found, the newest first', async (str, expected) => {
  const search = routes.find(({ path }) => path === '/pedidos/busca')!;
  expect(await askReport(search, { e: 'e', str }, RECORDS)).toEqual(expected);
});

test('each day with orders is named once', async () => {
  const days = routes.find(({ path }) => path.startsWith('/pedidos/datas'))!;
  expect(await askReport(days, {}, RECORDS)).toEqual(['2026-01-05', '2026-01-07']);
});
