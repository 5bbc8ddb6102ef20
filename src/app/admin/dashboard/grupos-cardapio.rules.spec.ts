/*
 * Checks the order, labels and inherited discounts of the menu's groups, and the joining of
 * ingredient names.
 */
import type { CategoriaCardapio } from '../../restaurant/cardapio.model';
import { montarGrupos, nomesIngredientes } from './grupos-cardapio.rules';

const categoria = (id: string, idCategoriaPai: string | null, resto = {}): CategoriaCardapio => ({
  id,
  nome: id.toUpperCase(),
  idCategoriaPai,
  ...resto,
});

// `b` has null and `c` has no discount, so both take the 10 of `a`, while `d` keeps its 5. `x` and
// `y` are each other's parent: no root leads to them, so they are left out.
it('groups the menu by the categories that hold items', () => {
  const categorias = [
    categoria('a', null, { desconto: 10 }),
    categoria('b', 'a', { desconto: null }),
    categoria('c', 'b', { ativa: false }),
    categoria('d', 'b', { desconto: 5 }),
    categoria('e', null),
    categoria('x', 'y'),
    categoria('y', 'x'),
  ];
  const grupos = montarGrupos(categorias);
  expect(grupos.map(({ label, desconto }) => [label, desconto])).toEqual([
    ['B - C', 10],
    ['B - D', 5],
    ['E', undefined],
  ]);
  expect(grupos[0].ativa).toBe(false);

  // Items that were there before the categories below them are not lost.
  const [antigo, ...demais] = montarGrupos(categorias, ['b', 'e']);
  // A label names one level above, hence `B - C` without `A`. `e` has nothing below it, so it is
  // not listed twice.
  expect(antigo).toMatchObject({ valor: 'b', label: 'A - B', comFilhas: true });
  expect(demais).toEqual(grupos);
});

it('names the ingredients that there still are', () => {
  const ingredientes = [
    { id: 'q', nome: 'Queijo' },
    { id: 't', nome: 'Tomate' },
  ];
  expect(nomesIngredientes([{ id: 't' }, { id: 'gone' }, { id: 'q' }], ingredientes)).toBe(
    'Tomate, Queijo',
  );
});
