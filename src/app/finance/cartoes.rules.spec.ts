/*
 * Checks brand recognition, with null for a number cut short, one with a wrong check digit and no
 * number at all.
 */
import { bandeiraDoCartao } from './cartoes.rules';

it.each([
  ['4111 1111 1111 1111', 'Visa'],
  ['5555 5555 5555 4444', 'Mastercard'],
  // Begins like a Visa.
  ['4011 7800 0000 0006', 'Elo'],
  ['6062 8200 0000 0003', 'Hipercard'],
  ['3600 0000 0000 0008', 'Diners'],
  ['4111 1111 1111', null],
  ['4111 1111 1111 1112', null],
  [null, null],
])('the brand of %s is %s', (numero, bandeira) => {
  expect(bandeiraDoCartao(numero)).toBe(bandeira);
});
