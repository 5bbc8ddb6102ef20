/*
 * Follows payments through the server's functions: a client sends a proof, staff accept or reject
 * it, tills pay orders, and payments are taken back. Most checks read the database afterwards,
 * since one call or commit can change visits, orders, entries and payments together. `beforeEach`
 * writes the establishment, visit a and order o anew, but does not clear entries or payments, so
 * several tests remove their own at the end. `call` turns each answer into 'ok' or the error
 * message, which lets a test compare refusals by their text.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import { startTestServer, type TestServer } from '../../testing/server';
import type { Data, Write } from '../../types';

let back: TestServer;
const E = '/estabelecimentos/e';
/** Who calls, by name. */
const people: Record<string, { id: string; token: string }> = {};

beforeAll(async () => {
  back = await startTestServer();
  people['staff'] = await back.person({ e: { profissional: true } });
  people['boss'] = await back.person({ e: { administrador: true } });
  people['cli'] = await back.person({ e: { cliente: true } });
});
afterAll(() => back.stop());

// Order o costs 30, of which 5 is already paid on its first item, matching the -5 in
// `fidelizacao`. So 25 is open: 5 on item 1 and 20 on item 2. Many amounts below rest on these
// numbers. The boss is also listed under `administradores`, and the notices are looked up under
// his id.
beforeEach(() =>
  back.db.commit([
    {
      set: E,
      value: {
        id: 'e',
        funcionalidades: [Funcionalidades.amazonS3, Funcionalidades.financeiroEnvioComprovantes],
      },
    },
    { set: `${E}/administradores/${people['boss'].id}`, value: {} },
    { set: `${E}/formasPagamento/pix`, value: { formaPadrao: 'Pix', publica: true, ativa: true } },
    { set: `${E}/agendamentos/a`, value: { id: 'a', usuario: people['cli'].id, valor: 100 } },
    {
      set: `${E}/restaurante/pedidos/realizados/o`,
      value: {
        id: 'o',
        cliente: people['cli'].id,
        valor: 30,
        valorPago: 5,
        quitado: false,
        fidelizacao: { pontos: -5 },
        itens: { 1: { valor: 10, valorPago: 5 }, 2: { valor: 10, quantidade: 2, total: 20 } },
      },
    },
  ]),
);

const call = async (who: string, funcao: string, params: Data) => {
  const { status, body } = await back.call(funcao, { e: 'e', ...params }, people[who].token);
  return status === 200 ? 'ok' : (body['error'] as { message: string }).message;
};
/**
 * The amount defaults to 100, the price of visit a, and is sent for orders too. What is booked for
 * order o is nevertheless the 25 it owes.
 */
const send = (tipo: string, id: string, path: string, who = 'cli', valor = 100) =>
  call(who, 'salvarComprovantePagamentoOnline', {
    tipo,
    info: {
      id,
      valor,
      pgto: {
        formaPagamento: 'pix',
        comprovante: { arquivo: { id: `foto-${id}`, doc: path, caminho: `${path}/foto.jpeg` } },
      },
    },
  });
const decide = (tipo: string, id: string, validar: boolean, who = 'boss') =>
  call(who, 'validarRejeitarComprovantePagamentoOnline', { tipo, id, validar });

test('a client proves a payment, and the staff accepts or rejects it once', async () => {
  const { db } = back;
  const path = `${E}/agendamentos/a`;
  // Someone who is not the client gets the same answer as for a record that does not exist.
  expect(await send('agendamento', 'a', path, 'staff')).toBe('Este registro não existe mais!');
  // The proof must belong to the record it is sent for; a file kept under another visit is
  // refused.
  expect(await send('agendamento', 'a', `${E}/agendamentos/other`)).toContain('comprovante');
  expect(await send('agendamento', 'a', path)).toBe('ok');
  // Sending the same proof again is accepted but must not add a second notice, which the check of
  // `notices()` below shows: `toMatchObject` on an array also compares its length.
  expect(await send('agendamento', 'a', path)).toBe('ok');
  // A proof that waits for a decision is found by a `validacao` of null, so sending has to store
  // it in a way this query matches.
  const waiting: Parameters<typeof db.list> = [
    `${E}/agendamentos`,
    ['pgto.comprovante.validacao', '==', null],
  ];
  expect(db.list(...waiting)).toHaveLength(1);
  const notices = () =>
    db.list('/notificacoes/metodos/aplicativo', ['usuario', '==', people['boss'].id]);
  const notice = { tipo: 'NOVO_COMPROVANTE_PAGAMENTO', info: { tipo: 'agendamento', id: 'a' } };
  expect(notices()).toMatchObject([notice]);
  expect(notices()[0]).not.toHaveProperty('dataVisualizacao');

  expect(await decide('agendamento', 'a', true, 'staff')).toContain('permissão');
  // Rejecting removes the proof, leaves the date of the rejection for the record and marks the
  // notice as seen.
  expect(await decide('agendamento', 'a', false)).toBe('ok');
  expect(db.get(path)).not.toHaveProperty('pgto');
  expect(db.get(path)).toMatchObject({ dataComprovanteRejeitado: expect.any(Date) });
  expect(notices()).toMatchObject([{ ...notice, dataVisualizacao: expect.any(Date) }]);

  // A new proof clears the earlier rejection, so the visit is not both waiting and rejected.
  await send('agendamento', 'a', path);
  expect(db.get(path)).not.toHaveProperty('dataComprovanteRejeitado');
  expect(await decide('agendamento', 'a', true)).toBe('ok');
  // Repeating the same decision is harmless, as when a button is pressed twice. The opposite
  // decision is refused, since the money has been booked.
  expect(await decide('agendamento', 'a', true)).toBe('ok');
  expect(await decide('agendamento', 'a', false)).toContain('Outra pessoa já decidiu');
  expect(db.get(path)).toMatchObject({
    situacaoPagamento: 'Pix',
    quitado: true,
    pgto: { formaPagamento: 'pix', comprovante: { validacao: { usuario: people['boss'].id } } },
  });
});

test('an order is paid by its proof, and owes all but its cashback once that is taken back', async () => {
  const { db } = back;
  const path = `${E}/restaurante/pedidos/realizados/o`;
  expect(await send('pedido', 'o', path)).toBe('ok');
  expect(await decide('pedido', 'o', true)).toBe('ok');
  expect(db.get(path)).toMatchObject({
    valorPago: 30,
    quitado: true,
    itens: { 1: { valorPago: 10 }, 2: { valorPago: 20 } },
  });
  const payments = () => db.list(`${E}/restaurante/pedidos/pagamentos`);
  // The payment holds only what the proof added, 30 - 5 = 25, split by item. This split is what
  // lets it be taken back without touching the 5 paid before.
  expect(payments()).toMatchObject([{ pedido: 'o', valor: 25, itens: { 1: 5, 2: 20 } }]);

  expect(await call('boss', 'desfazerPagamento', { tipo: 'pedido', id: 'o' })).toBe('ok');
  // Back to the state before the proof: item 1 keeps its 5, and item 2, which had nothing paid,
  // gets null.
  expect(db.get(path)).toMatchObject({
    valorPago: 5,
    quitado: false,
    itens: { 1: { valorPago: 5 }, 2: { valorPago: null } },
  });
  expect(payments()).toEqual([]);
});

test.each([
  ['agendamento', 'agendamentos/a', { valor: 165 }, { valor: 65, valores: { a: 65 } }],
  [
    'lancamento',
    'lancamentos/a',
    { valor: 165, descricao: 'Pomada' },
    { valor: 65, valores: { a: 65 } },
  ],
])('what a %s costs on top of the proof stays owed', async (tipo, record, grown, left) => {
  const { db } = back;
  const path = `${E}/${record}`;
  const client = people['cli'].id;
  // Visits name the client in `usuario` and entries in `cliente`; both are set so that one record
  // serves either case.
  const first = { id: 'a', usuario: client, cliente: client, tipo: 'Entrada', valor: 100 };
  await db.commit([{ set: path, value: first }]);
  expect(await send(tipo, 'a', path)).toBe('ok');
  // The price rises after the proof was sent, so accepting it covers 100 of 165 and must leave an
  // entry of 65.
  await db.commit([{ update: path, value: grown }]);
  expect(await decide(tipo, 'a', true)).toBe('ok');
  // Accepting twice must not create the remainder twice; the list below has to hold a single open
  // entry.
  expect(await decide(tipo, 'a', true)).toBe('ok');
  expect(db.get(path)).toMatchObject({ situacaoPagamento: 'Pix', quitado: false });
  const open = db.list(`${E}/lancamentos`, ['situacaoPagamento', '==', 'Pendente']);
  expect(open).toMatchObject([{ ...left, cliente: client }]);
  await db.commit(db.ids(`${E}/lancamentos`).map((id) => ({ delete: `${E}/lancamentos/${id}` })));
});

test('of an order that grew, its proof pays what it showed', async () => {
  const { db } = back;
  const path = `${E}/restaurante/pedidos/realizados/o`;
  expect(await send('pedido', 'o', path)).toBe('ok');
  // The new item of 40 raises the order to 70. The proof was sent when the total was 30, so
  // accepting it brings `valorPago` to 30 and leaves the new item open.
  const itens = { ...(db.get(path)!['itens'] as Data), 3: { valor: 40 } };
  await db.commit([{ update: path, value: { itens, valor: 70 } }]);
  expect(await decide('pedido', 'o', true)).toBe('ok');
  expect(db.get(path)).toMatchObject({ valorPago: 30, quitado: false });
  expect(await call('boss', 'desfazerPagamento', { tipo: 'pedido', id: 'o' })).toBe('ok');
});

test('the proof of an order that is given to another client is not shown to him', async () => {
  const { db } = back;
  const path = `${E}/restaurante/pedidos/realizados/o`;
  const client = people['cli'].id;
  await send('pedido', 'o', path);
  // While the proof is undecided, a change of client removes `pgto` as a whole.
  await db.commit([{ update: path, value: { cliente: 'other' } }]);
  expect(db.get(path)).not.toHaveProperty('pgto');

  await db.commit([{ update: path, value: { cliente: client } }]);
  await send('pedido', 'o', path);
  await decide('pedido', 'o', true);
  await db.commit([{ update: path, value: { cliente: 'other' } }]);
  // Once accepted, only the way of payment stays on the order, where the new client could see it.
  // The proof itself is kept with the payment, so the books do not lose it.
  expect(db.get(path)!['pgto']).toEqual({ formaPagamento: 'pix' });
  const payments = db.list(`${E}/restaurante/pedidos/pagamentos`);
  expect(payments).toMatchObject([{ comprovante: { arquivo: { id: 'foto-o' } } }]);
  await db.commit([{ delete: path }]);
});

test('the money of who paid and then cancelled can be booked', async () => {
  const { db } = back;
  const path = `${E}/agendamentos/a`;
  await send('agendamento', 'a', path);
  await db.commit([{ update: path, value: { situacao: 'Cancelado' } }]);
  // A cancelled visit can still have its proof accepted, because the money did arrive; accepting
  // does not revive the visit.
  expect(await decide('agendamento', 'a', true)).toBe('ok');
  expect(db.get(path)).toMatchObject({ situacao: 'Cancelado', situacaoPagamento: 'Pix' });
});

test('what a visit cost on top of its proof is not owed once it is cancelled', async () => {
  const { db } = back;
  const path = `${E}/agendamentos/grown`;
  const client = people['cli'].id;
  await db.commit([{ set: path, value: { id: 'grown', usuario: client, valor: 100 } }]);
  await send('agendamento', 'grown', path);
  await db.commit([{ update: path, value: { valor: 165, situacao: 'Cancelado' } }]);
  expect(await decide('agendamento', 'grown', true)).toBe('ok');
  const entries = () => db.list(`${E}/lancamentos`, ['agendamentos', 'array-contains', 'grown']);
  // Only the 100 of the proof is entered. The other 65 would be owed for a visit that does not
  // take place.
  expect(entries()).toMatchObject([{ valor: 100, situacaoPagamento: 'Pix' }]);

  // It takes place after all.
  await db.commit([{ update: path, value: { situacao: 'Confirmado' } }]);
  // Now 165 is due and 100 of it is paid, so an entry for the missing 65 has to appear. The order
  // of the two does not matter here.
  expect(entries().map(({ valor }) => valor)).toEqual(expect.arrayContaining([100, 65]));
  await db.commit([
    { delete: path },
    ...entries().map(({ id }) => ({ delete: `${E}/lancamentos/${id}` })),
  ]);
});

test('what came for an order goes with it, but not from under its tax invoice', async () => {
  const { db } = back;
  const order = `${E}/restaurante/pedidos/realizados/o`;
  const payments = `${E}/restaurante/pedidos/pagamentos`;
  await db.commit([
    { set: `${payments}/1`, value: { pedido: 'o', valor: 10 } },
    { set: `${payments}/2`, value: { pedido: 'o', valor: 15, nfce: 'n' } },
    { set: `${payments}/3`, value: { pedido: 'other', valor: 5 } },
    { delete: order },
  ]);
  // Payment 1 goes with its order. Payment 2 stays because of its `nfce`, and payment 3 because it
  // is for another order.
  expect(db.ids(payments)).toEqual(['2', '3']);
  await db.commit([{ delete: `${payments}/2` }, { delete: `${payments}/3` }]);
});

test('what was taken for a delivery stays with it when its fee moves behind a new dish', async () => {
  const { db } = back;
  const order = `${E}/restaurante/pedidos/realizados/fee`;
  const payment = `${E}/restaurante/pedidos/pagamentos/fee`;
  const dish = (valor: number) => ({ categoria: 'massas', valor });
  const fee = { categoria: 'tele-entrega', valor: 6 };
  await db.commit([
    { set: order, value: { itens: { 1: dish(10), 2: fee }, valor: 16 } },
    { set: payment, value: { pedido: 'fee', valor: 16, itens: { 1: 10, 2: 6 } } },
  ]);
  // The fee moves from key 2 to key 4 and a new dish takes key 3. The 6 paid under key 2 must
  // follow the fee; left where it was, it would point to an item that is gone.
  const itens = { 1: dish(10), 3: dish(5), 4: fee };
  await db.commit([{ update: order, value: { itens, valor: 21 } }]);
  expect(db.get(payment)!['itens']).toEqual({ 1: 10, 4: 6 });
  await db.commit([{ delete: order }]);
});

test('what was paid at the desk is not paid by a proof too, nor taken back under its tax invoice', async () => {
  const { db } = back;
  const order = `${E}/restaurante/pedidos/realizados/o`;
  const visit = `${E}/agendamentos/a`;
  // Both proofs are sent before the desk takes the money, so they are still waiting when the
  // records are already paid.
  await send('pedido', 'o', order);
  await send('agendamento', 'a', visit);
  const pagamentos = [
    { pedido: 'o', valor: 25, formaPagamento: 'Dinheiro', itens: { 1: 5, 2: 20 } },
  ];
  expect(await call('boss', 'salvarPagamentosPedidos', { id: 'till', pagamentos })).toBe('ok');
  await db.commit([{ update: visit, value: { situacaoPagamento: 'Dinheiro' } }]);

  for (const [tipo, id] of [
    ['pedido', 'o'],
    ['agendamento', 'a'],
  ]) {
    expect(await decide(tipo, id, true)).toContain('já foi pago de outra forma');
  }
  // The refused proof must not have added a payment of its own next to the 25 from the till.
  expect(db.list(`${E}/restaurante/pedidos/pagamentos`)).toMatchObject([{ valor: 25 }]);
  expect(db.get(visit)).toMatchObject({ situacaoPagamento: 'Dinheiro' });
  // Rejecting stays possible for an order that was paid otherwise, so its proof need not wait for
  // ever.
  expect(await decide('pedido', 'o', false)).toBe('ok');
  // Over, it counted as paid by itself, whatever was sold along with it; not so what was paid in instalments.
  const paying = `${E}/lancamentos/with-a`;
  const value = { tipo: 'Entrada', agendamentos: ['a'], valor: 5 };
  // An entry that holds a share for the visit in `valores` shows that it was really paid, so the
  // proof is refused although the status is just 'Pago'.
  await db.commit([
    { update: visit, value: { situacaoPagamento: 'Pago' } },
    { set: paying, value: { ...value, valores: { a: 5 } } },
  ]);
  expect(await decide('agendamento', 'a', true)).toContain('já foi pago de outra forma');
  // The same entry without shares and marked `itemExtra` was only sold along with the visit. It
  // proves no payment of the visit, so the proof may be accepted.
  await db.commit([{ set: paying, value: { ...value, itemExtra: true } }]);
  expect(await decide('agendamento', 'a', true)).toBe('ok');
  await db.commit([{ delete: paying }]);
  expect(db.get(visit)).toMatchObject({ situacaoPagamento: 'Pix' });
  expect(db.get(order)).toMatchObject({ valorPago: 30, quitado: true });

  // Taken back and paid again, the sale would have two tax invoices.
  const payment = `${E}/restaurante/pedidos/pagamentos/till-o`;
  const undo = () => call('boss', 'desfazerPagamento', { tipo: 'pedido', id: 'o' });
  await db.commit([{ update: payment, value: { nfce: 'n' } }]);
  expect(await undo()).toContain('cancele primeiro a NFC-e');
  await db.commit([{ update: payment, value: { nfce: null } }]);
  expect(await undo()).toBe('ok');
  expect(db.get(payment)).toBeNull();
});

test('a payment taken back leaves the entries that it shared with others', async () => {
  const { db } = back;
  const entry = (id: string, value: Data): Write => ({
    set: `${E}/lancamentos/${id}`,
    value: { id, tipo: 'Entrada', ...value },
  });
  // Visit a has a share in three entries: 50 of 75, 40 of 60, and the whole of 10. The entry
  // 'last' names no visit; it is linked to a only through 'rest'.
  await db.commit([
    { update: `${E}/agendamentos/a`, value: { situacaoPagamento: 'Dinheiro' } },
    entry('taken', { valor: 75, agendamentos: ['a', 'b'], valores: { a: 50, b: 25 } }),
    // What was left of both visits was paid in part again.
    entry('rest', {
      valor: 60,
      situacaoPagamento: 'Pix',
      valorPago: 30,
      valorPendente: 30,
      agendamentos: ['a', 'b'],
      valores: { a: 40, b: 20 },
    }),
    entry('last', {
      valor: 30,
      situacaoPagamento: 'Pendente',
      lancamentos: ['rest'],
      valores: { rest: 30 },
    }),
    entry('only', { valor: 10, agendamentos: ['a'], valores: { a: 10 } }),
  ]);
  expect(await call('staff', 'desfazerPagamento', { tipo: 'agendamento', id: 'a' })).toContain(
    'permissão',
  );
  // The second call finds nothing more to undo. It has to answer 'ok' and must not reduce the
  // shared entries again.
  for (let press = 0; press < 2; press++) {
    expect(await call('boss', 'desfazerPagamento', { tipo: 'agendamento', id: 'a' })).toBe('ok');
  }
  expect(db.get(`${E}/agendamentos/a`)).toMatchObject({
    situacaoPagamento: 'Pendente',
    quitado: false,
  });
  // The share of b in 'rest' is 20 of 60, a third, so its paid 30 and its pending 30 each shrink
  // to 10. 'last' stands for that pending part and falls from 30 to 10 with it. 'only' held
  // nothing but the share of a and is gone.
  expect(db.list(`${E}/lancamentos`)).toMatchObject([
    { id: 'last', valor: 10, valores: { rest: 10 } },
    { id: 'rest', valor: 20, valorPago: 10, valorPendente: 10, agendamentos: ['b'] },
    { id: 'taken', valor: 25, valores: { b: 25 }, agendamentos: ['b'] },
  ]);
});

test('the payment of whole visits taken back, they are owed as before', async () => {
  const { db } = back;
  const paid = { situacaoPagamento: 'Dinheiro', dataSituacaoPagamento: new Date() };
  const payment = (id: string, valores: Data, situacaoPagamento = 'Dinheiro'): Write => ({
    set: `${E}/lancamentos/${id}`,
    value: {
      id,
      tipo: 'Entrada',
      valor: 100,
      valores,
      agendamentos: ['v', 'w'],
      ...paid,
      situacaoPagamento,
    },
  });
  // Both visits cost 50, so a share of 50 in `valores` means that an entry paid the whole visit.
  const visits = ['v', 'w'].map((id) => ({
    set: `${E}/agendamentos/${id}`,
    value: { id, valor: 50, ...paid },
  }));
  const undo = () => call('boss', 'desfazerPagamento', { tipo: 'lancamento', id: 'whole' });
  // A deleted record yields undefined here, which tells an entry that is gone from one that is
  // owed again.
  const situations = () =>
    ['agendamentos/v', 'agendamentos/w', 'lancamentos/whole'].map(
      (path) => db.get(`${E}/${path}`)?.['situacaoPagamento'],
    );

  await db.commit([...visits, payment('whole', { v: 50, w: 50 })]);
  expect(await undo()).toBe('ok');
  // The entry paid both visits in full, so the debt returns to the visits and the entry is
  // deleted. If it stayed as 'Pendente', the same money would be owed twice.
  expect(situations()).toEqual(['Pendente', 'Pendente', undefined]);

  // Nobody owes a visit that is gone.
  await db.commit([visits[0], payment('whole', { v: 50, gone: 50 })]);
  expect(await undo()).toBe('ok');
  expect(situations()).toEqual(['Pendente', 'Pendente', undefined]);

  // What came besides stays paid.
  const rest = payment('rest', { w: 30 }, 'Pix');
  // Here the entry paid only 20 of the 50 of w, and 'rest' paid the other 30. Reopening w as a
  // whole would ask for those 30 again, so the entry itself becomes owed: v stays 'Dinheiro' and w
  // takes the 'Pix' of what still stands.
  await db.commit([...visits, payment('whole', { v: 50, w: 20 }), rest]);
  expect(await undo()).toBe('ok');
  expect(situations()).toEqual(['Dinheiro', 'Pix', 'Pendente']);
});

test('orders are paid together, once, and never above what they owe', async () => {
  const { db } = back;
  const path = `${E}/restaurante/pedidos/realizados`;
  await db.commit([
    {
      set: `${path}/gone`,
      value: { id: 'gone', situacao: 'Cancelado', itens: { 1: { valor: 9 } } },
    },
    {
      set: `${path}/p`,
      value: {
        id: 'p',
        valor: 8,
        itens: { 1: { valor: 8 }, 2: { valor: 0 } },
        pgto: { comprovante: { arquivo: { id: 'own' } } },
      },
    },
  ]);
  // `valor` is the sum of the item shares, which is what the server expects; one of the refused
  // cases below breaks this on purpose.
  const row = (pedido: string, itens: Data) => ({
    pedido,
    itens,
    valor: Object.values(itens as Record<string, number>).reduce((sum, one) => sum + one, 0),
    formaPagamento: 'Dinheiro',
    desconto: 0,
  });
  const pay = (id: string, pagamentos: Data[], who = 'staff') =>
    call(who, 'salvarPagamentosPedidos', {
      id,
      pagamentos,
      realizados: true,
      pgto: {
        formaPagamento: 'caixa',
        comprovante: { arquivo: { id: 'f', doc: `${path}/o`, caminho: 'f.jpeg' } },
      },
    });
  const both = [row('o', { 1: 5, 2: 20 }), row('p', { 1: 8 })];

  expect(await pay('x', both, 'cli')).toContain('permissão');
  // Each list begins with the row for order o, and in the first four it is valid by itself. The
  // second row asks for a cent too much, an item that is not there, a cancelled order or an
  // unknown one. The last list has a total that does not match its shares.
  for (const refused of [
    [both[0], row('p', { 1: 8.01 })],
    [both[0], row('p', { 3: 1 })],
    [both[0], row('gone', { 1: 9 })],
    [both[0], row('none', { 1: 9 })],
    [{ ...both[0], valor: 25_000 }],
  ]) {
    expect(await pay('x', refused)).toContain('Nada foi registrado');
  }
  // One bad row stops the whole payment, so order o must not have been paid from the good one.
  expect(db.get(`${path}/o`)).toMatchObject({ valorPago: 5, quitado: false });

  expect(await pay('x', both)).toBe('ok');
  // The id makes a retry harmless: the same id with the same rows is 'ok' again, the same id with
  // other amounts is refused, and another id finds the orders already paid.
  expect(await pay('x', both)).toBe('ok');
  expect(await pay('x', [both[0], row('p', { 1: 7 })])).toContain('outros valores');
  expect(await pay('y', both)).toContain('já foi pago');
  // The proof handed in with the payment counts as validated by the person at the till, without a
  // separate decision.
  expect(db.get(`${path}/o`)).toMatchObject({
    valorPago: 30,
    quitado: true,
    situacao: 'Realizado',
    pgto: { comprovante: { validacao: { usuario: people['staff'].id } } },
  });
  // Order p already had a proof, which is not replaced by the shared one; only the way of payment
  // is added. Its second item costs 0 and does not keep it from being `quitado`.
  expect(db.get(`${path}/p`)).toMatchObject({
    quitado: true,
    pgto: { formaPagamento: 'caixa', comprovante: { arquivo: { id: 'own' } } },
  });
  expect(db.list(`${E}/restaurante/pedidos/pagamentos`)).toMatchObject([
    { id: 'x-o', valor: 25 },
    { id: 'x-p', valor: 8 },
  ]);
});

test('what was paid for an item that was taken off the order pays the others, or what comes later', async () => {
  const { db } = back;
  const path = `${E}/restaurante/pedidos/realizados/p`;
  const [juice, bread, cake] = [{ valor: 12, valorPago: 12 }, { valor: 5 }, { valor: 25.5 }];
  const valor = { valor: 17, valorPago: 12 };
  await db.commit([{ set: path, value: { id: 'p', ...valor, itens: { 1: juice, 2: bread } } }]);
  // The juice had 12 paid on it and is taken off. Of that, 5 now pays the bread, and 7 remains
  // without an item to pay.
  await db.commit([{ update: path, value: { valor: 5, itens: { 2: bread } } }]);
  expect(db.get(path)).toMatchObject({ quitado: true, itens: { 2: { valorPago: 5 } } });
  const itens = { 2: { valor: 5, valorPago: 5 }, 3: cake };
  await db.commit([{ update: path, value: { valor: 30.5, itens } }]);
  // The 7 left over goes to the cake as soon as it is added, though the write itself gave the cake
  // no `valorPago`.
  expect(db.get(path)).toMatchObject({ quitado: false, itens: { 3: { valorPago: 7 } } });

  const pay = (paid: number) => {
    const pagamentos = [{ pedido: 'p', valor: paid, itens: { 3: paid }, formaPagamento: 'Pix' }];
    return call('staff', 'salvarPagamentosPedidos', { id: 'rest', pagamentos });
  };
  // The cake costs 25.5 but 7 of it is covered, so the full price is too much and 18.5 is the
  // rest. With the first 12 that makes 30.5, the new total.
  expect(await pay(25.5)).toContain('Nada foi registrado');
  expect(await pay(18.5)).toBe('ok');
  expect(db.get(path)).toMatchObject({ quitado: true, valorPago: 30.5 });
});

test('two tills that take the same half of a bill take it once', async () => {
  const path = `${E}/restaurante/pedidos/realizados/p`;
  await back.db.commit([{ set: path, value: { id: 'p', valor: 10, itens: { 1: { valor: 10 } } } }]);
  // `pagos` tells what the till saw as already paid on the item. Without it the second half would
  // look like a fair payment, since 5 of the 10 is still open.
  const half = (id: string, paid: number) =>
    call('staff', 'salvarPagamentosPedidos', {
      id,
      pagamentos: [
        { pedido: 'p', valor: 5, itens: { 1: 5 }, pagos: { 1: paid }, formaPagamento: 'Pix' },
      ],
    });
  // Either till may come first, so the answers are sorted before they are compared; exactly one
  // may be 'ok'.
  const answers = await Promise.all([half('till1', 0), half('till2', 0)]);
  expect(answers.sort()).toEqual([expect.stringContaining('já foi pago'), 'ok']);
  expect(back.db.get(path)).toMatchObject({ quitado: false, itens: { 1: { valorPago: 5 } } });
  // The refused till tries again under the same id, now knowing of the 5 paid. Its first attempt
  // booked nothing, so the id is still free and the second half is taken.
  expect(await half('till2', 5)).toBe('ok');
  expect(back.db.get(path)).toMatchObject({ quitado: true });
});
