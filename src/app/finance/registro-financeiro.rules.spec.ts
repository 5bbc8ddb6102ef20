/*
 * Checks the rules for payment dates and open amounts with plain objects, so no Angular setup is
 * needed. The tables feed bookings, orders and entries through the same functions.
 */
import type { Lancamento } from './lancamento.model';
import {
  dataExata,
  restoAReceber,
  valorEmAberto,
  valoresMostrados,
} from './registro-financeiro.rules';

it('tells a typed date from that of any other payment', () => {
  const abertura = new Date('2027-01-15T12:00:07.123Z');
  // The opening time is 7,123 ms past its minute, and that remainder is added to 09:30:00.000.
  expect(dataExata(new Date('2027-01-10T09:30:00Z'), abertura)).toEqual(
    new Date('2027-01-10T09:30:07.123Z'),
  );
  // This date already has a remainder within its minute, so the same object comes back, which
  // `toBe` checks.
  expect(dataExata(abertura, new Date())).toBe(abertura);
});

// Negative points lower a booking from 45 to 35 even without `valorPago`; positive ones leave 45.
// An order ignores points and subtracts `valorPago`: 45 - 15 = 30.
it.each<[string, Parameters<typeof valorEmAberto>[0], number]>([
  [
    'a booking on which the customer spent cashback',
    { tipo: 'agendamento', registro: { valor: 45, valorPago: 10, fidelizacao: { pontos: -10 } } },
    35,
  ],
  [
    'one on which the staff did for him',
    { tipo: 'agendamento', registro: { valor: 45, fidelizacao: { pontos: -10 } } },
    35,
  ],
  [
    'one whose cashback was given back',
    { tipo: 'agendamento', registro: { valor: 45, valorPago: 10, fidelizacao: { pontos: 2.25 } } },
    45,
  ],
  [
    'an order that was paid in part',
    { tipo: 'pedido', registro: { valor: 45, valorPago: 15, fidelizacao: { pontos: -10 } } },
    30,
  ],
])('what is left to pay of %s', (_, item, resto) => {
  expect(valorEmAberto(item)).toBe(resto);
});

it.each([
  ['whose instalments still have to come', { quitado: false }, 66.66],
  ['whose instalments have all come', { quitado: true }, null],
])('an entry %s', (_, { quitado }, resto) => {
  const registro = { valor: 100, valorPago: 33.34, valorPendente: 66.66, quitado };
  expect(restoAReceber(registro)).toBe(resto);
  // In the client's account the instalments are rows themselves.
  expect(valoresMostrados({ tipo: 'lancamento', registro: registro as Lancamento })).toMatchObject({
    valor: 33.34,
    resto: null,
  });
});
