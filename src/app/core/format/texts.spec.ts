/*
 * Checks that capitals follow Portuguese usage, with small linking words, and that undefined
 * passes through unchanged.
 */
import { capitalizar, capitalizarPalavras } from './texts';

it('capitalizes sentences and words', () => {
  expect(capitalizar(' éRICA souza ')).toBe('Érica souza');
  expect(capitalizarPalavras('SEGUNDA-FEIRA, 05 DE MARÇO')).toBe('Segunda-Feira, 05 de Março');
  expect(capitalizarPalavras(undefined)).toBeUndefined();
});
