/*
 * Checks the arithmetic behind a booking: the default price of a service, the points earned, the
 * periods that a stored booking occupies itself, and durations and end times. The cases call plain
 * functions with literal data, so they need no form or injection.
 */
import { expect, it } from 'vitest';
import type { OpcaoPacote } from '../../finance/lancamento.model';
import { duracaoPara, periodoDigitado, periodosProprios } from './horarios-livres.rules';
import { pontosDosValores, valorPadrao } from './valores-agendamento.rules';

const corte = { valor: 'corte', label: 'Corte', extras: { duracao: '00:45', valor: 50 } };
const pacote = { valor: 'p', label: '', extras: { servico: 'corte', valorSessao: 30 } };

// The order of precedence shows in the rows: an agreed amount beats the package, which beats the
// price list. An agreed null counts as agreed and does not fall back to 50.
it.each([
  ['the price list', {}, null, 50],
  ['a package of this service', {}, pacote, 30],
  ['a package of another one', {}, { ...pacote, extras: { servico: 'barba' } }, 50],
  ['what was agreed', { corte: 42 }, pacote, 42],
  ['agreed to be left open', { corte: null }, null, null],
])('a service costs %s', (_, guardados, doPacote, valor) => {
  expect(valorPadrao(corte, guardados, doPacote as unknown as OpcaoPacote)).toBe(valor);
});

it('counts points from the agreed amounts, and fixed ones as they are', () => {
  const barba = { valor: 'barba', label: '', extras: { fidelizacao: { pontos: 4 } } };
  // Ten percent of 33.33 is 3.333, rounded to two decimals.
  expect(pontosDosValores([corte], { corte: 33.33 }, 10)).toBe(3.33);
  // 'corte' earns 1 from its 10, and 'barba' adds its fixed 4 whatever its amount of 99.
  expect(pontosDosValores([corte, barba], { corte: 10, barba: 99 }, 10)).toBe(5);
  expect(pontosDosValores([corte], { corte: null }, 10)).toBeNull();
});

it('counts the times of the booking itself as free, on its own day', () => {
  const guardado = {
    id: 'x',
    data: '2027-01-04',
    inicio: '09:00',
    duracao: '00:30',
    agendas: ['a'],
  };
  const periodo = { agenda: 'a', inicio: '09:00', termino: '09:30' };
  expect(periodosProprios(guardado, '2027-01-04')).toEqual([periodo]);
  expect(periodosProprios(guardado, '2027-01-05')).toEqual([]);
  // Without an id the booking is not stored, so it has no period of its own to free.
  expect(periodosProprios({ ...guardado, id: undefined }, '2027-01-04')).toEqual([]);
  // Stages replace the agendas of the booking: the period is now that of 'b', and 'a' has none.
  const etapas = [{ ...periodo, agenda: 'b', id: 'e' }];
  expect(periodosProprios({ ...guardado, etapas } as never, '2027-01-04')).toEqual([
    { ...periodo, agenda: 'b' },
  ]);
});

it('takes the duration of the services with their own end, else the time until then', () => {
  const extras = { termino: '10:30', duracao: '00:45' };
  const opcao = { valor: '10:00', label: '10:00', extras } as never;
  // The end matches the option's own, so its 45 minutes win over the 30 on the clock; an end at
  // 11:30 differs, and the full 90 minutes count.
  expect(duracaoPara('10:00', '10:30', opcao)).toBe('00:45');
  expect(duracaoPara('10:00', '11:30', opcao)).toBe('01:30');
  // A start outside the offered options works too: 10:07 plus the 45 minutes of 'corte' ends at
  // 10:52.
  expect(periodoDigitado('10:07', [corte])).toEqual({ inicio: '10:07', termino: '10:52' });
});
