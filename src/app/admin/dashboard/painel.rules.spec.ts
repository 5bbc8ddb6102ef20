/*
 * Checks the plain functions behind the dashboard lists with small hand-made records and exact
 * results, order included. The first test groups one category tree twice, without and with extra
 * categories; the others turn records into display text.
 */
import type { CategoriaCardapio } from '../../restaurant/cardapio.model';
import { montarGrupos, nomesIngredientes } from './grupos-cardapio.rules';
import { descreverHorarios } from './horarios-semana.rules';

const categoria = (id: string, idCategoriaPai: string | null, resto = {}): CategoriaCardapio => ({
  id,
  nome: id.toUpperCase(),
  idCategoriaPai,
  ...resto,
});

// The tree runs from a to b and on to c and d, with e by itself. x and y name each other as
// parent, so they must neither cause a loop nor show up. c has no discount and b has null, so c
// takes 10 from a, while d keeps its own 5.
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
  expect(antigo).toMatchObject({ valor: 'b', label: 'A - B', comFilhas: true });
  // e is a group already, so naming it as an extra must not add it twice.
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

it('describes opening hours by their days and times', () => {
  const nomes = ['dom', 'seg', 'ter', 'qua', 'qui', 'sex', 'sáb'];
  const horarios = descreverHorarios(
    [
      { id: '1', agendas: ['b'], dias: [1], inicio: '08:00', termino: '12:00' },
      { id: '2', agendas: ['a'], dias: [1, 3, 5], inicio: '13:00', termino: '' },
      { id: '3', agendas: ['a'], dias: [1, 3, 5], inicio: '08:00', termino: '12:00' },
      { id: '4', dias: null },
    ],
    nomes,
  );
  // Day numbers are positions in nomes, so 1 gives 'seg'. Null days give empty texts, and an empty
  // end gives the open form.
  expect(horarios.map(({ id, nomeDias, horas }) => [id, nomeDias, horas])).toEqual([
    ['4', '', ''],
    ['3', 'seg,qua,sex', '(08:00 às 12:00)'],
    ['2', 'seg,qua,sex', '(a partir das 13:00)'],
    ['1', 'seg', '(08:00 às 12:00)'],
  ]);
});
