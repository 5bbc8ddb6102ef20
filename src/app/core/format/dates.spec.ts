/*
 * Pins how date texts and moments convert under a zone's rules and a fixed present. Each test
 * builds its region with `regiao`, so neither the real clock nor the device's zone decides the
 * result. Texts go in through `parseDate` or `anyToDate`, and moments come out as UTC texts,
 * weekdays, distances or ages.
 */
import { PORTUGUES } from '../time/portugues';
import {
  anyToDate,
  calcularIdade,
  diasSemana,
  fixTimezone,
  formatarData,
  formatarDistanciaData,
  getDay,
  offsetHorario,
  parseDate,
  type Regiao,
} from './dates';

/**
 * The default present is 23:30 on 9 July in São Paulo, though UTC already has the 10th; tests
 * about "today" rely on that gap.
 */
const regiao = (TIMEZONE: string, agora = '2024-07-10T02:30:00Z'): Regiao => ({
  TIMEZONE,
  LOCALE: PORTUGUES,
  obterHorarioAtual: () => new Date(agora),
});
const SAO_PAULO = regiao('America/Sao_Paulo');
const PADRAO = 'yyyy-MM-dd HH:mm';

/** Reads and shows by the zone's rules; in 2018 São Paulo had summer time from 4 November, 00:00, on. */
it.each([
  ['America/Sao_Paulo', '2024-07-01 09:00', '2024-07-01T12:00:00.000Z'],
  ['America/Sao_Paulo', '2018-12-01 09:00', '2018-12-01T11:00:00.000Z'],
  ['America/Sao_Paulo', '2018-07-01 09:00', '2018-07-01T12:00:00.000Z'],
  ['America/Manaus', '2018-12-01 09:00', '2018-12-01T13:00:00.000Z'],
  ['Europe/Rome', '2024-07-01 09:00', '2024-07-01T07:00:00.000Z'],
  ['Atlantic/Madeira', '2024-07-01 09:00', '2024-07-01T10:00:00.000Z'],
  ['Pacific/Samoa', '2024-07-01 09:00', '2024-07-01T20:00:00.000Z'],
])('in %s %s is %s', (zona, texto, instante) => {
  expect(parseDate(texto, PADRAO, regiao(zona))?.toISOString()).toBe(instante);
  expect(formatarData(new Date(instante), PADRAO, regiao(zona))).toBe(texto);
});

it('keeps a day that has no midnight, as the first of summer time', () => {
  // Midnight was skipped that day, so `lerIso` reads back another hour than 0 and gives null; the
  // pattern reader then has to keep the day.
  expect(formatarData('2018-11-04', 'dd/MM/yyyy', SAO_PAULO)).toBe('04/11/2018');
  expect(formatarData('2018-11-04', 'dd/MM/yyyy', regiao('America/Manaus'))).toBe('04/11/2018');
});

// An expected undefined means that `anyToDate` gave null. A bare month becomes its first day at
// local midnight, 03:00 in UTC, and the fraction `.25` is padded to 250 milliseconds.
it.each([
  ['2024-03', '2024-03-01T03:00:00.000Z'],
  ['2024-3-5', '2024-03-05T03:00:00.000Z'],
  ['2024-03-05T10:00:00', '2024-03-05T13:00:00.000Z'],
  ['2024-03-05T10:00:00.25', '2024-03-05T13:00:00.250Z'],
  ['2024-03-05T10:00:00.123Z', '2024-03-05T10:00:00.123Z'],
  [{ toDate: () => new Date(0) }, '1970-01-01T00:00:00.000Z'],
  ['2024-13-05', undefined],
  ['05/03/2024', undefined],
  [new Date(NaN), undefined],
  [1709640000000, undefined],
  [null, undefined],
])('takes %s as %s', (valor, instante) => {
  expect(anyToDate(valor, SAO_PAULO)?.toISOString()).toBe(instante);
});

it('takes what the pattern lacks from today at the establishment', () => {
  // 02:30 of the 10th in London is still the 9th in São Paulo.
  expect(parseDate('08:00', 'HH:mm', SAO_PAULO)?.toISOString()).toBe('2024-07-09T11:00:00.000Z');
});

it('shows weekdays in their short and long form, capitalised', () => {
  expect(formatarData('2024-03-05', 'EEE, dd/MM', SAO_PAULO)).toBe('Ter, 05/03');
  expect(formatarData('2024-03-05', "EEEE, dd 'de' MMMM", SAO_PAULO)).toBe(
    'Terça-Feira, 05 de Março',
  );
  expect(formatarData('nada', 'EEE', SAO_PAULO)).toBe('');
  expect(diasSemana(SAO_PAULO)).toEqual(['dom', 'seg', 'ter', 'qua', 'qui', 'sex', 'sáb']);
});

it('gives the weekday and the wall clock of the establishment', () => {
  const data = new Date('2024-07-07T02:30:00Z');
  // 02:30 UTC on Sunday is 23:30 on Saturday in São Paulo, hence 6.
  expect(getDay(data, SAO_PAULO)).toBe(6);
  expect(getDay(null, SAO_PAULO)).toBeNull();
  const local = fixTimezone(data, SAO_PAULO);
  expect([local.getDate(), local.getHours(), local.getMinutes()]).toEqual([6, 23, 30]);
  // São Paulo is 3 hours behind UTC; taking off the device's own offset lets this hold wherever
  // the test runs.
  expect(offsetHorario(SAO_PAULO)).toBe(3 - data.getTimezoneOffset() / 60);
});

it('tells distance and age', () => {
  expect(formatarDistanciaData('2024-07-09T21:30:00', SAO_PAULO)).toBe('há aprox. 2 horas');
  const amanha = regiao('America/Sao_Paulo', '2024-07-10T12:00:00Z');
  // Years come off first, then months, then days: from 10 July 2024, one year back is 10 July
  // 2023, a day after the birth.
  expect(calcularIdade('2023-07-09', amanha)).toEqual({ anos: 1, meses: 0, dias: 1 });
  expect(calcularIdade('2021-05-10', amanha)).toEqual({ anos: 3, meses: 2, dias: 0 });
  for (const nenhuma of ['x', '2990-05-10'])
    expect(calcularIdade(nenhuma, amanha)).toEqual({ anos: null, meses: null, dias: null });
});
