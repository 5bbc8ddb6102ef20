/*
 * Answers the staff's and clients' questions about many bookings at once. The two reports pass
 * through chosen, which applies the member's agendas and the filters, and then through rows, which
 * turns records into display texts. The two questions about one client check the caller's right to
 * that client and read through clientBookings instead. Everything is ordered by date and start,
 * and the numbering and grouping in the answers depend on that order.
 */
import { SituacoesPagamento } from '../../src/app/core/enums/financeiro';
import { agendasDosRelatorios, type MembroEquipe } from '../../src/app/core/identity/equipe.rules';
import type { Data, Documents } from '../types';
import type { Route } from '../wire/rest';
import { ErroNegocio } from './call';
import { clockOf } from './clock';
import * as read from './reading';
import { checkClientOrStaff, staffMember } from './rights';

/** What the staff asks of many bookings at once. */
export const routes: Route[] = [
  {
    method: 'POST',
    path: '/agendamentos/mensal/:e/:token',
    answer({ path: { e }, body, db, session }) {
      const member = staffMember(e, { db, session });
      let linha = 0;
      // Only charged bookings get a number, without gaps: charged, not charged, charged gives 1,
      // none, 2.
      const registros = rows(chosen(e, body, member, db), e, db).map(({ booking, row }) => {
        const { cobrado = false } = booking;
        return { ...row, cobrado, ...(cobrado && { linha: ++linha }) };
      });
      return { registros };
    },
  },
  {
    method: 'POST',
    path: '/agendamentos/continuos/:e/:token',
    answer({ path: { e }, body, db, session }) {
      const member = staffMember(e, { db, session });
      // Read without regard to the period, because the booking that carries the automatic mark may
      // lie outside it while others of its series lie inside.
      const continuous = new Set(
        read.all(db, bookingsOf(e), booking, ['replica.automatico', '==', true]).map(series),
      );
      const bookings = chosen(e, body, member, db).filter((booking) =>
        continuous.has(series(booking)),
      );
      return { registros: rows(bookings, e, db).map(({ row }) => row) };
    },
  },
  {
    method: 'GET',
    path: '/agendamentos/futuros/:e/:cliente/:token',
    answer({ path: { e, cliente }, db, session }) {
      checkClientOrStaff(e, cliente, { db, session });
      const { today } = clockOf(db.get(`/estabelecimentos/${e}`));
      // Starts with the first of the current month, not today: on 2027-03-17 it reads from
      // 2027-03-01, so visits already over this month are included.
      const bookings = clientBookings(e, cliente, `${today.slice(0, 7)}-01`, db);
      const groups = new Map<string, { mes?: string; pacote?: string; agendamentos: string[] }>();
      for (const { id, data = '', pacote } of bookings) {
        const mes = data.slice(0, 7);
        // A booking paid by a package is grouped under the package even across months; the others
        // go by month. The map keeps the order in which groups first appear.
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
      // The answer holds the documents as stored, with fields that the reader below leaves out.
      // The parsed bookings serve only to pick and order them.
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

/** A series is known by its first booking; the last one says whether it goes on by itself. */
const series = ({ id, replica }: Booking) => replica?.original ?? id;

/**
 * Dates and times written with leading zeros sort as text: 2027-03-01 09:00 comes before
 * 2027-03-01 10:15. Equal ones give 0 and keep their order.
 */
function byStart(a: Booking, b: Booking): number {
  const [left, right] = [a, b].map(({ data, inicio }) => `${data} ${inicio}`);
  return Number(left > right) - Number(left < right);
}

/**
 * The body is merely cast to this, so nothing here is guaranteed at run time. An agenda that is
 * not a text restricts nothing.
 */
interface Filter {
  agenda?: string | true | null;
  /** Only what is named here counts: a field keeps its last value after it was taken off. */
  filtros?: string[];
  mes?: string | null;
  periodo?: { inicio?: string | null; termino?: string | null } | null;
  servico?: string[] | null;
  cliente?: string | null;
  situacaoPagamento?: string | null;
}

/** Of the agendas that the member may know about. */
function chosen(e: string, body: Data, member: MembroEquipe, db: Documents): Booking[] {
  const {
    agenda,
    filtros = [],
    mes,
    periodo,
    servico,
    cliente,
    situacaoPagamento,
  } = body as Filter;
  // Both are used as lists below. A missing or null servico passes, and then matches no booking if
  // that filter is named.
  if (!Array.isArray(filtros) || !Array.isArray(servico ?? [])) {
    throw new ErroNegocio('Os filtros do relatório estão incorretos!');
  }
  const has = (kind: string) => filtros.includes(kind);
  // Compared as text, day 31 also closes a shorter month: 2027-02-28 sorts before 2027-02-31. A
  // period without an end has '' as its upper bound, which no written date reaches.
  const [first, last] = has('periodo')
    ? [periodo?.inicio ?? '', periodo?.termino ?? '']
    : [`${mes}-01`, `${mes}-31`];
  // No list means no restriction, whereas an empty list lets no booking through.
  const known = agendasDosRelatorios(member);
  return read
    .all(db, bookingsOf(e), booking, ['data', '>=', first], ['data', '<=', last])
    .filter(
      (booking) =>
        (!known || booking.agendas?.some((id) => known.includes(id))) &&
        (typeof agenda !== 'string' || booking.agendas?.includes(agenda)) &&
        (!has('servico') || servico?.some((id) => booking.servicos?.includes(id))) &&
        (!has('cliente') || booking.usuario === cliente) &&
        (!has('situacaoPagamento') || payment(booking) === situacaoPagamento),
    )
    .sort(byStart);
}

/**
 * Shared by the filter and the rows, so that a booking without a payment status is found as
 * pending and shown as pending.
 */
const payment = ({ situacaoPagamento }: Booking) =>
  situacaoPagamento ?? SituacoesPagamento.Pendente;

/** Texts ready to show. */
function rows(bookings: Booking[], e: string, db: Documents) {
  const path = `/estabelecimentos/${e}`;
  const clock = clockOf(db.get(path));
  // Lives for one report: many bookings name the same client or service, and each document is read
  // once. A missing name is remembered as '' and not looked up again.
  const known = new Map<string, string>();
  const name = (collection: string, id: string) => {
    const document = `${path}/${collection}/${id}`;
    if (!known.has(document)) {
      const { nomeCompleto, nome } = db.get<Record<string, string>>(document) ?? {};
      known.set(document, nomeCompleto || nome || '');
    }
    return known.get(document)!;
  };
  const names = (collection: string, ids: string[] = []) =>
    ids
      .map((id) => name(collection, id))
      .filter(Boolean)
      .join(', ');

  return bookings.map((booking) => {
    const { id, data = '', inicio, termino, usuario, cliente, situacao, valor } = booking;
    // A registered client is named from the establishment's record alone; the name inside the
    // booking is for those without a user. The date is turned round, 2027-03-01 into 01/03/2027.
    const row = {
      id,
      inicio,
      termino,
      situacao,
      data: data.split('-').reverse().join('/'),
      cliente: usuario ? name('clientes', usuario) : (cliente?.nome ?? ''),
      agendas: names('agenda', booking.agendas),
      servicos: names('servicos', booking.servicos),
      valor: valor ?? 0,
      situacaoPagamento: payment(booking),
      dataSituacaoPagamento:
        clock.read(booking.dataSituacaoPagamento, "yyyy-MM-dd'T'HH:mm:ss") || null,
    };
    // The booking goes along because the monthly report needs its charged flag, which the row does
    // not hold.
    return { booking, row };
  });
}
