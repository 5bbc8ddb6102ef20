/*
 * Lets the staff work on a restaurant order: mark its items as done, give them other prices, or
 * pass word of it on to colleagues. The calls find their order through orderOf, which checks that
 * the caller works at the establishment before it reads anything of the order. Each call ends in a
 * single commit, so one that is refused has written nothing.
 */
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { centavos, reais } from '../../../src/app/core/format/money';
import type { Pedido } from '../../../src/app/restaurant/pedido.model';
import { avisoPagoDemais } from '../../../src/app/restaurant/correcao-pedido.rules';
import { atualizarValores, ehTaxaEntrega } from '../../../src/app/restaurant/precos.rules';
import type { Data } from '../../types';
import { documentId, ErroNegocio, type Call } from '../call';
import * as read from '../reading';
import { checkPermission, staffProfile } from '../rights';
import { pointsAfterPrices } from './cart';
import { tellStaff } from './conclude';
import { ordersOf } from './settings';

/** An item is done in the kitchen; without one, all those of an area that the cook has seen. */
export async function itemPedidoProntoRealizado(params: Data, call: Call): Promise<void> {
  const { path, order } = orderOf(params, call);
  const { item, area } = params;
  const seen = read.listOf(read.text)(params['vistos']);
  if (item && !order.itens?.[String(item)]) throw new ErroNegocio('Este item não existe mais!');
  const itens = Object.entries(order.itens ?? {}).map(([id, one]) => {
    // A delivery fee belongs to no area. A missing area equals null, so a call without one reaches
    // the items that have none.
    const ofArea = !ehTaxaEntrega(one) && (one.area ?? null) === (area ?? null);
    // A given item wins over area and list. Otherwise an item that came in after the cook last
    // looked isn't in the list and stays undone.
    const done = item ? id === item : ofArea && (!seen || seen.includes(id));
    return [id, done ? { ...one, realizado: true } : one];
  });
  await call.db.commit([{ update: path, value: { itens: Object.fromEntries(itens) } }]);
}

const prices = read.listOf(read.whole({ item: read.id, valor: read.number(0, 1e9) }, {}));

/** The staff gives items another price; each value is that of one unit. */
export async function atualizarValorItensPedido(params: Data, call: Call): Promise<void> {
  const { path, order, e } = orderOf(params, call);
  checkPermission(e, PermissoesProfissional.restaurantesPodeAtualizarValoresPedido, call);
  const itens = { ...order.itens };
  const given = prices(params['itens']) ?? [];
  for (const { item, valor } of given) {
    const one = itens[item];
    if (!one) throw new ErroNegocio('O pedido foi alterado, confira os itens e tente novamente!');
    const { quantidade = 1 } = one;
    // The total is counted in whole cents: 3 units at 12.5 are 3 times 1250, so 37.5. The default
    // above covers only undefined, hence the second check for a null quantity.
    itens[item] = {
      ...one,
      valor,
      ...((quantidade ?? 1) > 1 && { total: reais(centavos(valor) * quantidade!) }),
    };
  }
  const overpaid = avisoPagoDemais(order.itens, itens);
  if (overpaid) throw new ErroNegocio(overpaid);
  const { valor } = atualizarValores({ ...order, itens });
  const priced = given.map(({ item }) => item);
  const points = pointsAfterPrices(e, { ...order, itens }, priced, call.db);
  await call.db.commit([{ update: path, value: { valor, ...points } }]);
}

/** A member of the staff took an order: the others are told. */
export async function notificarProfissionaisPedidoInternamente(params: Data, call: Call) {
  // This call names the order "id", where orderOf looks for "pedido".
  const { e, order } = orderOf({ ...params, pedido: params['id'] }, call);
  const caller = staffProfile(e, call);
  await call.db.commit(tellStaff(e, order.id, order as unknown as Data, caller, call.db));
}

/** As the caller, who works there, names it. */
function orderOf(params: Data, call: Call) {
  const e = documentId(params['e']);
  // Comes before the order is read, so outsiders get the same refusal whether or not it exists.
  staffProfile(e, call);
  const id = documentId(params['pedido']);
  const path = `${ordersOf(e)}/${id}`;
  const order = call.db.get<Pedido>(path);
  if (!order) throw new ErroNegocio('Este pedido não existe mais!');
  return { e, path, order: { ...order, id } };
}
