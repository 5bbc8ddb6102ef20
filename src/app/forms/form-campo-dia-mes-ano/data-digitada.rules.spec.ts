/*
 * Checks with two tables how typed digits are normalised and how three typed parts become a date
 * or null.
 */
import { lerData, normalizarParte } from './data-digitada.rules';

it.each([
  ['dia', '5', '05'],
  ['dia', '123', '23'],
  ['dia', '0', ''],
  ['mes', 'a7', '07'],
  ['ano', '19', '0019'],
  ['ano', '001990', '1990'],
] as const)('%s typed as %s shows %s', (parte, texto, esperado) => {
  expect(normalizarParte(parte, texto)).toBe(esperado);
});

// "30/02/" has no year, so 29 February is allowed, and the null year is printed as "null". 1900
// was no leap year.
it.each([
  ['31/04/1990', '30/04/1990'],
  ['30/02/', '29/02/null'],
  ['30/02/2023', '28/02/2023'],
  ['29/02/1900', '28/02/1900'],
  ['4/13/', '04/12/null'],
  ['1/2/21', '01/02/2021'],
  ['1/2/85', '01/02/1985'],
  ['10/00/1990', null],
  ['00/10/', null],
  ['10/10/0000', null],
])('%s is read as %s', (digitada, esperada) => {
  const [dia, mes, ano] = digitada.split('/');
  const data = lerData({ dia, mes, ano });
  expect(data && `${data.dia}/${data.mes}/${data.ano}`).toBe(esperada);
});
