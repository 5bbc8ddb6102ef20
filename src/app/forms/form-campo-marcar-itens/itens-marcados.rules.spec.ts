/*
 * Checks the pure functions behind the checklist: building rows, reading ids from a form value,
 * finding the marked records and changing a set of marks.
 */
import { describe, expect, it } from 'vitest';
import { alternar, idsDoValor, listarItens, registrosMarcados } from './itens-marcados.rules';

const r = (id: unknown, grupo = 'A') => ({ id, grupo });
const [R1, R2, R3] = [r(1), r(2, 'B'), r(3)];

describe('Marked records', () => {
  // Only undefined, null and an empty string count as no id, so the record with id 0 stays.
  it('puts a header above the first record of each group, and leaves out records without id', () => {
    const itens = listarItens([R1, r(''), R2, r(null), R3, r(0)], 'id', ({ grupo }) => grupo);
    expect(itens.map(({ id, grupo, cabecalho }) => [id, grupo, cabecalho])).toEqual([
      [1, 'A', true],
      [2, 'B', true],
      [3, 'A', false],
      [0, 'A', false],
    ]);
    expect(listarItens([R1], 'id')[0].cabecalho).toBe(false);
  });

  // `{ id: 1 }` is matched by id alone, and the result holds the list's own R1.
  it.each<[string, unknown, unknown]>([
    ['records, in list order', [R3, { id: 1 }], [R1, R3]],
    ['ids', [2], [R2]],
    ['unknown ones', [9, r(8)], null],
    ['nothing', null, null],
  ])('finds the records for %s', (_, valor, esperado) => {
    const itens = listarItens([R1, R2, R3], 'id');
    expect(registrosMarcados(itens, idsDoValor(valor, 'id'))).toEqual(esperado);
  });

  it('leaves the other marks alone', () => {
    // The input set must stay unchanged, as callers hand in a signal's current value.
    const antes = new Set([1, 2]);
    expect([...alternar(antes, [2, 3], true)]).toEqual([1, 2, 3]);
    expect([...alternar(antes, [2, 3], false)]).toEqual([1]);
    expect(antes.size).toBe(2);
  });
});
