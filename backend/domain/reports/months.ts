import type { Route } from '../../wire/rest';
import { withLedger } from '../finance/lines';
import { Pace } from '../pace';
import { staffProfile } from '../rights';
import { continuousSeries } from './bookings';

export const routes: Route[] = [
  {
    // Those with records, and the present one.
    method: 'GET',
    path: '/financeiro/mensal/:e/opcoes-meses/:token',
    answer({ path: { e }, db, session }) {
      staffProfile(e, { db, session });
      return withLedger(e, db, async ({ accounts, clock }) => {
        const atual = clock.today.slice(0, 7);
        const meses = new Set([atual]);
        const pace = new Pace();
        for (const records of [accounts.bookings, accounts.entries, accounts.orders]) {
          await pace.each<{ data?: string }>(records.values(), ({ data }) => {
            if (data) meses.add(data.slice(0, 7));
          });
        }
        const agendamentoContinuo = continuousSeries(accounts.bookings.values()).size > 0;
        return { meses: [...meses].sort(), atual, agendamentoContinuo };
      });
    },
  },
];
