import { addMonths } from 'date-fns/addMonths';
import { SituacoesAgendamento } from '../../src/app/core/enums/agendamento';
import { Funcionalidades } from '../../src/app/core/enums/estabelecimento';
import { FormatoFidelizacao } from '../../src/app/core/enums/fidelizacao';
import { SituacoesPagamento } from '../../src/app/core/enums/financeiro';
import { centavos, reais } from '../../src/app/core/format/money';
import type { Agendamento } from '../../src/app/scheduling/agendamento.model';
import { idOf } from '../documents/path';
import type { Change, Data, Documents } from '../types';
import type { Route } from '../wire/rest';
import { movedTo } from './clients';
import { clockOf } from './clock';
import { isPending } from './finance/records';
import { on } from './on';
import * as read from './reading';
import { checkClientOrStaff } from './rights';

interface ConfigFidelizacao {
  formato?: string;
  percentual?: number | null;
  cashback?: { utilizacaoCliente?: boolean; limiteUtilizacaoPorVez?: number | null } | null;
  mesesValidade?: number | null;
}

interface Movement {
  /** Of the booking or order. */
  id: string;
  date: Date;
  pontos: number;
  descricao: string;
}
type Row = Omit<Movement, 'id' | 'date'> & { saldo: number };

export const routes: Route[] = [
  {
    method: 'GET',
    path: '/fidelizacao/pontuacao/:e/:cliente/:token',
    answer({ path: { e, cliente }, db, session }) {
      checkClientOrStaff(e, cliente, { db, session });
      return statement(e, cliente, db);
    },
  },
  {
    method: 'GET',
    path: '/fidelizacao/cashback/:e/:cliente/:token',
    answer({ path: { e, cliente }, db, session }) {
      checkClientOrStaff(e, cliente, { db, session });
      return { saldo: balance(e, cliente, db) };
    },
  },
];

export const triggers = [
  // Points are often spent long after the visit was booked: others may have been earned or have run out by then.
  on('/estabelecimentos/{e}/agendamentos', (_, changes) =>
    changes.flatMap(({ path, before, after }) =>
      before && spentOn(after) > spentOn(before)
        ? [{ update: path, value: { dataUsoPontos: new Date() } }]
        : [],
    ),
  ),
  // What the staff takes off a visit may be gone meanwhile: then the rest is owed. Who pays less at that very moment has
  // paid less, whatever the balance says.
  on('/estabelecimentos/{e}/agendamentos', ({ e }, changes, db) => {
    const owed = changes.filter(({ after }) => after && isPending(after));
    const left = affordable(e, 'usuario', owed, db);
    return owed.flatMap(({ path, after }) => {
      const wanted = spentOn(after);
      const cents = left.get(path) ?? wanted;
      const price = centavos((after as Partial<Agendamento>).valor) || Infinity;
      const spent = cents > price && isCashback(e, db) ? price : cents;
      return spent === wanted ? [] : [{ update: path, value: { fidelizacao: spending(spent) } }];
    });
  }),
];

/** The loyalty programme; null while it is switched off. */
export function programme(e: string, db: Documents): ConfigFidelizacao | null {
  const features = db.get<{ funcionalidades?: Funcionalidades[] }>(
    `/estabelecimentos/${e}`,
  )?.funcionalidades;
  if (!features?.includes(Funcionalidades.fidelizacao)) return null;
  return db.get<ConfigFidelizacao>(`/estabelecimentos/${e}/config/fidelizacao`) ?? {};
}

/** Else clients collect points, which are no money. */
export const isCashback = (e: string, db: Documents): boolean =>
  programme(e, db)?.formato === FormatoFidelizacao.Cashback;

/** What a client may spend in one booking or order; 0 unless clients may spend cashback at all. */
export function spendable(e: string, client: string, db: Documents): number {
  const settings = programme(e, db);
  if (settings?.formato !== FormatoFidelizacao.Cashback || !settings.cashback?.utilizacaoCliente) {
    return 0;
  }
  return Math.min(balance(e, client, db), settings.cashback.limiteUtilizacaoPorVez ?? Infinity);
}

/** @param except bookings and orders that are left out */
const balance = (e: string, client: string, db: Documents, except: string[] = []): number =>
  Math.max(statement(e, client, db, except).at(-1)?.saldo ?? 0, 0);

const points = read.record({ fidelizacao: read.record({ pontos: read.number(-1e12, 1e12) }) });
/** In cents; what somebody earns is none. */
export const spentOn = (stored: Data | null): number =>
  Math.max(0, -centavos(points(stored).fidelizacao?.pontos));
/** As bookings and orders hold it. */
export const spending = (cents: number) => (cents ? { pontos: -reais(cents) } : null);

/**
 * A cancellation that costs nothing leaves the cashback to others, also when the visit takes place after all, or the order
 * is taken up again.
 */
const givenBack = (stored: Data | null): boolean =>
  CANCELLED.includes(String(stored?.['situacao'])) && !stored?.['cobrado'];

/**
 * Where more is spent than before, and more than the client has: what there is for it, in cents. By path. What is handed on
 * to another client takes nobody's cashback along, but may take his own.
 */
export function affordable(
  e: string,
  owner: 'usuario' | 'cliente',
  changes: Change[],
  db: Documents,
): Map<string, number> {
  // With another phone a client is still the same.
  const clientOf = (stored: Data) => {
    const client = read.id(stored[owner]);
    return client && (movedTo(e, client, db) ?? client);
  };
  const ofAnother = ({ before, after }: Change) =>
    !!before && !!after && clientOf(before) !== clientOf(after);
  const handedOn = (change: Change) =>
    ofAnother(change) &&
    !!spentOn(change.before) &&
    spentOn(change.before) === spentOn(change.after);
  const found = new Map(changes.filter(handedOn).map(({ path }) => [path, 0]));
  const rising = changes
    .filter((change) => !givenBack(change.after) && !found.has(change.path))
    .map((change) =>
      givenBack(change.before) || ofAnother(change) ? { ...change, before: null } : change,
    )
    .filter(({ before, after }) => spentOn(after) > spentOn(before));
  if (!rising.length || !programme(e, db)) return found;
  const ids = rising.map(({ path }) => idOf(path));
  const left = new Map<string | undefined, number>();
  for (const { path, before, after } of rising) {
    const client = clientOf(after!);
    const rest = left.get(client) ?? (client ? centavos(balance(e, client, db, ids)) : 0);
    const cents = Math.min(spentOn(after), Math.max(rest, spentOn(before)));
    left.set(client, rest - cents);
    if (cents < spentOn(after)) found.set(path, cents);
  }
  return found;
}

/** Earned and spent points, the oldest first, and what ran out without having been spent. */
function statement(e: string, client: string, db: Documents, except: string[] = []): Row[] {
  const now = new Date();
  const moved = movements(e, client, db, now).filter(({ id }) => !except.includes(id));
  let lots = lotsOf(moved, programme(e, db)?.mesesValidade);
  const rows: Row[] = [];
  let saldo = 0;
  const add = (cents: number, descricao: string) => {
    saldo += cents;
    rows.push({ pontos: reais(cents), descricao, saldo: reais(saldo) });
  };
  const expire = (date: Date) => {
    const over = lots.filter(({ until }) => until && until <= date);
    lots = lots.filter((lot) => !over.includes(lot));
    const cents = over.reduce((sum, lot) => sum + lot.cents, 0);
    if (cents) add(-cents, 'Pontos vencidos');
  };
  for (const { date, pontos, descricao } of moved) {
    expire(date);
    add(centavos(pontos), descricao);
  }
  expire(now);
  return rows;
}

/**
 * What is left of all that was earned. What is spent comes from the oldest points that are still valid, then from those that
 * had run out: they were valid for longer at that time. A visit may have been booked before its points were earned.
 */
function lotsOf(moved: Movement[], months: number | null | undefined) {
  const lots: { cents: number; until: Date | null }[] = [];
  let open = 0;
  for (const { date, pontos } of moved) {
    const over = lots.filter(({ until }) => until && until <= date);
    if (pontos > 0) {
      lots.push({ cents: centavos(pontos), until: months ? addMonths(date, months) : null });
    } else {
      open -= centavos(pontos);
    }
    for (const lot of [...lots.filter((one) => !over.includes(one)), ...over]) {
      const taken = Math.min(open, lot.cents);
      lot.cents -= taken;
      open -= taken;
    }
  }
  return lots;
}

const CANCELLED: string[] = [
  SituacoesAgendamento.Cancelado,
  SituacoesAgendamento.CanceladoComCobranca,
];

/**
 * Points are earned once the visit is over and paid; spent ones are gone at once, and come back with a cancellation that
 * costs nothing.
 */
function movements(e: string, client: string, db: Documents, now: Date): Movement[] {
  const path = `/estabelecimentos/${e}`;
  const clock = clockOf(db.get(path), now);
  const earned = ({ situacaoPagamento }: Data, date: Date) =>
    date <= now &&
    (situacaoPagamento ?? SituacoesPagamento.Pendente) !== SituacoesPagamento.Pendente;
  const counts = (pontos: unknown, record: Data, date: Date): pontos is number =>
    typeof pontos === 'number' && (pontos < 0 || (pontos > 0 && earned(record, date)));

  const bookings = db
    .entries<Agendamento & Data>(`${path}/agendamentos`, ['usuario', '==', client])
    .flatMap(([id, booking]) => {
      const pontos = booking.fidelizacao?.pontos;
      const spent = !!booking.cobrado && (pontos ?? 0) < 0;
      if (CANCELLED.includes(booking.situacao) && !spent) return [];
      const start = booking.dataHoraInicio as unknown as Date;
      if (!start || !counts(pontos, booking, start)) return [];
      const spentAt = (booking.dataUsoPontos ?? booking.dataCadastro) as unknown as Date | null;
      const date = pontos > 0 ? start : (spentAt ?? start);
      return { id, date, pontos, descricao: `Agendamento ${shortDate(booking.data)}` };
    });
  const orders = db
    .entries(`${path}/restaurante/pedidos/realizados`, ['cliente', '==', client])
    .filter(([, { situacao }]) => !String(situacao).startsWith('Cancelad'))
    .flatMap(([id, order]) => {
      const pontos = (order['fidelizacao'] as { pontos?: number } | null)?.pontos;
      const date = order['dataCadastro'];
      // Also of what was ordered after the client's payment was accepted.
      const { Pago, Pendente } = SituacoesPagamento;
      const paid = { situacaoPagamento: order['quitado'] === true ? Pago : Pendente };
      if (!(date instanceof Date) || !counts(pontos, paid, date)) return [];
      const day = read.day(order['data']) ?? clock.read(date);
      return { id, date, pontos, descricao: `Pedido ${shortDate(day)}` };
    });
  return [...bookings, ...orders].sort((a, b) => a.date.getTime() - b.date.getTime());
}

const shortDate = (date: string) => date.split('-').reverse().join('/');
