import type { Documents } from '../types';
import type { Route } from '../wire/rest';
import { clockOf } from './clock';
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
      const bookings = clientBookings(e, cliente, `${today.slice(0, 7)}-01`, db);
      const groups = new Map<string, { mes?: string; pacote?: string; agendamentos: string[] }>();
      for (const { id, data = '', pacote } of bookings) {
        const mes = data.slice(0, 7);
        const key = pacote ?? mes;
        if (!groups.has(key)) {
          groups.set(key, { ...(pacote ? { pacote } : { mes }), agendamentos: [] });
        }
        groups.get(key)!.agendamentos.push(id);
      }
      return {
        quantidade: bookings.length,
        continuos: bookings.filter(({ replica }) => replica?.automatico).map(({ id }) => id),
        grupos: [...groups.values()],
      };
    },
  },
  {
    method: 'GET',
    path: '/agendamentos/replicar/:e/:cliente/:token',
    answer({ path: { e, cliente }, db, session }) {
      checkClientOrStaff(e, cliente, { db, session });
      const { today } = clockOf(db.get(`/estabelecimentos/${e}`));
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
  cliente: read.record({ nome: read.text }),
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
type Booking = ReturnType<typeof booking> & { id: string };

const clientBookings = (e: string, client: string, from: string, db: Documents) =>
  read
    .all(db, bookingsOf(e), booking, ['usuario', '==', client], ['data', '>=', from])
    .sort(byStart);

function byStart(a: Booking, b: Booking): number {
  const [left, right] = [a, b].map(({ data, inicio }) => `${data} ${inicio}`);
  return Number(left > right) - Number(left < right);
}
