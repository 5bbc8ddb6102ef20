/*
 * Random moves on the orders of a restaurant, each told in one line of text. A step picks with the
 * dice from what the house holds at that moment, works out the result with the app's own rules,
 * and then commits it or calls a function of the server. The two editor steps belong together:
 * openEditor leaves an entry in house.editors with its changes already made, and saveEditor takes
 * one out later and corrects the order as it is stored by then. The steps of the till are spread
 * into the same record, so a walk finds them by name too.
 */
import { SituacoesPedido } from '../../../src/app/core/enums/pedido';
import { reais, somarReais } from '../../../src/app/core/format/money';
import {
  comPagamentosAceitos,
  montarPedido,
  type ValoresPedido,
} from '../../../src/app/orders/editor/registro-pedido.rules';
import { corrigirPedido, removidosPagos } from '../../../src/app/restaurant/correcao-pedido.rules';
import {
  adicionarItem,
  linhasPedido,
  removerItem,
  temProdutos,
} from '../../../src/app/restaurant/itens-pedido.rules';
import type { ItemPedido, Pedido } from '../../../src/app/restaurant/pedido.model';
import { motivoSemMudanca, SITUACOES_BLOQUEIO } from '../../../src/app/restaurant/pedido.rules';
import { ehTaxaEntrega } from '../../../src/app/restaurant/precos.rules';
import type { Data } from '../../types';
import { pick, type Dice, type House, type Products } from './house';
import { TILL_STEPS } from './till-steps';

/**
 * Does one thing as the app does it, and tells what; null when there was nothing to do it with. It throws where somebody is
 * refused who should not be.
 *
 * @param id of what is made
 */
export type Step = (house: House, dice: Dice, id: string) => Promise<string | null>;

/** An order as somebody has it open, and what has become of it there. Several may be open at once. */
export interface Editor {
  /**
   * The base that saveEditor compares with. It stays as it was read, since valuesOf clones it
   * before anything is changed.
   */
  opened: Partial<Pedido>;
  /**
   * The form, which change alters in place.
   */
  values: ValoresPedido;
  /** Payments that the person agreed to leave to the other items. */
  accepted: Map<string, number>;
}

const { Cancelado, Confirmado, Realizado } = SituacoesPedido;
/**
 * Both ways of making an order start from this one object, so nothing may write into it.
 */
const NOTHING: Products = { itens: {}, areas: [], valor: 0 };

/**
 * The walk draws from the names of this record by their position. A step that is added, renamed or
 * moved therefore changes what a given seed does.
 */
export const STEPS: Record<string, Step> = {
  // The cart is stored first, under the client's id, and the server function then makes the order
  // from it on behalf of that client.
  async orderOnline(house, dice) {
    const client = pick(house.clients, dice)!;
    const way = house.handOver(dice);
    const products = house.charged(add(house, NOTHING, dice), way);
    if (!temProdutos(products)) return null;
    const { saldo } = await house.ask<{ saldo: number }>(
      `fidelizacao/cashback/${house.e}/${client.id}`,
    );
    // Cashback covers no more than the order costs: a balance of 50 on an order of 30 pays 30, a
    // balance of 12 pays 12. An empty balance becomes null rather than 0.
    const valorPago = dice(2) ? Math.min(saldo, products.valor!) || null : null;
    // An order paid with cashback takes points and earns none: 12 paid gives -12. Otherwise the
    // points of its items count.
    const fidelizacao = valorPago ? { pontos: -valorPago } : points(products);
    const cart = { ...way, ...products, id: client.id, cliente: client.id, valorPago, fidelizacao };
    const stored = `/estabelecimentos/${house.e}/restaurante/pedidos/andamento/${client.id}`;
    await house.db.commit([{ set: stored, value: cart as unknown as Data }]);
    const answer = await house.call(
      'concluirPedidoRestaurante',
      { estabelecimento: house.e },
      client,
    );
    // Stock may have run out through other steps, so that answer is a normal result. Any other
    // refusal ends the walk as a crash.
    if (answer !== 'ok' && !/estoque|esgotado/.test(answer)) throw new Error(`refused: ${answer}`);
    return `ordered for ${cart.valor}, ${valorPago ?? 0} of it with cashback: ${answer}`;
  },

  // The staff's order is committed straight to its path, without a function of the server. The id
  // comes from the walk, so it is the same each time the same steps are done.
  async takeOrder(house, dice, id) {
    const way = house.handOver(dice);
    const products = house.charged(add(house, NOTHING, dice), way);
    if (!temProdutos(products)) return null;
    // The null in the list gives orders without a client a turn as well.
    const cliente = pick([...house.clients, null], dice)?.id ?? null;
    const values = { ...valuesOf(way), ...products, cliente, data: house.day(0) };
    // These three come after the spread, so they win over whatever montarPedido returns under the
    // same names.
    const order = { ...montarPedido(values), id, situacao: Confirmado, dataCadastro: new Date() };
    await house.db.commit([{ set: house.orderPath(id), value: order as unknown as Data }]);
    return `${id}, ${order.formaRetirada}, ${describe(order.itens)}`;
  },

  // Makes one to three changes at once but stores none of them. Until saveEditor picks this
  // editor, other steps can change or delete the order underneath it.
  async openEditor(house, dice) {
    const open = house.orders().filter(({ situacao }) => !SITUACOES_BLOQUEIO.includes(situacao));
    // Two people often correct the same one.
    const order = dice(3) ? open.at(-1) : pick(open, dice);
    if (!order) return null;
    const editor = { opened: order, values: valuesOf(order), accepted: new Map<string, number>() };
    const changes = Array.from({ length: 1 + dice(3) }, () => change(house, editor, dice));
    house.editors.push(editor);
    return `${order.id}: ${changes.join(', ')}`;
  },

  // Compares three states: the order as it was opened, as it is stored now, and as the form has
  // it. A refusal by the rules is told as a result and not thrown.
  async saveEditor(house, dice) {
    const editor = pick(house.editors, dice);
    // This returns before the splice, so an editor without products stays in the list.
    if (!editor || !temProdutos(editor.values)) return null;
    house.editors.splice(house.editors.indexOf(editor), 1);
    const { opened, values, accepted } = editor;
    const path = house.orderPath(opened.id!);
    // Read again because opened may be out of date. If the order has been deleted, its editor is
    // gone from the list by now and nothing is written.
    const stored = house.db.get<Pedido>(path);
    if (!stored) return null;
    // A function and not a value: the loop below adds to accepted, and corrigirPedido must get the
    // state with those additions.
    const before = () => comPagamentosAceitos(opened, values.itens, accepted);
    // Agrees to the payments on removed items that the rule finds in the stored order, as a person
    // would when asked on saving.
    for (const { id, valorPago } of removidosPagos(stored.itens, before().itens, values.itens)) {
      accepted.set(id, valorPago!);
    }
    const edited = { ...montarPedido(values, opened), id: opened.id };
    const changes = corrigirPedido(stored, before(), edited, house.deliveries());
    // A string is the reason why the correction can't be made; otherwise it is the set of fields
    // to update.
    if (typeof changes === 'string') return `${opened.id}: ${changes}`;
    await house.db.commit([{ update: path, value: changes as Data }]);
    return `${opened.id}: now ${describe(changes.itens as Pedido['itens'])}`;
  },

  async changePrice(house, dice) {
    const order = pick(
      house.orders().filter(({ quitado }) => !quitado),
      dice,
    );
    // Without an open order this is undefined, so the check below covers both a missing order and
    // one without lines.
    const item = order && pick(linhasPedido(order.itens), dice);
    if (!item) return null;
    // The dice give 0 to 5999 here, so a price of zero comes up too.
    const itens = [{ item: item.id, valor: reais(dice(6000)) }];
    const answer = await house.call('atualizarValorItensPedido', { pedido: order.id, itens });
    return `${order.id}: ${item.nome} for ${itens[0].valor}: ${answer}`;
  },

  async changeSituation(house, dice) {
    const order = pick(house.orders(), dice);
    const situacao = pick([Confirmado, Realizado, Cancelado], dice)!;
    // Leaves out a change for which the app's rule names a reason against it.
    if (!order || motivoSemMudanca(order.situacao, order.situacao, situacao)) return null;
    const value = { situacao, dataSituacao: new Date() };
    await house.db.commit([{ update: house.orderPath(order.id), value }]);
    return `${order.id} is ${situacao}`;
  },

  async cook(house, dice) {
    const order = pick(house.orders(), dice);
    const item = pick(
      Object.values(order?.itens ?? {}).filter((one) => !ehTaxaEntrega(one)),
      dice,
    );
    // With no order at all the list above is empty and item is undefined, so from here on the
    // order exists.
    if (!item) return null;
    const params = { pedido: order!.id, item: item.id };
    return `${order!.id}: ${item.nome} ready, ${await house.call('itemPedidoProntoRealizado', params)}`;
  },

  async deleteOrder(house, dice) {
    const order = pick(house.orders(), dice);
    const invoiced = house.payments().some(({ pedido, nfce }) => pedido === order?.id && nfce);
    // An order with an invoiced payment stays. Of the others only one try in three deletes, so
    // that orders live long enough for further steps.
    if (!order || invoiced || dice(3)) return null;
    await house.db.commit([{ delete: house.orderPath(order.id) }]);
    return `${order.id} deleted`;
  },

  async changeMenu(house, dice) {
    const settings = `/estabelecimentos/${house.e}/restaurante`;
    // The whole list is built before one entry is picked, so the dice roll for all five values
    // even though one is used.
    const [path, value] = pick<[string, Data]>(
      [
        [`${house.menuPath}/itens/nhoque`, { valor: reais(500 + dice(4000)) }],
        [`${house.menuPath}/itens/agua`, { ativo: !!dice(2) }],
        [`${house.menuPath}/combos/trio`, { itens: dice(2) ? ['suco', 'agua'] : ['suco'] }],
        [`${settings}/teleEntregas/todas/centro`, { valor: reais(dice(1500)) }],
        [`${settings}/configuracoes`, { agruparItens: !!dice(2) }],
      ],
      dice,
    )!;
    // A set replaces the document, so its stored fields are spread in first and only the drawn one
    // changes.
    await house.db.commit([{ set: path, value: { ...house.db.get(path), ...value } }]);
    return `menu: ${path.split('/').at(-1)} ${JSON.stringify(value)}`;
  },

  ...TILL_STEPS,
};

/**
 * Gives text such as "2 nhoque 30 + 1 agua 5"; a line without a quantity counts as one.
 */
const describe = (itens: Pedido['itens']): string =>
  linhasPedido(itens)
    .map(({ nome, quantidade, valor }) => `${quantidade ?? 1} ${nome} ${valor}`)
    .join(' + ');

/**
 * Items that earn 2 and 3 points give 5. A sum of zero becomes null, so the order carries no entry
 * for points.
 */
const points = ({ itens }: Products): Pedido['fidelizacao'] => {
  const pontos = somarReais(
    Object.values(itens ?? {}).map(({ fidelizacao }) => fidelizacao?.pontos),
  );
  return pontos ? { pontos } : null;
};

/** The form of the staff's editor. */
const valuesOf = (order: Partial<Pedido>): ValoresPedido =>
  structuredClone({
    ...order,
    cadastrado: !order.clienteNaoCadastrado?.nome,
    teleEntrega: order.teleEntrega ?? {},
  }) as ValoresPedido;

/**
 * Built anew for each use, since changeMenu may have altered the menu or the grouping in between.
 */
const context = (house: House) => ({
  cardapio: house.menu(),
  agrupar: !!house.db.get(`/estabelecimentos/${house.e}/restaurante/configuracoes`)?.[
    'agruparItens'
  ],
  novoId: house.newItemId,
});

/**
 * Tries at least one item, then goes on with every roll of 0: rolls of 0 and 1 make two rounds. A
 * round in which the house offers no item leaves the products as they are.
 */
function add(house: House, products: Products, dice: Dice): Products {
  const item = house.chooseItem(dice);
  const more = item ? adicionarItem(products, item, context(house)) : products;
  return dice(2) ? more : add(house, more, dice);
}

/**
 * Does one random change to the form and tells it. It writes into the editor's own values and
 * accepted, and the database stays untouched.
 */
function change(house: House, { values, accepted }: Editor, dice: Dice): string {
  const { itens, areas, valor } = values;
  const products = { itens, areas, valor };
  const item = pick(
    linhasPedido(itens).filter((one) => !ehTaxaEntrega(one)),
    dice,
  );
  // Charges are worked out with the form as it stands, so whatever they depend on must be in
  // values before this is called.
  const put = (changed: Products, told: string): string => {
    Object.assign(values, house.charged(changed, values));
    return told;
  };
  switch (dice(5)) {
    case 0: {
      const way = house.handOver(dice);
      // Comes before put, which charges by the new way. The empty object clears an earlier
      // delivery that would otherwise remain when the new way has none.
      Object.assign(values, way, { teleEntrega: way.teleEntrega ?? {} });
      return put(products, String(way.formaRetirada));
    }
    case 1:
      values.cliente = pick([...house.clients, null], dice)?.id ?? null;
      return `for ${values.cliente}`;
    case 2:
      return put(add(house, products, dice), 'more');
    case 3:
      if (!item) return 'nothing';
      // Whoever removes a paid item here agrees to its payment going to the others, so saveEditor
      // has it in accepted from the start.
      if (item.valorPago) accepted.set(item.id, item.valorPago);
      return put(removerItem(products, item.id), `without ${item.nome}`);
    default: {
      if (!item) return 'nothing';
      // Adds one to three more of an item that is already there. The copy keeps the item's id and
      // whatever else counted doesn't replace.
      const counted = house.counted(item.item!, item.valor, 1 + dice(3)) as Partial<ItemPedido>;
      const again = { ...item, ...counted };
      return put(
        adicionarItem(products, again, context(house)),
        `${counted.quantidade} ${item.nome}`,
      );
    }
  }
}
