/*
 * Runs the invoice and payment code of the platform against one test server with its triggers,
 * partly through the HTTP routes and partly by writing payment states straight into the database
 * as a provider's report would arrive. The server, its data and Ana's token are shared, so the
 * order of the tests matters: the demo invoices of `restaurante` and `clinica` get paid along the
 * way, and a later test deletes the payments left by earlier ones. Tests that need a clean start
 * write invoices or payments with ids of their own.
 */
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { MetodoPagamento, StatusTransacao } from '../../../src/app/core/enums/fatura-plataforma';
import type { ConsultaFaturas } from '../../../src/app/platform/faturas.model';
import { demoInvoices } from '../../demo/invoices';
import { startTestServer, type TestServer } from '../../testing/server';
import type { Data } from '../../types';
import { followPayments } from './invoice-payments';
import { invoicesOf } from './invoices';
import { provider } from './payment-provider';

/**
 * Both collections belong to the operator; `fatura.estabelecimento` in an invoice names who has to
 * pay it.
 */
const INVOICES = '/estabelecimentos/operadora/lancamentos';
const PAYMENTS = '/estabelecimentos/operadora/transacoes';

let back: TestServer;
let token: string;
beforeAll(async () => {
  back = await startTestServer();
  const administrador = true;
  const ana = await back.person({
    restaurante: { administrador },
    clinica: { administrador },
    petshop: { administrador },
  });
  token = ana.token;
  // Besides the demo's invoices, petshop gets one without `dataLancamento` and two whose amounts
  // are 0 and -5. The cards are stored under Ana because `payInvoices` accepts only cards of the
  // person who asks.
  await back.db.commit([
    ...demoInvoices((key) => key),
    {
      set: `${INVOICES}/undated`,
      value: { valor: 10, fatura: { estabelecimento: 'petshop' } },
    },
    ...[0, -5].map((valor) => ({
      set: `${INVOICES}/free${valor}`,
      value: { valor, fatura: { estabelecimento: 'petshop' } },
    })),
    ...['0002', '0127', '1111'].map((end) => ({
      set: `/usuarios/${ana.id}/cartoes/${end}`,
      value: { id: end, numero: `**** **** **** ${end}` },
    })),
  ]);
});
afterAll(() => back.stop());

/**
 * Ana's token goes with each request, so only `e` decides whether she has the right to it.
 */
const call = (e: string, path: string, body: Data = {}) =>
  back.post(`/api/financeiro/${path}`, { e, token, ...body });
/**
 * The cast hides a refusal: with an error as the answer, the tests fail later, on a missing
 * `emAberto`.
 */
const ask = async (e: string) =>
  (await call(e, 'faturas', { pendentes: false })).body as unknown as ConsultaFaturas;
const open = async (e: string) => (await ask(e)).emAberto.meses.flatMap(({ faturas }) => faturas);

test('tells an establishment what is open, overdue and paid, and nobody else', async () => {
  expect(await ask('restaurante')).toMatchObject({
    emAberto: { total: 89.9, abertas: 1, vencidas: 1 },
    ocultar: false,
  });
  expect(await ask('clinica')).toMatchObject({ emAberto: { vencidas: 0 }, ocultar: true });
  expect(await ask('petshop')).toMatchObject({ emAberto: { abertas: 2, vencidas: 0 } });
  // Ana was given no role in `barbearia`.
  expect((await call('barbearia', 'faturas')).status).toBe(400);
  // The demo's fall due at midnight in São Paulo, whenever the data was made.
  expect(await open('clinica')).toEqual([
    expect.objectContaining({ dataLancamento: expect.stringMatching('T02:59') }),
  ]);
});

test('an invoice is paid once, also by two people at the same moment', async () => {
  const faturas = await open('restaurante');
  const pix = { faturas, valor: 89.9, metodo: MetodoPagamento.Pix };
  // The amount differs from the 89.9 that the server adds up itself, so this is refused before a
  // payment is written and the invoice is still free for the next calls.
  const outdated = { pagamento: { ...pix, valor: 0.01 } };
  expect((await call('restaurante', 'faturas/pagamento', outdated)).status).toBe(400);
  // `payInvoices` awaits nothing between its checks and its commit, so the first request has
  // stored its payment before another one checks. The others find the invoice among those being
  // paid. Which one wins is not fixed, hence the sorting.
  const answers = await Promise.all(
    [1, 2, 3].map(() => call('restaurante', 'faturas/pagamento', { pagamento: pix })),
  );
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 400, 400]);

  const { emAberto, transacoes, faturasTransacoes } = await ask('restaurante');
  expect(emAberto.abertas).toBe(0);
  expect(transacoes).toMatchObject([{ metodo: MetodoPagamento.Pix, valor: 89.9, status: 1 }]);
  expect(Object.keys(faturasTransacoes)).toEqual(faturas.map(({ id }) => id));

  const cancelar = { transacao: transacoes[0].id };
  // Ana administers `clinica` too, so it is not her role that fails here but the comparison with
  // the payment's own `estabelecimento`.
  expect((await call('clinica', 'cancelar/transacao', cancelar)).status).toBe(400);
  expect((await call('restaurante', 'cancelar/transacao', cancelar)).status).toBe(200);
  expect(await open('restaurante')).toHaveLength(1);

  const { body } = await call('restaurante', 'faturas/pagamento', { pagamento: pix });
  const status = StatusTransacao.Autorizado;
  // Plays the bank's report. The trigger on the payments sees Pendente become Autorizado and books
  // the invoice as paid by Pix.
  await back.db.commit([{ update: `${PAYMENTS}/${body['id']}`, value: { status } }]);
  const paid = (await ask('restaurante')).pago.meses.flatMap((month) => month.faturas);
  expect(paid.find(({ id }) => id === faturas[0].id)).toMatchObject({ situacaoPagamento: 'Pix' });
  expect((await call('restaurante', 'faturas/pagamento', { pagamento: pix })).status).toBe(400);
});

test('a refused card pays nothing and can be replaced; its code is kept nowhere', async () => {
  const faturas = await open('clinica');
  // Leaves out `valor`, which skips the comparison of amounts. Recorrencia is accepted because
  // `faturas` holds a single recurring invoice; it is stored as a credit card payment with
  // `recorrente` set.
  const pay = (cartao: string, metodo: number = MetodoPagamento.Recorrencia) =>
    call('clinica', 'faturas/pagamento', { pagamento: { faturas, metodo, cartao, cvv: '731' } });
  // The refusal ends this payment as Recusado, which leaves the invoice open for another card. The
  // unknown card after it fails before any payment is written.
  expect((await pay('0002')).body).toMatchObject({ error: 'Cartão recusado pela operadora!' });
  expect((await pay('9999')).status).toBe(400);
  expect(await open('clinica')).toHaveLength(1);

  // Cancelled while the card is still being charged, and paid by somebody else: it must not count as paid twice.
  let charged!: (refusal: null) => void;
  // Lets the test decide when the provider answers; null means that the card was not refused.
  const answer = new Promise<null>((resolve) => (charged = resolve));
  // Only the first charge waits for that answer. The later one, for card 1111, reaches the real
  // `charge` of the provider.
  vi.spyOn(provider, 'charge').mockReturnValueOnce(answer);
  onTestFinished(() => void vi.restoreAllMocks());
  const slow = pay('0127');
  // `slow` is still running, so the test waits until its payment is stored and can be cancelled.
  await expect.poll(async () => (await ask('clinica')).transacoes).toHaveLength(1);
  const [{ id }] = (await ask('clinica')).transacoes;
  expect((await call('clinica', 'cancelar/transacao', { transacao: id })).status).toBe(200);
  expect((await pay('1111')).status).toBe(200);
  // `charge` now writes Autorizado over Cancelamento. By then card 1111 has paid the invoice, so
  // the trigger turns the status into Devolvido, and `payInvoices`, which reads the payment again,
  // reports the cancellation.
  charged(null);
  expect((await slow).body).toMatchObject({
    error: 'Este pagamento foi cancelado! O valor cobrado será devolvido.',
  });
  expect(back.db.get(`${PAYMENTS}/${id}`)).toMatchObject({ status: StatusTransacao.Devolvido });
  expect(await open('clinica')).toHaveLength(0);
  // Who has paid by card sees that it worked, and where his money went.
  const listed = (await ask('clinica')).transacoes.map(({ status }) => status).sort();
  expect(listed).toEqual([StatusTransacao.Autorizado, StatusTransacao.Devolvido]);
  const { fatura } = back.db.get<{ fatura: Data }>(`${INVOICES}/${faturas[0].id}`)!;
  // The trigger spreads the old `fatura` before adding to it, so `estabelecimento` survives; a
  // recurring charge gets the payment's id as `assinatura` as well.
  expect(fatura).toMatchObject({ estabelecimento: 'clinica', assinatura: fatura['transacao'] });
  expect(back.db.get(`${PAYMENTS}/${fatura['transacao']}`)).toMatchObject({ cartao: '1111' });
  // As a value of its own: the thousandths of a moment may read the same.
  expect(JSON.stringify(back.db.list(PAYMENTS))).not.toMatch(/[":]731\b/);
});

const { Pendente, Processamento, Autorizado, Cancelamento, Devolvido, Recusado } = StatusTransacao;
const REPORTED: Record<string, number> = {
  paid: Autorizado,
  refused: Recusado,
  cancelled: Cancelamento,
  disputed: StatusTransacao.Emdisputa,
};

// Columns: the reports in order, how the invoice ends, then the final status of the Pix and of the
// card payment. In the last row the Pix returns from Emdisputa to Autorizado; a disputed payment
// already counts, so nothing is booked again or given back, and the card's money is what goes
// back.
test.each([
  ['pix cancelled, card paid, pix paid', 'Cartão Crédito', Devolvido, Autorizado],
  ['pix cancelled, pix paid, card paid', 'Cartão Crédito', Devolvido, Autorizado],
  ['pix refused, pix paid, pix paid', 'Pendente', Devolvido, Pendente],
  ['pix paid, pix disputed, pix paid, card paid', 'Pix', Autorizado, Devolvido],
])('takes the money for an invoice once: %s', async (reports, situacaoPagamento, pix, card) => {
  // Without `fatura.estabelecimento` the trigger on invoices ignores this one, so paying it does
  // not cancel the other payment, whose money then meets an invoice that is no longer open. `set`
  // starts both payments and the invoice afresh for each row.
  const invoice = `${INVOICES}/once`;
  const begun = (id: string, metodo: number) => ({
    set: `${PAYMENTS}/${id}`,
    value: { metodo, status: Pendente, valores: { once: 10 } },
  });
  await back.db.commit([
    { set: invoice, value: { valor: 10, situacaoPagamento: 'Pendente' } },
    begun('pix', MetodoPagamento.Pix),
    begun('card', MetodoPagamento.CartaoCredito),
  ]);
  for (const report of reports.split(', ')) {
    const [id, status] = report.split(' ');
    await back.db.commit([{ update: `${PAYMENTS}/${id}`, value: { status: REPORTED[status] } }]);
  }
  expect(back.db.get(invoice)).toMatchObject({ situacaoPagamento });
  expect(back.db.get(`${PAYMENTS}/pix`)).toMatchObject({ status: pix });
  expect(back.db.get(`${PAYMENTS}/card`)).toMatchObject({ status: card });
});

// Each change alters what is due, from 10 to 500 or to null, and that cancels the pending boleto.
test.each<[string, Data | null]>([
  ['corrected', { valor: 500 }],
  ['paid in cash', { situacaoPagamento: 'Dinheiro' }],
  ['deleted', null],
])('a boleto over an invoice that was %s meanwhile pays nothing', async (_, change) => {
  const invoice = (id: string) => ({
    set: `${INVOICES}/${id}`,
    value: { valor: 10, fatura: { estabelecimento: 'petshop' } },
  });
  await back.db.commit([invoice('changed'), invoice('other')]);
  const faturas = (await open('petshop')).filter(({ id }) => ['changed', 'other'].includes(id));
  // One boleto covers both invoices, 10 + 10, so a change to one of them cancels it for both and
  // `other` is called for again.
  const pagamento = { faturas, valor: 20, metodo: MetodoPagamento.Boleto };
  const { body } = await call('petshop', 'faturas/pagamento', { pagamento });
  const path = `${INVOICES}/changed`;
  await back.db.commit([change ? { update: path, value: change } : { delete: path }]);
  expect((await open('petshop')).map(({ id }) => id)).toContain('other');

  const boleto = `${PAYMENTS}/${body['id']}`;
  await back.db.commit([{ update: boleto, value: { status: Autorizado } }]);
  expect(back.db.get(boleto)).toMatchObject({ status: Devolvido });
  // The late money leaves the invoice as the change made it: "Dinheiro" stays, and the other two
  // rows have no value here.
  expect(back.db.get(path)?.['situacaoPagamento']).toBe(change?.['situacaoPagamento']);
});

test('what a stopped server left is carried on: a card is asked about again, money is given back once', async () => {
  const charge = vi.spyOn(provider, 'charge');
  const giveBack = vi.spyOn(provider, 'giveBack');
  onTestFinished(() => void vi.restoreAllMocks());
  const usuario = back.db.list('/usuarios')[0]['id'];
  const invoice = `${INVOICES}/left`;
  const left = (id: string, status: number, cartao: string) => ({
    set: `${PAYMENTS}/${id}`,
    value: { usuario, cartao, status, metodo: 3, valores: { left: 10 } },
  });
  // `followPayments` goes through all payments of the operator, so those of earlier tests would
  // add calls to the spies.
  await back.db.commit([
    ...back.db.ids(PAYMENTS).map((id) => ({ delete: `${PAYMENTS}/${id}` })),
    { set: invoice, value: { valor: 10, situacaoPagamento: 'Pendente' } },
    left('refused', Processamento, '0002'),
    left('charged', Processamento, '1111'),
    left('cancelled', Cancelamento, '1111'),
    left('late', Devolvido, '1111'),
  ]);
  await followPayments(back.db);
  // The first run charges three cards and gives back `late`. The answer for `cancelled` comes
  // after its cancellation and makes it Devolvido, so its money goes back only in this second run.
  // `late` has its `dataDevolucao` by now and is passed over.
  await followPayments(back.db);
  expect(charge.mock.calls.map(([id]) => id)).toEqual(['cancelled', 'charged', 'refused']);
  expect(giveBack.mock.calls).toEqual([['late'], ['cancelled']]);
  expect(back.db.get(invoice)).toMatchObject({ situacaoPagamento: 'Cartão Crédito' });
  expect(back.db.get(`${PAYMENTS}/refused`)).toMatchObject({ status: Recusado });
});

test('the payment begun last is listed first', async () => {
  const begun = (id: string, day: string) => ({
    set: `${PAYMENTS}/${id}`,
    value: {
      estabelecimento: 'petshop',
      status: StatusTransacao.Pendente,
      dataCadastro: new Date(day),
    },
  });
  await back.db.commit([
    begun('a', '2026-01-01'),
    begun('b', '2026-01-03'),
    begun('c', '2026-01-02'),
  ]);
  // Compares the whole list, which works because the test before deleted petshop's earlier
  // payments.
  expect((await ask('petshop')).transacoes.map(({ id }) => id)).toEqual(['b', 'c', 'a']);
});

// The numbers are days from now: when the invoice is due, and when the payment is given up. A Pix
// key lasts one day whatever the due date; a boleto lasts five days from the later of its
// beginning and the due date, so 0 + 5 = 5 and 10 + 5 = 15.
test.each([
  ['a Pix key', MetodoPagamento.Pix, -30, 1],
  ['a boleto for what is due already', MetodoPagamento.Boleto, -30, 5],
  ['a boleto for what is still to be due', MetodoPagamento.Boleto, 10, 15],
])('an invoice is called for again when nobody pays %s', async (_, metodo, due, days) => {
  const DAY = 24 * 60 * 60 * 1000;
  const begun = Date.now();
  const at = (day: number) => new Date(begun + day * DAY);
  // One name serves as establishment, invoice and payment, and differs per row, so the rows don't
  // see each other's invoices.
  const shop = `loja${metodo}${due}`;
  const path = `${PAYMENTS}/${shop}`;
  const bill = { valor: 10, dataLancamento: at(due), fatura: { estabelecimento: shop } };
  const value = { estabelecimento: shop, metodo, dataCadastro: at(0), valores: { [shop]: 10 } };
  await back.db.commit([
    { set: `${INVOICES}/${shop}`, value: bill },
    { set: path, value: { ...value, status: StatusTransacao.Pendente } },
  ]);
  // Reads the invoices directly, since nobody administers this shop and the route would refuse.
  const openInvoices = () => invoicesOf(shop, back.db).emAberto.abertas;
  // About 14 minutes before the limit the payment still holds the invoice. At the limit itself it
  // is given up, because the comparison is `<=`.
  await followPayments(back.db, at(days - 0.01));
  expect(openInvoices()).toBe(0);
  await followPayments(back.db, at(days));
  expect(openInvoices()).toBe(1);

  // Money that arrives after the payment was given up goes back, even though the invoice is open
  // again.
  await back.db.commit([{ update: path, value: { status: StatusTransacao.Autorizado } }]);
  expect(back.db.get(path)).toMatchObject({ status: StatusTransacao.Devolvido });
});
