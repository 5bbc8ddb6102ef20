import {
  SituacoesPagamento,
  SituacoesPagamentoCores,
} from '../../../src/app/core/enums/financeiro';
import { centavos, reais, somarCentavos } from '../../../src/app/core/format/money';
import { buscarPalavras } from '../../../src/app/core/format/search';
import type { Pedido } from '../../../src/app/restaurant/pedido.model';
import { ehTaxaEntrega, valorTotal } from '../../../src/app/restaurant/precos.rules';
import type { TotalizadorDiarioPedidos } from '../../../src/app/restaurant/totalizador-pedidos.model';
import type { Documents, Session } from '../../types';
import type { Route } from '../../wire/rest';
import { documentId } from '../call';
import * as read from '../reading';
import { staffProfile } from '../rights';
import { ordersOf, paymentsOf } from './settings';

const MOST_FOUND = 50;

export const routes: Route[] = [
  {
    method: 'POST',
    path: '/pedidos/busca',
    answer({ body, db, session }) {
      const e = documentId(body['e']);
      staffProfile(e, { db, session });
      return findByClient(e, String(body['str'] ?? ''), db);
    },
  },
  {
    method: 'GET',
    path: '/pedidos/datas/:e/:token',
    answer({ path: { e }, db, session }) {
      staffProfile(e, { db, session });
      const days = db.list(ordersOf(e)).flatMap(({ data }) => read.day(data) ?? []);
      return [...new Set(days)].sort();
    },
  },
  ...['/:token', '/:agenda/:token'].map((rest): Route => ({
    method: 'GET',
    path: `/pedidos/totalizador-diario/:e/:dia${rest}`,
    answer: ({ path: { e, dia, agenda }, db, session }) => totals(e, dia, agenda, db, session),
  })),
];

const named = read.record({ nome: read.text, apelido: read.text });

/** Ids of orders, the newest first, by the client's name. */
function findByClient(e: string, text: string, db: Documents): string[] {
  const orders = db
    .entries<Pedido>(ordersOf(e))
    .sort(([, a], [, b]) => Number(b.dataCadastro) - Number(a.dataCadastro))
    .map(([id, { cliente, clienteNaoCadastrado }]) => {
      const { nome, apelido } = named(
        cliente ? db.get(`/estabelecimentos/${e}/clientes/${cliente}`) : null,
      );
      return { id, texto: [nome, apelido, clienteNaoCadastrado?.nome].filter(Boolean).join(' ') };
    });
  const found = new Set(buscarPalavras(text, orders, ['texto'], orders.length));
  return orders
    .filter((one) => found.has(one))
    .slice(0, MOST_FOUND)
    .map(({ id }) => id);
}

/** What the orders of a day come to; without the cancelled ones. */
function totals(
  e: string,
  day: string,
  agenda: string | undefined,
  db: Documents,
  session: Session,
): TotalizadorDiarioPedidos {
  staffProfile(e, { db, session });
  const orders = db
    .entries<Pedido>(ordersOf(e), ['data', '==', day], ['cancelado', '==', false])
    .filter(([, order]) => !agenda || order.agenda === agenda);
  const items = orders.flatMap(([, { itens }]) =>
    Object.values(itens ?? {}).filter(({ itemCombo }) => !itemCombo),
  );
  const fees = items.filter(ehTaxaEntrega);
  const products = items.filter((item) => !ehTaxaEntrega(item));
  const categories = [...new Set(products.map(({ nomeCategoria }) => nomeCategoria ?? ''))].sort();

  const line = (nmCategoria: string, list: typeof items) => {
    const total = somarCentavos(list.map((item) => centavos(valorTotal(item))));
    const paid = somarCentavos(list.map(({ valorPago }) => centavos(valorPago)));
    return {
      nmCategoria,
      quantidade: list.reduce((sum, { quantidade }) => sum + (quantidade ?? 1), 0),
      vlTotal: reais(total),
      vlPago: reais(paid),
      vlPendente: reais(Math.max(0, total - paid)),
    };
  };
  const payments = orders.flatMap(([id]) => db.list(paymentsOf(e), ['pedido', '==', id]));
  const open = orders
    .map(([, { valor, valorPago }]) => reais(centavos(valor) - centavos(valorPago)))
    .filter((valor) => valor > 0);
  return {
    itensPedidos: items.length
      ? [
          ...categories.map((category) =>
            line(
              category,
              products.filter(({ nomeCategoria }) => (nomeCategoria ?? '') === category),
            ),
          ),
          line('Tele Entrega', fees),
          line('Total', items),
        ]
      : [],
    formasPagamentoTipos: shares([
      ...payments.map(({ formaPagamento, valor }) => [formaPagamento, valor] as const),
      ...open.map((valor) => [SituacoesPagamento.Pendente, valor] as const),
    ]).map(({ name, ...share }) => ({
      ...share,
      tipo: 'Pedidos',
      formaPagamento: name,
      cor: SituacoesPagamentoCores[name] ?? 'medium',
    })),
    formasRetirada: shares(
      orders.map(([, { formaRetirada, valor }]) => [formaRetirada, valor] as const),
    ).map(({ name, ...share }) => ({ ...share, formaRetirada: name })),
  };
}

/** By name, with the part of the whole that each has, and the total. */
function shares(values: (readonly [name: unknown, valor: unknown])[]) {
  const all = values.map(([name, valor]) => ({
    name: String(name ?? ''),
    cents: centavos(valor as number),
  }));
  const whole = somarCentavos(all.map(({ cents }) => cents));
  const row = (name: string, list: typeof all) => {
    const cents = somarCentavos(list.map((one) => one.cents));
    return {
      name,
      quantidade: list.length,
      valor: reais(cents),
      percentual: whole ? Math.round((cents * 10_000) / whole) / 100 : 0,
    };
  };
  const names = [...new Set(all.map(({ name }) => name))].sort();
  return all.length
    ? [
        ...names.map((name) =>
          row(
            name,
            all.filter((one) => one.name === name),
          ),
        ),
        row('Total', all),
      ]
    : [];
}
