import { setTimeout as wait } from 'node:timers/promises';
import type { Data } from '../../types';
import * as read from '../reading';

/**
 * Stands in for the company that charges cards. Numbers that end so behave like trouble: 0002 is refused, 0127 is
 * charged only after the app has stopped waiting.
 */
const REFUSED = '0002';
const SLOW = '0127';
const SLOW_MS = 20_000;
const card = read.record({ numero: read.text });

const answers = new Map<string, Promise<string | null>>();

/** It knows a payment by its id: who asks twice is charged once, and given back once. */
export const provider = {
  /** Null, or why the card was not charged. */
  charge(payment: string, stored: Data | null): Promise<string | null> {
    const answer = answers.get(payment) ?? answerOf(card(stored).numero);
    answers.set(payment, answer);
    return answer;
  },

  /** The money of a payment that came too late. */
  async giveBack(_payment: string): Promise<void> {},
};

async function answerOf(numero = ''): Promise<string | null> {
  if (numero.endsWith(SLOW)) await wait(SLOW_MS);
  return !numero || numero.endsWith(REFUSED) ? 'Cartão recusado pela operadora!' : null;
}
