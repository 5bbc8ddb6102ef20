/*
 * Fills a keyed collection, replaces a record, removes it and reads stored data back, each step
 * working on the result of an earlier one.
 */
import {
  adicionarValorEntidade,
  Entidade,
  entidadeImmutable,
  obterValoresEntidade,
  popularEntidade,
  removerValorEntidade,
} from './entidade';

it('keeps keyed records in the order of their first key', () => {
  const primeira = popularEntidade(
    [
      { id: 'a', n: 1 },
      { id: 'b', n: 2 },
      { id: 'a', n: 3 },
    ],
    'id',
  );
  expect(primeira.ids).toEqual(['a', 'b']);
  // The second `a` replaces the record but keeps the first one's place, so 3 comes before 2.
  expect(obterValoresEntidade(primeira).map(({ n }) => n)).toEqual([3, 2]);

  const segunda = adicionarValorEntidade(primeira, { id: 'a', n: 4 }, 'a');
  expect(obterValoresEntidade(segunda).map(({ n }) => n)).toEqual([4, 2]);
  expect(removerValorEntidade(segunda, 'a')).toEqual({
    ids: ['b'],
    entidades: { b: { id: 'b', n: 2 } },
  });
  // Adding to `segunda` must not reach back: `primeira` still holds 3, not 4.
  expect(obterValoresEntidade(primeira)[0].n).toBe(3);
  expect(entidadeImmutable({ ids: ['a'], entidades: { a: 1, b: 2 } })).toEqual({
    ids: ['a'],
    entidades: { a: 1 },
  });
  expect(entidadeImmutable(null)).toEqual(Entidade());
});
