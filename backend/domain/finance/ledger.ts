/*
 * Turns bookings, entries and orders into lines: amounts in cents with a service day and a payment
 * day. `lines` first collects the ids of records that may touch a period, then has `ofRecord`
 * build the lines of each and keeps those with a day inside. A record gives one line for each of
 * its parts, a booking one for each service and part. Built lines stay in a map that `accounts`
 * hands out, so later calls can reuse them.
 */
import { SituacoesPagamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { ratear } from '../../../src/app/core/format/money';
import type { Documents } from '../../types';
import { addDays, clockOf, type Clock } from '../clock';
import { Pace } from '../pace';
import type { Accounts, Part } from './accounts';
import { withAccounts } from './books';
import { Earnings } from './earnings';
import { signOf, type Booking, type Line, type Order } from './records';

/** Works with the money of an establishment as it is now; see `withAccounts`. */
export const withLedger = <T>(
  e: string,
  db: Documents,
  work: (ledger: Ledger) => T | Promise<T>,
): Promise<T> => withAccounts(e, db, (accounts) => work(new Ledger(e, accounts, db)));

/** The money of an establishment as lines. */
export class Ledger {
  readonly earnings: Earnings;
  readonly clock: Clock;
  private readonly known: Map<string, Line[]>;

  constructor(
    e: string,
    readonly accounts: Accounts,
    db: Documents,
  ) {
    const establishment = db.get(`/estabelecimentos/${e}`);
    this.clock = clockOf(establishment);
    this.earnings = new Earnings(e, accounts, db);
    // The key holds what lines depend on besides the records: the zone decides the days, today
    // hides later payments, commissions set the shares. `clock` and `earnings` must be set before
    // this.
    this.known = accounts.linesWith(
      JSON.stringify([
        establishment?.['fusoHorario'],
        this.clock.today,
        this.earnings.commissions(),
      ]),
    );
  }

  /** What was done or paid between two days "yyyy-MM-dd", both included. */
  async lines(first: string, last: string): Promise<Line[]> {
    const within = (day: string | null) => !!day && first <= day && day <= last;
    const lines: Line[] = [];
    const pace = new Pace();
    // A found record may still have lines outside the period, so each line is checked again. One
    // served in March and paid in April belongs to both months.
    await pace.each(await this.recordsWithin(first, last, pace), (id) => {
      for (const line of this.ofRecord(id)) {
        if (within(line.serviceDay) || within(line.paymentDay)) lines.push(line);
      }
    });
    return lines;
  }

  private async recordsWithin(first: string, last: string, pace: Pace): Promise<Set<string>> {
    const { accounts } = this;
    // A period may end beyond the last day that there is.
    const from = this.clock.moment(first, '00:00')?.getTime() ?? -Infinity;
    const until = this.clock.moment(addDays(last, 1), '00:00')?.getTime() ?? Infinity;
    const found = new Set<string>();
    // Compared as numbers: there may be 100,000 of them.
    const within = (date: Date | undefined) => {
      // NaN fails both comparisons, so a missing date is never within, even when the bounds are
      // infinite.
      const time = date?.getTime() ?? NaN;
      return time >= from && time < until;
    };
    // A written day wins over the moment. Days as "yyyy-MM-dd" sort as text in the order of the
    // calendar.
    const onDay = (day: string | undefined, date: Date | undefined) =>
      day ? first <= day && day <= last : within(date);

    await pace.each(
      accounts.around('bookings', first, last),
      ({ id, data, dataSituacaoPagamento }) => {
        if (onDay(data, undefined) || within(dataSituacaoPagamento)) found.add(id);
      },
    );
    await pace.each(accounts.around('entries', first, last), (entry) => {
      if (onDay(entry.data, entry.dataLancamento)) found.add(entry.id);
      if (!within(entry.dataSituacaoPagamento)) return;
      // The entry's payment also shows in the records it is divided over, whose own days may lie
      // far outside the period.
      for (const id of accounts.dividedOver(entry)) found.add(id);
    });
    await pace.each(
      accounts.around('orders', first, last),
      ({ id, data, dataCadastro, dataSituacaoPagamento }) => {
        if (onDay(data, dataCadastro) || within(dataSituacaoPagamento)) found.add(id);
      },
    );
    await pace.each(accounts.around('orderPayments', first, last), ({ pedido, data }) => {
      if (pedido && within(data)) found.add(pedido);
    });
    return found;
  }

  dayOfOrder({ data, dataCadastro }: Order): string | null {
    return data ?? this.clock.day(dataCadastro);
  }

  /** When it was, or is to be: "yyyy-MM-dd'T'HH:mm:ss". */
  start(id: string): string {
    const { bookings, entries, orders } = this.accounts;
    const booking = bookings.get(id);
    if (booking?.data) return `${booking.data}T${booking.inicio ?? '00:00'}:00`;
    const date =
      booking?.dataHoraInicio ?? entries.get(id)?.dataLancamento ?? orders.get(id)?.dataCadastro;
    return this.clock.time(date) ?? '';
  }

  /** Somebody without a file. */
  guestName(id: string): string {
    const { bookings, orders } = this.accounts;
    return bookings.get(id)?.cliente?.nome ?? orders.get(id)?.clienteNaoCadastrado?.nome ?? '';
  }

  /**
   * A booking without a day gives null and doesn't fall back on its start time, unlike in `start`.
   */
  private serviceDay(id: string): string | null {
    const { bookings, entries, orders } = this.accounts;
    const booking = bookings.get(id);
    if (booking) return booking.data ?? null;
    const entry = entries.get(id);
    if (entry) return entry.data ?? this.clock.day(entry.dataLancamento);
    const order = orders.get(id);
    return order ? this.dayOfOrder(order) : null;
  }

  /** Of one record, whenever it was. */
  ofRecord(id: string): readonly Line[] {
    const known = this.known.get(id);
    if (known) return known;
    const lines = this.findLines(id);
    // Kept by id alone, so nothing about the asked period may go into these lines. Callers share
    // the array and must not change it.
    this.known.set(id, lines);
    return lines;
  }

  private findLines(id: string): Line[] {
    const { bookings, entries, orders } = this.accounts;
    const day = this.serviceDay(id);
    const parts = this.accounts.partsOf(id);
    const booking = bookings.get(id);
    if (booking) return this.ofBooking(booking, parts, day);

    const entry = entries.get(id);
    const order = orders.get(id);
    // A cancelled order loses its service day, yet money that came for it keeps a payment day.
    // Only entries take a sign.
    return parts.map((part, i) => ({
      tipo: entry ? 'lancamento' : 'pedido',
      id,
      lancamento: entry && (entry.tipo ?? TipoLancamento.Entrada),
      agenda: (entry ? entry.agendaDestino : order?.agenda) ?? null,
      client: entry?.cliente ?? order?.cliente ?? null,
      share: null,
      part: i,
      first: !i,
      serviceDay: entry || !order?.cancelado ? day : null,
      ...this.ofPart(part, id, day),
      cents: part.cents * (entry ? signOf(entry) : 1),
    }));
  }

  private ofBooking(booking: Booking, parts: Part[], day: string | null): Line[] {
    const { id, cobrado } = booking;
    const payments = parts.map((part) => this.ofPart(part, id, day));
    const earnings = this.earnings.ofBooking(booking);
    // Without earnings the booking's parts still become lines, under an empty service and its
    // first agenda.
    if (!earnings.length) {
      earnings.push({
        service: '',
        agenda: booking.agendas?.[0],
        parts: parts.map(({ cents }) => cents),
        share: null,
      });
    }
    // Two services and three parts make six lines, and `first` is true on just one of them.
    // `cents[i]` and `payments[i]` must mean the same part.
    return earnings.flatMap(({ service, agenda, parts: cents, share }, number) => {
      // Compared with null because a share of 0 is still a commission.
      const shares = share === null ? null : ratear(share, cents);
      return payments.map((payment, i) => ({
        tipo: 'agendamento' as const,
        id,
        service,
        agenda: agenda ?? null,
        client: booking.usuario ?? null,
        part: i,
        first: !i && !number,
        cents: cents[i],
        share: shares && shares[i],
        serviceDay: cobrado ? day : null,
        ...payment,
      }));
    });
  }

  private ofPart(
    { situation, paid, date, entry, byPackage = false }: Part,
    id: string,
    day: string | null,
  ) {
    const come = date ? this.clock.day(date) : day;
    // A paid part without a date counts on the service day. If today is the 10th, one dated the
    // 12th is already paid but has no payment day until the 12th. A visit paid by a package never
    // gets one, as no money comes.
    return {
      situation: paid ? (situation ?? SituacoesPagamento.Pago) : SituacoesPagamento.Pendente,
      paymentDay: paid && !byPackage && come && come <= this.clock.today ? come : null,
      payer: entry === id ? null : entry,
      byPackage,
    };
  }
}
