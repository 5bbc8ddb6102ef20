import { SituacoesPagamento } from '../../../src/app/core/enums/financeiro';
import {
  centavos,
  ratear,
  ratearJuntos,
  reais,
  somarCentavos,
} from '../../../src/app/core/format/money';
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

/** An order's money by what was ordered: of all items, or of the products which were asked for. */
export function itemParts(line: Line, ledger: Ledger): ItemPart[] {
  if (line.tipo !== 'pedido') return [];
  const order = ledger.accounts.orders.get(line.id);
  // Parts of a combo cost nothing by themselves.
  const items = Object.entries(order?.itens ?? {}).filter(([, { itemCombo }]) => !itemCombo);
  const shares = sharesOf(line, items, order, ledger);
  const parts = items.map(([, item], i) => ({
    name: item.nome ?? '',
    category: ehTaxaEntrega(item) ? null : (item.nomeCategoria ?? ''),
    cents: shares[i],
    quantity: line.first ? (item.quantidade ?? 1) : 0,
  }));
  const { products } = line;
  return products ? parts.filter((_, i) => isOneOf(items[i][1], products)) : parts;
}

/**
 * What each item has of a line, in cents. A payment says what it was taken for. What came without saying so, or for an item
 * that is gone, is divided by what else was paid of each item, also when it comes later, and what is owed by what is left of
 * each.
 */
function sharesOf(
  line: Line,
  items: [string, Item][],
  order: Order | undefined,
  ledger: Ledger,
): number[] {
  const owed = isOwed(line);
  const alike = ledger
    .ofRecord(line.id)
    .filter((other) => isOwed(other) === owed)
    .map(({ cents, part }) => {
      const taken = ledger.accounts.partsOf(line.id)[part].items ?? {};
      const named = items.map(([id]) => centavos(taken[id]));
      const whole = somarCentavos(Object.values(taken).map(centavos));
      const shares = ratear(cents, [...named, whole ? whole - somarCentavos(named) : 1]);
      return { part, named, shares, rest: shares.pop()! };
    });
  const prices = items.map(([, item]) => centavos(valorTotal(item)));
  // It counts as paid, but brings no money.
  const cashback = paidByItem(
    order?.itens ?? {},
    Math.max(0, -centavos(order?.fidelizacao?.pontos)),
  );
  const weights = items.map(([id, { valorPago }], i) => {
    const known = somarCentavos(alike.map(({ named }) => named[i]));
    const paid = centavos(valorPago);
    return Math.max(0, owed ? prices[i] - paid : paid - cashback.get(id)! - known);
  });
  const rests = ratearJuntos(
    alike.map(({ rest }) => rest),
    weights.some(Boolean) ? weights : prices,
  );
  const own = alike.findIndex(({ part }) => part === line.part);
  return alike[own].shares.map((share, i) => share + rests[own][i]);
}

/** What was sold of each item, summed up line by line. */
export class SoldItems {
  private readonly sums = new Map<string, { quantidade: number; cents: number }>();

  constructor(private readonly ledger: Ledger) {}

  add(line: Line): void {
    for (const { name, category, cents, quantity } of itemParts(line, this.ledger)) {
      // A district is nothing that was sold.
      if (category === null) continue;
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
