/*
 * Pins down who may edit a stored record and how template texts are joined, by calling the two
 * plain functions directly.
 */
import { acrescentarModelo, podeEditarRegistro } from './registro-clinico.rules';

it.each([
  [true, 'a new record', {}, null, false],
  [true, 'its author', { id: '1', autor: 'ana' }, 'ana', false],
  [false, 'somebody else', { id: '1', autor: 'ana' }, 'bia', false],
  [true, 'an administrator', { id: '1', autor: 'ana' }, 'bia', true],
  [false, 'nobody, for a record without an author', { id: '1' }, null, false],
])('lets edit (%s): %s', (pode, _caso, registro, usuario, todos) => {
  expect(podeEditarRegistro(registro, usuario, todos)).toBe(pode);
});

it('puts each chosen template below the text', () => {
  expect(acrescentarModelo('', 'A')).toBe('A');
  expect(acrescentarModelo('A', 'B')).toBe('A\nB');
  // A null template adds no trailing line break, because empty parts are dropped before the rest
  // is joined.
  expect(acrescentarModelo('A', null)).toBe('A');
});
