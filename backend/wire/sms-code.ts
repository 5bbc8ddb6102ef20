import type { Sms } from '../types';
import { WRONG_CODES_AN_HOUR } from './limits';

const HOUR = 3_600_000;

/**
 * The code that everybody signs in with here. A wrong one is a guess at all accounts, whatever number it was sent to, and
 * new codes can be asked for without end: so it is the guesses that are counted, by where they come from.
 */
export function createSms(code: string, log: (line: string) => void): Sms {
  /** By network address; it begins anew every hour. */
  let wrong = new Map<string, number>();
  let since = Date.now();

  return {
    code,
    send: (phone) => log(`SMS para ${phone}: ${code}`),
    check(typed, address) {
      if (Date.now() - since > HOUR) [wrong, since] = [new Map(), Date.now()];
      const before = wrong.get(address) ?? 0;
      // The right one would tell a guesser as much.
      if (before >= WRONG_CODES_AN_HOUR) return 'too many';
      if (typed === code) return 'right';
      wrong.set(address, before + 1);
      return 'wrong';
    },
  };
}
