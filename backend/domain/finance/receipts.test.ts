/*
 * Checks the public receipt address end to end: records are committed to a running test server,
 * the picture is fetched over HTTP, and the texts in it are compared. The fixtures never set
 * `quitado`, which a receipt requires. It is worked out from the payment fields on commit, so
 * these tests lean on the settlement triggers too. Both tests share one server and one
 * establishment, so each starts by committing the state it needs.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import { centavos, somarCentavos } from '../../../src/app/core/format/money';
import { DEFAULT_PROJECT } from '../../server';
import { startTestServer, type TestServer } from '../../testing/server';
import type { Data, Write } from '../../types';

let back: TestServer;
const E = '/estabelecimentos/e';
const RECEIPTS = Funcionalidades.financeiroReciboPagamentoClientes;
const PRINTED = Funcionalidades.financeiroImpressaoReciboPagamentoClientes;
/**
 * A stated situation other than `Pendente` counts as paid. The date matters as well: an entry that
 * pays the rest of another settles it only once its own payment date has come.
 */
const PAID = { situacaoPagamento: 'Pix', dataSituacaoPagamento: new Date('2026-01-10T12:00:00Z') };

beforeAll(async () => {
  back = await startTestServer();
});
afterAll(() => back.stop());

/** Without a sign-in there is one project. */
const db = () => back.server.stores.get(DEFAULT_PROJECT).documents;
/**
 * Open unless `value` says otherwise, since `value` is spread last; entries below start out paid
 * instead.
 */
const visit = (id: string, value: Data): Write => ({
  set: `${E}/agendamentos/${id}`,
  value: {
    id,
    usuario: 'cli',
    data: '2026-01-05',
    inicio: '09:00',
    situacao: 'Realizado',
    situacaoPagamento: 'Pendente',
    ...value,
  },
});
const entry = (id: string, value: Data): Write => ({
  set: `${E}/lancamentos/${id}`,
  value: {
    id,
    tipo: 'Entrada',
    cliente: 'cli',
    dataLancamento: new Date('2026-01-08'),
    ...PAID,
    ...value,
  },
});
const see = (id: string) => fetch(`${back.url}/api/recibos/e/${id}`);
/**
 * Rules are drawn as paths and do not show up here. A row with an amount gives two texts, the
 * label first and then the amount.
 */
const lines = (receipt: string) =>
  [...receipt.matchAll(/<text[^>]*>([^<]*)/g)].map(([, text]) => text);

test('whoever has its address sees the receipt of a paid visit', async () => {
  // `paper` pays the visit, `extra` is an item sold along with it, and `sold` names no visit,
  // which is why it is refused below.
  await db().commit([
    {
      set: E,
      value: { nome: 'Corte\b & Cia do Bairro, Barbearia e Salão', funcionalidades: [RECEIPTS] },
    },
    visit('seen', { situacaoPagamento: 'Pix', valor: 35 }),
    entry('paper', { valor: 35, agendamentos: ['seen'], valores: { seen: 35 } }),
    entry('extra', { valor: 30, agendamentos: ['seen'], itemExtra: true, descricao: 'Pomada' }),
    entry('sold', { valor: 10 }),
  ]);
  const answer = await see('paper');
  expect(answer.headers.get('Content-Type')).toBe('image/svg+xml');
  expect(await answer.text()).toContain('Corte &#38; Cia');
  expect((await see('sold')).status).toBe(400);
  // An extra item shows its description in place of the visit, so only a rule stands between
  // `Pomada` and the total.
  expect(lines(await (await see('extra')).text()).slice(-3)).toEqual([
    'Pomada',
    'Total',
    'R$ 30,00',
  ]);

  // As the establishment wants it.
  const icone = { url: await back.server.files.put('b', 'icon.svg', 'image/svg+xml', '<svg/>') };
  await db().commit([
    { update: E, value: { funcionalidades: [RECEIPTS, PRINTED] } },
    {
      set: `${E}/config/reciboPagamentoClientes`,
      value: {
        icone,
        dataProximoPagamento: true,
        imprimeDuasVias: true,
        cabecalho: 'CNPJ 1\nRua A',
        rodape: 'Volte sempre',
      },
    },
    visit('next', { valor: 35, data: '2031-02-03', situacao: 'Confirmado' }),
    visit('later', { valor: 35, data: '2031-02-10', situacao: 'Confirmado' }),
  ]);
  const receipt = await (await see('paper')).text();
  const texts = lines(receipt);
  // A bold row holds 34 letters, and rows are broken before the control character is dropped: up
  // to `Barbearia` it counts 33, and ` e` would make 35.
  const name = ['Corte &#38; Cia do Bairro, Barbearia', 'e Salão'];
  expect(texts.slice(0, 4)).toEqual([...name, 'CNPJ 1', 'Rua A']);
  expect(texts.slice(-2)).toEqual(['Próximo pagamento: 03/02/2031', 'Volte sempre']);
  expect(receipt).toContain('href="data:image/svg+xml;base64,PHN2Zy8+"');
  // The second copy takes both the `PRINTED` feature and `imprimeDuasVias`.
  expect(receipt).toContain('<use');
});

// Each case gives its name, the fields of the entry `it`, further writes, the amounts expected per
// line, and the total.
test.each<[string, Data, Write[], string[], string]>([
  [
    'what is left of a visit, a sale and an order',
    { valor: 60, agendamentos: ['cut'], valores: { cut: 25, soap: 15, meal: 20 } },
    [],
    ['25,00', '15,00', '20,00'],
    '60,00',
  ],
  [
    'shares that were each rounded up',
    { valor: 10, agendamentos: ['cut'], valores: { cut: 3.34, soap: 3.34, meal: 3.34 } },
    [],
    ['3,33', '3,34', '3,33'],
    '10,00',
  ],
  [
    'a rest of which a part was paid, and the other along with another visit',
    {
      valor: 50,
      valorPago: 20,
      valorPendente: 30,
      agendamentos: ['cut'],
      valores: { cut: 30, soap: 20 },
    },
    [
      entry('later', {
        valor: 70,
        agendamentos: ['beard'],
        lancamentos: ['it'],
        valores: { it: 30, beard: 40 },
      }),
    ],
    ['12,00', '8,00'],
    '20,00',
  ],
  [
    'a package in instalments of a card',
    { tipo: 'Pacote', valor: 100, valorPago: 33.34, valorPendente: 66.66 },
    [
      visit('cut', { ...PAID, pacote: 'it' }),
      entry('later', { valor: 66.66, lancamentos: ['it'], valores: { it: 66.66 } }),
    ],
    [],
    '100,00',
  ],
  [
    'a rest paid in instalments, of a visit with a discount and one that is gone',
    {
      valor: 50,
      valorPago: 0,
      valorPendente: 45,
      agendamentos: ['cut'],
      valores: { cut: 30, gone: 20 },
    },
    [entry('later', { valor: 45, lancamentos: ['it'], valores: { it: 45 } })],
    ['27,00', '18,00'],
    '45,00',
  ],
])('the lines of a receipt add up to its total: %s', async (_, paid, others, parts, total) => {
  // The cases reuse the same ids, so `later` is deleted first, lest one left by another case still
  // pays for `it`. The package case gives `it` no `agendamentos`: the settlement trigger fills
  // them in from the visit whose `pacote` is `it`.
  await db().commit([
    { set: E, value: { nome: 'Corte', funcionalidades: [RECEIPTS] } },
    visit('cut', PAID),
    entry('soap', { descricao: 'Sabonete', agendamentos: null }),
    { set: `${E}/restaurante/pedidos/realizados/meal`, value: { id: 'meal', numero: 7 } },
    { delete: `${E}/lancamentos/later` },
    entry('it', paid),
    ...others,
  ]);
  const texts = lines(await (await see('it')).text());
  const amounts = texts.flatMap((text) => /^R\$ (.*)/.exec(text)?.[1] ?? []);
  expect(amounts).toEqual([...parts, total]);
  const cents = amounts.map((text) => centavos(Number(text.replace(',', '.'))));
  // Compared in whole cents, as sums of decimals could be off. The package's visit has no share of
  // its own, so there its line shows no amount and nothing is added up.
  if (parts.length) expect(somarCentavos(cents.slice(0, -1))).toBe(cents.at(-1));
  if ('soap' in ((paid['valores'] as Data) ?? {})) expect(texts).toContain('Sabonete');
});
