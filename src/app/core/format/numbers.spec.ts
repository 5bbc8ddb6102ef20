/*
 * Checks how numbers and typed texts are shown, and how a shown text is read back as a number.
 */
import { formatarValor, formatarValorSys } from './numbers';

// The number 1234.5 keeps its value, while the text "1234" is read as cents and gives "12,34".
it.each([
  [1234.5, 'valor', '1.234,50'],
  [-0.5, 'valor', '-0,50'],
  [-0.001, 'valor', '0,00'],
  [0, 'valor', '0,00'],
  [1.5, 'peso', '1,500'],
  [1234567, 'inteiro', '1.234.567'],
  [12345, 'inteiro-sf', '12345'],
  ['1', 'valor', '0,01'],
  ['1234', 'valor', '12,34'],
  ['-3', 'valor', '-0,03'],
  [null, 'valor', ''],
  ['', 'valor', ''],
  [NaN, 'valor', ''],
])('formatarValor(%s, "%s") gives "%s"', (valor, tipo, texto) => {
  expect(formatarValor(valor, tipo)).toBe(texto);
});

it.each([
  ['1.234,50', 1234.5],
  ['-0,50', -0.5],
  [7.25, 7.25],
  ['', null],
  [null, null],
  ['abc', NaN],
])('formatarValorSys(%s) gives %s', (texto, valor) => {
  expect(formatarValorSys(texto)).toBe(valor);
});
