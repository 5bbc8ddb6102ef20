import { SituacoesPagamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { ratear } from '../../../src/app/core/format/money';
import type { TipoRegistro } from '../../../src/app/finance/registro-financeiro.model';
import type { Documents } from '../../types';
import { addDays, clockOf, type Clock } from '../clock';
import * as read from '../reading';
import { Earnings } from './earnings';
import { signOf, type Booking } from './records';
import { Accounts, type Part } from './worth';

/** A piece of money: of one record, for one agenda, paid or owed in one way. Every report sums these. */
export interface Line {
  /** What the money is for. */
  tipo: TipoRegistro;
  id: string;
  /** Of an entry: what kind it is. */
  lancamento?: string;
  /** Of a booking. */
  service?: string;
  /** Null for what is the house's alone. */
  agenda: string | null;
  /** Below 0 when it goes out. */
  cents: number;
  /** What the agenda gets of it; null when it has no commission. */
  share: number | null;
  /** "yyyy-MM-dd", the day of the visit, sale or order; null when that was cancelled. */
  serviceDay: string | null;
  /** The day on which the money came; null while it is owed. */
  paymentDay: string | null;
  situation: string;
  /** The entry that pays it, when that is another record. */
  payer: string | null;
  /** No money: the client's package pays the visit. */
  byPackage: boolean;
}

const named = read.record({ nome: read.text });

/** The money of an establishment as lines. Made for one answer: it shows one moment. */
export class Ledger {
  readonly accounts: Accounts;
  readonly earnings: Earnings;
  readonly clock: Clock;

  constructor(
    private readonly e: string,
    private readonly db: Documents,
  ) {
    this.clock = clockOf(db.get(`/estabelecimentos/${e}`));
    this.accounts = new Accounts(e, db);
    this.earnings = new Earnings(e, this.accounts, db);
  }

  /** What was done or paid between two days "yyyy-MM-dd", both included. */
  lines(first: string, last: string): Line[] {
    const from = this.clock.moment(first, '00:00');
    const until = this.clock.moment(addDays(last, 1), '00:00');
    if (!from || !until) return [];
    const within = (day: string | null) => !!day && first <= day && day <= last;
    const paidWithin = ({ paid, date }: Part) => paid && !!date && date >= from && date < until;

    const lines: Line[] = [];
    for (const id of this.accounts.worthSomething) {
      const day = this.serviceDay(id);
      if (!within(day) && !this.accounts.partsOf(id).some(paidWithin)) continue;
      for (const line of this.ofRecord(id, day)) {
        if (within(line.serviceDay) || within(line.paymentDay)) lines.push(line);
      }
    }
    return lines;
  }

  /** Of a client's file. */
  clientName(id: string | undefined): string | undefined {
    return id ? named(this.db.get(`/estabelecimentos/${this.e}/clientes/${id}`)).nome : undefined;
  }

  private serviceDay(id: string): string | null {
    const { bookings, entries, orders } = this.accounts;
    const booking = bookings.get(id);
    if (booking) return booking.data ?? null;
    const entry = entries.get(id);
    if (entry) return entry.data ?? this.day(entry.dataLancamento);
    const order = orders.get(id);
    return order ? (order.data ?? this.day(order.dataCadastro)) : null;
  }

  private ofRecord(id: string, day: string | null): Line[] {
    const { bookings, entries, orders } = this.accounts;
    const parts = this.accounts.partsOf(id);
    const booking = bookings.get(id);
    if (booking) return this.ofBooking(booking, parts, day);

    const entry = entries.get(id);
    const order = orders.get(id);
    return parts.map((part) => ({
      tipo: entry ? 'lancamento' : 'pedido',
      id,
      lancamento: entry && (entry.tipo ?? TipoLancamento.Entrada),
      agenda: entry?.agendaDestino ?? null,
      share: null,
      serviceDay: entry || !order?.cancelado ? day : null,
      ...this.ofPart(part, id, day),
      cents: part.cents * (entry ? signOf(entry) : 1),
    }));
  }

  private ofBooking(booking: Booking, parts: Part[], day: string | null): Line[] {
    const { id, cobrado } = booking;
    const earnings = this.earnings.ofBooking(booking);
    if (!earnings.length) {
      earnings.push({
        service: '',
        agenda: booking.agendas?.[0],
        parts: parts.map(({ cents }) => cents),
        share: null,
      });
    }
    return earnings.flatMap(({ service, agenda, parts: cents, share }) => {
      const shares = share === null ? null : ratear(share, cents);
      return parts.map((part, i) => ({
        tipo: 'agendamento' as const,
        id,
        service,
        agenda: agenda ?? null,
        cents: cents[i],
        share: shares && shares[i],
        serviceDay: cobrado ? day : null,
        ...this.ofPart(part, id, day),
      }));
    });
  }

  private ofPart(
    { situation, paid, date, entry, byPackage = false }: Part,
    id: string,
    day: string | null,
  ) {
    const come = date ? this.day(date) : day;
    return {
      situation: paid ? (situation ?? SituacoesPagamento.Pago) : SituacoesPagamento.Pendente,
      paymentDay: paid && !byPackage && come && come <= this.clock.today ? come : null,
      payer: entry === id ? null : entry,
      byPackage,
    };
  }

  private readonly days = new Map<number, string>();

  /** A day begins on a full quarter of an hour in every zone, and each look at a zone's rules is slow. */
  private day(moment: Date | undefined): string | null {
    if (!moment) return null;
    const quarter = Math.floor(moment.getTime() / 900_000);
    const known = this.days.get(quarter) ?? this.clock.read(moment);
    this.days.set(quarter, known);
    return known;
  }
}
