import { setTimeout as wait } from 'node:timers/promises';
import type { Data } from '../../types';
import * as read from '../reading';

/**
 * Stands in for the company that charges cards. Numbers that end so behave like trouble: 0002 is refused, 0127 is
 * charged only after the app has stopped waiting.
 */
const REFUSED = '0002';
const SLOW = '0127';
export const provider = { slowMs: 20_000 };

const card = read.record({ numero: read.text });

/** Null, or why the card was not charged. */
export async function chargeCard(stored: Data | null): Promise<string | null> {
  const { numero = '' } = card(stored);
  if (numero.endsWith(SLOW)) await wait(provider.slowMs);
  return numero.endsWith(REFUSED) ? 'Cartão recusado pela operadora!' : null;
}
