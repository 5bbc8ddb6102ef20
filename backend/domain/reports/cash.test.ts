/*
 * Checks the reports on money with a few records per case, mostly on how payments are spread over
 * the items of an order. The cases cover grouping by client, orders paid over several months,
 * discounts, cashback and payments that name their items. Expected amounts are small enough to
 * work out by hand from the records beside them.
 */
import { expect, test } from 'vitest';
import type { RelatorioFinanceiro } from '../../../src/app/reports/relatorios.model';
import { askReport } from '../../testing/report';
import { routes } from './cash';

/**
 * Finds the route by a segment of its path, so it works for 'caixa' and 'cliente'; the view by day
 * of service has no segment of its own.
 */
const cash = (agrupamento: string, mes: string, records: Record<string, object>) => {
  const route = routes.find(({ path }) => path.includes(`/${agrupamento}/`))!;
  return askReport<RelatorioFinanceiro>(route, { mes }, records);
};

test('clients with the same name are two, guests with the same name are one', async () => {
  const sale = { tipo: 'Entrada', data: '2026-05-04', valor: 10 };
  const visit = { data: '2026-05-04', cobrado: true, valor: 20, cliente: { nome: 'Ana' } };
  const { clientes } = await cash('cliente', '2026-05', {
    'clientes/1': { nome: 'Ana' },
    'clientes/2': { nome: 'Ana' },
    'lancamentos/a': { ...sale, cliente: '1' },
    'lancamentos/b': { ...sale, cliente: '2' },
    'agendamentos/c': visit,
    'agendamentos/d': visit,
  });
  // The two sales belong to ids 1 and 2 and stay apart at 10 each. The two visits have only the
  // name 'Ana' and come together as 20 + 20.
  expect(clientes?.map(({ vlTotal }) => vlTotal).sort()).toEqual([10, 10, 40]);
});

test('an order that is paid in two months is counted in both', async () => {
  const payment = (month: string) => ({
    pedido: 'o',
    valor: 30,
    data: new Date(`2026-${month}-10T15:00:00Z`),
  });
  const records = {
    'restaurante/pedidos/realizados/o': {
      data: '2026-04-10',
      valor: 60,
      valorPago: 60,
      itens: { i: { nome: 'Pizza', quantidade: 2, valor: 60, valorPago: 60 } },
    },
    'restaurante/pedidos/pagamentos/a': payment('04'),
    'restaurante/pedidos/pagamentos/b': payment('05'),
  };
  for (const month of ['2026-04', '2026-05']) {
    // Each payment of 30 covers half of the 60, so each month shows half the money, but the full
    // quantity of 2.
    expect((await cash('caixa', month, records)).totaisItensPedidos).toEqual([
      { nome: 'Pizza', quantidade: 2, total: 30 },
    ]);
  }
});

test('a period may end on the last day that there is', async () => {
  const route = routes.find(({ path }) => path.includes('/caixa/'))!;
  // No later day can be written with a year of four digits, so the report must not depend on a day
  // after the end. The visit itself is from before the period and counts because its money came on
  // 2 May.
  const { totais } = await askReport<RelatorioFinanceiro>(
    route,
    { filtros: ['periodo'], periodo: { inicio: '2026-05-01', termino: '9999-12-31' } },
    {
      'agendamentos/a': {
        data: '2026-04-30',
        cobrado: true,
        valor: 20,
        situacaoPagamento: 'Pix',
        dataSituacaoPagamento: new Date('2026-05-02T12:00:00Z'),
      },
    },
  );
  expect(totais?.at(-1)?.vlPago).toBe(20);
});

test('asked for a product, an order counts with what that brings', async () => {
  const route = routes.find(({ path }) => path.includes('/caixa/'))!;
  const item = (id: string, valor: number) => ({ item: id, nome: id, categoria: 'menu', valor });
  const records = {
    'restaurante/pedidos/realizados/o': {
      data: '2026-05-10',
      valor: 60,
      itens: { 1: item('Pizza', 50), 2: item('Suco', 10) },
    },
    'restaurante/pedidos/pagamentos/p': {
      pedido: 'o',
      valor: 54,
      desconto: 6,
      data: new Date('2026-05-10T15:00:00Z'),
    },
  };
  // Gives the money of the total row and the names of the items, which must both follow the
  // product asked for.
  const brought = async (produto: string) => {
    const question = { filtros: ['mensal', 'produto'], mes: '2026-05', produto: [produto] };
    const { totais, totaisItensPedidos } = await askReport<RelatorioFinanceiro>(
      route,
      question,
      records,
    );
    return [totais?.at(-1)?.vlPago, totaisItensPedidos.map(({ nome }) => nome).join()];
  };
  // The order of 60 was settled with 54. 'Suco' is 10 of the 60, so it brings 54 * 10 / 60 = 9.
  // 'menu' is the category of both items and brings the whole 54.
  expect(await brought('Suco')).toEqual([9, 'Suco']);
  expect(await brought('menu')).toEqual([54, 'Pizza,Suco']);
});

test.each([
  { paid: [50, 0], came: '2026-05-10', money: 50, worth: [50, 10] },
  { paid: [50, 0], came: '2099-05-10', money: 50, worth: [50, 10] },
  // Cashback counts as paid, but brings no money.
  { paid: [50, 10], came: '2026-05-10', money: 10, pontos: -50, worth: [0, 10] },
])(
  'an order that is paid item by item brings of each what was paid or is owed of it: %o',
  async ({ paid, came, money, pontos, worth }) => {
    // In the view by client an item that is still open counts with what is owed, hence the 10 of
    // 'Suco' in the first two cases, and a payment dated far ahead changes nothing. In the third
    // the 50 points cover 'Pizza', which is left with 0, while the 10 in money belong to 'Suco'.
    const { totaisItensPedidos } = await cash('cliente', '2026-05', {
      'restaurante/pedidos/realizados/o': {
        data: '2026-05-10',
        valor: 60,
        valorPago: paid[0] + paid[1],
        fidelizacao: { pontos },
        itens: {
          1: { nome: 'Pizza', valor: 50, valorPago: paid[0] },
          2: { nome: 'Suco', valor: 10, valorPago: paid[1] },
        },
      },
      'restaurante/pedidos/pagamentos/p': {
        pedido: 'o',
        valor: money,
        data: new Date(`${came}T15:00:00Z`),
      },
    });
    const total = (nome: string) => totaisItensPedidos.find((one) => one.nome === nome)?.total;
    expect([total('Pizza'), total('Suco')]).toEqual(worth);
  },
);

test('in the cash view a payment for one item is money of that item', async () => {
  const payment = (month: string, valor: number, itens?: object, desconto = 0) => ({
    pedido: 'o',
    valor,
    desconto,
    itens,
    data: new Date(`2026-${month}-10T15:00:00Z`),
  });
  const item = (nome: string, valor: number) => ({ nome, valor, valorPago: valor });
  // Payment a takes 50 off 'Pizza' but brings 45 after its discount of 5. Payment b settles 'Suco'
  // and half of 'Vinho', which leaves 15 of the 90 open. Payments c and d name no item of this
  // order, so their 5 and 10 go to that remainder.
  const records = {
    'restaurante/pedidos/realizados/o': {
      data: '2026-04-10',
      valor: 90,
      valorPago: 90,
      itens: { 1: item('Pizza', 50), 2: item('Suco', 10), 3: item('Vinho', 30) },
    },
    'restaurante/pedidos/pagamentos/a': payment('04', 45, { 1: 50 }, 5),
    'restaurante/pedidos/pagamentos/b': payment('05', 25, { 2: 10, 3: 15 }),
    // An older one, which does not say what it was for.
    'restaurante/pedidos/pagamentos/c': payment('06', 5),
    // One that was taken for a dish which is gone.
    'restaurante/pedidos/pagamentos/d': payment('07', 10, { gone: 10 }),
  };
  for (const [month, worth] of [
    ['04', { Pizza: 45 }],
    ['05', { Vinho: 15, Suco: 10 }],
    ['06', { Vinho: 5 }],
    ['07', { Vinho: 10 }],
  ] as const) {
    const { totaisItensPedidos } = await cash('caixa', `2026-${month}`, records);
    // Items that got no money in the month may still be listed, with a total of 0.
    const paid = totaisItensPedidos.filter(({ total }) => total);
    expect(Object.fromEntries(paid.map(({ nome, total }) => [nome, total]))).toEqual(worth);
  }
});
