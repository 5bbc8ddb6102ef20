/*
 * Answers the orders of a period, one row each, with what was ordered and how it was paid. The
 * route filters the orders by day, rights and question, row gathers the figures from the order and
 * its payments, and moment gives the text by which the rows are sorted. Names and clock are shared
 * by all rows of an answer.
 */
import {
  arredondarReais,
  centavos,
  reais,
  somarCentavos,
} from '../../../src/app/core/format/money';
import type { LinhaRelatorioPedidos } from '../../../src/app/reports/relatorios.model';
import { ehTaxaEntrega, valorTotal } from '../../../src/app/restaurant/precos.rules';
import type { Route } from '../../wire/rest';
import { withLedger, type Ledger } from '../finance/ledger';
import type { Order } from '../finance/records';
import { Pace } from '../pace';
import { sortByMoment } from '../lists';
import { listed, Names } from './names';
import { holdsProduct, maySeeAgenda, questionOf, reportReader } from './question';

export const routes: Route[] = [
  {
    method: 'POST',
    path: '/pedidos/mensal/:e/:token',
    answer({ path: { e }, body, db, session }) {
      const maySee = maySeeAgenda(reportReader(e, { db, session }));
      const { first, last, agenda, cliente, produto, situacaoPagamento } = questionOf(body);
      return withLedger(e, db, async (ledger) => {
        const names = new Names(e, db);
        const registros: LinhaRelatorioPedidos[] = [];
        const pace = new Pace();
        await pace.each(ledger.accounts.around('orders', first, last), (order) => {
          const day = ledger.dayOfOrder(order);
          // The range is checked by the ledger's day for the order, which is also the day shown in
          // the row; an order without one is left out.
          if (!day || day < first || day > last) return;
          // Few orders belong to an agenda: the others are everybody's.
          if (!maySee(order.agenda) || (agenda && order.agenda && order.agenda !== agenda)) return;
          if (cliente && order.cliente !== cliente) return;
          if (produto && !holdsProduct(order, produto)) return;
          // An order can have several parts in different situations, and one match is enough: if
          // half is paid by Pix and half is pending, it is found under both.
          const situations = ledger.accounts.partsOf(order.id).map(({ situation }) => situation);
          if (situacaoPagamento && !situations.includes(situacaoPagamento)) return;
          registros.push(row(order, day, ledger, names));
        });
        return { registros: await sortByMoment(registros, moment, pace) };
      });
    },
  },
];

/**
 * The number is padded with zeros because the sort compares text: unpadded, "10" would come before
 * "7". Orders of the same day and time thus follow their numbers.
 */
const moment = ({ data, horario, numero }: LinhaRelatorioPedidos): string =>
  `${data} ${horario ?? ''} ${String(numero ?? '').padStart(12, '0')}`;

function row(order: Order, data: string, { accounts, clock }: Ledger, names: Names) {
  const { id, numero, formaRetirada, situacao, itens = {}, valor } = order;
  // Parts of a combo and the delivery fee are no products of their own, so they are missing from
  // qtItens and vlItens, while total is the valor of the order itself.
  const products = Object.values(itens).filter((item) => !item.itemCombo && !ehTaxaEntrega(item));
  const placed = clock.time(order.dataCadastro);
  const payments = accounts.paymentsOf(id);
  // Tells "no payment" from "payments of zero": without any, the payment fields are null.
  const paid = payments.length > 0;
  const sum = (values: (number | undefined)[]) => reais(somarCentavos(values.map(centavos)));
  // The times are sorted as text and the last one is taken; with no payments, latest is undefined
  // and becomes null in the row.
  const [latest] = payments
    .map(({ data: date }) => clock.time(date) ?? '')
    .sort()
    .reverse();
  return {
    id,
    data,
    // Most are not ordered for a certain time.
    horario: order.horario ?? (placed?.startsWith(data) ? placed.slice(11, 16) : null),
    numero,
    formaRetirada,
    situacao,
    nmCliente: names.of('clientes', order.cliente) || (order.clienteNaoCadastrado?.nome ?? ''),
    dataSituacao: clock.time(order.dataSituacao),
    dataPrevisaoEntrega: clock.time(order.dataPrevisaoEntrega),
    qtItens: products.reduce((count, { quantidade }) => count + (quantidade ?? 1), 0),
    vlItens: sum(products.map(valorTotal)),
    total: arredondarReais(valor ?? 0),
    dataPagamento: latest || null,
    formaPagamento: paid ? listed(payments.map(({ formaPagamento }) => formaPagamento)) : null,
    nmUsuarioPagamento: paid ? listed(payments.map(({ usuario }) => names.person(usuario))) : null,
    valor: paid ? sum(payments.map((payment) => payment.valor)) : null,
    desconto: paid ? sum(payments.map(({ desconto }) => desconto)) : null,
    dataCadastro: placed,
    nmUsuarioCadastro: names.person(order.usuarioCadastro),
  };
}
