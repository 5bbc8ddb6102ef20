/*
 * Covers three independent helpers: keyed collections that are never changed in place, a decorator
 * that remembers results for each instance, and rounding to decimals. The tests share no state.
 */
import {
  adicionarValorEntidade,
  Entidade,
  entidadeImmutable,
  obterValoresEntidade,
  popularEntidade,
  removerValorEntidade,
} from './entidade';
import { onde } from '../data/query';
import { Memoizar } from './memoizar';
import { round } from './utils-numeros';

it('keeps keyed records in the order of their first key', () => {
  const primeira = popularEntidade(
    [
      { id: 'a', n: 1 },
      { id: 'b', n: 2 },
      { id: 'a', n: 3 },
    ],
    'id',
  );
  // A repeated key adds no second entry: three records give two ids, and the last record for `a`
  // wins.
  expect(primeira.ids).toEqual(['a', 'b']);
  expect(obterValoresEntidade(primeira).map(({ n }) => n)).toEqual([3, 2]);

  const segunda = adicionarValorEntidade(primeira, { id: 'a', n: 4 }, 'a');
  expect(obterValoresEntidade(segunda).map(({ n }) => n)).toEqual([4, 2]);
  expect(removerValorEntidade(segunda, 'a')).toEqual({
    ids: ['b'],
    entidades: { b: { id: 'b', n: 2 } },
  });
  expect(obterValoresEntidade(primeira)[0].n).toBe(3);
  // `b` is dropped because `ids` does not list it; the ids decide what is taken back.
  expect(entidadeImmutable({ ids: ['a'], entidades: { a: 1, b: 2 } })).toEqual({
    ids: ['a'],
    entidades: { a: 1 },
  });
  expect(entidadeImmutable(null)).toEqual(Entidade());
});

it('memoizes by value of texts, lists and conditions, by identity of records, for each instance', () => {
  class Servico {
    chamadas = 0;
    @Memoizar()
    obter(..._args: unknown[]) {
      return { chamada: ++this.chamadas };
    }
  }
  const [um, outro] = [new Servico(), new Servico()];
  const registro = { id: 'x' };
  const dia = (ano: number) => onde('data', '>=', new Date(ano, 0));
  expect(um.obter('a', ['x', 'y'])).toBe(um.obter('a', ['x', 'y']));
  expect(um.obter('a', ['x', 'y'])).not.toBe(um.obter('a', ['x'], 'y'));
  expect(um.obter(registro)).toBe(um.obter(registro));
  // Equal content is not enough for a record: the copy is another object and causes another run.
  expect(um.obter(registro)).not.toBe(um.obter({ ...registro }));
  expect(um.obter(dia(2026))).toBe(um.obter(dia(2026)));
  expect(um.obter(dia(2026))).not.toBe(um.obter(dia(2027)));
  // The number of arguments counts too, since a trailing `undefined` is one more step in the key.
  expect(um.obter('a')).not.toBe(um.obter('a', undefined));
  expect(um.obter('a')).not.toBe(outro.obter('a'));
  expect(um.chamadas).toBe(8);
});

it('rounds a half up, in binary', () => {
  // `Math.round` sends halves towards positive infinity, so -2.5 gives -2 and not -3.
  expect([round(2.5, 0), round(-2.5, 0), round(1.005)]).toEqual([3, -2, 1]);
});
