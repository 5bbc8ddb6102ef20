/*
 * Answers which months can be chosen for a report, as sorted "yyyy-MM" texts, and whether there is
 * any continuous series among the bookings.
 */
import type { Route } from '../../wire/rest';
import { withLedger } from '../finance/ledger';
import { staffProfile } from '../rights';
import { continuousSeries } from './bookings';

export const routes: Route[] = [
  {
    // Those with records, and the present one.
    method: 'GET',
    path: '/financeiro/mensal/:e/opcoes-meses/:token',
    answer({ path: { e }, db, session }) {
      staffProfile(e, { db, session });
      return withLedger(e, db, ({ accounts, clock }) => {
        const atual = clock.today.slice(0, 7);
        // The present month is added to a set, so it is not doubled if it has records.
        const meses = accounts.monthsWithRecords().add(atual);
        const agendamentoContinuo = continuousSeries(accounts.bookings.values()).size > 0;
        return { meses: [...meses].sort(), atual, agendamentoContinuo };
      });
    },
  },
];
