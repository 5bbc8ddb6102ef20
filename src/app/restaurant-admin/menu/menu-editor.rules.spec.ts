/*
 * Checks the rules of the menu editor with small menus made up in place. The cases cover what a
 * record stores of its own and what it inherits, which choices it is offered, and the questions
 * asked before a category's prices change. Most expectations compare whole values, so a field too
 * many or too few fails as well; the questions are checked by a part of their text.
 */
import type { LinhaIngrediente, Variacoes } from '../../restaurant/cardapio.model';
import { linhaCompleta } from '../../restaurant/cardapio.rules';
import {
  categoriasPai,
  linhaGravada,
  nomeRepetido,
  opcoesIngrediente,
  perguntaPrecos,
  saboresObrigatorios,
  variacoesProprias,
} from './menu-editor.rules';

/**
 * P has a price and G has none, which the cases about prices rely on.
 */
const P = { nome: 'P', valor: 20, ativa: true };
const G = { nome: 'G', valor: null, ativa: true };
/**
 * The keys 4 and 2 leave gaps on purpose: saving sorts them by number and counts from 0, so
 * Tamanho becomes 0 and Massa 1.
 */
const composta: Variacoes = {
  4: { label: 'Massa', variacoes: [{ nome: 'Fina' }] },
  2: { label: 'Tamanho', variacoes: [P] },
};

// The columns are the edited set, the inherited one and what is stored. Missing fields are filled
// in before comparing, so { nome: 'G' } equals G with valor null and ativa true. Order and being
// out of use count as differences.
it.each<[string, Variacoes | null, Variacoes | null, Variacoes | null]>([
  ['empty', [], [P], null],
  ['the same', [P, G], [{ nome: 'P', valor: 20 }, { nome: 'G' }], null],
  ['another order', [G, P], [P, G], [G, P]],
  ['out of use', [{ ...P, ativa: false }], [P], [{ ...P, ativa: false }]],
  ['the same groups', composta, composta, null],
  [
    'groups are numbered anew',
    composta,
    [P],
    {
      0: { label: 'Tamanho', variacoes: [P] },
      1: { label: 'Massa', variacoes: [{ nome: 'Fina', valor: null, ativa: true }] },
    },
  ],
])('a set of variations is kept only where it differs: %s', (_, editadas, herdadas, guardadas) => {
  expect(variacoesProprias(editadas, herdadas)).toEqual(guardadas);
});

// Names are compared within one list at a time: the group labels form one, and the variations of
// each group another. P in both Massa and Molho is therefore allowed, while G twice in Molho is
// not. The second P of the second case is out of use and does not count.
it.each<[string | null, Variacoes | null]>([
  [null, null],
  [null, [P, G, { ...P, ativa: false }]],
  ['P', [P, G, { ...P, valor: 30 }]],
  [null, { 0: { label: 'Massa', variacoes: [P] }, 1: { label: 'Molho', variacoes: [P] } }],
  ['Massa', { 0: { label: 'Massa', variacoes: [P] }, 1: { label: 'Massa', variacoes: [G] } }],
  ['G', { 0: { label: 'Massa', variacoes: [P] }, 1: { label: 'Molho', variacoes: [G, G] } }],
])('the name that two variations in use share: %s', (nome, variacoes) => {
  expect(nomeRepetido(variacoes)).toBe(nome);
});

it('a row follows its ingredient until it differs; an empty number is a difference', () => {
  // The extras are what a row inherits when it names only the id.
  const queijo = { valor: 'q', label: 'Queijo', extras: { min: 0, max: 2, valor: 3 } };
  const gravar = (linha: LinhaIngrediente) => linhaGravada(linha, queijo);
  expect(gravar({ id: 'q', min: 0, max: 2, valor: 3 })).toEqual({ id: 'q' });
  expect(gravar({ id: 'q' })).toEqual({ id: 'q' });
  // An empty price is a value of its own here, not a missing one. It differs from the 3 of the
  // ingredient, so the whole row is stored.
  expect(gravar({ id: 'q', min: 0, max: 2, valor: null })).toEqual({
    id: 'q',
    min: 0,
    max: 2,
    valor: null,
  });
  // Fields that are absent come from the ingredient, here min 0 and valor 3, but an explicit null
  // stays.
  expect(linhaCompleta({ id: 'q', max: null }, queijo)).toEqual({
    id: 'q',
    min: 0,
    max: null,
    valor: 3,
  });
  // An ingredient that is no longer known does not make the row disappear.
  expect(linhaGravada({ id: 'gone' }, undefined)).toEqual({ id: 'gone' });
});

it('a record can take the ingredients of its category, and keeps those that it has of another one', () => {
  const ingrediente = (id: string, ...categorias: string[]) => ({ id, nome: id, categorias });
  const todos = [
    ingrediente('queijo', 'pizzas'),
    ingrediente('sal', 'x'),
    ingrediente('alho', 'x'),
  ];
  const nomes = (categoria: string | null, ...usados: string[]) =>
    opcoesIngrediente(
      todos,
      categoria,
      usados.map((id) => ({ id })),
    ).map(({ label }) => label);
  // Queijo comes by its category and alho because it is in use. 'gone' is in use too, but no
  // ingredient has that id, so there is nothing to offer.
  expect(nomes('pizzas', 'alho', 'gone')).toEqual(['queijo', 'alho']);
  // Without a category only what is in use remains.
  expect(nomes(null, 'sal')).toEqual(['sal']);
});

it('names the items that lose their price with that of the sizes', () => {
  const item = (nome: string, mais = {}) => ({ id: nome, nome, categoria: 'b', ...mais });
  // Only Xis lacks every other source of a price: Galeto has its own, Pizza has flavours, Antigo
  // is not active and Bife has variations with a price.
  const itens = [
    item('Xis'),
    item('Galeto', { valor: 30 }),
    item('Pizza', { sabores: 1 }),
    item('Antigo', { ativo: false }),
    item('Bife', { variacoes: [P] }),
  ];
  // The items are in b, which has no variations itself, so a change to its parent a has to reach
  // them.
  const categorias = [
    { id: 'a', nome: 'A', idCategoriaPai: null, variacoes: [P, G] },
    { id: 'b', nome: 'B', idCategoriaPai: 'a' },
  ];
  const perguntar = (variacoes: Variacoes | null) =>
    perguntaPrecos(itens, categorias, { id: 'a', idCategoriaPai: null, variacoes });
  // P costs 25 instead of 20, so the sizes still give a price and nobody needs to be asked.
  expect(perguntar([{ ...P, valor: 25 }])).toBeNull();
  // A size at 0 counts as having no price, and G has none either. The full stop right after Xis
  // proves that no other item is named.
  expect(perguntar([{ ...P, valor: 0 }, G])).toContain('cada um tenha o seu: Xis. Salvar');
  expect(perguntar(null)).toContain(': Xis.');
});

it('names the items whose own price ends with the first size that has one', () => {
  // Both items are priced on their own at first, but only Ravióli has a price to lose; Novo is
  // empty and is not named.
  const itens = [
    { id: '1', nome: 'Ravióli', categoria: 'a', valor: 30 },
    { id: '2', nome: 'Novo', categoria: 'a', valor: null },
  ];
  const massa = { label: 'Massa', variacoes: [{ nome: 'Fina', valor: null, ativa: true }] };
  // Massa has no price in any case, so the argument decides alone whether the set has one.
  const molho = (valor: number | null) => ({
    0: massa,
    1: { label: 'Molho', variacoes: [{ nome: 'Pesto', valor, ativa: true }] },
  });
  const categorias = [{ id: 'a', nome: 'A', idCategoriaPai: null, variacoes: molho(null) }];
  const perguntar = (variacoes: Variacoes) =>
    perguntaPrecos(itens, categorias, { id: 'a', idCategoriaPai: null, variacoes });
  // From null to 0 nothing changes, since neither is a price.
  expect(perguntar(molho(0))).toBeNull();
  expect(perguntar(molho(5))).toContain('o valor das variações: Ravióli. Salvar');
});

it('a category is never put below itself', () => {
  const categorias = [
    { id: 'a', idCategoriaPai: null },
    { id: 'b', idCategoriaPai: 'a' },
    { id: 'c', idCategoriaPai: 'b' },
    { id: 'd', idCategoriaPai: null },
  ];
  const opcoes = categorias.map(({ id }) => ({ valor: id, label: id }));
  const pais = (id: string | null) => categoriasPai(opcoes, id, categorias).map((o) => o.valor);
  // The chain is a, b, c. Choosing b or its child c as the parent of b would close a circle, so a
  // and d are left.
  expect(pais('b')).toEqual(['a', 'd']);
  // A new category has no id yet, and nothing can be below it.
  expect(pais(null)).toEqual(['a', 'b', 'c', 'd']);
});

// The columns are the flavours allowed, those required and the result. 5 is cut to 3, and an empty
// number counts as 0 and is raised to 1. When no flavours are allowed the field is missing
// altogether.
it.each([
  [3, 5, 3],
  [3, null, 1],
  [3, 2, 2],
  [0, 2, undefined],
  [null, 2, undefined],
])('of %s flavours, %s asked for: %s', (sabores, obrigatorios, resultado) => {
  expect(saboresObrigatorios(sabores, obrigatorios).saboresObrigatorios).toBe(resultado);
});
