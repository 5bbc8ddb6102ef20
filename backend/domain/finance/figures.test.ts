/*
 * Runs the finance figures end to end: records are written straight to the database of a test
 * server, then the tests read the fields derived from them and what the finance routes answer. One
 * server, one token and one database serve all the tests, which run in order. What a test leaves
 * behind is therefore seen by the next ones, unless it deletes its records or uses a client or a
 * month of its own.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../../testing/server';
import type { Data, Write } from '../../types';

let back: TestServer;
let token: string;
const E = '/estabelecimentos/e';
const PAST = new Date('2026-01-10T12:00:00Z');

// The agenda leaves 40 percent of a booking to the house, so it earns 60. Corte has no commission
// of its own and falls back to that; barba has 50, which goes first. Of orders the agenda earns 10
// percent.
beforeAll(async () => {
  back = await startTestServer();
  token = (await back.person({ e: { administrador: true } })).token;
  await back.db.commit([
    { set: E, value: { id: 'e', fusoHorario: 'America/Sao_Paulo' } },
    {
      set: `${E}/agenda/bia`,
      value: { nome: 'Bia', comissaoEstabelecimento: 40, comissaoPedidos: 10 },
    },
    { set: `${E}/servicos/corte`, value: { nome: 'Corte' } },
    { set: `${E}/servicos/barba`, value: { nome: 'Barba', comissaoEstabelecimento: 50 } },
  ]);
});
afterAll(() => back.stop());

/**
 * By default an unpaid visit that took place, for the client whom most tests share. The given
 * value overrides any field.
 */
const visit = (id: string, value: Data): Write => ({
  set: `${E}/agendamentos/${id}`,
  value: {
    id,
    usuario: 'cli',
    data: '2026-01-05',
    inicio: '09:00',
    situacao: 'Realizado',
    agendas: ['bia'],
    servicos: ['corte'],
    situacaoPagamento: 'Pendente',
    dataSituacaoPagamento: PAST,
    ...value,
  },
});
/**
 * By default a sale paid in cash. A test makes it pending, or a payment for other records, through
 * the value.
 */
const entry = (id: string, value: Data): Write => ({
  set: `${E}/lancamentos/${id}`,
  value: {
    id,
    tipo: 'Entrada',
    cliente: 'cli',
    data: '2026-01-10',
    dataLancamento: PAST,
    situacaoPagamento: 'Dinheiro',
    dataSituacaoPagamento: PAST,
    ...value,
  },
});
/**
 * Without a body it is a GET, with one a POST. The token goes last in the path.
 */
const ask = async (path: string, body?: Data) => {
  const init = body && { method: 'POST', body: JSON.stringify(body) };
  return (await fetch(`${back.url}/api/financeiro/${path}/${token}`, init)).json();
};
/**
 * The tests never write quitado themselves, so what is read here was derived by the server when
 * the records were committed.
 */
const settled = (path: string) => back.db.get(`${E}/${path}`)?.['quitado'];

test('what was paid in part is settled once the rest is paid', async () => {
  const { db } = back;
  await db.commit([
    visit('half', { situacaoPagamento: 'Dinheiro', valor: 100 }),
    visit('open', { valor: 80 }),
    entry('sale', { valor: 50, valorPago: 25, valorPendente: 25 }),
    entry('taken', { valor: 60, agendamentos: ['half'], valores: { half: 60 } }),
    entry('rest', {
      situacaoPagamento: 'Pendente',
      valor: 65,
      agendamentos: ['half'],
      lancamentos: ['sale'],
      valores: { half: 40, sale: 25 },
    }),
  ]);
  // The visit has 60 of its 100 and the sale 25 of its 50. The entry that covers the other 40 and
  // 25 is still pending, so neither is settled, although both say that they were paid in cash.
  expect(['agendamentos/half', 'agendamentos/open', 'lancamentos/sale'].map(settled)).toEqual([
    false,
    false,
    false,
  ]);
  expect(await ask('lancamentos/e/agendamento/half')).toEqual(['rest', 'taken']);
  // The open sum is 65 for the pending entry plus 80 for the unpaid visit. The visit paid in part
  // is not listed as open as well, or its 40 would be owed twice. Paid are 60 for it and 25 for
  // the sale.
  expect(await ask('cliente/e/cli')).toEqual({
    itensEmAberto: [
      {
        mes: '2026-01',
        valor: 145,
        registros: [
          { tipo: 'lancamento', id: 'rest' },
          { tipo: 'agendamento', id: 'open' },
        ],
      },
    ],
    itensPagos: [expect.objectContaining({ mes: '2026-01', valor: 85 })],
  });
  // The cash book knows entries only, so the unpaid visit of 80 is not in it. The sale counts with
  // the 25 received: 25 + 60 + 65 = 150, of which 85 are paid.
  expect(await ask('entradas-saidas/e')).toEqual([
    {
      mes: '2026-01',
      vlTotal: 150,
      vlPago: 85,
      dias: [{ dia: '2026-01-10', vlTotal: 150, vlPago: 85 }],
    },
  ]);

  await db.commit([
    {
      update: `${E}/lancamentos/rest`,
      value: { situacaoPagamento: 'Pix', dataSituacaoPagamento: PAST },
    },
  ]);
  expect(['agendamentos/half', 'lancamentos/sale', 'lancamentos/rest'].map(settled)).toEqual([
    true,
    true,
    true,
  ]);
  // The 65 have moved from open to paid: 85 + 65 = 150.
  expect(await ask('cliente/e/cli')).toMatchObject({
    itensEmAberto: [{ valor: 80 }],
    itensPagos: [{ valor: 150 }],
  });
});

test('what is left of a rest is owed for the visit, too', async () => {
  const half = { situacaoPagamento: 'Pix', valor: 100 };
  // An entry of 40 that pays one other record, named by the key in valores.
  const pays = (id: string, paid: string, value: Data) =>
    entry(id, { valores: { [paid]: 40 }, valor: 40, ...value });
  await back.db.commit([
    visit('deep', half),
    pays('rest1', 'deep', { agendamentos: ['deep'], valorPago: 0, valorPendente: 40 }),
    pays('rest2', 'rest1', { lancamentos: ['rest1'], situacaoPagamento: 'Pendente' }),
  ]);
  const all = () => ['agendamentos/deep', 'lancamentos/rest1', 'lancamentos/rest2'].map(settled);
  // The debt goes down a chain: 40 of the visit went to the first rest, which received nothing and
  // passed all of it on to the second. While that one is pending, nothing above it is settled.
  expect(all()).toEqual([false, false, false]);
  // Only the last link is paid, yet the two records above it have to follow.
  await back.db.commit([{ update: `${E}/lancamentos/rest2`, value: { situacaoPagamento: 'Pix' } }]);
  expect(all()).toEqual([true, true, true]);
  // Nobody can pay with what he gets by it.
  const circle = { lancamentos: ['rest2'], valorPago: 0, valorPendente: 40 };
  // Now the second and the third rest name each other as payers. Following the payers must come to
  // an end, and neither may count as settled through the other.
  await back.db.commit([
    pays('rest3', 'rest2', circle),
    {
      update: `${E}/lancamentos/rest2`,
      value: { lancamentos: ['rest1', 'rest3'], valorPendente: 40 },
    },
  ]);
  expect(settled('lancamentos/rest3')).toBe(false);
  // The entries go before the visit that they pay, and all of it is gone before the next test.
  await back.db.commit([1, 2, 3].map((n) => ({ delete: `${E}/lancamentos/rest${n}` })));
  await back.db.commit([{ delete: `${E}/agendamentos/deep` }]);
});

test('nobody owes the rest of a visit that does not take place', async () => {
  const half = (id: string) => visit(id, { usuario: 'vera', valor: 20, situacaoPagamento: 'Pix' });
  // Both visits get the same share, so an entry is worth twice that: 15 received and 25 still
  // pending.
  const shares = (value: number) => ({ valores: { vera1: value, vera2: value }, valor: 2 * value });
  const common = { cliente: 'vera', agendamentos: ['vera1', 'vera2'] };
  await back.db.commit([
    ...[half('vera1'), half('vera2')],
    entry('came', { ...common, ...shares(7.5) }),
    entry('left', { ...common, ...shares(12.5), situacaoPagamento: 'Pendente' }),
  ]);
  // One sum for each month with something open; an empty list means that nothing is owed.
  const owed = async () => {
    const { itensEmAberto } = await ask('cliente/e/vera');
    return itensEmAberto.map(({ valor }: Data) => valor);
  };
  const change = (situacao: string) =>
    back.db.commit([{ update: `${E}/agendamentos/vera1`, value: { situacao } }]);

  expect(await owed()).toEqual([25]);
  await change('Cancelado');
  // Half of the pending 25 was for the cancelled visit, so only the 12.5 of the other one remain.
  expect(await owed()).toEqual([12.5]);
  // The driver still asks for it.
  await change('Saiu p/ Entrega');
  // The cancelled share must come back when the state changes again, so it cannot simply be lost
  // on the way.
  expect(await owed()).toEqual([25]);
  // Nor does money vanish that the client says to have paid: the staff looks at the proof.
  const { registros } = (await ask('cliente/e/vera')).itensEmAberto[0];
  // What is open here is the pending entry, so the ids are looked up among the entries.
  const sent = registros.map(({ id }: Data) => `${E}/lancamentos/${id}`);
  const prove = (pgto: Data | null) =>
    back.db.commit(sent.map((update: string) => ({ update, value: { pgto } })));
  // A proof without a validation is still waiting for an answer. As long as it is there,
  // cancelling the visit leaves the 25 as they are; once it is removed, the share goes after all.
  await prove({ comprovante: { arquivo: { id: 'f' }, validacao: null } });
  await change('Cancelado');
  expect(await owed()).toEqual([25]);
  await prove(null);
  expect(await owed()).toEqual([12.5]);
  await back.db.commit(['vera1', 'vera2'].map((id) => ({ delete: `${E}/agendamentos/${id}` })));
  expect(await owed()).toEqual([]);
  // Deleting the visits clears what was owed, but the 15 that were received stay in their entry.
  expect(back.db.get(`${E}/lancamentos/came`)).toMatchObject({ valor: 15 });
});

test('nor its share of a rest that was itself paid in part', async () => {
  const paid = { usuario: 'lia', valor: 50, situacaoPagamento: 'Pix' };
  const ids = ['lia1', 'lia2'];
  // Two visits of 50 are paid by one entry of 100, of which 20 came in. The missing 80 went into a
  // later entry, together with 10 for a sale that has nothing to do with the visits.
  await back.db.commit([
    ...ids.map((id) => visit(id, paid)),
    entry('part', {
      cliente: 'lia',
      agendamentos: ids,
      valores: { lia1: 50, lia2: 50 },
      valor: 100,
      valorPago: 20,
      valorPendente: 80,
    }),
    entry('later', {
      cliente: 'lia',
      lancamentos: ['part', 'soap'],
      valores: { part: 80, soap: 10 },
      valor: 90,
      situacaoPagamento: 'Pendente',
    }),
    entry('soap', { cliente: 'lia', valor: 10, valorPago: 0, valorPendente: 10 }),
  ]);
  const owed = async () =>
    (await ask('cliente/e/lia')).itensEmAberto.map(({ valor }: Data) => valor);
  const change = (id: string, situacao: string) =>
    back.db.commit([{ update: `${E}/agendamentos/${id}`, value: { situacao } }]);

  await change('lia1', 'Cancelado');
  // Half of the 80 belonged to the cancelled visit. The other 40 and the 10 of the sale remain.
  expect(await owed()).toEqual([50]);
  await change('lia2', 'Cancelado');
  expect(await owed()).toEqual([10]);
  // With both visits cancelled, the entry shrinks to the 20 that it received, and only the sale is
  // still owed.
  expect(back.db.get(`${E}/lancamentos/part`)).toMatchObject({ valor: 20, valorPago: 20 });
  await change('lia1', 'Realizado');
  // A visit that takes place after all brings its 40 back.
  expect(await owed()).toEqual([50]);
  await back.db.commit(ids.map((id) => ({ delete: `${E}/agendamentos/${id}` })));
  expect(await owed()).toEqual([10]);
});

test('what came for a cancelled visit may be given back: its rest is owed neither before nor twice', async () => {
  const { db } = back;
  const total = async (client: string) =>
    (await ask(`cliente/e/${client}`)).itensEmAberto.map(({ valor }: Data) => valor);
  // Some charge nothing before the day.
  for (const situacoesCobranca of [null, ['Realizado']]) {
    await db.commit([{ update: E, value: { situacoesCobranca } }]);
    // Each row gives what is owed at four moments: at first, after the cancellation, after the
    // payment is undone, and once the visit takes place after all. Shared means that the same
    // entries pay two visits, of which only the first is cancelled.
    for (const [tipo, shared, owed] of [
      ['lancamento', false, [[30], [], [], [50]]],
      ['agendamento', false, [[30], [], [], [50]]],
      ['lancamento', true, [[60], [30], [50], [100]]],
    ] as const) {
      // A name for each round keeps its records apart from those of the other rounds, as nothing
      // is deleted in between.
      const client = `${tipo}${shared}${situacoesCobranca}`;
      const visits = shared ? [`${client}1`, `${client}2`] : [`${client}1`];
      const change = (situacao: string) =>
        db.commit([{ update: `${E}/agendamentos/${visits[0]}`, value: { situacao } }]);
      const pays = (id: string, value: number, situacaoPagamento: string) =>
        entry(client + id, {
          cliente: client,
          situacaoPagamento,
          agendamentos: visits,
          valores: Object.fromEntries(visits.map((one) => [one, value])),
          valor: value * visits.length,
        });
      // Each visit costs 50, with 20 received and 30 pending. It is only confirmed, so under the
      // second setting it is not charged yet, but the pending entry is expected among the open
      // items all the same.
      const paid = { usuario: client, valor: 50, situacao: 'Confirmado', situacaoPagamento: 'Pix' };
      await db.commit([
        ...visits.map((id) => visit(id, paid)),
        pays('came', 20, 'Pix'),
        pays('left', 30, 'Pendente'),
      ]);
      const found = [await total(client)];
      await change('Cancelado');
      found.push(await total(client));
      const id = tipo === 'lancamento' ? `${client}came` : visits[0];
      // Undoing the payment of a cancelled visit must not make its 20 a debt. In the shared case
      // the other visit does lose its 20, and 30 becomes 50.
      await back.call('desfazerPagamento', { e: 'e', tipo, id }, token);
      found.push(await total(client));
      await change('Realizado');
      // Now nothing has been received any more, so the full 50 are owed for each visit, and no
      // share twice.
      found.push(await total(client));
      expect(found, client).toEqual(owed);
    }
  }
  // The setting belongs to the whole establishment, so it is put back for the tests that follow.
  await db.commit([{ update: E, value: { situacoesCobranca: null } }]);
});

test('visits use up the package that pays them', async () => {
  const { db } = back;
  await db.commit([
    entry('pack', { tipo: 'Pacote', valor: 100, pacote: { servico: 'corte', sessoes: 4 } }),
  ]);
  // The balance was not written with the package: it starts at all its sessions and its full
  // value.
  expect(db.get(`${E}/lancamentos/pack`)).toMatchObject({
    pacote: { sessoesSaldo: 4, valorSaldo: 100 },
  });
  await db.commit([
    visit('used', { pacote: 'pack', valor: 25 }),
    visit('missed', { pacote: 'pack', valor: 25, situacao: 'Cancelado' }),
  ]);
  // A session is worth 100 / 4 = 25. The cancelled visit is listed with the package but uses up
  // none of it.
  expect(db.get(`${E}/lancamentos/pack`)).toMatchObject({
    pacote: { servico: 'corte', sessoesSaldo: 3, valorSaldo: 75 },
    agendamentos: ['missed', 'used'],
  });
  // Deleting the visit gives its session back.
  await db.commit([{ delete: `${E}/agendamentos/used` }]);
  expect(db.get(`${E}/lancamentos/pack`)).toMatchObject({ pacote: { sessoesSaldo: 4 } });
});

test('without their package visits are owed again', async () => {
  const { db } = back;
  await db.commit([
    entry('pack', { tipo: 'Pacote', valor: 50, pacote: { sessoes: 2 } }),
    visit('owed', { pacote: 'pack', valor: 25 }),
    visit('paid', { pacote: 'pack', valor: 25, situacaoPagamento: 'Pix', pgto: {} }),
  ]);
  // Both count as settled while the package covers them, though the first has no payment of its
  // own.
  expect(['agendamentos/owed', 'agendamentos/paid'].map(settled)).toEqual([true, true]);
  await db.commit([{ delete: `${E}/lancamentos/pack` }]);
  // Deleting the package also clears the link and leaves the visit pending. The other one keeps
  // its own payment and stays settled.
  expect(db.get(`${E}/agendamentos/owed`)).toMatchObject({
    pacote: null,
    situacaoPagamento: 'Pendente',
    quitado: false,
  });
  expect(settled('agendamentos/paid')).toBe(true);
  // The client still has open visits from earlier tests, so the list need only contain this one.
  const registros = expect.arrayContaining([{ tipo: 'agendamento', id: 'owed' }]);
  expect(await ask('cliente/e/cli')).toMatchObject({ itensEmAberto: [{ registros }] });

  // Put into a package by mistake, and taken out again: how it was paid before, if at all, is how it is paid after.
  await db.commit([visit('before', { valor: 25, situacaoPagamento: 'Pago' })]);
  const change = async (id: string, pacote: string | null) => {
    await db.commit([{ update: `${E}/agendamentos/${id}`, value: { pacote } }]);
    return settled(`agendamentos/${id}`);
  };
  // The steps run one after the other. Going from one package straight to another must not
  // overwrite how the visit was paid before the first.
  const slip = async (id: string) => [
    await change(id, 'pack2'),
    await change(id, 'pack3'),
    await change(id, null),
  ];
  expect(await slip('owed')).toEqual([true, true, false]);
  expect(await slip('before')).toEqual([true, true, true]);
  expect(await slip('paid')).toEqual([true, true, true]);
});

test('an agenda gets its part of what was received, less its advances, once', async () => {
  const { db } = back;
  await db.commit([
    visit('two', {
      data: '2026-03-02',
      servicos: ['corte', 'barba'],
      valores: { corte: 50, barba: 30 },
      valor: 80,
      situacaoPagamento: 'Pix',
    }),
    visit('owed', { data: '2026-03-03', valor: 10 }),
    entry('advance', {
      tipo: 'Pagamento Agenda',
      agendaDestino: 'bia',
      valor: 20,
      data: '2026-03-04',
      dataLancamento: new Date('2026-03-04T12:00:00Z'),
    }),
  ]);
  const statement = () =>
    ask('extrato/agendas/e', {
      agenda: 'bia',
      periodo: { inicio: '2026-03-01', termino: '2026-03-31' },
    });
  // Corte brings 60 percent of 50, which is 30, and barba 50 percent of 30, which is 15: together
  // 45 released. The unpaid visit blocks 6. The advance has a negative line but is summed apart,
  // under vlVales.
  expect(await statement()).toMatchObject({
    totais: { vlBloqueado: 6, vlLiberado: 45, vlVales: 20, vlPago: 0 },
    registros: [
      { id: 'two-corte', tipo: 'Horário', vlLiberado: 30, liberado: true, descricao: 'Corte' },
      { id: 'two-barba', vlLiberado: 15 },
      { id: 'owed-corte', vlBloqueado: 6, liberado: false },
      { id: 'advance', vlLiberado: -20, vale: 'advance', liberado: true },
    ],
  });

  // The payout settles corte less the advance, 30 - 20 = 10. Its valores are keyed by line,
  // booking and service joined by a hyphen. Afterwards the prices of the booking change.
  await db.commit([
    entry('payout', {
      tipo: 'Pagamento Agenda',
      agendaDestino: 'bia',
      valor: 10,
      valores: { 'two-corte': 30, advance: -20 },
      pagamento: { servicos: { two: ['corte'] }, vales: ['advance'], pedidos: [] },
    }),
    { update: `${E}/agendamentos/two`, value: { valores: { corte: 10, barba: 70 } } },
  ]);
  // Corte keeps the 30 that were paid out, though it now costs 10. Barba is not paid out yet and
  // follows the new price: half of 70 is 35. The empty object stands for the unpaid visit, which
  // is not looked at again.
  expect(await statement()).toMatchObject({
    totais: { vlLiberado: 35, vlVales: 0, vlPago: 10 },
    registros: [
      { id: 'two-corte', vlLiberado: 30, liberado: false, dataPagamentoAgenda: expect.any(String) },
      { id: 'two-barba', vlLiberado: 35 },
      {},
      { id: 'advance', liberado: false },
    ],
  });

  // Paid is paid, whoever does the booking now, whatever is left of it.
  const kept = { id: 'two-corte', vlLiberado: 30, dataPagamentoAgenda: expect.any(String) };
  // The booking loses corte and goes to another agenda. Barba leaves this statement with it, while
  // the line that was paid out stays.
  await db.commit([
    { update: `${E}/agendamentos/two`, value: { servicos: ['barba'], agendas: ['leo'] } },
  ]);
  expect(await statement()).toMatchObject({ registros: [kept, {}, {}] });
  await db.commit([
    { delete: `${E}/agendamentos/two` },
    { update: `${E}/lancamentos/advance`, value: { situacaoPagamento: 'Pendente' } },
  ]);
  const all = { totais: { vlPago: 10 }, registros: [kept, {}, { id: 'advance', vlLiberado: -20 }] };
  expect(await statement()).toMatchObject(all);
  // Even with the booking and the advance deleted, the statement has to show both lines, from what
  // the payout recorded.
  await db.commit([{ delete: `${E}/lancamentos/advance` }]);
  expect(await statement()).toMatchObject(all);
});

test('neither cashback nor a discount is money that an order brought', async () => {
  const orders = `${E}/restaurante/pedidos`;
  const items = { a: { id: 'a', valor: 50, valorPago: 50 } };
  await back.db.commit([
    {
      set: `${orders}/realizados/less`,
      value: {
        id: 'less',
        cliente: 'eva',
        agenda: 'bia',
        data: '2026-04-02',
        valor: 50,
        valorPago: 50,
        itens: items,
      },
    },
    { update: `${orders}/realizados/less`, value: { fidelizacao: { pontos: -5 } } },
    {
      set: `${orders}/pagamentos/one`,
      value: { id: 'one', pedido: 'less', valor: 35, desconto: 10 },
    },
  ]);
  // The order cost 50, but 10 of that were a discount and 5 cashback, so it brought 35.
  expect(await ask('cliente/e/eva')).toMatchObject({ itensPagos: [{ valor: 35 }] });
  // Nor does whoever is credited with the order earn anything of them.
  const april = { agenda: 'bia', mes: '2026-04' };
  // The agenda gets 10 percent of the 35, not of the 50.
  expect(await ask('extrato/agendas/e', april)).toMatchObject({
    registros: [{ id: 'less', tipo: 'Pedido', vlLiberado: 3.5 }],
  });
});
