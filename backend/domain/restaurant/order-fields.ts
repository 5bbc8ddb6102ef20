import { NumeracaoPedidos, SituacoesPedido } from '../../../src/app/core/enums/pedido';
import { centavos, reais, somarCentavos } from '../../../src/app/core/format/money';
import { quantidadesPorItem } from '../../../src/app/restaurant/itens-pedido.rules';
import type { Pedido } from '../../../src/app/restaurant/pedido.model';
import { ehTaxaEntrega } from '../../../src/app/restaurant/precos.rules';
import { idOf } from '../../documents/path';
import type { Change, Data, Documents, Write } from '../../types';
import { clockOf } from '../clock';
import { isSettled, openOf, paidByItem } from '../finance/order-payments';
import { order, orderPayment, type Order } from '../finance/records';
import { affordable, isCashback, spending, spentOn } from '../loyalty';
import { on } from '../on';
import * as read from '../reading';
import { ordersOf, paymentsOf, settingsOf } from './settings';

/** What the server alone knows of an order, whoever wrote it, and what orders take from the stock. */
export const triggers = [
  on('/estabelecimentos/{e}/restaurante/pedidos/realizados', ({ e }, changes, db) => [
    ...derivedFields(e, changes, db),
    ...stockAfter(e, changes, db),
    ...paymentsOfDeleted(e, changes, db),
    ...paymentsOfMovedFee(e, changes, db),
  ]),
];

/** As with a visit, what came for a deleted order leaves the cash. A sale with a tax invoice has taken place. */
const paymentsOfDeleted = (e: string, changes: Change[], db: Documents): Write[] =>
  changes
    .filter(({ after }) => !after)
    .flatMap(({ path }) => db.entries(paymentsOf(e), ['pedido', '==', idOf(path)]))
    .flatMap(([id, { nfce }]) => (nfce ? [] : { delete: `${paymentsOf(e)}/${id}` }));

/** The delivery fee gets a new id when it moves behind a new dish: what was taken for it follows. */
const paymentsOfMovedFee = (e: string, changes: Change[], db: Documents): Write[] =>
  changes.flatMap(({ path, before, after }) => {
    const [old, now] = [before, after].map((state) => feeOf(state?.['itens']));
    if (!old || !now || old === now) return [];
    return db.entries(paymentsOf(e), ['pedido', '==', idOf(path)]).flatMap(([id, payment]) => {
      const { [old]: paid, ...itens } = orderPayment(payment).itens ?? {};
      if (paid === undefined) return [];
      return { update: `${paymentsOf(e)}/${id}`, value: { itens: { ...itens, [now]: paid } } };
    });
  });

const feeOf = (items: unknown): string | undefined =>
  Object.entries(itemsOf(items)).find(([, item]) => ehTaxaEntrega(item))?.[0];

const stored = read.record({ data: read.day, numero: read.number(), situacao: read.text });

function derivedFields(e: string, changes: Change[], db: Documents): Write[] {
  // Several may be new.
  const numbers = new Map<string, number>();
  const numberOf = (day: string) => {
    const next = (numbers.get(day) ?? lastNumber(e, day, db)) + 1;
    numbers.set(day, next);
    return next;
  };
  const cashback = affordable(e, 'cliente', changes, db);
  return changes.flatMap((change) => derived(e, change, cashback.get(change.path), numberOf, db));
}

function derived(
  e: string,
  change: Change,
  cashback: number | undefined,
  numberOf: (day: string) => number,
  db: Documents,
): Write[] {
  const { path, before, after } = change;
  if (!after) return [];
  const paid = paidOf(before, after, cashback ?? spentOn(after), () => isCashback(e, db));
  const { situacao, numero } = stored(after);
  const { today } = clockOf(db.get(`/estabelecimentos/${e}`));
  const data = stored(after).data ?? today;
  const moved = before && before['situacao'] !== after['situacao'];
  const fields: Data = {
    ...paid,
    data,
    quitado: isSettled({ ...after, ...paid }),
    cancelado: situacao === SituacoesPedido.Cancelado,
    pronto: isReady(after),
    ...(numero === undefined && { numero: numberOf(data) }),
    ...(moved && sameMoment(before, after) && { dataSituacao: new Date() }),
  };
  return Object.keys(fields).some((name) => fields[name] !== after[name])
    ? [{ update: path, value: fields }]
    : [];
}

/**
 * What is paid of an order: the money that came for it, and of the client's cashback what that leaves to pay; the rest of it
 * goes back to the client. Money for an item that was taken off pays what is left of the order, or what is added later.
 *
 * @param points that the client spends, in hundredths
 * @param inMoney whether they are cashback; other points are never divided
 */
function paidOf(before: Data | null, after: Data, points: number, inMoney: () => boolean): Data {
  const { itens = {}, valor, valorPago, cashbackPago } = order(after);
  const counted = cashbackPago === undefined ? spentOn(before ?? after) : centavos(cashbackPago);
  const money = Math.max(0, centavos(valorPago) - counted);
  const cashback = Math.min(points, Math.max(0, centavos(valor) - money));
  const spent = cashback < points && inMoney() ? cashback : points;
  const paid = money + cashback;
  const gone = !spent && spentOn(after) > 0;
  return {
    ...(spent !== spentOn(after) && { fidelizacao: spending(spent) }),
    ...(paid !== centavos(valorPago) && { valorPago: reais(paid) }),
    ...((spentOn(after) || cashbackPago !== undefined) && { cashbackPago: reais(cashback) }),
    ...paidItems(after, itens, { paid, less: Math.max(0, counted - cashback), gone }),
  };
}

/**
 * Each item's part of what is paid, the first ones first.
 *
 * @param less cashback that no longer pays them
 * @param gone there is none left: the next correction must not take that of single items again
 */
function paidItems(
  stored: Data,
  itens: NonNullable<Order['itens']>,
  { paid, less, gone }: { paid: number; less: number; gone: boolean },
): Data {
  const items = Object.entries(itens);
  const now = somarCentavos(items.map(([, { valorPago }]) => centavos(valorPago)));
  const missing = Math.max(paid - now, -less);
  const room = items.map(([id, item]) => [
    id,
    { valor: missing > 0 ? reais(Math.max(0, openOf(item))) : item.valorPago },
  ]);
  const parts = paidByItem(Object.fromEntries(room), Math.abs(missing));
  const all = stored['itens'] as Record<string, Data>;
  const changed = items.flatMap(([id, { valorPago }]) => {
    const part = parts.get(id)!;
    const fields = {
      ...(part && { valorPago: reais(centavos(valorPago) + Math.sign(missing) * part) }),
      ...(gone && spentOn(all[id]) && { fidelizacao: null }),
    };
    return Object.keys(fields).length ? [[id, { ...all[id], ...fields }]] : [];
  });
  return changed.length ? { itens: { ...all, ...Object.fromEntries(changed) } } : {};
}

const sameMoment = (before: Data, after: Data) =>
  Number(before['dataSituacao']) === Number(after['dataSituacao']);

/** Everything but the delivery is done in the kitchen. */
function isReady({ itens }: Data): boolean {
  const items = Object.values(itemsOf(itens)).filter((item) => !ehTaxaEntrega(item));
  return items.length > 0 && items.every(({ realizado }) => realizado === true);
}

/** From 1 each day, or with the day in front of it: 220706001. */
function lastNumber(e: string, day: string, db: Documents): number {
  const numbers = read
    .all(db, ordersOf(e), stored, ['data', '==', day])
    .map(({ numero = 0 }) => numero);
  const first =
    settingsOf(e, db).numeracaoPedidos === NumeracaoPedidos.Unica
      ? Number(day.slice(2).replaceAll('-', '')) * 1000
      : 0;
  return Math.max(first, ...numbers.filter((number) => number >= first));
}

const counted = read.record({ saldo: read.number(), pedidosAposAtualizacao: read.number() });

/** A cancelled order gives back what it took. */
function stockAfter(e: string, changes: Change[], db: Documents): Write[] {
  const taken = new Map<string, { units: number; orders: number }>();
  for (const { before, after } of changes) {
    for (const [state, sign] of [[after, 1] as const, [before, -1] as const]) {
      if (!state || state['situacao'] === SituacoesPedido.Cancelado) continue;
      for (const [item, units] of quantidadesPorItem(itemsOf(state['itens']))) {
        const sum = taken.get(item) ?? { units: 0, orders: 0 };
        taken.set(item, { units: sum.units + sign * units, orders: sum.orders + sign });
      }
    }
  }
  return [...taken].flatMap(([item, { units, orders }]) => {
    const path = `/estabelecimentos/${e}/restaurante/cardapio/estoque/${item}`;
    const stock = (units || orders) && db.get(path);
    if (!stock) return [];
    const { saldo = 0, pedidosAposAtualizacao = 0 } = counted(stock);
    const value = {
      saldo: saldo - units,
      pedidosAposAtualizacao: Math.max(0, pedidosAposAtualizacao + orders),
    };
    return [{ update: path, value }];
  });
}

const line = read.record({
  item: read.id,
  categoria: read.text,
  quantidade: read.number(1, 1e6),
  realizado: read.flag,
});
const itemsOf = (value: unknown) =>
  (read.mapOf(line)(value) ?? {}) as unknown as NonNullable<Pedido['itens']>;
