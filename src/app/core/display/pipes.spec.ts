/*
 * Calls each pipe's `transform` directly, without a template, and compares the results for
 * ordinary and empty values.
 */
import { TestBed } from '@angular/core/testing';
import { I18n } from '../time/i18n';
import { I18N } from '../tokens';
import { UniquePipe } from './unique.pipe';
import { UtilsFormatarValorPipe } from './utils-formatar-valor.pipe';
import { UtilsMascaraPipe } from './utils-mascara.pipe';
import { UtilsObjToArrayPipe } from './utils-obj-to-array.pipe';
import { UtilsPalavrasPipe } from './utils-palavras.pipe';

it('converts values, masks, words and collections', () => {
  TestBed.configureTestingModule({ providers: [{ provide: I18N, useExisting: I18n }] });
  // The last space of the prefix becomes a non-breaking one; without a value the prefix is left
  // out too.
  expect(new UtilsFormatarValorPipe().transform(1500, 'valor', 'R$ ')).toBe('R$\u00a01.500,00');
  expect(new UtilsFormatarValorPipe().transform(null, 'valor', 'R$ ')).toBe('');
  // Constructed in an injection context, so that `inject` can be used while the pipe is created.
  const mascara = TestBed.runInInjectionContext(() => new UtilsMascaraPipe());
  expect([mascara.transform(7, 'comanda'), mascara.transform(0, 'comanda')]).toEqual(['07', '']);
  expect(new UtilsPalavrasPipe().transform('Maria da Silva', 2)).toBe('Maria da');
  expect(new UniquePipe().transform(['b', 'a', 'b'])).toEqual(['b', 'a']);
  // Sorted by `ordem`, so `y` with 1 precedes `x` with 2.
  const objeto = { x: { ordem: 2 }, y: { ordem: 1 } };
  expect(new UtilsObjToArrayPipe().transform(objeto, 'ordem')).toEqual([objeto.y, objeto.x]);
});
