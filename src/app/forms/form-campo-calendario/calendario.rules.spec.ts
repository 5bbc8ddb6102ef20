/*
 * Checks the calendar's date rules as plain functions, without any component. Tables cover page
 * building, page turning and the limits on a choice; a last test covers the arrow keys. Days go in
 * and come out as texts, so results are compared directly.
 */
import { describe, expect, it } from 'vitest';
import { folhear, montarPagina, podeEscolher, proximaCelula } from './calendario.rules';

describe('Calendar pages', () => {
  // The numbers are the blank cells and the days. January 2027 starts on a Friday, so 5 blanks
  // precede its 31 days.
  it.each<[string, string, boolean, number, number, string, string]>([
    ['three weeks from a Thursday', '2027-01-14', false, 0, 21, '2027-01-10', '2027-01-30'],
    ['three weeks from a Sunday', '2027-01-10', false, 0, 21, '2027-01-10', '2027-01-30'],
    ['three weeks over the new year', '2026-12-31', false, 0, 21, '2026-12-27', '2027-01-16'],
    ['a month from a Friday on', '2027-01-31', true, 5, 31, '2027-01-01', '2027-01-31'],
    ['a month from a Saturday on', '2027-05-09', true, 6, 31, '2027-05-01', '2027-05-31'],
    ['February of four whole weeks', '2026-02-28', true, 0, 28, '2026-02-01', '2026-02-28'],
    ['February of a leap year', '2028-02-01', true, 2, 29, '2028-02-01', '2028-02-29'],
  ])('shows %s', (_, dia, mesTodo, vazias, dias, diaInicial, diaFinal) => {
    const pagina = montarPagina(dia, mesTodo);
    expect(pagina).toMatchObject({ diaInicial, diaFinal });
    expect(pagina.dias.filter((d) => !d)).toHaveLength(vazias);
    // A set drops duplicates, so a repeated day would make the count too small.
    expect(new Set(pagina.dias.slice(vazias))).toHaveLength(dias);
    expect(pagina.dias[vazias]).toBe(diaInicial);
  });

  // Turning counts from the first day of the page, not from the given day: 31 January goes to 1
  // February, and 14 January, on a page from the 10th, to the 31st.
  it.each<[string, 1 | -1, boolean, string]>([
    ['2027-01-31', 1, true, '2027-02-01'],
    ['2027-01-31', -1, true, '2026-12-01'],
    ['2027-01-14', 1, false, '2027-01-31'],
    ['2027-01-14', -1, false, '2026-12-20'],
  ])('from %s turns by %i (whole month: %s) to %s', (dia, sentido, mesTodo, esperado) => {
    expect(folhear(montarPagina(dia, mesTodo), sentido, mesTodo)).toBe(esperado);
  });

  // Both limits are inclusive. Null availability allows every day, an empty set none.
  it.each<[string, Parameters<typeof podeEscolher>[1], boolean]>([
    ['2027-01-14', { disponiveis: null }, true],
    ['', { disponiveis: null }, false],
    ['2027-01-14', { dataMinima: '2027-01-14', disponiveis: null }, true],
    ['2027-01-13', { dataMinima: '2027-01-14', disponiveis: null }, false],
    ['2027-01-14', { dataMaxima: '2027-01-14', disponiveis: null }, true],
    ['2027-01-15', { dataMaxima: '2027-01-14', disponiveis: null }, false],
    ['2027-01-14', { disponiveis: new Set(['2027-01-14']) }, true],
    ['2027-01-14', { disponiveis: new Set() }, false],
  ])('day "%s" within %o: %s', (dia, limites, esperado) => {
    expect(podeEscolher(dia, limites)).toBe(esperado);
  });

  it('leads the arrow keys over days that cannot be chosen', () => {
    // Cells 0, 3 and 8 are disabled. From 2 the step passes over 3 to 4; from 1, a step of 7 meets
    // 8 and then leaves the page, giving null.
    const celulas = [...'x..x....x'].map((c) => ({ desabilitado: c === 'x' }));
    expect(proximaCelula(celulas, 2, 1)).toBe(4);
    expect(proximaCelula(celulas, 1, -1)).toBeNull();
    expect(proximaCelula(celulas, 1, 7)).toBeNull();
  });
});
