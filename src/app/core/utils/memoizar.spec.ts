/*
 * Counts how often a decorated method really runs, telling a remembered result from a new one by
 * object identity.
 */
import { onde } from '../data/query';
import { Memoizar } from './memoizar';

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
  // The list's start and end are part of the key, so moving `y` out of the list makes another one.
  expect(um.obter('a', ['x', 'y'])).not.toBe(um.obter('a', ['x'], 'y'));
  expect(um.obter(registro)).toBe(um.obter(registro));
  expect(um.obter(registro)).not.toBe(um.obter({ ...registro }));
  expect(um.obter(dia(2026))).toBe(um.obter(dia(2026)));
  expect(um.obter(dia(2026))).not.toBe(um.obter(dia(2027)));
  expect(um.obter('a')).not.toBe(um.obter('a', undefined));
  expect(um.obter('a')).not.toBe(outro.obter('a'));
  // One run for each distinct key on `um`: two with lists, two records, two dates, then `'a'`
  // without and with `undefined`. The call on `outro` counts there.
  expect(um.chamadas).toBe(8);
});
