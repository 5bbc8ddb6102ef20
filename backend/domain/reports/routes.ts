import type { Route } from '../../wire/rest';
import { routes as bookings } from './bookings';
import { routes as cash } from './cash';
import { routes as dailyTotals } from './daily-totals';
import { routes as entries } from './entries';
import { routes as months } from './months';
import { routes as orders } from './orders';
import { routes as overview } from './overview';
import { routes as ranking } from './ranking';

/** What an establishment asks its records: all of it sums the same lines of money. */
export const routes: Route[] = [
  ...bookings,
  ...cash,
  ...dailyTotals,
  ...entries,
  ...months,
  ...orders,
  ...overview,
  ...ranking,
];
