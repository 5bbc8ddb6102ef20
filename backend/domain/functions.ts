import { functions as accounts } from './accounts';
import { functions as bookings } from './bookings';
import type { ServerFunction } from './call';
import { functions as finance } from './finance/functions';
import { functions as clients } from './clients';
import { functions as messages } from './messages';
import { functions as restaurant } from './restaurant/functions';

/** What the app may call by name, domain by domain. */
export const functions: Record<string, ServerFunction> = {
  ...accounts,
  ...bookings,
  ...finance,
  ...clients,
  ...messages,
  ...restaurant,
};
