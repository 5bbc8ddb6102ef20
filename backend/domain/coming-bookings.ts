/*
 * Serves the bookings of one client from a given day on, once as ids in groups and once as whole
 * documents. Both routes check the caller, take today's date from the establishment's clock and
 * get their sorted list from clientBookings.
 */
import { compararPor } from '../../src/app/core/utils/comparar';
import type { Documents } from '../types';
import type { Route } from '../wire/rest';
import { clockOf } from './clock';
import { groupBy } from './lists';
import * as read from './reading';
import { checkClientOrStaff } from './rights';

/** What is asked of the coming bookings of a client. */
export const routes: Route[] = [
  {
    method: 'GET',
    path: '/agendamentos/futuros/:e/:cliente/:token',
    answer({ path: { e, cliente }, db, session }) {
      checkClientOrStaff(e, cliente, { db, session });
      const { today } = clockOf(db.get(`/estabelecimentos/${e}`));
      // The list starts with the month, not with today: on 2026-03-17 it reaches back to
      // 2026-03-01.
      const bookings = clientBookings(e, cliente, `${today.slice(0, 7)}-01`, db);
      // A booking paid by a package is grouped under the package's id, whatever its month; the
      // others go under "yyyy-MM".
      const groups = groupBy(bookings, ({ data = '', pacote }) => pacote ?? data.slice(0, 7));
      return {
        quantidade: bookings.length,
        continuos: bookings.filter(({ replica }) => replica?.automatico).map(({ id }) => id),
        grupos: [...groups].map(([key, ofGroup]) => ({
          [ofGroup[0].pacote ? 'pacote' : 'mes']: key,
          agendamentos: ofGroup.map(({ id }) => id),
        })),
      };
    },
  },
  {
    method: 'GET',
    path: '/agendamentos/replicar/:e/:cliente/:token',
    answer({ path: { e, cliente }, db, session }) {
      checkClientOrStaff(e, cliente, { db, session });
      const { today } = clockOf(db.get(`/estabelecimentos/${e}`));
      // clientBookings decides which bookings and in what order, but its items hold just the
      // fields of the reader below. The stored documents are looked up by id so that the answer
      // keeps their other fields.
      const stored = new Map(db.entries(bookingsOf(e), ['usuario', '==', cliente]));
      return clientBookings(e, cliente, today, db).map(({ id }) => stored.get(id));
    },
  },
];

const bookingsOf = (e: string) => `/estabelecimentos/${e}/agendamentos`;

const booking = read.record({
  data: read.day,
  inicio: read.time,
  termino: read.time,
  usuario: read.id,
  cliente: read.named,
  agendas: read.listOf(read.id),
  servicos: read.listOf(read.id),
  situacao: read.text,
  valor: read.number(),
  cobrado: read.flag,
  situacaoPagamento: read.text,
  dataSituacaoPagamento: read.date,
  pacote: read.id,
  replica: read.record({ original: read.id, automatico: read.flag }),
});

/**
 * Days are "yyyy-MM-dd" text, whose alphabetical order is that of the calendar, so ">=" works as a
 * date comparison.
 */
const clientBookings = (e: string, client: string, from: string, db: Documents) =>
  read
    .all(db, bookingsOf(e), booking, ['usuario', '==', client], ['data', '>=', from])
    .sort(compararPor('data', 'inicio'));
