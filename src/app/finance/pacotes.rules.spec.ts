/*
 * Runs three equal visits in a row through one pagarComPacote and checks their prices, and that
 * the third no longer belongs to the package.
 */
import { expect, it } from 'vitest';
import { pagarComPacote } from './pacotes.rules';

const saldo = { servico: 'corte', sessoes: 3, valorSessao: 33.33, sessoesSaldo: 2 };

it.each([
  ['one takes what is left', { valor: 33.33, valores: { corte: 33.33 } }, [33.33, 33.34, 120]],
  ['one is repeated', { valor: 33.34 }, [33.33, 33.34, 120]],
  ['one has an agreed price', { valor: 30, valores: { corte: 30 } }, [30, 30, 30]],
  ['has more to it', { valor: 53.33, valores: { corte: 33.33, barba: 20 } }, [53.33, 53.33, 140]],
])('visits are worth what the package says, and then the usual price: the last %s', (...caso) => {
  const [, valores, esperados] = caso;
  const visita = { pacote: 'p', ...valores };
  const pagar = pagarComPacote(
    () => ({ ...saldo, valorSaldo: 66.67 }),
    () => 120,
  );
  // One pagar serves all three, since it remembers the balance: 66.67 less 33.33 leaves 33.34 for
  // the last session, and the third visit costs 120. A price of 30 is too far from 33.33 to be
  // replaced.
  const visitas = esperados.map(() => ({ ...visita, ...pagar(visita) }));
  expect(visitas.map(({ valor }) => valor)).toEqual(esperados);
  expect(visitas.map(({ pacote }) => pacote)).toEqual(['p', 'p', null]);
});
