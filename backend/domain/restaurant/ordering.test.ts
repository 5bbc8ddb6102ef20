/*
 * Drives one running test server through its calls and its document store, from the published menu
 * and order dates to carts, payments, cashback, invoices and print settings. A test writes
 * documents, lets the server's own writes follow, calls a function as one of three people or as
 * nobody, and reads what is stored. The server and its data are shared by the whole run, so the
 * tests depend on going one after another. `beforeEach` restores the base menu and settings; a
 * test that adds other documents may have to delete them itself.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { FormatoFidelizacao } from '../../../src/app/core/enums/fidelizacao';
import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { DEFAULT_PROJECT } from '../../server';
import { startTestServer, type TestServer } from '../../testing/server';
import { worked } from '../../testing/worked';
import type { Data } from '../../types';

const { fidelizacao, pedidosUsuarioNaoCadastrado, restaurantes } = Funcionalidades;
let back: TestServer;
const people: Record<string, { id: string; token: string }> = {};
const E = '/estabelecimentos/e';
const R = `${E}/restaurante`;
const ORDERS = `${R}/pedidos/realizados`;

// Three people with one role each in the establishment `e`. They are made once and keep their ids
// and tokens, so what is stored under a person's id can outlive the test that wrote it.
beforeAll(async () => {
  back = await startTestServer();
  people['staff'] = await back.person({ e: { profissional: true } });
  people['boss'] = await back.person({ e: { administrador: true } });
  people['cli'] = await back.person({ e: { cliente: true } });
});
afterAll(() => back.stop());

/**
 * Replaces each document as a whole, while an `update` changes the named fields alone. The tests
 * read right after the commit and count on the writes of the triggers being there by then.
 */
const set = (documents: Record<string, Data>) =>
  back.db.commit(Object.entries(documents).map(([path, value]) => ({ set: path, value })));
/**
 * Gives 'ok' or the text of the refusal, so that one comparison covers both. With `null` there is
 * no token, as for a guest.
 */
const call = async (who: string | null, funcao: string, params: Data) => {
  const { status, body } = await back.call(funcao, params, who && people[who].token);
  return status === 200 ? 'ok' : (body['error'] as { message: string }).message;
};
/**
 * No cart is named here: the caller's id decides which one is concluded, see `cartOf`.
 */
const conclude = (who = 'cli') => call(who, 'concluirPedidoRestaurante', { estabelecimento: 'e' });
const cartOf = (who: string) => `${R}/pedidos/andamento/${people[who].id}`;
const orders = () => back.db.list(ORDERS);
/**
 * The lists are stored as JSON text. Where nothing was published, `String` gives 'undefined' and
 * parsing it throws, so the test fails at this point and not at a later comparison.
 */
const options = (document: string) =>
  JSON.parse(String(back.db.get(`${R}/${document}`)?.['opcoes'])) as Data[];

/** A pizza with sizes and flavours, and a juice of which there are three. */
beforeEach(async () => {
  // Orders and weekly hours are deleted because each test stores its own under other ids. The
  // documents below have fixed paths and are simply overwritten. Anything else, such as
  // notifications, carts or single days, stays from one test to the next.
  await back.db.commit([
    ...back.db.ids(ORDERS).map((id) => ({ delete: `${ORDERS}/${id}` })),
    ...back.db
      .ids(`${R}/horarios/atendimento`)
      .map((id) => ({ delete: `${R}/horarios/atendimento/${id}` })),
  ]);
  // Later tests count on these numbers: `Grande` costs 60 less 10 percent, which is 54; the
  // truffle adds 5.50, the crust 8 and the combo 9. There are three juices at 12 each, and
  // delivery to `Centro` costs 6.
  await set({
    [E]: { id: 'e', funcionalidades: [restaurantes, pedidosUsuarioNaoCadastrado] },
    [`${E}/administradores/${people['boss'].id}`]: {},
    [`${R}/configuracoes`]: {},
    [`${R}/cardapio/ingredientes/borda`]: { nome: 'Borda', categorias: ['pizzas'] },
    [`${R}/cardapio/categorias/pizzas`]: {
      nome: 'Pizzas',
      idCategoriaPai: null,
      area: 'forno',
      desconto: 10,
      combos: ['trio'],
      upgrades: [{ id: 'borda', min: 0, max: 1, valor: 8 }],
      variacoes: [
        { nome: 'Grande', valor: 60 },
        { nome: 'Velha', valor: 1, ativa: false },
      ],
    },
    [`${R}/cardapio/categorias/bebidas`]: { nome: 'Bebidas', idCategoriaPai: null },
    [`${R}/cardapio/itens/pizza`]: { nome: 'Pizza', categoria: 'pizzas', sabores: 2 },
    [`${R}/cardapio/itens/suco`]: { nome: 'Suco', categoria: 'bebidas', valor: 12 },
    [`${R}/cardapio/sabores/trufa`]: { nome: 'Trufa', categoria: 'pizzas', valor: 5.5 },
    [`${R}/cardapio/combos/trio`]: { nome: 'Trio', itens: ['suco'], valor: 9 },
    [`${R}/cardapio/estoque/suco`]: { item: 'suco', saldo: 3 },
    [`${R}/teleEntregas/todas/centro`]: { nome: 'Centro', valor: 6, ativa: true, publica: true },
  });
});

/**
 * The flavour's name differs from the one on the menu, and there is no price: each test adds the
 * one that it wants to claim.
 */
const PIZZA = { item: 'pizza', variacao: 'Grande', sabores: [{ id: 'trufa', nome: 'x' }] };
const cart = (itens: Record<string, Data>, more: Data = {}) => ({
  formaRetirada: 'Imediata',
  itens,
  ...more,
});

test('the menu is published as customers may order it', async () => {
  // `toMatchObject` ignores further fields but wants lists of equal length. The single `Grande`
  // therefore also shows that the inactive size is left out, and its 54 that the category's
  // discount is already taken off.
  const [bebidas, pizzas] = options('cardapio');
  expect(bebidas).toMatchObject({ filhos: [{ extras: { valor: 12, quantidadeEstoque: 3 } }] });
  expect(pizzas).toMatchObject({
    extras: { sabores: [{ valor: 'trufa', extras: { somarOcorrencias: true } }] },
    filhos: [
      {
        valor: 'pizza',
        extras: {
          area: 'forno',
          nomeCategoria: 'Pizzas',
          variacoes: [{ valor: 'Grande', extras: { valor: 54 } }],
          saboresObrigatorios: 1,
        },
      },
    ],
  });
  // With sizes, the price stands at each size and the item itself must have none.
  expect((pizzas['filhos'] as { extras: Data }[])[0].extras).not.toHaveProperty('valor');

  // Where there are no flavours, none is asked for.
  await back.db.commit([
    { update: `${R}/cardapio/itens/pizza`, value: { categoria: 'bebidas', valor: 40 } },
  ]);
  expect(options('cardapio')[0]['filhos']).toEqual([
    expect.objectContaining({ extras: expect.not.objectContaining({ sabores: 2 }) }),
    expect.objectContaining({ valor: 'suco' }),
  ]);

  // Without any size on offer there is no price, and nothing to sell.
  await back.db.commit([
    {
      update: `${R}/cardapio/categorias/pizzas`,
      value: { variacoes: [{ nome: 'P', ativa: false }] },
    },
  ]);
  expect(options('cardapio')[1]['filhos']).toEqual([]);
});

test('a row follows its ingredient until it has numbers of its own; a discount holds below its category', async () => {
  await set({
    [`${R}/cardapio/ingredientes/bacon`]: { nome: 'Bacon', qtdMinima: 1, qtdMaxima: 3, valor: 4 },
    [`${R}/cardapio/categorias/queijos`]: { nome: 'Queijos', idCategoriaPai: 'pizzas' },
    [`${R}/cardapio/itens/brie`]: {
      nome: 'Brie',
      categoria: 'queijos',
      variacoes: [{ nome: 'P', valor: 30 }],
      ingredientes: [{ id: 'bacon' }, { id: 'borda', min: 0, max: 1, valor: 2 }],
      upgrades: [{ id: 'bacon', min: null, max: 5, valor: null }],
    },
  });
  const [, { filhos }] = options('cardapio') as { filhos: { filhos: { extras: Data }[] }[] }[];
  // The cheese lies in a category below `pizzas`, whose 10 percent still count: 30 becomes 27. The
  // bacon row has no numbers and takes 1, 3 and 4 from its ingredient; the crust row keeps its
  // own.
  expect(filhos[0].filhos[0].extras).toMatchObject({
    variacoes: [{ extras: { valor: 27 } }],
    ingredientes: [
      { id: 'bacon', nome: 'Bacon', min: 1, max: 3, valor: 4 },
      { id: 'borda', nome: 'Borda', min: 0, max: 1, valor: 2 },
    ],
  });
  // One number is enough to cut the row off from its ingredient: with a maximum of 5 of its own,
  // the minimum of 1 and the price of 4 are not filled in.
  expect(filhos[0].filhos[0].extras['upgrades']).toEqual([{ id: 'bacon', nome: 'Bacon', max: 5 }]);
  // `beforeEach` overwrites the base menu but removes nothing from it, so a category left here
  // would shift the positions by which other tests read the list.
  await back.db.commit(
    ['categorias/queijos', 'itens/brie'].map((one) => ({ delete: `${R}/cardapio/${one}` })),
  );
});

test('a menu of 400 items fits into one document, and a change is there at once', async () => {
  const rows = Array.from({ length: 20 }, (_, i) => ({
    id: `ingrediente-numero-${i}`,
    min: 0,
    max: 2,
    valor: 4.5,
  }));
  const url = `https://arquivos.exemplo.com.br/v0/b/tarvo/o/${'estabelecimentos%2F'.repeat(12)}?alt=media`;
  const many: Record<string, Data> = {};
  for (const { id } of rows) many[`${R}/cardapio/ingredientes/${id}`] = { nome: 'Queijo colonial' };
  for (let i = 0; i < 400; i++) {
    // The remainder spreads the 400 items over 20 categories, twenty in each. A category is
    // assigned twenty times under the same key with the same value, so 20 documents remain.
    many[`${R}/cardapio/categorias/c${i % 20}`] = { nome: `Categoria ${i % 20}`, upgrades: rows };
    many[`${R}/cardapio/itens/um-id-como-os-demais-${i}`] = {
      nome: 'Espaguete à bolonhesa',
      descricao: 'O molho leva seis horas e nenhuma pressa.',
      categoria: `c${i % 20}`,
      valor: 42,
      foto: { url },
      ingredientes: rows.slice(0, 6),
    };
  }
  await set(many);
  // The rows repeat in every category and item on purpose: written out in full each time, names
  // and numbers of the ingredients would take up much of the room.
  expect(String(back.db.get(`${R}/cardapio`)!['opcoes']).length).toBeLessThan(700 * 1024);
  const started = worked();
  // One item of the 400 changes. Its new price occurs nowhere else in the menu, so finding it in
  // the text proves that the list was published again within the commit.
  const [changed] = Object.keys(many).filter((path) => path.includes('/itens/'));
  await back.db.commit([{ update: changed, value: { valor: 1234.5 } }]);
  expect(JSON.stringify(options('cardapio'))).toContain('1234.5');
  expect(worked() - started).toBeLessThan(1000);
  await back.db.commit(Object.keys(many).map((path) => ({ delete: path })));
});

test('a menu that does not fit leaves the last one in place, and the administrators know', async () => {
  // Kept for the comparison below: a list that is too long must replace nothing, not even a part.
  const before = back.db.get(`${R}/cardapio`);
  const descricao = 'x'.repeat(2000);
  // The descriptions alone come to 600 times 2000, or 1,200,000 characters, well above the 700 *
  // 1024 that the test before this one allows for a whole menu.
  const many = Array.from({ length: 600 }, (_, i) => `${R}/cardapio/itens/grande${i}`);
  const item = { nome: 'Grande', categoria: 'bebidas', valor: 1, descricao };
  await set(Object.fromEntries(many.map((path) => [path, item])));
  expect(back.db.get(`${R}/cardapio`)).toEqual(before);
  const inbox = '/notificacoes/metodos/aplicativo';
  const told = back.db.entries(inbox, ['usuario', '==', people['boss'].id]);
  expect(told).toMatchObject([[expect.any(String), { tipo: 'CARDAPIO_NAO_PUBLICADO' }]]);
  // The notification has to go as well. The next test expects the list of this administrator to
  // hold exactly one entry, that of its new order.
  await back.db.commit([...many, `${inbox}/${told[0][0]}`].map((path) => ({ delete: path })));
});

test('an order is priced from the menu, and made once', async () => {
  // The upgrade claims a price of -50, which must not count. From the menu the pizza costs 54 +
  // 5.50 for the truffle + 8 for the crust + 9 for the combo, which is 76.50.
  const pizza = { ...PIZZA, combo: 'trio', upgrades: [{ id: 'borda', quantidade: 1, valor: -50 }] };
  await set({
    [cartOf('cli')]: cart(
      { 1: { ...pizza, valor: 20 }, 2: { item: 'suco', itemCombo: '1', combo: 'trio', valor: 0 } },
      { valor: 20 },
    ),
  });
  // The cart said 20. Nothing is ordered at a price that the customer has not seen; the refusal
  // names the right one.
  expect(await conclude()).toContain('mudou para R$ 76,50');
  expect(orders()).toHaveLength(0);

  // Now the prices are right, but the cart also claims to be done, paid and number 99. These
  // fields are the server's to decide, and the order below shows its own values.
  const right = {
    [cartOf('cli')]: cart(
      {
        1: { ...pizza, valor: 76.5 },
        2: { item: 'suco', itemCombo: '1', combo: 'trio', valor: 0 },
        // Not a part of any combo.
        3: { item: 'pizza', itemCombo: '1', combo: 'trio', valor: 0 },
        4: { item: 'centro', categoria: 'tele-entrega', valor: 6 },
      },
      {
        formaRetirada: 'Tele Entrega',
        teleEntrega: { opcao: 'centro', endereco: { endereco: 'Rua A' } },
        situacao: 'Realizado',
        quitado: true,
        numero: 99,
      },
    ),
  };
  await set(right);
  // Both calls are under way at once and both report success, but the count below must still be
  // one.
  expect(await Promise.all([conclude(), conclude()])).toEqual(['ok', 'ok']);
  // Another window was late.
  await set(right);
  // The cart that was written again holds items that are already ordered. It is gone as soon as
  // the write is through, and concluding once more answers 'ok' without a second order.
  expect(back.db.get(cartOf('cli'))).toBeNull();
  expect(await conclude()).toBe('ok');
  expect(orders()).toHaveLength(1);
  // The sum is 76.50 + 6 for the delivery; the juice is a part of the combo and costs nothing
  // more. It is the first order of its day, hence number 1.
  expect(orders()[0]).toMatchObject({
    cliente: people['cli'].id,
    numero: 1,
    valor: 82.5,
    quitado: false,
    cancelado: false,
    situacao: 'Aguardando Confirmação',
    areas: ['forno', null],
    itens: {
      1: { nome: 'Pizza', valor: 76.5 },
      2: { nome: 'Suco', itemCombo: '1', valor: 0 },
      4: { nome: 'Centro', valor: 6 },
    },
  });
  // Items 1, 2 and 4 are left. The pizza that claimed to be a free part of the combo is dropped,
  // as the combo lists the juice alone.
  expect(Object.keys(orders()[0]['itens'] as Data)).toHaveLength(3);
  // The juice counts against the stock although it came with a combo: 3 - 1 = 2.
  expect(back.db.get(`${R}/cardapio/estoque/suco`)).toMatchObject({
    saldo: 2,
    pedidosAposAtualizacao: 1,
  });
  const nome = String(back.db.get(`/usuarios/${people['cli'].id}`)!['nome']);
  // Notifications are not cleared between tests, and the list must have one entry. A test placed
  // before this one that makes an order has to delete what it caused.
  expect(
    back.db.list('/notificacoes/metodos/aplicativo', ['usuario', '==', people['boss'].id]),
  ).toMatchObject([{ tipo: 'NOVO_PEDIDO', conteudo: expect.stringContaining(nome) }]);
  // Who orders is a client from then on, whose name the staff reads.
  expect(back.db.get(`/estabelecimentos/e/clientes/${people['cli'].id}`)).toMatchObject({ nome });

  const { id } = orders()[0];
  // `cancelado` follows from `situacao`, and the juice goes back: 2 + 1 = 3.
  await back.db.commit([{ update: `${ORDERS}/${id}`, value: { situacao: 'Cancelado' } }]);
  expect(orders()[0]).toMatchObject({ cancelado: true });
  expect(back.db.get(`${R}/cardapio/estoque/suco`)).toMatchObject({ saldo: 3 });
});

test('what a combo adds never takes the place of an item, whatever the ids of the cart', async () => {
  const pizza = { ...PIZZA, combo: 'trio', valor: 68.5 };
  // The customer did not choose the juice of the combo, so the server adds it. The pizza costs 54
  // + 5.50 + 9 = 68.50, and with the separate juice at 12 the sum is 80.50.
  await set({
    [cartOf('cli')]: cart({ 9: pizza, 10: { item: 'suco', valor: 12 } }, { valor: 80.5 }),
  });
  expect(await conclude()).toBe('ok');
  // The added juice takes the id 11, after the highest one in the cart. Counting on from the
  // pizza's 9 would have overwritten the juice at 10, which is paid for.
  expect(orders()).toMatchObject([{ valor: 80.5, itens: { 10: { valor: 12 }, 11: { valor: 0 } } }]);

  // This id is 2 to the power of 54, beyond the whole numbers that JavaScript tells apart. Adding
  // 1 gives the same number again, so the added juice would land on the pizza itself; the cart is
  // refused instead.
  await set({ [cartOf('cli')]: cart({ '18014398509481984': pizza }, { valor: 68.5 }) });
  expect(await conclude()).toContain('incompletos');
});

test('hundreds of random carts cost what a child with coins would count, whatever they say', async () => {
  // All choices derive from `n`, so a failing cart can be made again. For `n` = 4 there are two
  // pizzas with one truffle, no crust, no juice and no delivery.
  for (let n = 0; n < 400; n++) {
    const [pizzas, juices, forged] = [1 + (n % 3), n % 4, n % 5 === 0];
    const [truffles, crust, district] = [(n >> 2) % 3, (n >> 3) % 2, n % 7 === 0];
    // The expected sum is counted in whole cents, apart from the server's own code and without
    // rounding. For `n` = 4 it is 2 * (5400 + 550) = 11900.
    let coins = pizzas * (5400 + truffles * 550 + crust * 800) + juices * 1200;
    // The pizzas of a cart are alike, so each claims its equal share: 11900 / 2 / 100 = 59.50. The
    // negative prices of flavours and crust must have no effect on the result.
    const pizza = {
      ...PIZZA,
      sabores: Array.from({ length: truffles }, () => ({ id: 'trufa', nome: 'x', valor: -3 })),
      upgrades: [{ id: 'borda', quantidade: crust, valor: -9 }],
      valor: (coins - juices * 1200) / pizzas / 100,
    };
    const itens: Record<string, Data> = {};
    // With `n` in front, the ids differ from those of the carts before; the digit after it keeps
    // pizzas, juices and delivery apart.
    for (let i = 0; i < pizzas; i++) itens[`${n}1${i}`] = { ...pizza };
    for (let i = 0; i < juices; i++) itens[`${n}2${i}`] = { item: 'suco', valor: 12 };
    if (district) {
      coins += 600;
      itens[`${n}30`] = { item: 'centro', categoria: 'tele-entrega', valor: 6 };
    }
    // One pizza claims to cost a cent, in turn by its price and by its total, so that neither
    // field is believed.
    if (forged) itens[`${n}10`][n % 2 ? 'valor' : 'total'] = 0.01;
    const delivery = {
      formaRetirada: 'Tele Entrega',
      teleEntrega: { opcao: 'centro', endereco: { endereco: 'Rua A' } },
    };
    // Filled up for each cart, as the base stock of three is not meant to decide anything here. A
    // cart takes three juices at most.
    await set({
      [`${R}/cardapio/estoque/suco`]: { item: 'suco', saldo: 9 },
      [cartOf('cli')]: cart(itens, district ? delivery : {}),
    });
    const answer = await conclude();
    const [order] = orders();
    // The missing flavour comes first: a pizza without one is refused as not available, even if
    // its price was forged as well. A forged price alone is answered with the right sum.
    if (!truffles)
      expect({ n, answer }).toEqual({ n, answer: expect.stringContaining('não estão') });
    else if (forged)
      expect({ n, answer }).toEqual({ n, answer: expect.stringContaining(reais(coins)) });
    else
      expect({ n, answer, valor: order['valor'] }).toEqual({ n, answer: 'ok', valor: coins / 100 });
    // The next round reads the first order of the list, so the one made here must not stay.
    if (order) await back.db.commit([{ delete: `${ORDERS}/${order['id']}` }]);
  }
});
/**
 * Writes cents as the refusals do: 11900 becomes 119,00. It needs no separator for thousands, as
 * the dearest cart here stays below 300.
 */
const reais = (coins: number) => (coins / 100).toFixed(2).replace('.', ',');

const JUICE = { 1: { item: 'suco', valor: 12 } };
const DATED = { quantidadeOpcoesProximosDias: 3 };
// The columns are the cart's items, its other fields, the settings and a part of the refusal.
// Prices are right where another reason is tested: four juices do cost 48, and the pizza without
// flavour 54, so that a wrong sum cannot be what stops them. The juice that names itself as its
// combo is a part of nothing and leaves the cart empty. The free delivery names no district
// although one is on offer.
test.each<[string, Record<string, Data>, Data, Data, string]>([
  ['sold out', { 1: { item: 'suco', quantidade: 4, valor: 12, total: 48 } }, {}, {}, 'somente 3'],
  ['gone', { 1: { item: 'gone', valor: 5 } }, {}, {}, 'não estão mais disponíveis'],
  ['no flavour', { 1: { ...PIZZA, sabores: [], valor: 54 } }, {}, {}, 'não estão mais'],
  [
    'longer than anybody reads',
    Object.fromEntries(Array.from({ length: 501 }, (_, i) => [i, { item: 'suco', valor: 12 }])),
    {},
    {},
    'itens demais',
  ],
  ['parts of nothing', { 1: { item: 'suco', itemCombo: '1', valor: 0 } }, {}, {}, 'nenhum item'],
  [
    'a way that is for the staff',
    JUICE,
    { formaRetirada: 'Imediata' },
    { opcoesRetiradaPedidosCliente: ['Entregue na Mesa'] },
    'forma de retirada',
  ],
  ['a table that is gone', JUICE, { formaRetirada: 'Entregue na Mesa', mesa: 'x' }, {}, 'a mesa'],
  [
    'a day that is over',
    JUICE,
    { formaRetirada: 'Retirar no Local', data: '2026-01-01', horario: '12:00' },
    DATED,
    'a data e o horário',
  ],
  [
    'free delivery',
    JUICE,
    { formaRetirada: 'Tele Entrega', teleEntrega: { endereco: { endereco: 'Rua A' } } },
    {},
    'opção de entrega',
  ],
  ['cashback that nobody has', JUICE, { valorPago: 5 }, {}, 'cashback'],
  ['blocked', JUICE, {}, { bloqueiarRealizacaoPedidos: true }, 'liberado'],
])('%s is refused', async (_, itens, more, settings, message) => {
  await set({ [`${R}/configuracoes`]: settings, [cartOf('cli')]: cart(itens, more) });
  expect(await conclude()).toContain(message);
  expect(orders()).toHaveLength(0);
  // A refused cart stays where it is, so that the customer can correct it and try again.
  expect(back.db.get(cartOf('cli'))).not.toBeNull();
});

test('deliveries to customers end with the last district for them; a house without any delivers everywhere', async () => {
  const centro = `${R}/teleEntregas/todas/centro`;
  const order = async (teleEntrega: Data = {}) => {
    const more = {
      formaRetirada: 'Tele Entrega',
      teleEntrega: { endereco: { endereco: 'Rua A' }, ...teleEntrega },
    };
    await set({ [cartOf('cli')]: cart(JUICE, more) });
    return conclude();
  };
  // The district still exists but is not offered to customers. This must not be taken for a house
  // without districts, which would deliver anywhere: naming the district and leaving it out are
  // both refused.
  for (const withdrawn of [{ publica: false }, { ativa: false }]) {
    await back.db.commit([{ update: centro, value: withdrawn }]);
    expect(await order()).toContain('a forma de retirada');
    expect(await order({ opcao: 'centro' })).toContain('a forma de retirada');
  }
  await back.db.commit([{ delete: centro }]);
  await back.db.commit([{ delete: `${R}/teleEntregas` }]);
  // No district exists any more, so the same order without `opcao` now passes.
  expect(await order()).toBe('ok');
});
test('an order is for a time that is offered, and the whole of what was written comes with it', async () => {
  // Twelve characters 300 times over: a text of 3600, which must arrive uncut.
  const observacoes = 'Sem cebola. '.repeat(300);
  await set({
    [`${R}/configuracoes`]: { ...DATED, fatorHorariosEntrega: '12:00' },
    [`${R}/horarios/atendimento/a`]: {
      dias: [0, 1, 2, 3, 4, 5, 6],
      inicio: '00:01',
      termino: '23:59',
    },
  });
  // The first entry is today, the second tomorrow. Tomorrow's times are still ahead at whatever
  // hour the test runs.
  const { valor: data } = options('horarios')[1];
  const order = (horario: string) =>
    set({
      [cartOf('cli')]: cart(JUICE, {
        formaRetirada: 'Retirar no Local',
        mesa: 'left over',
        data,
        horario,
        observacoes,
        // No list: the staff's screens would fail with it.
        informativos: { length: 1 },
      }),
    }).then(() => conclude());
  // The steps are twelve hours long and begin at 00:01, so the day offers 00:01 and 12:01. One
  // minute later is within the opening hours but not on the list.
  expect(await order('12:02')).toContain('a data e o horário');
  expect(await order('12:01')).toBe('ok');
  // An order that is picked up has no table, so the one left in the cart becomes null.
  expect(orders()).toMatchObject([{ data, horario: '12:01', mesa: null, observacoes }]);
  expect(orders()[0]).not.toHaveProperty('informativos');
});

test('cashback pays the items, and is gone', async () => {
  await set({
    [E]: { id: 'e', funcionalidades: [restaurantes, fidelizacao] },
    [`${E}/config/fidelizacao`]: {
      formato: FormatoFidelizacao.Cashback,
      cashback: { utilizacaoCliente: true },
      percentual: 10,
    },
    [`${ORDERS}/old`]: {
      cliente: people['cli'].id,
      dataCadastro: new Date(Date.now() - 1e9),
      situacao: 'Realizado',
      quitado: true,
      fidelizacao: { pontos: 20 },
    },
    [cartOf('cli')]: cart(
      { 1: { item: 'suco', valor: 12 }, 2: { item: 'suco', valor: 12 } },
      { valorPago: 15.5 },
    ),
  });
  expect(await conclude()).toBe('ok');
  // The items cost 24 and 15.50 is paid in cashback. It fills the items in turn: 12 for the first,
  // the remaining 3.50 for the second. On the order, points that are spent are negative.
  expect(orders().find(({ valor }) => valor === 24)).toMatchObject({
    valorPago: 15.5,
    fidelizacao: { pontos: -15.5 },
    itens: { 1: { valorPago: 12 }, 2: { valorPago: 3.5 } },
  });
});

test('cashback that the staff takes off an order is paid, too', async () => {
  // The first item costs 4 but carries 5 points, so one of them must move on to the second.
  const itens = {
    1: { id: '1', valor: 4, fidelizacao: { pontos: -5 } },
    2: { id: '2', valor: 5, quantidade: 2, total: 10 },
  };
  const withCashback = { valor: 14, fidelizacao: { pontos: -5 }, itens };
  // One order is stored with its cashback from the start, the other first earns a point and is
  // then corrected. Both ways must end alike.
  await set({
    [`${ORDERS}/balcao`]: withCashback,
    [`${ORDERS}/corrigido`]: { valor: 14, fidelizacao: { pontos: 1 }, itens: { 2: itens[2] } },
  });
  await back.db.commit([{ update: `${ORDERS}/corrigido`, value: withCashback }]);
  const paid = {
    valorPago: 5,
    quitado: false,
    itens: { 1: { valorPago: 4 }, 2: { valorPago: 1 } },
  };
  expect(back.db.get(`${ORDERS}/balcao`)).toMatchObject(paid);
  expect(back.db.get(`${ORDERS}/corrigido`)).toMatchObject(paid);
  // What changes later leaves it as it is.
  await back.db.commit([{ update: `${ORDERS}/balcao`, value: { situacao: 'Realizado' } }]);
  // What was counted as cashback is kept on the order. Without that, a later write could count the
  // same 5 a second time.
  expect(back.db.get(`${ORDERS}/balcao`)).toMatchObject(paid);

  // Nobody spends more than there is.
  const cliente = people['cli'].id;
  const earned = { dataCadastro: new Date(Date.now() - 1e9), quitado: true, valor: 1 };
  await set({
    [E]: { id: 'e', funcionalidades: [restaurantes, fidelizacao] },
    [`${ORDERS}/antes`]: { cliente, ...earned, situacao: 'Realizado', fidelizacao: { pontos: 3 } },
    [`${ORDERS}/dele`]: { ...withCashback, cliente },
    [`${ORDERS}/avulso`]: withCashback,
  });
  // The client has earned 3, so the 5 on the order shrink to 3.
  expect(back.db.get(`${ORDERS}/dele`)).toMatchObject({
    valorPago: 3,
    fidelizacao: { pontos: -3 },
  });
  // The same order as `balcao`, which kept its 5. Now that the establishment has the loyalty
  // function, an order without a client has nobody whose points it could spend.
  expect(back.db.get(`${ORDERS}/avulso`)).toMatchObject({ quitado: false, fidelizacao: null });

  // Nor what went elsewhere while the order was cancelled; other money for it stays.
  const move = (id: string, situacao: string) =>
    back.db.commit([{ update: `${ORDERS}/${id}`, value: { situacao } }]);
  const { itens: partly } = back.db.get(`${ORDERS}/dele`) as { itens: Record<number, Data> };
  const cash = { ...partly, 2: { ...partly[2], valorPago: 6 } };
  // 6 in money for the second item come on top of the 3 in cashback, which makes 9.
  await back.db.commit([{ update: `${ORDERS}/dele`, value: { itens: cash, valorPago: 9 } }]);
  await move('dele', 'Cancelado');
  const spends = { cliente, dataCadastro: new Date(), valor: 2, fidelizacao: { pontos: -2 } };
  // While the order is cancelled its 3 points are free again, and this one takes 2 of them.
  await set({ [`${ORDERS}/outro`]: spends });
  await move('dele', 'Confirmado');
  // One point is left, so the cashback falls from 3 to 1 and the sum from 9 to 7. The 2 that are
  // missing are taken from the first item, which cashback had paid; the 6 in money stay with the
  // second.
  const reopened = {
    valorPago: 7,
    fidelizacao: { pontos: -1 },
    itens: { 1: { valorPago: 1 }, 2: { valorPago: 6 } },
  };
  expect(back.db.get(`${ORDERS}/dele`)).toMatchObject(reopened);
  await move('dele', 'Cancelado');
  await move('dele', 'Confirmado');
  // Nothing was spent elsewhere this time, so cancelling and reopening must come back to the same
  // numbers.
  expect(back.db.get(`${ORDERS}/dele`), 'still there').toMatchObject(reopened);
});

test('a guest orders once, and finds the order after signing up', async () => {
  const clienteNaoCadastrado = { nome: 'Bia', telefone: '+5551988887777', captcha: 'x' };
  const pedido = cart({ 1: { item: 'suco', valor: 12 } }, { clienteNaoCadastrado });
  const order = (more: Data = {}) =>
    call(null, 'concluirPedidoSemCadastro', { e: 'e', pedido: { ...pedido, ...more } });
  expect(await order({ clienteNaoCadastrado: { ...clienteNaoCadastrado, captcha: '' } })).toContain(
    'robô',
  );
  expect(await order()).toBe('ok');
  // The guest has no stored cart that could be removed, so the same order is sent again in full.
  // It is answered with 'ok' and not made twice.
  expect(await order()).toBe('ok');
  expect(orders()).toMatchObject([{ cliente: null, clienteNaoCadastrado: { nome: 'Bia' } }]);
  // The captcha is checked with the call and does not belong in the order.
  expect(orders()[0]['clienteNaoCadastrado']).not.toHaveProperty('captcha');
  // The phone links the two: once a user with the same number exists, the guest's order gets that
  // user as its client.
  await set({ '/usuarios/bia': { nome: 'Bia', telefone: '+5551988887777' } });
  expect(orders()).toMatchObject([{ cliente: 'bia' }]);
});

test('who is blocked does not order, neither as a guest with that phone; the staff still takes it', async () => {
  const bloqueio = { ativo: true, mensagem: 'Fale conosco!' };
  const telefone = '+5551988886666';
  const itens = { 1: { item: 'suco', valor: 12 } };
  const cliente = people['cli'].id;
  // The block stands in two places, under the id of a person with the app and under a phone number
  // for somebody without it. The cart of the staff orders for the same blocked client.
  await set({
    [`${E}/clientes/${cliente}`]: { bloqueio },
    [`${E}/clientes/${telefone}`]: { bloqueio, telefone },
    [cartOf('cli')]: cart(itens),
    [cartOf('staff')]: cart({ 2: itens[1] }, { cliente }),
  });
  expect(await conclude()).toBe('Fale conosco!');
  const clienteNaoCadastrado = { nome: 'Bia', telefone, captcha: 'x' };
  const pedido = cart(itens, { clienteNaoCadastrado });
  expect(await call(null, 'concluirPedidoSemCadastro', { e: 'e', pedido })).toBe('Fale conosco!');
  expect(orders()).toHaveLength(0);
  expect(await conclude('staff')).toBe('ok');

  await set({ [`${E}/clientes/${cliente}`]: { bloqueio: { ...bloqueio, ativo: false } } });
  // Blocked before the person had the app.
  await set({ [`/usuarios/${cliente}`]: { telefone } });
  expect(await conclude()).toBe('Fale conosco!');
  // Somebody else who is blocked gave this phone as his own.
  await set({
    [`${E}/clientes/${telefone}`]: { telefone },
    '/usuarios/other': { telefone: '+5551988885555' },
    [`${E}/clientes/other`]: { bloqueio, telefone },
  });
  expect(await conclude()).toBe('ok');
  // Otherwise the phone would still belong to these users in the tests that follow.
  await back.db.commit([{ delete: `/usuarios/${cliente}` }, { delete: '/usuarios/other' }]);
  expect(orders()).toHaveLength(2);
});

test('a closed establishment takes orders from its staff alone', async () => {
  const itens = { 1: { item: 'suco', valor: 12 } };
  const clienteNaoCadastrado = { nome: 'Bia', telefone: '+5551988884444', captcha: 'x' };
  const pedido = cart(itens, { clienteNaoCadastrado });
  await set({ [cartOf('cli')]: cart(itens), [cartOf('staff')]: cart(itens) });
  // Two ways to be closed: the establishment is inactive, or it is active but lacks the restaurant
  // function. Customers and guests get the same reason in each.
  for (const [closed, why] of [
    [{ admin: { ativo: false } }, /inativo/],
    [
      { admin: { ativo: true }, funcionalidades: [pedidosUsuarioNaoCadastrado] },
      /não recebe pedidos/,
    ],
  ] as const) {
    await back.db.commit([{ update: E, value: closed }]);
    expect(await conclude()).toMatch(why);
    expect(await call(null, 'concluirPedidoSemCadastro', { e: 'e', pedido })).toMatch(why);
  }
  // The establishment still lacks the function here; the order of the staff goes through all the
  // same.
  expect(await conclude('staff')).toBe('ok');
  expect(orders()).toHaveLength(1);
});

test('the staff marks items as done and gives them another price', async () => {
  const itens = {
    1: { id: '1', area: 'a', valor: 5, quantidade: 2, total: 10 },
    2: { id: '2', area: 'b', valor: 1, valorPago: 1 },
  };
  await set({ [`${ORDERS}/o`]: { id: 'o', itens, valor: 11, situacao: 'Confirmado' } });
  const params = { e: 'e', pedido: 'o' };
  expect(await call('cli', 'itemPedidoProntoRealizado', { ...params, item: '1' })).toContain(
    'permissão',
  );
  // `vistos` lists the items that the screen had shown. Item 1 is in the area but not among them,
  // so the call succeeds and leaves it open: nobody marks as done what he has not seen.
  expect(
    await call('staff', 'itemPedidoProntoRealizado', {
      ...params,
      item: null,
      area: 'a',
      vistos: ['2'],
    }),
  ).toBe('ok');
  expect(orders()[0]).not.toMatchObject({ itens: { 1: { realizado: true } } });
  expect(
    await call('staff', 'itemPedidoProntoRealizado', { ...params, item: null, area: 'a' }),
  ).toBe('ok');
  // The whole area is done now, but item 2 belongs to another one, so the order is not ready.
  expect(orders()[0]).toMatchObject({ pronto: false, itens: { 1: { realizado: true } } });
  await call('staff', 'itemPedidoProntoRealizado', { ...params, item: '2' });
  const prices = { ...params, itens: [{ item: '1', valor: 6.1 }] };
  expect(await call('staff', 'atualizarValorItensPedido', prices)).toContain('permissão');
  expect(await call('boss', 'atualizarValorItensPedido', prices)).toBe('ok');
  // Two pieces at 6.10 make 12.20, and with the other item at 1 the order comes to 13.20. It is
  // ready since the call before, when item 2 was marked.
  expect(orders()[0]).toMatchObject({ pronto: true, valor: 13.2, itens: { 1: { total: 12.2 } } });
  // One cent below the 1 that was already paid for this item.
  const below = { ...params, itens: [{ item: '2', valor: 0.99 }] };
  expect(await call('boss', 'atualizarValorItensPedido', below)).toContain('Já foi pago mais');

  const { id, token } = people['staff'];
  // The day is read from the order, as the server set it by the clock of the establishment, which
  // may differ from that of the machine running the test.
  const totals = () =>
    fetch(`${back.url}/api/pedidos/totalizador-diario/e/${orders()[0]['data']}/${token}`);
  expect((await totals()).status).toBe(400);
  const permissoes = [PermissoesProfissional.restaurantesPainelPedidos];
  await set({ [`${E}/profissionais/${id}`]: { permissoes } });
  // The three pieces are two of item 1 and one of item 2. Before the permission was stored, the
  // same request was answered with 400.
  expect(await (await totals()).json()).toMatchObject({
    itensPedidos: [{}, { nmCategoria: 'Tele Entrega' }, { quantidade: 3, vlPendente: 13.2 }],
  });
});

test('what an order earns follows its prices, also that of an item which had none', async () => {
  await set({
    [E]: { id: 'e', funcionalidades: [restaurantes, fidelizacao] },
    [`${E}/config/fidelizacao`]: { formato: FormatoFidelizacao.Cashback, percentual: 10 },
  });
  const itens = { 1: { id: '1', item: 'suco', valor: 0 } };
  const price = async (order: Data, valor: number) => {
    await set({ [`${ORDERS}/o`]: { id: 'o', itens, valor: 0, ...order } });
    const prices = { e: 'e', pedido: 'o', itens: [{ item: '1', valor }] };
    expect(await call('boss', 'atualizarValorItensPedido', prices)).toBe('ok');
    return orders()[0]['fidelizacao'];
  };
  // The item had no price and the order no points; 10 percent of 30 are 3.
  expect(await price({}, 30)).toEqual({ pontos: 3 });
  // An order that the staff entered without points does not begin to earn because its price
  // changes.
  expect(await price({ usuarioCadastro: 'staff' }, 30)).toBeNull();
  const earning = { 1: { ...itens[1], valor: 20, fidelizacao: { pontos: 2 } } };
  const fromStaff = { usuarioCadastro: 'staff', itens: earning, fidelizacao: { pontos: 2 } };
  // This one was entered by the staff, too, but already earns 2 on 20, so its points follow the
  // price to 3.
  expect(await price(fromStaff, 30)).toEqual({ pontos: 3 });
});

test('a payment is invoiced once, to the buyer who is named', async () => {
  const payments = `${R}/pedidos/pagamentos`;
  await set({
    [`${R}/nfce`]: { focusNFe: { tokenProducao: 'x' } },
    [`${ORDERS}/o`]: { id: 'o', valor: 10 },
    [`${payments}/a`]: { id: 'a', valor: 10, pedido: 'o' },
    [`${payments}/b`]: { id: 'b', valor: 5, pedido: 'o' },
  });
  const doc = { numero: '529.982.247-25', nome: 'Ana <b>&' };
  const emit = (id: string, tipo: string | null) =>
    call('boss', 'emitirNfce', { e: 'e', pagamentos: [{ id }], doc: { ...doc, tipo } });
  // The second call for the same payment must not make another invoice.
  expect(await emit('a', 'CPF')).toBe('ok');
  expect(await emit('a', 'CPF')).toContain('já foi emitida');
  // Without a type of document the buyer is not named, although name and number are sent along;
  // the page of `b` is checked for that below.
  expect(await emit('b', null)).toBe('ok');
  const page = (id: string) => {
    const nfce = back.db.get(`${payments}/${id}`)!['nfce'];
    return back.db.get(`${R}/pedidos/nfces/${nfce}`)!['info'] as { htmlDanfe: string };
  };
  // The name contains markup characters, which must arrive on the page as text.
  expect(page('a').htmlDanfe).toContain('Consumidor: CPF 529.982.247-25, Ana &#60;b&#62;&#38;');
  expect(page('b').htmlDanfe).not.toContain('Ana');
  // With the wrong document it is cancelled, and made anew.
  const { nfce: id } = back.db.get(`${payments}/a`)!;
  const justificativa = 'O documento era de outra pessoa';
  // Cancelling frees this payment alone: `b` is still invoiced and refused, `a` gets a new one.
  expect(await call('boss', 'cancelarNfce', { e: 'e', id, justificativa })).toBe('ok');
  expect(await emit('b', 'CPF')).toContain('já foi emitida');
  expect(await emit('a', 'CPF')).toBe('ok');

  await back.db.commit([{ delete: `${ORDERS}/o` }]);
  // Payments of a deleted order go with it unless they have an invoice, so both stay here.
  expect(back.db.ids(payments)).toEqual(['a', 'b']);
  // Read again, as `a` was invoiced anew and the id from above is that of the cancelled invoice.
  const { nfce } = back.db.get(`${payments}/a`)!;
  expect(await call('boss', 'cancelarNfce', { e: 'e', id: nfce, justificativa })).toBe('ok');
  // With its invoice cancelled and its order gone, nothing holds payment `a` any longer. At the
  // first cancellation the order still existed, and the payment stayed.
  expect(back.db.ids(payments), 'what came for an order that is gone').toEqual(['b']);
});

test('order dates follow the weekly hours, single days and the clock on the wall', async () => {
  await set({
    [`${R}/configuracoes`]: { fatorHorariosEntrega: '01:00', horasAntecedencia: 1 },
    [`${R}/horarios/atendimento/a`]: {
      dias: [0, 1, 2, 3, 4, 5, 6],
      inicio: '18:00',
      termino: '01:00',
      formasRetirada: [],
    },
    [`${R}/horarios/atendimento/b`]: {
      dias: [0, 1, 2, 3, 4, 5, 6],
      inicio: '11:00',
      termino: '14:00',
      categorias: ['c'],
      quantidadeOpcoes: 2,
    },
  });
  const dates = () => options('horarios') as { valor: string; extras: Data }[];
  const evening = dates().find(({ extras }) => extras['inicio'] === '18:00')!;
  // Closing at 01:00 less one hour of notice puts the last order at midnight. That is the next day
  // already, so this day's part ends at 23:59. Hourly times from 18:00 to 23:00 make six.
  expect(evening.extras).toMatchObject({ termino: '23:59' });
  expect(evening.extras['horarios']).toHaveLength(6);
  // Yesterday's hours reach into today.
  const night = dates().find(({ valor }) => valor === evening.valor)!;
  expect(night.extras).toMatchObject({
    inicio: '00:00',
    termino: '00:00',
    horarios: [{ valor: '00:00' }, { valor: '01:00' }],
  });
  expect(evening.extras).not.toHaveProperty('formasRetirada');
  // Lunch has a number of its own and is offered on two dates, while the evening without one goes
  // on through all the days.
  expect(dates().filter(({ extras }) => extras['categorias'])).toHaveLength(2);

  await set({ [`${R}/configuracoes`]: { fatorHorariosEntrega: '', horasAntecedencia: 1 } });
  const lunch = dates().find(({ extras }) => extras['inicio'] === '11:00')!;
  // The step is half an hour here. From 11:00 to 14:00, both included, that makes seven: the hour
  // of notice shortens the time for orders, not the list of delivery times.
  expect(lunch.extras['horarios']).toHaveLength(7);

  const day = evening.valor;
  await set({
    [`${R}/horarios/data/atual`]: {
      datas: { [day]: { data: day, inicio: '00:00', termino: '00:00' } },
    },
  });
  // From 00:00 to 00:00 means closed, which takes away lunch and evening of this day. What is left
  // is the night, which belongs to the hours of the day before.
  const ofDay = dates().filter(({ valor }) => valor === day);
  expect(ofDay.map(({ extras }) => extras['inicio'])).toEqual(['00:00']);
});

// The second column holds the single day's hours, the third what is offered of lunch, 11:30 to
// 15:00, and dinner, 19:00 to 23:00. With 17:00 to 23:00, lunch is over before the day opens and
// drops out, and dinner begins at 17:00. With 11:00 to 01:00, lunch opens earlier and dinner runs
// past midnight; the part after it counts for the next day.
test.each([
  ['saved unchanged', '11:30 - 23:00', ['11:30 - 15:00', '19:00 - 23:00']],
  ['closes earlier', '11:30 - 22:00', ['11:30 - 15:00', '19:00 - 22:00']],
  ['opens earlier and closes after midnight', '11:00 - 01:00', ['11:00 - 15:00', '19:00 - 23:59']],
  ['lunch alone, and longer', '11:30 - 17:00', ['11:30 - 17:00']],
  ['dinner alone, from the pause on', '17:00 - 23:00', ['17:00 - 23:00']],
  ['within the pause', '16:00 - 18:00', ['16:00 - 18:00']],
  ['closed', '00:00 - 00:00', []],
])('a single day keeps the pause between lunch and dinner: %s', async (_, own, offered) => {
  const dias = [0, 1, 2, 3, 4, 5, 6];
  // The single day of the case before is still stored and has to be emptied first.
  await set({
    [`${R}/horarios/data/atual`]: { datas: {} },
    [`${R}/horarios/atendimento/a`]: { dias, inicio: '11:30', termino: '15:00' },
    [`${R}/horarios/atendimento/b`]: { dias, inicio: '19:00', termino: '23:00' },
  });
  const dates = () => options('horarios') as { valor: string; extras: Data }[];
  // Two entries a day, so the seventh is the first one of the day three days from now.
  const day = dates()[6].valor;
  const [inicio, termino] = own.split(' - ');
  await set({ [`${R}/horarios/data/atual`]: { datas: { [day]: { data: day, inicio, termino } } } });
  const ofDay = dates().filter(({ valor }) => valor === day);
  const spans = ofDay.map(({ extras }) => `${extras['inicio']} - ${extras['termino']}`);
  // Hours within the pause touch neither lunch nor dinner, so both rules take them over and the
  // same span comes twice. The set leaves one.
  expect([...new Set(spans)]).toEqual(offered);
});

test('the print agent gets its file without a sign-in, and no more than its settings', async () => {
  // Who is not signed in belongs to no project: the default one answers.
  await back.server.stores.get(DEFAULT_PROJECT).documents.commit([
    { set: `${R}/configImpressao`, value: { rodape: 'Volte sempre', senha: 'nunca' } },
    { set: `${R}/areas/todas/forno`, value: { nome: 'Forno' } },
  ]);
  const file = (area: string) => fetch(`${back.url}/api/pedidos/config/impressao/e/${area}`);
  const answer = await file('forno');
  expect(answer.headers.get('Content-Disposition')).toBe('attachment; filename="config.json"');
  const config = await answer.json();
  // The password stands in the same document as the footer, so the answer must pick its fields and
  // not pass on the whole.
  expect(config).toMatchObject({ estabelecimento: 'e', area: 'forno', rodape: 'Volte sempre' });
  expect(config).not.toHaveProperty('senha');
  // Without an area in the address the file is for the establishment as a whole; an area that does
  // not exist is refused.
  expect(await (await file('')).json()).not.toHaveProperty('area');
  expect((await file('gone')).status).toBe(400);
});

test('cashback that went elsewhere is owed for the item that it had paid, whatever was added later', async () => {
  const spends = {
    cliente: people['cli'].id,
    dataCadastro: new Date(),
    valor: 30,
    fidelizacao: { pontos: -30 },
  };
  const earned = { ...spends, dataCadastro: new Date(Date.now() - 1e9), quitado: true };
  await set({
    [E]: { id: 'e', funcionalidades: [restaurantes, fidelizacao] },
    [`${ORDERS}/antes`]: { ...earned, situacao: 'Realizado', fidelizacao: { pontos: 30 } },
    [`${ORDERS}/dele`]: { ...spends, itens: { m: { id: 'm', valor: 30 } } },
  });
  const change = (value: Data) => back.db.commit([{ update: `${ORDERS}/dele`, value }]);
  // Read back from the store, because the server has written into item `m` by now that it is paid.
  const { itens } = back.db.get(`${ORDERS}/dele`) as { itens: Data };
  await change({ valor: 60, itens: { ...itens, b: { id: 'b', valor: 30 } } });
  await change({ situacao: 'Cancelado' });
  // The 30 points are free while the order is cancelled, and this one takes all of them.
  await set({ [`${ORDERS}/outro`]: spends });
  await change({ situacao: 'Confirmado' });
  // The whole 30 are owed again, and they are taken from `m`, which they had paid. Item `b` never
  // had any and is not touched.
  expect(back.db.get(`${ORDERS}/dele`)).toMatchObject({
    valorPago: 0,
    itens: {
      b: expect.not.objectContaining({ valorPago: expect.anything() }),
      m: { valorPago: 0 },
    },
  });
});

describe('of an order of 50, cashback pays what money leaves', () => {
  const itens = { 1: { id: '1', valor: 20 }, 2: { id: '2', valor: 30 } };
  const spends = { valor: 50, fidelizacao: { pontos: -25 } };
  // The same two items with what is paid of each; `null` stands for nothing yet.
  const paid = (first: number | null, second: number | null) => ({
    1: { ...itens[1], valorPago: first },
    2: { ...itens[2], valorPago: second },
  });
  // The columns are the order before, the change and the result. With 40 paid in money, 10 are
  // left, so 10 of the 25 points are spent and the others go back. In the fifth case 55 are
  // stored, 25 of them cashback: 30 are money, cashback can fill 20 at first, and none once the
  // order costs 20. In the last one the 25 without a client are taken from the first item, 20, and
  // from the second, 5, which leaves the 10 in money.
  test.each<[string, Data, Data, Data]>([
    [
      'given when a part was paid',
      { valor: 50, valorPago: 20, itens: paid(20, null) },
      { fidelizacao: { pontos: -25 } },
      { valorPago: 45, fidelizacao: { pontos: -25 }, itens: paid(20, 25) },
    ],
    [
      'more than is left to pay',
      { valor: 50, valorPago: 40, itens: paid(20, 20) },
      { fidelizacao: { pontos: -25 } },
      { valorPago: 50, fidelizacao: { pontos: -10 }, itens: paid(20, 30), quitado: true },
    ],
    [
      'given when all was paid',
      { valor: 50, valorPago: 50, itens: paid(20, 30) },
      { fidelizacao: { pontos: -25 } },
      { valorPago: 50, fidelizacao: null, itens: paid(20, 30), quitado: true },
    ],
    [
      'an item is taken off',
      { ...spends, itens },
      { valor: 20, itens: { 1: { ...itens[1], valorPago: 20 } } },
      { valorPago: 20, fidelizacao: { pontos: -20 }, quitado: true },
    ],
    [
      'an item is taken off that money had paid',
      { ...spends, valorPago: 55, itens: paid(20, 30) },
      { valor: 20, itens: { 1: { ...itens[1], valorPago: 20 } } },
      { valorPago: 30, fidelizacao: null, quitado: true },
    ],
    [
      'another client gets the order',
      { ...spends, itens },
      { cliente: 'other' },
      { valorPago: 0, fidelizacao: null, itens: paid(0, 0), quitado: false },
    ],
    [
      'nobody gets the order, which money had paid in part',
      { ...spends, valorPago: 35, itens: paid(20, 15) },
      { cliente: null },
      { valorPago: 10, fidelizacao: null, itens: paid(0, 10), quitado: false },
    ],
  ])('%s', async (_, before, change, after) => {
    const cliente = people['cli'].id;
    const earned = { valor: 1, dataCadastro: new Date(Date.now() - 1e9), quitado: true };
    // The older order earns exactly the 25 points that the cases spend, so a smaller number in a
    // result comes from the order and not from a lack of points.
    await set({
      [E]: { id: 'e', funcionalidades: [restaurantes, fidelizacao] },
      [`${E}/config/fidelizacao`]: { formato: FormatoFidelizacao.Cashback },
      [`${ORDERS}/antes`]: { cliente, ...earned, fidelizacao: { pontos: 25 } },
      [`${ORDERS}/o`]: { cliente, situacao: 'Confirmado', ...before },
    });
    await back.db.commit([{ update: `${ORDERS}/o`, value: change }]);
    expect(back.db.get(`${ORDERS}/o`)).toMatchObject(after);
    // A write that has nothing to do with money must not move it again; the word 'later' tells
    // this failure from the one above.
    await back.db.commit([{ update: `${ORDERS}/o`, value: { situacao: 'Realizado' } }]);
    expect(back.db.get(`${ORDERS}/o`), 'later').toMatchObject(after);
  });
});
