/*
 * Pins down how weekly rules become a list of open days and how hours of single days override
 * them. Today is passed in as a fixed text, so the results do not depend on the clock. The first
 * tests cover the weekly calculation alone; the last one takes a stored document through closing a
 * day and giving it back.
 */
import { expect, it } from 'vitest';
import { diasListados, fecharDia, proximosDias, trocarDia } from './horarios-dias.rules';

/**
 * Leaving out a time gives undefined, which the rules treat differently from an empty text: the
 * empty start hides a day, the missing one is ignored.
 */
const regra = (dias: number[], inicio?: string, termino?: string) => ({ dias, inicio, termino });
const SEMANA = regra([1, 2, 3, 4, 5], '11:00', '15:00');
const SEXTA = regra([5], '18:00', '23:00');
/** A Thursday. */
const HOJE = '2027-01-14';
const texto = ({ data, inicio, termino }: ReturnType<typeof proximosDias>[number]) =>
  `${data.slice(5)} ${inicio}-${termino}`;

it.each([
  {
    caso: 'several rules of a day are one span',
    regras: [SEMANA, SEXTA],
    esperado: ['01-14 11:00-15:00', '01-15 11:00-23:00', '01-18 11:00-15:00'],
  },
  {
    caso: 'only Sundays',
    regras: [regra([0], '10:00', '12:00')],
    esperado: ['01-17 10:00-12:00', '01-24 10:00-12:00', '01-31 10:00-12:00'],
  },
  { caso: 'an empty start hides the day', regras: [SEXTA, regra([5], '', '12:00')], esperado: [] },
  {
    caso: 'an empty or missing end gives way to another one',
    regras: [SEXTA, regra([5], '19:00', ''), regra([5])],
    esperado: ['01-15 18:00-23:00', '01-22 18:00-23:00', '01-29 18:00-23:00'],
  },
  {
    caso: 'lunch, and an evening until after midnight',
    regras: [SEXTA, regra([5], '18:00', '00:30'), regra([5], '11:00', '15:00')],
    esperado: ['01-15 11:00-00:30', '01-22 11:00-00:30', '01-29 11:00-00:30'],
  },
  { caso: 'no rule', regras: [], esperado: [] },
])('next open days: $caso', ({ regras, esperado }) => {
  // Three days suffice to compare the hours; the length then shows that the search goes on to ten
  // days, or finds none.
  const dias = proximosDias(regras, HOJE, HOJE);
  expect(dias.slice(0, 3).map(texto)).toEqual(esperado);
  expect(dias).toHaveLength(esperado.length ? 10 : 0);
});

it('leaves out what is over, and everything without a first day', () => {
  // Monday the 11th to Wednesday the 13th match the rule but lie before today, so the 14th comes
  // first.
  expect(proximosDias([SEMANA], '2027-01-11', HOJE).map(texto)[0]).toBe('01-14 11:00-15:00');
  expect(proximosDias([SEMANA], null, HOJE)).toEqual([]);
});

it('keeps the hours of single days until they are over, or given back', () => {
  const regulares = proximosDias([SEXTA], HOJE, HOJE).slice(0, 1);
  const antigo = { data: '2027-02-20', inicio: '09:00', termino: '10:00' };
  // The stored value mixes both shapes: a map of days and a single day at the top level. The
  // change drops the past 10th, moves 20 February into the map and adds the closed 15th.
  let guardado = trocarDia(
    { datas: { '2027-01-10': fecharDia('2027-01-10') }, ...antigo },
    '2027-01-15',
    fecharDia('2027-01-15'),
    HOJE,
  );
  expect(Object.keys(guardado.datas)).toEqual(['2027-02-20', '2027-01-15']);
  expect(diasListados(regulares, guardado, HOJE).map(texto)).toEqual([
    '01-15 00:00-00:00',
    '02-20 09:00-10:00',
  ]);
  // With null the 15th loses its own entry, so the weekly hours from 18:00 to 23:00 show again.
  guardado = trocarDia(guardado, '2027-01-15', null, HOJE);
  expect(diasListados(regulares, guardado, HOJE).map(texto)[0]).toBe('01-15 18:00-23:00');
});
