import { SituacoesPagamento } from '../../../src/app/core/enums/financeiro';
import { centavos, ratear, somarCentavos } from '../../../src/app/core/format/money';
import type { Documents } from '../../types';
import {
  bookingsOf,
  entriesOf,
  isPayout,
  isPending,
  orderPaymentsOf,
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
  /** No money at all: the client's package pays the visit. */
  byPackage?: boolean;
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
  /** What entries pay: these records have no amount of their own. */
  private readonly named = new Set<string>();

  constructor(e: string, db: Documents) {
    this.bookings = byId(bookingsOf(e, db));
    this.entries = byId(entriesOf(e, db));
    this.orders = byId(ordersOf(e, db));
    for (const entry of this.entries.values()) {
      const amount = centavos(entry.valorPago ?? entry.valor);
      for (const { id, cents } of this.divide(entry, amount, [])) {
        this.add(id, { ...paymentOf(entry), cents, entry: entry.id });
      }
    }
    for (const booking of this.bookings.values()) this.addBooking(booking);
    for (const { pedido, valor, desconto, formaPagamento, data } of orderPaymentsOf(e, db)) {
      if (!pedido) continue;
      const cents = centavos(valor);
      this.add(pedido, { cents, entry: null, situation: formaPagamento, paid: true, date: data });
      this.discounts.set(pedido, (this.discounts.get(pedido) ?? 0) + centavos(desconto));
    }
    for (const order of this.orders.values()) this.addRestOfOrder(order);
  }

  /** Of a booking, an entry or an order, by its id. */
  partsOf(id: string): Part[] {
    return this.parts.get(id) ?? [];
  }

  /** What the order brings, in cents: neither cashback nor discounts are money. */
  worthOf({ id, valor, fidelizacao }: Order): number {
    const cashback = Math.min(0, centavos(fidelizacao?.pontos));
    return Math.max(0, centavos(valor) + cashback - (this.discounts.get(id) ?? 0));
  }

  /** Ids of all records that money came for, or will: also of orders that are gone. */
  get worthSomething(): Iterable<string> {
    return this.parts.keys();
  }

  private addBooking(booking: Booking): void {
    const { id, valor, pacote, fidelizacao } = booking;
    if (pacote) {
      const situation = SituacoesPagamento.Pacote;
      const cents = centavos(valor);
      this.add(id, { cents, entry: null, situation, paid: true, byPackage: true });
    } else if (!this.named.has(id)) {
      const cents = centavos(valor) + Math.min(0, centavos(fidelizacao?.pontos));
      this.add(id, { ...paymentOf(booking), cents: Math.max(0, cents), entry: null });
    }
  }

  /** Beside the payments, which have records of their own: what is owed, and what was paid without one. */
  private addRestOfOrder(order: Order): void {
    const { id, valor, valorPago, cancelado, dataSituacaoPagamento: date } = order;
    const rest = this.worthOf(order) - somarCentavos(this.partsOf(id).map(({ cents }) => cents));
    if (cancelado || rest <= 0) return;
    const open = Math.min(rest, Math.max(0, centavos(valor) - centavos(valorPago)));
    const { Pago, Pendente } = SituacoesPagamento;
    if (open) this.add(id, { cents: open, entry: null, situation: Pendente, paid: false });
    if (open < rest) {
      this.add(id, { cents: rest - open, entry: null, situation: Pago, paid: true, date });
    }
  }

  private add(id: string, part: Part): void {
    const parts = this.parts.get(id);
    if (parts) parts.push(part);
    else this.parts.set(id, [part]);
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
      this.named.add(id);
      return [{ id: this.takesMoney(id) ? id : entry.id, cents: shares[i] }];
    });
  }

  private takesMoney(id: string): boolean {
    const booking = this.bookings.get(id);
    const order = this.orders.get(id);
    return booking ? !!booking.cobrado && !booking.pacote : !!order && !order.cancelado;
  }
}

const paymentOf = (record: Booking | Entry) => ({
  situation: record.situacaoPagamento,
  paid: !isPending(record),
  date: record.dataSituacaoPagamento,
});

const byId = <T extends { id: string }>(records: T[]) =>
  new Map(records.map((record) => [record.id, record]));
