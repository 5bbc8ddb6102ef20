import type { Trigger } from '../types';
import { triggers as bookingNotices } from './booking-notices';
import { triggers as bookings } from './bookings';
import { triggers as chat } from './chat';
import { triggers as clientNotifications } from './client-notifications/news';
import { triggers as clientOptions } from './client-options';
import { triggers as clients } from './clients';
import { triggers as clinicalRecords } from './clinical-records';
import { triggers as books } from './finance/books';
import { triggers as payouts } from './finance/payouts';
import { triggers as settlement } from './finance/settlement';
import { triggers as visitEntries } from './finance/visit-entries';
import { triggers as freeTimes } from './free-times';
import { triggers as logs } from './logs';
import { triggers as loyalty } from './loyalty';
import { triggers as notifications } from './notifications';
import { triggers as options } from './options';
import { triggers as people } from './people';
import { triggers as pictures } from './pictures';
import { triggers as invoices } from './platform/invoice-payments';
import { triggers as restaurant } from './restaurant/triggers';
import { triggers as series } from './series';
import { triggers as tabs } from './tabs';

/** Everything that is derived from changed documents, domain by domain. */
export const triggers: Trigger[] = [
  ...people,
  ...options,
  ...restaurant,
  ...clientOptions,
  ...pictures,
  ...clients,
  ...clinicalRecords,
  ...chat,
  ...bookings,
  ...bookingNotices,
  ...series,
  ...loyalty,
  ...books,
  ...settlement,
  ...visitEntries,
  ...payouts,
  ...tabs,
  ...freeTimes,
  ...notifications,
  ...clientNotifications,
  ...invoices,
  ...logs,
];
