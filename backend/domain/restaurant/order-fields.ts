import { NumeracaoPedidos, SituacoesPedido } from '../../../src/app/core/enums/pedido';
import { centavos, reais, somarCentavos } from '../../../src/app/core/format/money';
import { quantidadesPorItem } from '../../../src/app/restaurant/itens-pedido.rules';
import type { Pedido } from '../../../src/app/restaurant/pedido.model';
import { ehTaxaEntrega } from '../../../src/app/restaurant/precos.rules';
import { idOf } from '../../documents/path';
import type { Change, Data, Documents, Write } from '../../types';
import { clockOf } from '../clock';
import { cashbackByItem, isSettled, openOf } from '../finance/order-payments';
import { order } from '../finance/records';
import { affordable, spending, spentOn } from '../loyalty';
import { on } from '../on';
import * as read from '../reading';
import { ordersOf, paymentsOf, settingsOf } from './settings';

/** What the server alone knows of an order, whoever wrote it, and what orders take from the stock. */
export const triggers = [
  on('/estabelecimentos/{e}/restaurante/pedidos/realizados', ({ e }, changes, db) => [
    ...derivedFields(e, changes, db),
    ...stockAfter(e, changes, db),
    ...paymentsOfDeleted(e, changes, db),
  ]),
];

/** As with a visit, what came for a deleted order leaves the cash. A sale with a tax invoice has taken place. */
const paymentsOfDeleted = (e: string, changes: Change[], db: Documents): Write[] =>
  changes
    .filter(({ after }) => !after)
    .flatMap(({ path }) => db.entries(paymentsOf(e), ['pedido', '==', idOf(path)]))
    .flatMap(([id, { nfce }]) => (nfce ? [] : { delete: `${paymentsOf(e)}/${id}` }));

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
  return changes.flatMap((change) => {
    const cents = cashback.get(change.path);
    const corrected = cents === undefined ? {} : { fidelizacao: spending(cents) };
    return derived(e, change, corrected, numberOf, db);
  });
}

function derived(
  e: string,
  { path, before, after }: Change,
  corrected: Data,
  numberOf: (day: string) => number,
  db: Documents,
): Write[] {
  if (!after) return [];
  const { situacao, numero } = stored(after);
  const { today } = clockOf(db.get(`/estabelecimentos/${e}`));
  const data = stored(after).data ?? today;
  const moved = before && before['situacao'] !== after['situacao'];
  const next = { ...after, ...corrected };
  const spent = spentOn(before)
    ? paidWithLess(Math.min(spentOn(before), spentOn(after)), next)
    : paidByStaff(next);
  const paid = { ...spent, ...paidForItems({ ...next, ...spent }) };
  const fields: Data = {
    ...corrected,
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
 * Cashback that the staff takes off an order, at first or when correcting it, is spent like that of customers, who bring
 * it with their cart.
 */
function paidByStaff(stored: Data): Data {
  const { itens = {}, valorPago } = order(stored);
  const cashback = spentOn(stored);
  if (!cashback || valorPago) return {};
  return { valorPago: reais(somarCentavos([...cashbackByItem(itens, cashback).values()])) };
}

/** Money for an item that was taken off the order pays what is left of it, or what is added later. */
function paidForItems(stored: Data): Data {
  const { itens = {}, valorPago } = order(stored);
  const ofItems = Object.values(itens).map((item) => centavos(item.valorPago));
  const left = Math.max(0, centavos(valorPago) - somarCentavos(ofItems));
  const open = Object.entries(itens).map(([id, item]) => [
    id,
    { valor: reais(Math.max(0, openOf(item))) },
  ]);
  const parts = [...cashbackByItem(Object.fromEntries(open), left)].filter(([, part]) => part);
  if (!parts.length) return {};
  const all = stored['itens'] as Record<string, Data>;
  const paid = parts.map(([id, part]) => [
    id,
    { ...all[id], valorPago: reais(centavos(itens[id].valorPago) + part) },
  ]);
  return { itens: { ...all, ...Object.fromEntries(paid) } };
}

/**
 * A cancelled order has given its cashback back. What went elsewhere until it is taken up again is owed.
 *
 * @param before what had been paid with it, in cents
 */
function paidWithLess(before: number, stored: Data): Data {
  const { itens = {}, valorPago } = order(stored);
  const cashback = spentOn(stored);
  if (cashback >= before || !valorPago) return {};
  const held = Object.entries(itens).map(([id, item]) => [id, { valor: item.valorPago }]);
  const gone = cashbackByItem(Object.fromEntries(held), before - cashback);
  const paid = [...gone].map(([id, part]) => {
    const left = reais(centavos(itens[id].valorPago) - part);
    return [id, { ...(stored['itens'] as Record<string, Data>)[id], valorPago: left }];
  });
  return {
    itens: Object.fromEntries(paid),
    valorPago: reais(Math.max(0, centavos(valorPago) - before + cashback)),
  };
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
