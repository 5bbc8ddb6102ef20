/*
 * Checks the arithmetic on "HH:mm" texts, done in whole minutes that wrap at 1440: 23:30 plus
 * 01:00 is 1470, which leaves 30.
 */
import { calcularDuracao, quebrarHorarios, somarDuracao } from './durations';

it('adds and subtracts times on a clock of 24 hours', () => {
  expect(somarDuracao('23:30', '01:00')).toBe('00:30');
  expect(somarDuracao(new Date(2024, 0, 1, 9, 15), '00:50')).toBe('10:05');
  expect(calcularDuracao('22:00', '01:00')).toBe('03:00');
});

// A step of 00:00 gives the start alone, as the loop ends after one pass. 24:00 stays out even
// with the end included.
it.each([
  ['08:00', '09:00', '00:30', false, ['08:00', '08:30']],
  ['08:00', '09:00', '00:30', true, ['08:00', '08:30', '09:00']],
  ['08:00', '09:00', '00:45', false, ['08:00', '08:45']],
  ['22:00', '23:59', '01:00', false, ['22:00', '23:00']],
  ['23:00', '24:00', '00:30', true, ['23:00', '23:30']],
  ['08:00', '09:00', '00:00', false, ['08:00']],
  ['09:00', '09:00', '00:30', true, []],
])('splits %s to %s every %s (end included: %s)', (inicio, fim, passo, incluir, horarios) => {
  expect(quebrarHorarios(inicio, fim, passo, incluir)).toEqual(horarios);
});
