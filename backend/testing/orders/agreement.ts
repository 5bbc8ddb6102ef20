/*
 * Counts anew, from the stored orders and payments, what the stock, the clients' cashback and
 * debts and the reports should say, and lists what differs as text. Each order is first checked by
 * itself, cancelled ones included. The totals then leave cancelled orders out, while the received
 * money counts the payments of these too. Counting is done in cents and turned into reais for the
 * comparison with what the server tells. An empty list means that everything agrees.
 */
import { FormaRetirada, SituacoesPedido } from '../../../src/app/core/enums/pedido';
import { centavos, reais, somarCentavos } from '../../../src/app/core/format/money';
import { linhasPedido, quantidadesPorItem } from '../../../src/app/restaurant/itens-pedido.rules';
import type { PagamentoRealizado, Pedido } from '../../../src/app/restaurant/pedido.model';
import { ehTaxaEntrega, valorTotal } from '../../../src/app/restaurant/precos.rules';
import { CASHBACK, type House } from './house';

/**
 * Adds whole numbers, cents as well as quantities, so no fractions of reais pile up.
 */
const sum = <T>(rows: readonly T[], cents: (row: T) => number): number =>
  somarCentavos(rows.map(cents));

/** What an order was worth in money: neither cashback nor discounts are. What came for an item that is gone stays with it. */
const worthOf = (order: Pedido, payments: PagamentoRealizado[]): number =>
  Math.max(
    sum(payments, ({ valor }) => centavos(valor)),
    centavos(order.valor) -
      centavos(order.cashbackPago) -
      sum(payments, ({ desconto }) => centavos(desconto)),
  );
/**
 * An order paid beyond its value, as after an item is taken out, has 0 open instead of a negative
 * debt that would hide another's.
 */
const openOf = ({ valor, valorPago }: Pedido): number =>
  Math.max(0, centavos(valor) - centavos(valorPago));

/** What does not add up in an order itself. */
function faultsOfOrder(order: Pedido, payments: PagamentoRealizado[]): string[] {
  const items = Object.values(order.itens ?? {});
  const value = centavos(order.valor);
  const paid = centavos(order.valorPago);
  const cashback = centavos(order.cashbackPago);
  const fees = items.filter(ehTaxaEntrega);
  const delivered = order.formaRetirada === FormaRetirada.TeleEntrega;
  // Counted from the shares that payments give to items, not from the payments' own values.
  const came = sum(payments, ({ itens }) => sum(Object.values(itens), centavos));
  const parts = items.filter(({ itemCombo }) => itemCombo);
  const done = order.situacao === SituacoesPedido.Realizado;
  // Every rule is evaluated, and its text becomes the message if it fails. If 60 was paid for
  // items now worth 50, the items together carry 50, and none carries more than its own value. An
  // order worth 0 counts as settled only once it is done. Points of -5 mean that 5 of cashback was
  // spent; positive points mean none was.
  const holds = {
    'its value is that of its items': value === sum(items, (item) => centavos(valorTotal(item))),
    'one delivery is charged, where it is delivered':
      fees.length === Number(delivered) &&
      fees.every(({ item }) => item === order.teleEntrega?.opcao),
    'parts of a combo have their dish, each once':
      parts.every(({ itemCombo }) => order.itens![itemCombo!]) &&
      new Set(parts.map(({ itemCombo, item }) => `${itemCombo} ${item}`)).size === parts.length,
    'paid is what came, and cashback': paid === came + cashback,
    'its items are paid by it':
      sum(items, ({ valorPago }) => centavos(valorPago)) === Math.min(paid, value) &&
      items.every((item) => centavos(item.valorPago) <= centavos(valorTotal(item))),
    'settled when nothing is open': order.quitado === (paid >= value && (value > 0 || done)),
    'the cashback of it is what the client spent':
      cashback === Math.max(0, -centavos(order.fidelizacao?.pontos)),
  };
  return Object.entries(holds)
    .filter(([, ok]) => !ok)
    .map(([rule]) => `${rule}: not in ${JSON.stringify({ order, payments })}`);
}

/**
 * A row of a report. Rows are found by their category, and the last one in the day's panel is read
 * as the total.
 */
interface Total {
  nmCategoria?: string;
  vlTotal: number;
  vlPago: number;
  vlPendente: number;
  quantidade: number;
}

/** What does not add up: in each order, in the stock, in what clients have and owe, and in the reports. */
export async function faultsOf(house: House, juices: number): Promise<string[]> {
  const { e } = house;
  const orders = house.orders();
  const live = orders.filter(({ cancelado }) => !cancelado);
  const payments = house.payments();
  const paymentsOf = (order: Pedido) => payments.filter(({ pedido }) => pedido === order.id);
  const faults = orders.flatMap((order) => faultsOfOrder(order, paymentsOf(order)));
  // A figure that a report leaves out counts as 0, so an absent row agrees with a house that has
  // sold nothing.
  const compare = (what: string, told: number | undefined, counted: number) => {
    if ((told ?? 0) !== reais(counted)) faults.push(`${what}: ${told}, not ${reais(counted)}`);
  };

  const taken = sum(live, ({ itens }) => quantidadesPorItem(itens).get('suco') ?? 0);
  const stock = house.db.get<{ saldo: number }>(`${house.menuPath}/estoque/suco`)!.saldo;
  // With 12 juices at the start and 5 in orders that are not cancelled, 7 must be left. Cancelling
  // therefore has to give them back.
  if (stock !== juices - taken) faults.push(`stock: ${stock}, not ${juices - taken}`);

  for (const { id } of house.clients) {
    const own = live.filter(({ cliente }) => cliente === id);
    const earned = own.filter(({ quitado }) => quitado).map(({ fidelizacao }) => fidelizacao);
    const points = await house.ask<{ saldo: number }[]>(`fidelizacao/pontuacao/${e}/${id}`);
    // The last row holds the present balance. Cashback is earned once an order is settled but is
    // gone as soon as it is spent, settled or not: 30 at the start, 4 earned and 10 spent leave
    // 24.
    compare(
      `cashback of ${id}`,
      points.at(-1)?.saldo,
      centavos(CASHBACK) +
        sum(earned, (one) => Math.max(0, centavos(one?.pontos))) -
        sum(own, ({ cashbackPago }) => centavos(cashbackPago)),
    );
    const account = await house.ask<{ itensEmAberto: { valor: number }[] }>(
      `financeiro/cliente/${e}/${id}`,
    );
    const open = reais(sum(account.itensEmAberto, ({ valor }) => centavos(valor)));
    compare(`owed by ${id}`, open, sum(own, openOf));
  }

  const received = sum(payments, ({ valor }) => centavos(valor));
  const worth = sum(live, (order) => worthOf(order, paymentsOf(order)));
  const month = { agenda: true, filtros: ['mensal'], mes: house.day(0).slice(0, 7) };
  // The same report is asked for by two groupings: one tells what was sold and what is open, the
  // other what was received. Without a row for orders the result is undefined, which compare()
  // takes as 0.
  const overview = async (agrupamento: string) => {
    const body = { ...month, agrupamento };
    const path = `financeiro/mensal/visao-financeira/${e}`;
    const { totalizadores = [] } = await house.ask<{ totalizadores?: Total[] }>(path, body);
    return totalizadores.find(({ nmCategoria }) => nmCategoria === 'Pedidos');
  };
  // These requests only read, so they can run side by side.
  const [panel, sales, cash, daily, sold] = await Promise.all([
    house.ask<{ itensPedidos: Total[] }>(`pedidos/totalizador-diario/${e}/${house.day(0)}`),
    overview('lancamento'),
    overview('caixa'),
    house.ask<{ totalizadoresTipos?: { vlPagoPedidos: number } }>(
      `financeiro/diario/${e}/${house.day(0)}`,
    ),
    house.ask<{ totaisItensPedidos?: { total: number }[] }>(`financeiro/mensal/${e}`, month),
  ]);
  const today = panel.itensPedidos.at(-1);
  compare('panel, sold', today?.vlTotal, worth);
  compare('panel, open', today?.vlPendente, sum(live, openOf));
  compare('month, sold', sales?.vlTotal, worth);
  compare('month, open', sales?.vlPendente, sum(live, openOf));
  compare('month, received', cash?.vlPago, received);
  compare('day, received', daily.totalizadoresTipos?.vlPagoPedidos, received);
  const dishes = sum(sold.totaisItensPedidos ?? [], ({ total }) => centavos(total));
  const deliveries = panel.itensPedidos.find(({ nmCategoria }) => nmCategoria === 'Tele Entrega');
  // The dishes are reported without the delivery charge, so it is taken off: of 6850 cents with
  // 850 for delivery, 60.00 must remain.
  compare('dishes of the month', reais(dishes), worth - centavos(deliveries?.vlTotal));
  // A line without a quantity stands for one unit.
  const units = sum(live, ({ itens }) =>
    sum(linhasPedido(itens), ({ quantidade }) => quantidade ?? 1),
  );
  // Not done by compare(), which would turn the number of units into reais as if it were cents.
  if ((today?.quantidade ?? 0) !== units) {
    faults.push(`panel, dishes: ${today?.quantidade}, not ${units}`);
  }
  return faults;
}
