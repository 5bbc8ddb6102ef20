/*
 * Checks that everything that prices an item comes to the same result: the rule for the item's
 * form, the published menu, the choice of an item, the cart and the server that concludes the
 * order. Each case writes one category, one item and its flavours to a test server, then works
 * with the menu that server publishes from them. The cases share the server, the customer and the
 * document ids c and i, so they have to run one after another.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import type { ItemCardapio, Sabor, Variacoes } from '../../../src/app/restaurant/cardapio.model';
import { porId } from '../../../src/app/restaurant/cardapio.rules';
import type { NoCardapio } from '../../../src/app/restaurant/cardapio-publicado.model';
import {
  precoNoCardapio,
  temPrecoProprio,
} from '../../../src/app/restaurant/precos-cardapio.rules';
import {
  atualizarPrecos,
  type EscolhaItem,
  montarItem,
  obterCategoria,
  obterItem,
} from '../../../src/app/restaurant/precos.rules';
import { startTestServer, type TestServer } from '../../testing/server';

const R = '/estabelecimentos/e/restaurante';
let back: TestServer;
let customer: { id: string; token: string };
/** Ordered items are known again by their ids. */
let lastId = 0;

beforeAll(async () => {
  back = await startTestServer();
  customer = await back.person({ e: { cliente: true } });
  await back.db.commit([
    { set: '/estabelecimentos/e', value: { funcionalidades: [Funcionalidades.restaurantes] } },
    { set: `${R}/configuracoes`, value: {} },
  ]);
});
afterAll(() => back.stop());

interface Case {
  /** Of the category. */
  sizes?: Variacoes;
  /**
   * Laid over a name and the category c; a case without it has an item with no price.
   */
  item?: Partial<ItemCardapio>;
  /**
   * Prices by name; the name serves as the document's id as well.
   */
  flavours?: Record<string, number>;
  /**
   * A percentage, set on the category: with 10, the item's sizes of 20 and 50 cost 18 and 45.
   */
  discount?: number;
  /** The item's form has a field for the price. */
  asks: boolean;
  /** In the menu, with "+" while there are higher ones; null for none, undefined for an item that is not there. */
  shows: string | null | undefined;
  /** What it costs, by size and flavours ("G/Camarão"); null where it can't be ordered so. */
  costs: Record<string, number | null>;
}

const P = { nome: 'P' };
const G = { nome: 'G' };
/**
 * Two groups, of which one choice each is made. Pomodoro never has a price and adds nothing: with
 * 38 and 6.5, Fina+Pesto costs 44.5 and Fina+Pomodoro 38. With null and 6.5, Fina+Pomodoro has no
 * price on either side and can't be ordered.
 */
const doughAndSauce = (dough: number | null, sauce: number | null): Variacoes => ({
  0: { label: 'Massa', variacoes: [{ nome: 'Fina', valor: dough }] },
  1: { label: 'Molho', variacoes: [{ nome: 'Pomodoro' }, { nome: 'Pesto', valor: sauce }] },
});

test.each<[string, Case]>([
  ['no sizes', { item: { valor: 30 }, asks: true, shows: '30', costs: { '': 30 } }],
  ['0,00 typed for the item', { item: { valor: 0 }, asks: true, shows: '0', costs: { '': 0 } }],
  ['no price at all', { asks: true, shows: null, costs: { '': null } }],
  [
    'sizes without prices',
    {
      sizes: [P, G],
      item: { valor: 30 },
      asks: true,
      shows: '30',
      costs: { P: 30, G: 30, X: null },
    },
  ],
  [
    'sizes without prices, and the price of the item was emptied',
    { sizes: [P, G], item: { valor: null }, asks: true, shows: null, costs: { P: null, G: null } },
  ],
  [
    '0,00 typed for every size',
    {
      sizes: [
        { ...P, valor: 0 },
        { ...G, valor: 0 },
      ],
      item: { valor: 30 },
      asks: true,
      shows: '30',
      costs: { P: 30, G: 30 },
    },
  ],
  [
    'only some sizes with prices',
    {
      sizes: [P, { ...G, valor: 40 }, { nome: 'M', valor: 0 }],
      item: { valor: 30 },
      asks: false,
      shows: '0+',
      costs: { P: null, G: 40, M: 0 },
    },
  ],
  [
    'the size with a price is out of use',
    {
      sizes: [P, { ...G, valor: 40, ativa: false }],
      item: { valor: 30 },
      asks: true,
      shows: '30',
      costs: { P: 30, G: null },
    },
  ],
  [
    'all sizes are out of use',
    {
      sizes: [{ ...P, ativa: false }],
      item: { valor: 30 },
      asks: true,
      shows: undefined,
      costs: {},
    },
  ],
  [
    'sizes of its own',
    {
      sizes: [P],
      item: {
        valor: 30,
        variacoes: [
          { ...P, valor: 20 },
          { ...G, valor: 50 },
        ],
      },
      discount: 10,
      asks: false,
      shows: '18+',
      costs: { P: 18, G: 45 },
    },
  ],
  [
    'sizes of its own that were stored without prices',
    { item: { valor: 30, variacoes: [P] }, asks: false, shows: null, costs: { P: null } },
  ],
  [
    'a composite set with free entries',
    {
      sizes: doughAndSauce(38, 6.5),
      asks: false,
      shows: '38+',
      costs: { 'Fina+Pomodoro': 38, 'Fina+Pesto': 44.5 },
    },
  ],
  [
    'a composite set in which one choice costs something',
    {
      sizes: doughAndSauce(null, 6.5),
      asks: false,
      shows: '6.5+',
      costs: { 'Fina+Pomodoro': null, 'Fina+Pesto': 6.5 },
    },
  ],
  [
    'a composite set without prices',
    {
      sizes: doughAndSauce(null, null),
      item: { valor: 30 },
      asks: true,
      shows: '30',
      costs: { 'Fina+Pomodoro': 30, 'Fina+Pesto': 30 },
    },
  ],
  [
    'flavours carry the price',
    {
      sizes: [P, G],
      item: { sabores: 2 },
      flavours: { Camarão: 60, Trufa: 70 },
      asks: true,
      shows: '60+',
      costs: { 'P/Camarão': 60, 'G/Camarão,Trufa': 130 },
    },
  ],
  [
    'flavours carry the price, and a size adds to it',
    {
      sizes: [P, { ...G, valor: 15 }],
      item: { sabores: 1 },
      flavours: { Camarão: 60 },
      asks: false,
      shows: '60+',
      costs: { 'P/Camarão': 60, 'G/Camarão': 75, P: null },
    },
  ],
  [
    'a flavour costs nothing where flavours carry the price',
    {
      item: { sabores: 1 },
      flavours: { Calabresa: 0, Camarão: 60 },
      asks: true,
      shows: '60+',
      costs: { '/Camarão': 60, '/Calabresa': null },
    },
  ],
  [
    'one flavour, on top of the price of the item',
    {
      item: { valor: 50, sabores: 1 },
      flavours: { Camarão: 5.5 },
      asks: true,
      shows: '55.5',
      costs: { '/Camarão': 55.5 },
    },
  ],
])('all agree on what an item costs: %s', async (_, { sizes = null, flavours = {}, ...one }) => {
  // Without a parent it is a top category, and the published tree starts from those.
  const category = { nome: 'C', idCategoriaPai: null, variacoes: sizes, desconto: one.discount };
  const item = { nome: 'Item', categoria: 'c', ...one.item };
  // Category and item are overwritten by the next case, but flavours are stored by name and would
  // remain from the last one. The deletes stand before the sets because a name such as Camarão
  // comes up in several cases and is then in both.
  await back.db.commit([
    ...back.db
      .ids(`${R}/cardapio/sabores`)
      .map((id) => ({ delete: `${R}/cardapio/sabores/${id}` })),
    { set: `${R}/cardapio/categorias/c`, value: category },
    { set: `${R}/cardapio/itens/i`, value: item },
    ...Object.entries(flavours).map(([nome, valor]) => ({
      set: `${R}/cardapio/sabores/${nome}`,
      value: { nome, valor, categoria: 'c' } satisfies Partial<Sabor>,
    })),
  ]);
  // The stored category has no id field, so the rule gets it added.
  expect(temPrecoProprio(item, [{ ...category, id: 'c' }])).toBe(one.asks);

  // The menu is stored as JSON text. Reading it right after the commit relies on the trigger
  // having published by the time the commit resolves.
  const menu = porId(JSON.parse(String(back.db.get(`${R}/cardapio`)!['opcoes'])) as NoCardapio[]);
  const [node, parent] = [obterItem(menu, 'i'), obterCategoria(menu, 'c')];
  // An item that isn't published leaves nothing to order, so the case ends here.
  if (!node) return expect(one.shows).toBeUndefined();
  const { valor, inicial } = precoNoCardapio(node, parent);
  expect(valor === null ? null : `${valor}${inicial ? '+' : ''}`).toBe(one.shows);

  for (const [choice, price] of Object.entries(one.costs)) {
    // An empty size stands for none: '' gives neither size nor flavours, '/Camarão' one flavour
    // without a size, and 'Fina+Pesto' a choice for each of the two groups.
    const [size, chosen] = choice.split('/');
    const [dough, sauce] = size.split('+');
    const wanted: EscolhaItem = {
      variacao: sauce ? { Massa: dough, Molho: sauce } : size || null,
      sabores: chosen ? chosen.split(',').map((id) => ({ id, nome: id })) : null,
    };
    const { valor, incompleto, semPreco } = montarItem(wanted, node, parent);
    // An incomplete choice and one without a price both count as null. The choice is part of each
    // comparison so that a failure shows which one it was.
    expect([choice, incompleto || semPreco ? null : valor]).toEqual([choice, price]);

    const id = String(++lastId);
    // A choice that can't be ordered is sent with 0, so the server has to refuse it although a
    // number is there.
    const itens = { [id]: { id, item: 'i', ...wanted, valor: price ?? 0 } };
    const cart = atualizarPrecos({ itens }, menu, false);
    // Covers both an item the cart no longer has and one that is left without a price.
    expect([choice, cart.itens?.[id]?.valor ?? null]).toEqual([choice, price]);

    // The order in progress lies under the customer's id. Each round sets it anew, so an order
    // refused in the round before doesn't get in the way.
    const path = `${R}/pedidos/andamento/${customer.id}`;
    await back.db.commit([{ set: path, value: { itens, formaRetirada: 'Imediata' } }]);
    const params = { estabelecimento: 'e' };
    const { status } = await back.call('concluirPedidoRestaurante', params, customer.token);
    // Only acceptance is compared: status 200 exactly where the choice has a price.
    expect([choice, status === 200]).toEqual([choice, price !== null]);
  }
});
