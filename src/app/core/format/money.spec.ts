/*
 * Checks the arithmetic on money: reais are rounded to whole cents, and shares of an amount must
 * add up to it again.
 */
import {
  arredondarReais,
  centavos,
  dividirIgual,
  proporcao,
  ratear,
  ratearJuntos,
  restoReais,
  somarReais,
} from './money';

it('counts money in whole cents', () => {
  expect(centavos(1.005)).toBe(101);
  expect(centavos(19.99)).toBe(1999);
  expect(centavos(0.29)).toBe(29);
  expect(arredondarReais(10 / 3)).toBe(3.33);
  expect(somarReais([0.1, 0.2, null, 19.99])).toBe(20.29);
  expect(restoReais(0.3, 0.1, null, 0.2)).toBe(0);
});

// Half a cent goes up for negative amounts too: half of -1 is 0, not -1.
it.each([
  [5000, 9000, 10000, 4500],
  [1, 1, 2, 1],
  [3333, 1, 3, 1111],
  [-1, 1, 2, 0],
  [5000, 1, 0, 0],
])('of %i cents, %i of %i are %i', (valor, parte, todo, esperado) => {
  expect(proporcao(valor, parte, todo)).toBe(esperado);
});

it.each([
  [10000, 3, [3334, 3333, 3333]],
  [10001, 2, [5001, 5000]],
  [2, 3, [2, 0, 0]],
  [9000, 1, [9000]],
])('%i cents in %i instalments', (valor, partes, esperado) => {
  expect(dividirIgual(valor, partes)).toEqual(esperado);
});

// Running totals of 33, 67 and 100 give the parts 33, 34 and 33.
it.each([
  [100, [1, 1, 1], [33, 34, 33]],
  [100, [5, 0, 5, 0], [50, 0, 50, 0]],
  [-7, [1, 1], [-3, -4]],
  [101, [0, 0], [51, 50]],
  [100, [], []],
])('%i cents shared out by %j', (valor, pesos, esperado) => {
  expect(ratear(valor, pesos)).toEqual(esperado);
});

// Split one by one, the three bills would charge the first item 1516, 1516 and 1519 cents, 4551 in
// all instead of 4550.
it('a bill that is paid in parts gives each item its whole price', () => {
  const contas = ratearJuntos([2002, 2002, 2006], [4550, 730, 730]);
  const somas = (listas: number[][]) => listas.map((lista) => lista.reduce((a, b) => a + b));
  expect(somas(contas)).toEqual([2002, 2002, 2006]);
  expect(somas([0, 1, 2].map((i) => contas.map((conta) => conta[i])))).toEqual([4550, 730, 730]);
});
