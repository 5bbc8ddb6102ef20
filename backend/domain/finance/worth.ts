import { centavos, ratear } from '../../../src/app/core/format/money';
import type { Documents } from '../../types';
import * as read from '../reading';
import { paymentsOf } from './order-payments';
import {
  bookingsOf,
  entriesOf,
  isPayout,
  isPending,
  ordersOf,
  type Booking,
  type Entry,
  type Order,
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
}

/**
 * The money of an establishment, by what it is for. Every figure sums these parts, so all agree to the cent.
 *
 * An entry that pays other records is no income of its own: its amount is divided over them, and handed on by those that
 * pay others in turn. What would fall to a record that is gone, or is not charged, stays with the entry.
 */
export class Accounts {
  readonly bookings: Map<string, Booking>;
  readonly entries: Map<string, Entry>;
  readonly orders: Map<string, Order>;
  private readonly parts = new Map<string, Part[]>();
  /** By order, in cents. */
  private readonly discounts = new Map<string, number>();
  /** Bookings that an entry names: their worth is what the entries say. */
  private readonly named = new Set<string>();

  constructor(e: string, db: Documents) {
    this.bookings = byId(bookingsOf(e, db));
    this.entries = byId(entriesOf(e, db));
    this.orders = byId(ordersOf(e, db));
    for (const { pedido = '', desconto } of read.all(db, paymentsOf(e), orderPayment)) {
      this.discounts.set(pedido, (this.discounts.get(pedido) ?? 0) + centavos(desconto));
    }
    for (const entry of this.entries.values()) {
      const amount = centavos(entry.valorPago ?? entry.valor);
      for (const { id, cents } of this.divide(entry, amount, [])) {
        this.add(id, { ...paymentOf(entry), cents, entry: entry.id });
        if (id !== entry.id) this.named.add(id);
      }
    }
    for (const booking of this.bookings.values()) {
      if (this.named.has(booking.id)) continue;
      const cents = centavos(booking.valor) + Math.min(0, centavos(booking.fidelizacao?.pontos));
      this.add(booking.id, { ...paymentOf(booking), cents: Math.max(0, cents), entry: null });
    }
  }

  /** Of a booking or an entry. */
  partsOf(id: string): Part[] {
    return this.parts.get(id) ?? [];
  }

  /** What the order brings, in cents: neither cashback nor discounts are money. */
  worthOf({ id, valor, fidelizacao }: Order): number {
    const cashback = Math.min(0, centavos(fidelizacao?.pontos));
    return Math.max(0, centavos(valor) + cashback - (this.discounts.get(id) ?? 0));
  }

  /** Whether the entry's amount belongs to other records altogether. */
  paysOthers(entry: Entry): boolean {
    return !this.partsOf(entry.id).some((part) => part.entry === entry.id);
  }

  private add(id: string, part: Part): void {
    this.parts.set(id, [...this.partsOf(id), part]);
  }

  private divide(entry: Entry, amount: number, above: string[]): { id: string; cents: number }[] {
    const weights = Object.entries(entry.valores ?? {});
    if (isPayout(entry) || !weights.length || above.includes(entry.id)) {
      return [{ id: entry.id, cents: amount }];
    }
    const shares = ratear(
      amount,
      weights.map(([, weight]) => centavos(weight)),
    );
    return weights.flatMap(([id], i) => {
      const next = this.entries.get(id);
      if (next && next.id !== entry.id) return this.divide(next, shares[i], [...above, entry.id]);
      const charged = this.bookings.get(id)?.cobrado || this.orders.get(id)?.cancelado === false;
      return [{ id: charged ? id : entry.id, cents: shares[i] }];
    });
  }
}

const orderPayment = read.record({ pedido: read.id, desconto: read.number(0, 1e12) });

const paymentOf = (record: Booking | Entry) => ({
  situation: record.situacaoPagamento,
  paid: !isPending(record),
  date: record.dataSituacaoPagamento,
});

const byId = <T extends { id: string }>(records: T[]) =>
  new Map(records.map((record) => [record.id, record]));
