import { centavos, reais } from '../../src/app/core/format/money';
import { valorDaSessao } from '../../src/app/finance/pacotes.rules';
import { porId } from '../../src/app/restaurant/cardapio.rules';
import type { NoCardapio } from '../../src/app/restaurant/cardapio-publicado.model';
import type { ItemPedido } from '../../src/app/restaurant/pedido.model';
import { montarItem, obterCategoria, obterItem } from '../../src/app/restaurant/precos.rules';
import type { Data, Documents } from '../types';
import { programme } from './loyalty';
import * as read from './reading';
import { published } from './restaurant/settings';

/**
 * The most points, or cashback, that the house's own prices give for a booking or an order. Who may not agree on amounts
 * gives no more.
 */

const booking = read.record({
  valor: read.number(0),
  servicos: read.listOf(read.id),
  valores: read.mapOf(read.number(0)),
  pacote: read.id,
});
const service = read.record({
  valor: read.number(0),
  fidelizacao: read.record({ pontos: read.number(0) }),
});
const sessions = read.record({
  servico: read.id,
  valorSessao: read.number(0),
  valorSaldo: read.number(0),
  sessoes: read.number(0),
  sessoesSaldo: read.number(0),
});

/** @param before the stored booking: what was agreed for a service there may stay */
export function earnedByBooking(
  e: string,
  before: Data | null,
  after: Data | null,
  db: Documents,
): number {
  const rules = programme(e, db);
  if (!rules) return 0;
  const { servicos = [], valores = {}, pacote, valor: total } = booking(after);
  const charged = partsOf(total);
  const entry = pacote && db.get(`/estabelecimentos/${e}/lancamentos/${pacote}`);
  const package_ = sessions(entry && entry['pacote']);
  const points = [...new Set(servicos)].map((id) => {
    const { valor = 0, fidelizacao } = service(db.get(`/estabelecimentos/${e}/servicos/${id}`));
    const agreed = booking(before).valores?.[id] ?? 0;
    const session = package_.servico === id ? (valorDaSessao(package_) ?? 0) : 0;
    const price = Math.min(valores[id] ?? 0, Math.max(valor, agreed, session));
    return earned(charged(price), fidelizacao?.pontos, rules.percentual);
  });
  return reais(points.reduce((sum, cents) => sum + cents, 0));
}

const orderItem = read.record({ quantidade: read.count(1e6), valor: read.number(0) });

export function earnedByOrder(e: string, order: Data | null, db: Documents): number {
  const rules = programme(e, db);
  if (!rules) return 0;
  const menu = porId(published<NoCardapio>(e, 'cardapio', db));
  const charged = partsOf(orderItem(order).valor);
  const points = Object.values((order?.['itens'] ?? {}) as Record<string, ItemPedido>).map(
    (item) => {
      const node = item.itemCombo ? null : obterItem(menu, item.item);
      if (!node) return 0;
      const { quantidade = 1, valor = 0 } = orderItem(item);
      const price = montarItem(item, node, obterCategoria(menu, node.extras.categoria)).valor;
      const own = node.extras.fidelizacao?.pontos;
      const unit = charged(Math.min(valor, price) * quantidade) / quantidade;
      return quantidade * earned(unit, own, rules.percentual);
    },
  );
  return reais(points.reduce((sum, cents) => sum + cents, 0));
}

/** What the menu asks for one unit of an item as it was chosen; null for one that it no longer has. */
export function priceOnMenu(e: string, item: ItemPedido, db: Documents): number | null {
  const menu = porId(published<NoCardapio>(e, 'cardapio', db));
  const node = obterItem(menu, item.item);
  return node && montarItem(item, node, obterCategoria(menu, node.extras.categoria)).valor;
}

/** Who is charged less than the prices add up to earns on no more than that: gives what is left of the total for each. */
function partsOf(total = 0): (price: number) => number {
  let left = centavos(total);
  return (price) => {
    const part = Math.min(left, centavos(price));
    left -= part;
    return reais(part);
  };
}

/** In hundredths, and rounded up: the app rounds some of them together. */
const earned = (price: number, own: number | null | undefined, percent?: number | null): number =>
  typeof own === 'number' ? centavos(own) : Math.ceil((centavos(price) * (percent ?? 0)) / 100);
