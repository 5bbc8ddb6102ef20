/*
 * Adds up one client's bookings, sales and orders into what is open and what is paid, each by
 * month. Every record that counts first becomes a line with its day and its cents. The lines are
 * sorted once and then split, so both lists run from the latest day back. Amounts stay in cents
 * until a month is summed.
 */
import { TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { centavos, reais, somarCentavos } from '../../../src/app/core/format/money';
import type {
  MesDaConta,
  SituacaoFinanceiraCliente,
} from '../../../src/app/finance/consultas-financeiras.model';
import type { TipoRegistro } from '../../../src/app/finance/registro-financeiro.model';
import type { Documents } from '../../types';
import type { Route } from '../../wire/rest';
import { clockOf } from '../clock';
import { groupBy } from '../lists';
import { checkClientOrStaff } from '../rights';
import type { Accounts } from './accounts';
import { withAccounts } from './books';
import { isPending } from './records';

export const routes: Route[] = [
  {
    method: 'GET',
    path: '/financeiro/cliente/:e/:cliente/:token',
    answer({ path: { e, cliente }, db, session }) {
      checkClientOrStaff(e, cliente, { db, session });
      return withAccounts(e, db, (accounts) => clientAccount(e, cliente, accounts, db));
    },
  },
];

interface Line {
  tipo: TipoRegistro;
  id: string;
  day: string;
  open: boolean;
  cents: number;
}

/** What a client owes and has paid, by month, the latest first. */
function clientAccount(
  e: string,
  client: string,
  accounts: Accounts,
  db: Documents,
): SituacaoFinanceiraCliente {
  const lines = clientLines(e, client, accounts, db).sort((a, b) => (a.day < b.day ? 1 : -1));
  return {
    itensEmAberto: byMonth(lines.filter(({ open }) => open)),
    itensPagos: byMonth(lines.filter(({ open }) => !open)),
  };
}

function clientLines(e: string, client: string, accounts: Accounts, db: Documents): Line[] {
  const clock = clockOf(db.get(`/estabelecimentos/${e}`));
  // An open record takes the parts that are not paid, a settled one those that are, so the two
  // sums of a record never overlap.
  const sumOf = (id: string, open: boolean) =>
    somarCentavos(
      accounts
        .partsOf(id)
        .filter(({ paid }) => paid !== open)
        .map(({ cents }) => cents),
    );
  const lines: Line[] = [];

  for (const booking of accounts.bookings.values()) {
    if (booking.usuario !== client || !booking.cobrado) continue;
    const open = isPending(booking);
    // A visit of a package was paid with the package.
    const cents = booking.pacote ? 0 : sumOf(booking.id, open);
    // Without a day the line sorts last and falls under an empty month.
    lines.push({ tipo: 'agendamento', id: booking.id, day: booking.data ?? '', open, cents });
  }
  for (const entry of accounts.entries.values()) {
    const { id, tipo, cliente, data, dataLancamento, valor } = entry;
    const isSale = tipo === TipoLancamento.Entrada || tipo === TipoLancamento.Pacote;
    if (cliente !== client || !isSale) continue;
    const open = isPending(entry);
    // An open sale is owed in full by its own valor. A paid one counts only the paid parts that
    // the accounts give to it.
    const cents = open ? centavos(valor) : sumOf(id, false);
    lines.push({ tipo: 'lancamento', id, day: data ?? clock.read(dataLancamento), open, cents });
  }
  for (const order of accounts.orders.values()) {
    if (order.cliente !== client || order.cancelado) continue;
    // An order of 50 with 20 paid is open with 30. Once nothing is owed, it counts with its worth
    // instead, which can be less than its price.
    const owed = centavos(order.valor) - centavos(order.valorPago);
    const day = order.data ?? clock.read(order.dataCadastro);
    const cents = owed > 0 ? owed : accounts.worthOf(order);
    lines.push({ tipo: 'pedido', id: order.id, day, open: owed > 0, cents });
  }
  // An open line of zero is no debt, such as a pending visit of a package. Paid lines stay even at
  // zero, so the client still finds the record.
  return lines.filter(({ open, cents }) => !open || cents > 0);
}

function byMonth(lines: Line[]): MesDaConta[] {
  return [...groupBy(lines, ({ day }) => day.slice(0, 7))].map(([mes, ofMonth]) => ({
    mes,
    valor: reais(somarCentavos(ofMonth.map(({ cents }) => cents))),
    registros: ofMonth.map(({ tipo, id }) => ({ tipo, id })),
  }));
}
