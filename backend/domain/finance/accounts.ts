import { SituacoesPagamento } from '../../../src/app/core/enums/financeiro';
import { centavos, ratear, somarCentavos } from '../../../src/app/core/format/money';
import { DAY } from '../clock';
import { PaidOutLines } from './paid-out';
import {
  isPayout,
  isPending,
  type Booking,
  type Entry,
  type Line,
  type Order,
  type OrderPayment,
} from './records';

/** A part of what a record is worth: money that came for it, or will. */
export interface Part {
  cents: number;
  /** The entry that pays it; null when the record was paid by itself. */
  entry: string | null;
  situation?: string;
  /** Whether it was paid, though the money of a card may come later. */
  paid: boolean;
  /** When the money comes. */
  date?: Date;
  /** No money at all: the client's package pays the visit. */
  byPackage?: boolean;
  /** In reais, before a discount: what it was taken for, by the ids of an order's items. */
  items?: Record<string, number>;
}

/**
 * The money of an establishment, by what it is for. Every figure sums these parts, so all agree to the cent.
 *
 * An entry that pays other records is no income of its own: its amount is divided over them, and handed on by those that
 * pay others in turn. What would fall to a record that is gone, or is not charged, stays with the entry.
 */
export class Accounts {
  readonly bookings = new Map<string, Booking>();
  readonly entries = new Map<string, Entry>();
  readonly orders = new Map<string, Order>();
  readonly orderPayments = new Map<string, OrderPayment>();
  /** By what they pay: ids of entries, and of payments of orders. */
  private readonly payers = new Map<string, readonly string[]>();
  /** What agendas were paid. */
  readonly payouts = new Map<string, Entry>();
  /** Ids by the days of all their dates: most questions are about a few of many. */
  private readonly days: Record<RecordKind, Map<number, Set<string>>> = {
    bookings: new Map(),
    entries: new Map(),
    orders: new Map(),
    orderPayments: new Map(),
  };

  /** What was worked out, as long as nothing that it depends on changes. */
  private readonly parts = new Map<string, Part[]>();
  private readonly shares = new Map<string, Share[]>();
  private lines = { basis: '', known: new Map<string, Line[]>() };
  private paidOutLines?: PaidOutLines;

  /** The same records, to be changed apart from these. */
  copy(): Accounts {
    const copy = new Accounts();
    for (const name of [
      'bookings',
      'entries',
      'orders',
      'orderPayments',
      'payers',
      'payouts',
    ] as const) {
      const records = copy[name] as Map<string, unknown>;
      for (const [id, record] of this[name]) records.set(id, record);
    }
    for (const kind of Object.keys(this.days) as RecordKind[]) {
      for (const [day, ids] of this.days[kind]) copy.days[kind].set(day, new Set(ids));
    }
    return copy;
  }

  /** Takes over a stored record, or forgets one that is gone. */
  put(kind: RecordKind, id: string, record: StoredRecord | null): void {
    const records = this[kind] as Map<string, StoredRecord>;
    const concerned = [id, ...paidBy(kind, records.get(id)), ...paidBy(kind, record)];
    for (const one of concerned) this.forget(one);
    const days = this.days[kind];
    for (const day of daysOf(records.get(id))) days.get(day)?.delete(id);
    for (const day of daysOf(record)) days.set(day, (days.get(day) ?? new Set()).add(id));
    for (const paid of paidBy(kind, records.get(id))) {
      this.payers.set(
        paid,
        (this.payers.get(paid) ?? []).filter((one) => one !== id),
      );
    }
    for (const paid of paidBy(kind, record)) {
      this.payers.set(paid, [...(this.payers.get(paid) ?? []), id]);
    }
    if (record) records.set(id, record);
    else records.delete(id);
    if (kind === 'entries') {
      const paidOut = this.payouts.has(id);
      const paysOut = !!record && isPayout(record as Entry);
      if (paysOut) this.payouts.set(id, record as Entry);
      else this.payouts.delete(id);
      // They settle what agendas earn with any other record.
      if (paidOut || paysOut) {
        this.lines.known.clear();
        this.paidOutLines = undefined;
      }
    }
    for (const one of concerned) this.forget(one);
  }

  /**
   * Lines of records, which are forgotten with their parts.
   *
   * @param basis all that they depend on beside the records
   */
  linesWith(basis: string): Map<string, Line[]> {
    if (this.lines.basis !== basis) this.lines = { basis, known: new Map() };
    return this.lines.known;
  }

  paidOut(): PaidOutLines {
    return (this.paidOutLines ??= new PaidOutLines(this.payouts.values()));
  }

  /** Records with a date between two days "yyyy-MM-dd", and others of the days next to them. */
  *around<K extends RecordKind>(kind: K, first: string, last: string): Iterable<StoredRecords[K]> {
    // The day of a moment depends on the time zone.
    const from = dayOf(first) - 1;
    const until = dayOf(last) + 1;
    const records = this[kind] as Map<string, StoredRecords[K]>;
    const found = new Set<string>();
    for (const [day, ids] of this.days[kind]) {
      if (day < from || day > until) continue;
      for (const id of ids) {
        if (found.has(id)) continue;
        found.add(id);
        yield records.get(id)!;
      }
    }
  }

  /** The months "yyyy-MM" that have records by their day. */
  monthsWithRecords(): Set<string> {
    const found = new Set<string>();
    for (const kind of ['bookings', 'entries', 'orders'] as const) {
      for (const [day, ids] of this.days[kind]) {
        // Of a record with a day that no month has.
        if (Number.isNaN(day)) continue;
        const month = new Date(day * DAY).toISOString().slice(0, 7);
        for (const id of found.has(month) ? [] : ids) {
          if (!this[kind].get(id)?.data?.startsWith(month)) continue;
          found.add(month);
          break;
        }
      }
    }
    return found;
  }

  /** An entry's money is divided by what stands below it, so all that it pays is worked out anew with it. */
  private forget(id: string): void {
    const found = this.withPayers(id);
    for (const one of found) this.shares.delete(one);
    for (const one of found) {
      this.parts.delete(one);
      this.lines.known.delete(one);
      for (const paid of paidBy('entries', this.entries.get(one))) found.add(paid);
    }
  }

  /** Of a booking, an entry or an order, by its id. */
  partsOf(id: string): Part[] {
    const known = this.parts.get(id);
    if (known) return known;
    const parts = this.findParts(id);
    this.parts.set(id, parts);
    return parts;
  }

  /** What the order brings, in cents: neither cashback nor discounts are money. */
  worthOf({ id, valor, fidelizacao }: Order): number {
    const cashback = Math.min(0, centavos(fidelizacao?.pontos));
    const discounts = this.paymentsOf(id).map(({ desconto }) => centavos(desconto));
    return Math.max(0, centavos(valor) + cashback - somarCentavos(discounts));
  }

  /** The records among which the entry's own amount is divided: itself, when it pays no others. */
  dividedOver(entry: Entry): string[] {
    return this.sharesOf(entry).map(({ id }) => id);
  }

  private findParts(id: string): Part[] {
    const parts = this.entriesAbove(id).flatMap((entry) =>
      this.sharesOf(entry)
        .filter((share) => share.id === id)
        .map(({ cents }): Part => ({ ...paymentOf(entry), cents, entry: entry.id })),
    );
    const booking = this.bookings.get(id);
    if (booking) return [...parts, ...this.ownParts(booking)];

    for (const { valor, formaPagamento: situation, data: date, itens } of this.paymentsOf(id)) {
      parts.push({
        cents: centavos(valor),
        entry: null,
        situation,
        paid: true,
        date,
        items: itens,
      });
    }
    const order = this.orders.get(id);
    return order ? [...parts, ...this.restOf(order, parts)] : parts;
  }

  private ownParts(booking: Booking): Part[] {
    const { id, valor, pacote, fidelizacao } = booking;
    if (pacote) {
      const situation = SituacoesPagamento.Pacote;
      return [{ cents: centavos(valor), entry: null, situation, paid: true, byPackage: true }];
    }
    // What entries say is all that it is worth, also when it is not charged any more.
    if (this.payers.get(id)?.length) return [];
    const cents = centavos(valor) + Math.min(0, centavos(fidelizacao?.pontos));
    return [{ ...paymentOf(booking), cents: Math.max(0, cents), entry: null }];
  }

  /** Beside the payments, which have records of their own: what is owed, and what was paid without one. */
  private restOf(order: Order, parts: Part[]): Part[] {
    const { valor, valorPago, cancelado, dataSituacaoPagamento: date } = order;
    const rest = this.worthOf(order) - somarCentavos(parts.map(({ cents }) => cents));
    if (cancelado || rest < 0) return [];
    const open = Math.min(rest, Math.max(0, centavos(valor) - centavos(valorPago)));
    const { Pago, Pendente } = SituacoesPagamento;
    const own: Part[] = [
      { cents: open, entry: null, situation: Pendente, paid: false },
      { cents: rest - open, entry: null, situation: Pago, paid: true, date },
    ];
    // One that brings no money, as cashback paid it or it is free, is counted all the same.
    return rest || parts.length ? own.filter(({ cents }) => cents) : own.slice(1);
  }

  paymentsOf(order: string): OrderPayment[] {
    return (this.payers.get(order) ?? []).flatMap((id) => this.orderPayments.get(id) ?? []);
  }

  /** The record itself when it is an entry, those that pay it, and so on. */
  private entriesAbove(id: string): Entry[] {
    return [...this.withPayers(id)].flatMap((one) => this.entries.get(one) ?? []);
  }

  private withPayers(id: string): Set<string> {
    const found = new Set([id]);
    for (const one of found) for (const payer of this.payers.get(one) ?? []) found.add(payer);
    return found;
  }

  private sharesOf(entry: Entry): Share[] {
    const known = this.shares.get(entry.id);
    if (known) return known;
    const shares = this.divide(entry);
    this.shares.set(entry.id, shares);
    return shares;
  }

  /** All that comes to an entry is handed on at once, however many ways lead there. */
  private divide(payer: Entry): Share[] {
    const shares = new Map<string, number>();
    const coming = new Map([[payer.id, centavos(payer.valorPago ?? payer.valor)]]);
    const add = (sums: Map<string, number>, id: string, cents: number) =>
      sums.set(id, (sums.get(id) ?? 0) + cents);

    const rest = this.downwards(payer);
    for (const entry of rest) {
      rest.delete(entry);
      const weights = isPayout(entry) ? [] : Object.entries(entry.valores ?? {});
      const amount = coming.get(entry.id) ?? 0;
      if (!weights.length) add(shares, entry.id, amount);
      const parts = ratear(
        amount,
        weights.map(([, weight]) => centavos(weight)),
      );
      for (const [i, [id]] of weights.entries()) {
        const next = this.entries.get(id);
        if (next && rest.has(next)) add(coming, id, parts[i]);
        // Entries that pay each other: what comes back stays.
        else if (next) add(shares, id, parts[i]);
        else add(shares, this.takesMoney(id) ? id : entry.id, parts[i]);
      }
    }
    return [...shares].map(([id, cents]) => ({ id, cents }));
  }

  /** The entry and all that it pays, through others, too: each after those that pay it. */
  private downwards(payer: Entry): Set<Entry> {
    const seen = new Set<Entry>();
    const upwards: Entry[] = [];
    const visit = (entry: Entry) => {
      if (seen.has(entry)) return;
      seen.add(entry);
      for (const id of paidBy('entries', entry)) {
        const next = this.entries.get(id);
        if (next) visit(next);
      }
      upwards.push(entry);
    };
    visit(payer);
    return new Set(upwards.reverse());
  }

  private takesMoney(id: string): boolean {
    const booking = this.bookings.get(id);
    const order = this.orders.get(id);
    return booking ? !!booking.cobrado && !booking.pacote : !!order && !order.cancelado;
  }
}

interface Share {
  id: string;
  cents: number;
}

interface StoredRecords {
  bookings: Booking;
  entries: Entry;
  orders: Order;
  orderPayments: OrderPayment;
}
type RecordKind = keyof StoredRecords;
type StoredRecord = StoredRecords[RecordKind];

const dayOf = (date: string | Date): number => Math.floor(new Date(date).getTime() / DAY);

function daysOf(record: StoredRecord | null | undefined): number[] {
  const { data, dataLancamento, dataCadastro, dataSituacaoPagamento } = (record ?? {}) as Partial<
    Omit<Entry & Order, 'data'> & { data: string | Date }
  >;
  return [data, dataLancamento, dataCadastro, dataSituacaoPagamento].flatMap((date) =>
    date ? dayOf(date) : [],
  );
}

/** Payouts name the lines that they pay: what agendas get is no income. */
function paidBy(kind: RecordKind, record: StoredRecord | null | undefined): string[] {
  const { tipo, valores, pedido } = (record ?? {}) as Partial<Entry & OrderPayment>;
  if (kind === 'orderPayments') return pedido ? [pedido] : [];
  return kind === 'entries' && !isPayout({ tipo }) ? Object.keys(valores ?? {}) : [];
}

const paymentOf = (record: Booking | Entry) => ({
  situation: record.situacaoPagamento,
  paid: !isPending(record),
  date: record.dataSituacaoPagamento,
});
