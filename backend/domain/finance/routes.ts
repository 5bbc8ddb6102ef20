import type { Route } from '../../wire/rest';
import { routes as cashBook } from './cash-book';
import { routes as clientAccount } from './client-account';
import { routes as payouts } from './payouts';
import { routes as pendingClients } from './pending-clients';
import { routes as receipts } from './receipts';

/** What the app asks about the money of an establishment. */
export const routes: Route[] = [
  ...cashBook,
  ...clientAccount,
  ...payouts,
  ...pendingClients,
  ...receipts,
];
