/*
 * Pins down which day follows the calendar when midnight passes: only the one equal to the day
 * that just ended.
 */
import { expect, it } from 'vitest';
import { segueHoje } from './filtro-gestao.rules';

it.each([
  { caso: 'today moves on', data: '2027-01-14', esperado: true },
  { caso: 'a chosen day stays', data: '2027-01-10', esperado: false },
  { caso: 'all days stay', data: null, esperado: false },
])('at midnight $caso', ({ data, esperado }) => {
  expect(segueHoje(data, '2027-01-14', '2027-01-15')).toBe(esperado);
});
