/*
 * Checks that after midnight a filter on today moves on and remembers yesterday, while another day
 * or null for all days yields null.
 */
import { expect, it } from 'vitest';
import { virarDia } from './filtro-gestao.rules';

it.each([
  { caso: 'today moves on', data: '2027-01-14', esperado: '2027-01-15 after 2027-01-14' },
  { caso: 'a chosen day stays', data: '2027-01-10', esperado: null },
  { caso: 'all days stay', data: null, esperado: null },
])('after midnight $caso', ({ data, esperado }) => {
  const dias = virarDia({ data }, '2027-01-14', '2027-01-15');
  expect(dias && `${dias.data} after ${dias.anterior}`).toBe(esperado);
});
