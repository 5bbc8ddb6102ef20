/*
 * Turns the raw cart of a customer or a staff member into the data of an order, or refuses it with
 * a message for the screen. orderOf reads the cart through strict readers, drops the lines that
 * were ordered before, prices the rest from the published menu, adds combo parts and the delivery
 * fee, and compares the result with the total that the cart showed. Stock, hand-over and cashback
 * are checked after that. Nothing is written here: the caller stores what comes back.
 * pointsAfterPrices serves later, when items of a stored order get new prices.
 */
import { FormaRetirada } from '../../../src/app/core/enums/pedido';
import { centavos, reais, somarReais } from '../../../src/app/core/format/money';
import { porId } from '../../../src/app/restaurant/cardapio.rules';
import type { Cardapio, NoCardapio } from '../../../src/app/restaurant/cardapio-publicado.model';
import {
  avisoPedidoMudou,
  cobrarEntrega,
  faltasEstoque,
  faltasMinimo,
  MAXIMO_LINHAS,
  partesDoCombo,
  PEDIDO_LONGO,
} from '../../../src/app/restaurant/itens-pedido.rules';
import type { ItemPedido, Pedido } from '../../../src/app/restaurant/pedido.model';
import {
  atualizarPrecos,
  atualizarValores,
  ehTaxaEntrega,
  itensEmOrdem,
  obterItem,
  pontosItem,
  valorTotal,
} from '../../../src/app/restaurant/precos.rules';
import type { Data, Documents } from '../../types';
import { isAnswer } from '../booking-request';
import { ErroNegocio } from '../call';
import { programme, spendable } from '../loyalty';
import * as read from '../reading';
import { checkHandOver, checkOpen, deliveryOption } from './hand-over';
import { published } from './settings';

/** Who orders. */
export interface Customer {
  /**
   * Null for a guest, or when staff name no client; such an order can't spend cashback.
   */
  cliente: string | null;
  /** Works at the establishment: may order what customers don't see. */
  equipe: boolean;
}

type Items = Record<string, ItemPedido>;
type Order = Pick<Pedido, 'itens' | 'areas' | 'valor'>;

const chosen = read.listOf(
  read.whole({ id: read.id, quantidade: read.number(0, 1000) }, { nome: read.text }),
  100,
);
/**
 * `valor` and `total` are read only to work out what the customer saw; the order gets its prices
 * from the menu.
 */
const item = read.record({
  item: read.id,
  categoria: read.text,
  variacao: (value) => read.text(value) ?? read.mapOf(read.text, 20)(value),
  quantidade: read.count(1e6),
  valor: read.number(),
  total: read.number(),
  ingredientes: chosen,
  upgrades: chosen,
  sabores: read.listOf(read.whole({ id: read.id }, { ingredientes: chosen }), 100),
  combo: read.id,
  itemCombo: read.id,
  observacoes: read.wholeText,
});
/**
 * Null and anything that is no answer both become undefined, like a field that was not sent.
 */
const answer: read.Read<unknown> = (value) => (isAnswer(value) ? (value ?? undefined) : undefined);
const address = read.whole(
  { endereco: read.wholeText },
  {
    localizacao: read.whole(
      { latitude: read.number(-90, 90), longitude: read.number(-180, 180) },
      {},
    ),
    pontoReferencia: read.wholeText,
    completo: read.mapOf(read.text, 20),
  },
);
/** The staff's screens and tickets show what is in it: nothing but what the form sends may come there. */
const cart = read.record({
  itens: read.mapOf(item, MAXIMO_LINHAS + 1),
  formaRetirada: read.text,
  data: read.day,
  horario: read.time,
  mesa: read.id,
  localRetirada: read.id,
  teleEntrega: read.record({
    opcao: read.id,
    endereco: address,
    formaPagamento: read.text,
    valorDinheiro: read.number(0, 1e9),
  }),
  valorPago: read.number(0, 1e9),
  observacoes: read.wholeText,
  informativos: read.listOf(
    read.whole(
      { id: read.id },
      { titulo: read.wholeText, mostrar: read.flag, tipo: read.text, valor: answer },
    ),
  ),
  termosServicos: read.whole(
    { dataAceitacao: (value) => read.date(value) ?? read.text(value) },
    { device: read.wholeText, localizacao: read.wholeText },
  ),
  pedidoOriginal: read.id,
  justificativaCancelamento: read.wholeText,
});

/**
 * The order that a cart makes, priced from the menu and from what was chosen: no amount of the cart is believed, and one
 * that the customer did not see is refused. Null when all of it was ordered before.
 */
export function orderOf(
  e: string,
  stored: Data,
  customer: Customer,
  ordered: ReadonlySet<string>,
  db: Documents,
): Data | null {
  const { itens: given = {}, valorPago, teleEntrega, formaRetirada, ...fields } = cart(stored);
  // The reader's limit is one above the maximum, so that a cart with one line too many still gets
  // here and is refused instead of losing a line.
  if (Object.keys(given).length > MAXIMO_LINHAS) throw new ErroNegocio(PEDIDO_LONGO);
  const itens: Items = {};
  for (const [id, one] of Object.entries(given)) {
    // New ones go on counting from the last: as exact numbers.
    if (!/^\d{1,15}$/.test(id)) throw incomplete();
    const { itemCombo } = one;
    // A line is left out when it was ordered, when its combo was ordered, or when its combo is not
    // in the cart. With 1 ordered, a cart of 1, 2 (part of 1) and 3 keeps only 3.
    const known = ordered.has(id) || (itemCombo && (ordered.has(itemCombo) || !given[itemCombo]));
    if (!known) itens[id] = { ...(one as ItemPedido), id };
  }
  // Combo parts and the delivery fee don't make an order by themselves, and both are worked out
  // anew below.
  const products = Object.values(itens).filter((one) => !one.itemCombo && !ehTaxaEntrega(one));
  if (!products.length) {
    // Tells a repeated call, whose items are in an order already, from a cart that was empty all
    // along.
    if (Object.keys(given).some((id) => ordered.has(id))) return null;
    throw new ErroNegocio('O seu pedido não possui nenhum item!');
  }
  // Comes after the test for a repeat, so that a call repeated just after closing time is still
  // answered as done.
  checkOpen(e, customer.equipe, db);

  const menu = menuOf(e, db);
  const delivers = formaRetirada === FormaRetirada.TeleEntrega;
  const delivery = delivers ? deliveryOption(e, teleEntrega?.opcao, customer.equipe, db) : null;
  if (!formaRetirada || (delivers && !teleEntrega?.endereco?.endereco.trim())) throw incomplete();

  const priced = atualizarPrecos(
    { itens: Object.fromEntries(products.map((one) => [one.id, one])) },
    menu,
    customer.equipe,
  );
  // A product that pricing did not give back is no longer to be had; the order is refused even if
  // the totals should agree.
  const gone = products.some(({ id }) => !priced.itens?.[id]);
  // Counts on from the last line of the whole cart, parts and fee included, so a new id can't meet
  // a given one: after 5 comes 6. There is a last line, since `products` is not empty.
  let next = Number(itensEmOrdem(itens).at(-1)!.id);
  const newId = () => String(++next);
  const fee = Object.values(itens).find(ehTaxaEntrega);
  const complete: Order = {
    itens: withParts(priced.itens ?? {}, Object.values(itens), menu, newId),
  };
  // The fee of the cart was not carried over with the products: it is charged from the delivery
  // option and only keeps its id, if it had one.
  const { pedido } = cobrarEntrega(atualizarValores(complete), delivery, () => fee?.id ?? newId());
  const { valor = 0 } = pedido;
  // Sums all new lines as the cart priced them, parts and fee too. If the menu went from 20 to 22
  // for a single item, `seen` is 20 and `valor` 22, and the customer has to confirm again.
  const seen = somarReais(Object.values(itens).map(valorTotal));
  if (gone || centavos(valor) !== centavos(seen)) {
    throw new ErroNegocio(avisoPedidoMudou(valor, gone));
  }
  const missing = [...faltasMinimo(pedido.itens, menu), ...faltasEstoque(pedido.itens, menu)];
  if (missing.length) throw new ErroNegocio(missing.join('\n'));
  const handOver = checkHandOver(
    e,
    { ...fields, formaRetirada },
    { itens: pedido.itens, menu, delivery, equipe: customer.equipe },
    db,
  );

  // The order of the spreads matters: what the hand-over check returns replaces the fields as they
  // were sent, and the items with their points, coming last, replace those of `pedido`.
  return {
    ...fields,
    ...handOver,
    ...pedido,
    ...paidWithCashback(e, withPoints(e, pedido.itens!, customer, menu, db), valorPago, {
      customer,
      valor,
      db,
    }),
    teleEntrega: delivers ? teleEntrega : null,
  };
}

const incomplete = () =>
  new ErroNegocio('Não foi possível concluir o pedido, os dados estão incompletos!');

/** As it is published, with what there is of each item at this moment. */
function menuOf(e: string, db: Documents): Cardapio {
  const menu = porId(published<NoCardapio>(e, 'cardapio', db));
  const path = `/estabelecimentos/${e}/restaurante/cardapio/estoque`;
  // A stock record without a balance counts as 0, and one whose item has left the menu is skipped.
  // Items without a record keep what the published menu says.
  for (const { id, saldo = 0 } of read.all(db, path, read.record({ saldo: read.number() }))) {
    const node = obterItem(menu, id);
    if (node) node.extras.quantidadeEstoque = saldo;
  }
  return menu;
}

/** Combos bring what the menu says, under the ids that the cart gave to it. */
function withParts(products: Items, given: ItemPedido[], menu: Cardapio, newId: () => string) {
  const all = { ...products };
  for (const owner of Object.values(products)) {
    const own = given.filter(({ itemCombo }) => itemCombo === owner.id);
    for (const part of partesDoCombo(owner, menu)) {
      // Each id is taken out once used. If a combo brings the same drink twice and the cart has it
      // as 4 and 5, the first gets 4 and the second 5; a third would get a new id. Parts of the
      // cart that the menu doesn't bring are dropped.
      const at = own.findIndex((one) => one.item === part.item);
      const id = at < 0 ? newId() : own.splice(at, 1)[0].id;
      all[id] = { ...part, id, itemCombo: owner.id };
    }
  }
  return all;
}

/** What each item earns. */
function withPoints(
  e: string,
  itens: Items,
  { equipe }: Customer,
  menu: Cardapio,
  db: Documents,
): Items {
  const rules = programme(e, db) as Programme | null;
  // A programme may leave out the orders that staff enter; their items then get no points at all.
  if (!rules || (equipe && rules.apenasRegistrosCliente)) return itens;
  const earning = Object.values(itens).map((one): ItemPedido => {
    const pontos = earned(one, menu, rules);
    return pontos ? { ...one, fidelizacao: { pontos } } : one;
  });
  return Object.fromEntries(earning.map((one) => [one.id, one]));
}

interface Programme {
  percentual?: number;
  apenasRegistrosCliente?: boolean;
}

function earned(one: ItemPedido, menu: Cardapio, { percentual }: Programme): number | null {
  // The parts of a combo earn nothing of their own, only the combo itself does.
  const node = one.itemCombo ? null : obterItem(menu, one.item);
  return node && pontosItem(one.quantidade, one.valor, node, percentual);
}

/**
 * What an order earns follows the new prices of its items: customers earn with all that costs something, also when it gets
 * its price later, and the staff's orders with what did before. What an order has spent is spent.
 */
export function pointsAfterPrices(
  e: string,
  { fidelizacao, itens, usuarioCadastro }: Pedido,
  priced: readonly string[],
  db: Documents,
): Pick<Pedido, 'fidelizacao' | 'itens'> {
  const rules = programme(e, db) as Programme | null;
  // Negative points mark an order paid with cashback, as paidWithCashback stores it; new prices
  // leave it as it is.
  if (!rules || (fidelizacao?.pontos ?? 0) < 0) return { fidelizacao, itens };
  const menu = menuOf(e, db);
  const items = Object.entries(itens ?? {}).map(([id, one]): [string, ItemPedido] => {
    // In an order entered by staff, an item without points stays without, even if it now has a
    // price.
    if (!priced.includes(id) || (usuarioCadastro && !one.fidelizacao)) return [id, one];
    const pontos = earned(one, menu, rules);
    return [id, { ...one, fidelizacao: pontos ? { pontos } : null }];
  });
  // Sums all items, not only the repriced ones: with 2 and 3 points, and the first now earning 4,
  // the order has 7.
  const pontos = somarReais(items.map(([, one]) => one.fidelizacao?.pontos));
  return { fidelizacao: pontos ? { pontos } : null, itens: Object.fromEntries(items) };
}

function paidWithCashback(
  e: string,
  itens: Items,
  wanted: number | undefined,
  { customer, valor, db }: { customer: Customer; valor: number; db: Documents },
): Data {
  // Brought to whole cents first, so that what is checked is exactly what is stored.
  const spent = reais(centavos(wanted));
  if (!spent) {
    const pontos = somarReais(Object.values(itens).map(({ fidelizacao }) => fidelizacao?.pontos));
    return { itens, valorPago: null, fidelizacao: pontos ? { pontos } : null };
  }
  const most = customer.cliente ? spendable(e, customer.cliente, db) : 0;
  // The limit is the lower of the balance and the order's value: with 12 to spend on an order of
  // 30, asking for 15 is refused, not cut to 12.
  if (centavos(spent) > Math.min(centavos(most), centavos(valor))) {
    throw new ErroNegocio(
      'O seu cashback disponível mudou, confira o seu pedido e conclua novamente!',
    );
  }
  // One point is worth one real here. What was spent takes the place of what the items would have
  // earned.
  return { itens, valorPago: spent, fidelizacao: { pontos: -spent } };
}
