import { SituacoesPagamento } from '../../src/app/core/enums/financeiro';
import type { Agendamento } from '../../src/app/scheduling/agendamento.model';
import type { Data, Documents } from '../types';
import type { Route } from '../wire/rest';
import { ErroNegocio } from './call';
import { clockOf } from './clock';
import { checkClientOrStaff, staffProfile } from './rights';

/** What the staff asks of many bookings at once. */
export const routes: Route[] = [
  {
    method: 'POST',
    path: '/agendamentos/mensal/:e/:token',
    answer({ path: { e }, body, db, session }) {
      staffProfile(e, { db, session });
      let linha = 0;
      const registros = rows(chosen(e, body, db), e, db).map(({ booking, row }) => {
        const cobrado = booking.cobrado === true;
        return { ...row, cobrado, ...(cobrado && { linha: ++linha }) };
      });
      return { registros };
    },
  },
  {
    method: 'POST',
    path: '/agendamentos/continuos/:e/:token',
    answer({ path: { e }, body, db, session }) {
      staffProfile(e, { db, session });
      const continuous = continuousSeries(db.list<Agendamento>(bookingsOf(e)));
      const bookings = chosen(e, body, db).filter((booking) => continuous.has(series(booking)));
      return { registros: rows(bookings, e, db).map(({ row }) => row) };
    },
  },
  {
    method: 'GET',
    path: '/agendamentos/futuros/:e/:cliente/:token',
    answer({ path: { e, cliente }, db, session }) {
      checkClientOrStaff(e, cliente, { db, session });
      const { today } = clockOf(db.get(`/estabelecimentos/${e}`));
      const bookings = clientBookings(e, cliente, `${today.slice(0, 7)}-01`, db);
      const groups = new Map<string, { mes?: string; pacote?: string; agendamentos: string[] }>();
      for (const { id, data, pacote } of bookings) {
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
      return clientBookings(e, cliente, clockOf(db.get(`/estabelecimentos/${e}`)).today, db);
    },
  },
];

const bookingsOf = (e: string) => `/estabelecimentos/${e}/agendamentos`;

const clientBookings = (e: string, client: string, from: string, db: Documents) =>
  db
    .list<Agendamento>(bookingsOf(e), ['usuario', '==', client], ['data', '>=', from])
    .sort(byStart);

/** A series is known by its first booking; the last one says whether it goes on by itself. */
const series = ({ id, replica }: Agendamento) => replica?.original ?? id;
const continuousSeries = (bookings: Agendamento[]) =>
  new Set(bookings.filter(({ replica }) => replica?.automatico).map(series));

function byStart(a: Agendamento, b: Agendamento): number {
  const [left, right] = [a, b].map(({ data, inicio }) => `${data} ${inicio}`);
  return Number(left > right) - Number(left < right);
}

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

function chosen(e: string, body: Data, db: Documents): Agendamento[] {
  const {
    agenda,
    filtros = [],
    mes,
    periodo,
    servico,
    cliente,
    situacaoPagamento,
  } = body as Filter;
  if (!Array.isArray(filtros) || !Array.isArray(servico ?? [])) {
    throw new ErroNegocio('Os filtros do relatório estão incorretos!');
  }
  const has = (kind: string) => filtros.includes(kind);
  const [first, last] = has('periodo')
    ? [periodo?.inicio ?? '', periodo?.termino ?? '']
    : [`${mes}-01`, `${mes}-31`];
  return db
    .list<Agendamento>(bookingsOf(e), ['data', '>=', first], ['data', '<=', last])
    .filter(
      (booking) =>
        (typeof agenda !== 'string' || booking.agendas?.includes(agenda)) &&
        (!has('servico') || servico?.some((id) => booking.servicos?.includes(id))) &&
        (!has('cliente') || booking.usuario === cliente) &&
        (!has('situacaoPagamento') || payment(booking) === situacaoPagamento),
    )
    .sort(byStart);
}

const payment = ({ situacaoPagamento }: Agendamento) =>
  situacaoPagamento ?? SituacoesPagamento.Pendente;

/** Texts ready to show. */
function rows(bookings: Agendamento[], e: string, db: Documents) {
  const path = `/estabelecimentos/${e}`;
  const clock = clockOf(db.get(path));
  const known = new Map<string, string>();
  const name = (collection: string, id: string) => {
    const document = `${path}/${collection}/${id}`;
    if (!known.has(document)) {
      const { nomeCompleto, nome } = db.get<Record<string, string>>(document) ?? {};
      known.set(document, nomeCompleto || nome || '');
    }
    return known.get(document)!;
  };
  const names = (collection: string, ids: string[] | null | undefined) =>
    (ids ?? [])
      .map((id) => name(collection, id))
      .filter(Boolean)
      .join(', ');

  return bookings.map((booking) => {
    const { id, data, inicio, termino, usuario, cliente, situacao, valor } = booking;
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
    return { booking, row };
  });
}
