import { SituacoesPagamento } from '../../../src/app/core/enums/financeiro';
import { centavos, ratearJuntos, reais } from '../../../src/app/core/format/money';
import type { ItemVendido } from '../../../src/app/reports/relatorios.model';
import { ehTaxaEntrega, valorTotal } from '../../../src/app/restaurant/precos.rules';
import type { Ledger } from '../finance/ledger';
import { paidByItem } from '../finance/order-payments';
import type { Line, Order } from '../finance/records';

type Item = NonNullable<Order['itens']>[string];

/** Of these categories or items of the menu. */
export const isOneOf = ({ item = '', categoria = '' }: Item, products: string[]): boolean =>
  products.includes(item) || products.includes(categoria);

/** An item's part of a line of money. */
export interface ItemPart {
  name: string;
  /** Of the menu; null for the delivery fee. */
  category: string | null;
  cents: number;
  /** How many were ordered: told once an order. */
  quantity: number;
}

const isOwed = ({ situation }: Line): boolean => situation === SituacoesPagamento.Pendente;

/**
 * An order's money, divided over what was ordered: what was paid by what that was for, also when it comes later, and what is
 * owed by what is left of each item. Of all items, or of the products which were asked for. Parts of a combo cost nothing by
 * themselves.
 */
export function itemParts(line: Line, ledger: Ledger): ItemPart[] {
  if (line.tipo !== 'pedido') return [];
  const { itens = {}, fidelizacao } = ledger.accounts.orders.get(line.id) ?? {};
  const items = Object.entries(itens).filter(([, { itemCombo }]) => !itemCombo);
  // It counts as paid, but brings no money.
  const cashback = paidByItem(itens, Math.max(0, -centavos(fidelizacao?.pontos)));
  const owed = isOwed(line);
  const alike = ledger.ofRecord(line.id).filter((other) => isOwed(other) === owed);
  const prices = items.map(([, item]) => centavos(valorTotal(item)));
  const weights = items.map(([id, { valorPago }], i) => {
    const paid = centavos(valorPago);
    return Math.max(0, owed ? prices[i] - paid : paid - cashback.get(id)!);
  });
  const shares = ratearJuntos(
    alike.map(({ cents }) => cents),
    weights.some(Boolean) ? weights : prices,
  )[alike.findIndex(({ part }) => part === line.part)];
  const parts = items.map(([, item], i) => ({
    name: item.nome ?? '',
    category: ehTaxaEntrega(item) ? null : (item.nomeCategoria ?? ''),
    cents: shares[i],
    quantity: line.first ? (item.quantidade ?? 1) : 0,
  }));
  const { products } = line;
  return products ? parts.filter((_, i) => isOneOf(items[i][1], products)) : parts;
}

/** What was sold of each item, summed up line by line. */
export class SoldItems {
  private readonly sums = new Map<string, { quantidade: number; cents: number }>();

  constructor(private readonly ledger: Ledger) {}

  add(line: Line): void {
    for (const { name, cents, quantity } of itemParts(line, this.ledger)) {
      const sum = this.sums.get(name) ?? { quantidade: 0, cents: 0 };
      this.sums.set(name, { quantidade: sum.quantidade + quantity, cents: sum.cents + cents });
    }
  }

  /** The most sold first. */
  rows(): ItemVendido[] {
    return [...this.sums]
      .map(([nome, { quantidade, cents }]) => ({ nome, quantidade, total: reais(cents) }))
      .sort((a, b) => b.total - a.total);
  }
}
