/*
 * Checks together how the days are chosen and how clients are matched to them, mainly at the
 * edges: New Year, the end of February and a missing month.
 */
import { aniversariantes, diasDoMes, proximosDias } from './aniversariantes.rules';

/**
 * The index serves as the client's value, so results can name clients by position. Two share
 * 01/01, and the one with null must never turn up.
 */
const clientes = ['31/12', '01/01', '28/02', '29/02', '01/03', '01/01', null].map(
  (diaMesAniversario, i) => ({
    valor: String(i),
    label: '',
    extras: { diaMesAniversario },
  }),
);

it.each([
  ['over New Year', proximosDias('2026-12-28'), ['2026-12-31: 0', '2027-01-01: 1,5']],
  ['to the last day of the year', proximosDias('2026-12-25'), ['2026-12-31: 0']],
  ['in a common year', proximosDias('2027-02-26'), ['2027-02-28: 2', '2027-03-01: 4']],
  [
    'in a leap year',
    proximosDias('2028-02-26'),
    ['2028-02-28: 2', '2028-02-29: 3', '2028-03-01: 4'],
  ],
  ['in February of any year', diasDoMes(1), ['2000-02-28: 2', '2000-02-29: 3']],
  ['in January', diasDoMes(0), ['2000-01-01: 1,5']],
  ['without a month', diasDoMes(null), []],
])('finds the birthdays %s', (_caso, dias, esperados) => {
  // An array inside a template string is joined by commas, so clients 1 and 5 on the same day read
  // '2027-01-01: 1,5'.
  const encontrados = aniversariantes(clientes, dias).map(
    ({ dia, clientes }) => `${dia}: ${clientes.map(({ valor }) => valor)}`,
  );
  expect(encontrados).toEqual(esperados);
});
