import { functions as bookings } from './bookings';
import type { ServerFunction } from './call';
import { functions as chat } from './chat';
import { functions as clients } from './clients';
import { functions as finance } from './finance/functions';
import { functions as registration } from './registration';
import { functions as restaurant } from './restaurant/functions';

/** What the app may call by name, domain by domain. */
export const functions: Record<string, ServerFunction> = {
  ...registration,
  ...bookings,
  ...finance,
  ...clients,
  ...chat,
  ...restaurant,
};
