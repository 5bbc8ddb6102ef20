/*
 * Answers one request with a row per client, highest total first, for the period in the body. The
 * caller's right to reports is checked before the ledger is opened; countedLines then picks the
 * lines, which are grouped by client, and `row` turns each group into counts and sums. Lines
 * without a client, and entries other than packages, are dropped before the grouping, so a client
 * with nothing else gets no row.
 */
import { TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { reais } from '../../../src/app/core/format/money';
import type { LinhaRankingClientes } from '../../../src/app/reports/relatorios.model';
import type { Route } from '../../wire/rest';
import { withLedger, type Ledger } from '../finance/ledger';
import type { Line } from '../finance/records';
import { Pace } from '../pace';
import { byName, groupMany } from '../lists';
import { itemParts } from './items';
import { Names } from './names';
import { countedLines, questionOf, reportReader } from './question';

export const routes: Route[] = [
  {
    // The clients who bring most, first.
    method: 'POST',
    path: '/financeiro/clientes/ranking/:e/:token',
    answer({ path: { e }, body, db, session }) {
      const member = reportReader(e, { db, session });
      // Replaces any grouping sent in the body: as it is not 'caixa', countedDay takes the day of
      // the service, not that of the payment.
      const question = { ...questionOf(body), agrupamento: 'lancamento' };
      return withLedger(e, db, async (ledger) => {
        const names = new Names(e, db);
        const lines = await countedLines(question, member, ledger);
        const known = lines.filter((line) => line.client && isRanked(line));
        const pace = new Pace();
        const clients = await groupMany(known, ({ client }) => client ?? '', pace);
        const rows: LinhaRankingClientes[] = [];
        await pace.each(clients, ([id, ofClient]) =>
          rows.push(row(names.of('clientes', id), ofClient, ledger)),
        );
        return rows.sort((a, b) => b.vlTotal - a.vlTotal || byName(a.nmCliente, b.nmCliente));
      });
    },
  },
];

/** Bookings, packages and orders; other entries have no column. */
const isRanked = ({ tipo, lancamento }: Line): boolean =>
  tipo !== 'lancamento' || lancamento === TipoLancamento.Pacote;

/**
 * Visits paid by a package are counted under `pacotes`, but their amount is in no sum: the money
 * came with the sale of the package, and adding both would count it twice.
 */
function row(nmCliente: string, lines: Line[], ledger: Ledger): LinhaRankingClientes {
  const visits = lines.filter(({ tipo }) => tipo === 'agendamento');
  const paid = visits.filter(({ byPackage }) => !byPackage);
  const byPackage = visits.filter((line) => line.byPackage);
  const packages = lines.filter(({ lancamento }) => lancamento === TipoLancamento.Pacote);
  const orders = lines.filter(({ tipo }) => tipo === 'pedido');
  const items = orders
    .flatMap((line) => itemParts(line, ledger))
    .filter(({ category }) => category !== null);
  return {
    nmCliente,
    agendamentos: { ...countVisits(paid), vlTotal: sum(paid) },
    pacotes: {
      qtPacotes: count(packages, ({ id }) => id),
      ...countVisits(byPackage),
      vlTotal: sum(packages),
    },
    pedidos: {
      qtPedidos: count(orders, ({ id }) => id),
      qtItens: items.reduce((total, { quantity }) => total + quantity, 0),
      vlTotal: sum(orders),
    },
    vlTotal: sum([...paid, ...packages, ...orders]),
  };
}

/**
 * One booking can have several lines, one per service: id 7 with services A and B gives one
 * booking and two services.
 */
const countVisits = (visits: Line[]) => ({
  qtAgendamentos: count(visits, ({ id }) => id),
  qtServicos: count(visits, ({ id, service }) => `${id} ${service}`),
});

const count = (lines: Line[], key: (line: Line) => string): number => new Set(lines.map(key)).size;

/**
 * Adds whole cents and converts once at the end, so that no rounding errors pile up.
 */
const sum = (lines: Line[]): number => reais(lines.reduce((total, { cents }) => total + cents, 0));
