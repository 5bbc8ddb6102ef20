/*
 * Checks the two menu rules on the smallest menu that can tell their cases apart: one category and
 * one item in it. Each row adds flavours or combos to either of them and names the ids that must
 * come back.
 */
import type { Cardapio, ExtrasCategoria, ExtrasItem } from './cardapio-publicado.model';
import { categoriasSemSabores, combosNoCardapio } from './oferta-cardapio.rules';

const SABORES = [{ valor: 's', label: 'Calabresa' }];
const COMBOS = [{ valor: 'c', label: 'Com bebida' }];

function cardapio(categoria: Partial<ExtrasCategoria>, item: Partial<ExtrasItem>): Cardapio {
  const nos = [
    { valor: 'pizzas', label: 'Pizzas', extras: { tipo: 'categoria', ...categoria } },
    { valor: 'pizza', label: 'Pizza', extras: { tipo: 'item', categoria: 'pizzas', ...item } },
  ];
  // The cast is needed because the nodes carry just the fields that the rules read.
  return new Map(nos.map((no) => [no.valor, no])) as unknown as Cardapio;
}

it.each([
  ['flavours that no item takes', { sabores: SABORES }, {}, ['pizzas']],
  ['flavours of an item', { sabores: SABORES }, { sabores: 2 }, []],
  ['no flavours', {}, {}, []],
])('knows %s', (_o, categoria, item, esperado) => {
  // A category without flavours is not reported, even when its item takes none.
  expect(categoriasSemSabores(cardapio(categoria, item))).toEqual(esperado);
});

it.each([
  ['an item', {}, { combos: COMBOS }, ['c']],
  ['a category', { combos: COMBOS }, {}, ['c']],
  ['nothing', {}, {}, []],
])('finds the combos of %s', (_o, categoria, item, esperado) => {
  expect(combosNoCardapio(cardapio(categoria, item))).toEqual(esperado);
});
