/*
 * Pins down which differences between two values count as a change, mostly through one table whose
 * last column is true when they differ. Each pair is compared in both directions, so the result
 * may not depend on which side is the older. The end covers the stricter iguais and the identity
 * of what copiar leaves uncopied.
 */
import { copiar } from './copiar';
import { diffObjetos, iguais } from './diff-objetos';

/** As the database client's: equal by its own rule, with fields that differ in kind from a Date's. */
class Timestamp {
  constructor(
    readonly seconds: number,
    readonly nanoseconds = 0,
  ) {}
  /**
   * Brings a timestamp to the scale of Date: 5 seconds give 5000, the instant of new Date(5000) in
   * the table.
   */
  toMillis() {
    return this.seconds * 1000 + Math.floor(this.nanoseconds / 1e6);
  }
  /**
   * Timestamps of 1 and 2 nanoseconds both round down to the same millisecond, so only this method
   * tells them apart.
   */
  isEqual(outro: Timestamp) {
    return this.seconds === outro.seconds && this.nanoseconds === outro.nanoseconds;
  }
}

describe('diffObjetos', () => {
  // One shared instance for the file cases: the same object is no change, while another file of
  // that name is.
  const foto = new File(['a'], 'foto.jpeg');

  it.each<[string, unknown, unknown, boolean]>([
    ['a deep change', { a: { b: [1, { c: 2 }] } }, { a: { b: [1, { c: 3 }] } }, true],
    ['the same data, keys in another order', { a: 1, b: [1] }, { b: [1], a: 1 }, false],
    ['an added field', { a: 1 }, { a: 1, b: null }, true],
    ['a removed field', { a: 1, b: 0 }, { a: 1 }, true],
    ['as many fields, other names', { a: 1, b: undefined, c: 2 }, { a: 1, b: 2 }, true],
    ['a field without value', { a: 1, b: undefined }, { a: 1 }, false],
    ['a function', { a: 1, f: () => 1 }, { a: 1, f: () => 2 }, false],
    ['a list in another order', { a: [1, 2] }, { a: [2, 1] }, true],
    ['a shorter list', [1, 2], [1], true],
    ['a list and a record', { a: [] }, { a: {} }, true],
    ['a missing record and an empty one', null, {}, false],
    ['a missing record and a filled one', undefined, { a: 1 }, true],
    ['number and text', { a: 1 }, { a: '1' }, true],
    ['not a number', { a: NaN }, { a: NaN }, false],
    ['dates of one instant', { d: new Date(5000) }, { d: new Date(5000) }, false],
    ['dates of two instants', { d: new Date(5000) }, { d: new Date(5001) }, true],
    ['timestamps of one instant', { d: new Timestamp(5) }, { d: new Timestamp(5) }, false],
    ['timestamps nanoseconds apart', { d: new Timestamp(5, 1) }, { d: new Timestamp(5, 2) }, true],
    [
      'a date and a timestamp of one instant',
      { d: new Date(5000) },
      { d: new Timestamp(5) },
      false,
    ],
    ['a date and an empty record', { d: new Date(5000) }, { d: {} }, true],
    ['the same file', { foto }, { foto }, false],
    ['two files of one name', { foto }, { foto: new File(['b'], 'foto.jpeg') }, true],
  ])('%s', (_, a, b, difere) => {
    expect(diffObjetos(a, b)).toBe(difere);
    expect(diffObjetos(b, a)).toBe(difere);
  });

  // diffObjetos takes null and {} as the same, but a reader waiting for a document must see the
  // step from none to an empty one.
  it('tells no document from an empty one only when asked for equality', () => {
    expect(iguais(null, {})).toBe(false);
    expect(iguais(null, [])).toBe(false);
  });
});

it('copiar parts the copy from its source, but keeps files and timestamps whole', () => {
  const data = new Timestamp(5);
  const original = { itens: [{ qtd: 1 }], data };
  const copia = copiar(original);
  // Changed two levels down, where a shallow copy would still share the item with the original.
  copia.itens[0].qtd = 2;
  expect(original.itens[0].qtd).toBe(1);
  // The same instance, because copiar goes into arrays and plain records only; a rebuilt record
  // would have lost toMillis and isEqual.
  expect(copia.data).toBe(data);
});
