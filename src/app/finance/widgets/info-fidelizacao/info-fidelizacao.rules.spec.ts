/*
 * Pins the label, text and colour class that `verFidelizacao` gives for positive, negative, zero
 * and absent amounts.
 */
import { expect, it } from 'vitest';
import { verFidelizacao } from './info-fidelizacao.rules';

// A zero is still an amount and keeps its text; only its class is null.
it.each([
  [{ pontos: 1500 }, false, 'Pontos / Fidelização', '1.500 pontos', 'warning'],
  [{ pontos: -5 }, true, 'Cashback', 'R$ -5,00', 'danger'],
  [{ pontos: 0 }, false, 'Pontos / Fidelização', '0 pontos', null],
  [{ pontos: null }, true, 'Cashback', '', null],
  [null, false, 'Pontos / Fidelização', '', null],
])('shows %j, with cashback %s', (info, cashback, label, pontos, classe) => {
  expect(verFidelizacao(info, cashback)).toEqual({ label, pontos, classe });
});
