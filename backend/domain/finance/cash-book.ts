/*
 * Answers two questions about money entries: what each day and month brought in total and paid,
 * and which entries pay a given booking or entry. For the first, entries are grouped by day,
 * summed in cents with their sign, and the days then gathered into months. In both, the rights of
 * the caller are looked at before entries are read.
 */
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { centavos, reais, somarCentavos, somarReais } from '../../../src/app/core/format/money';
import type { MesEntradasSaidas } from '../../../src/app/finance/consultas-financeiras.model';
import type { Route } from '../../wire/rest';
import { groupBy, groupMany } from '../lists';
import { Pace } from '../pace';
import * as read from '../reading';
import { checkPermission, staffProfile } from '../rights';
import { withAccounts } from './books';
import { collectionOf, entry, isPayout, isPending, signOf, type Entry } from './records';

export const routes: Route[] = [
  {
    // The cash book by month and day, the latest first.
    method: 'GET',
    path: '/financeiro/entradas-saidas/:e/:token',
    answer({ path: { e }, db, session }) {
      const permission = PermissoesProfissional.financeiroEntradasSaidasListagem;
      checkPermission(e, permission, { db, session });
      return withAccounts(e, db, async ({ entries }) => {
        const days = await groupMany(entries.values(), ({ data = '' }) => data, new Pace());
        // Without a day.
        days.delete('');
        return byMonth(days);
      });
    },
  },
  {
    // The entries that pay a booking or an entry.
    method: 'GET',
    path: '/financeiro/lancamentos/:e/:tipo/:id/:token',
    answer({ path: { e, tipo, id }, db, session }) {
      staffProfile(e, { db, session });
      // Whatever tipo is given, other than agendamento, the id is looked up among the entries that
      // pay entries.
      const field = tipo === 'agendamento' ? 'agendamentos' : 'lancamentos';
      return read
        .all(db, collectionOf(e, 'lancamento'), entry, [field, 'array-contains', id])
        .filter((one) => one.valores?.[id] !== undefined && !isPayout(one))
        .map((one) => one.id);
    },
  },
];

function byMonth(days: Map<string, Entry[]>): MesEntradasSaidas[] {
  const totals = [...days]
    .sort(([a], [b]) => (a < b ? 1 : -1))
    .map(([dia, ofDay]) => ({ dia, vlTotal: sum(ofDay, total), vlPago: sum(ofDay, paid) }));
  // The days come in latest first, and the grouping by their first seven characters, 2026-01 for
  // 2026-01-10, relies on that order.
  return [...groupBy(totals, ({ dia }) => dia.slice(0, 7))].map(([mes, dias]) => ({
    mes,
    vlTotal: somarReais(dias.map(({ vlTotal }) => vlTotal)),
    vlPago: somarReais(dias.map(({ vlPago }) => vlPago)),
    dias,
  }));
}

/** What is left of a partial payment stands in an entry of its own. */
const total = ({ valorPago, valor }: Entry) => centavos(valorPago ?? valor);
/**
 * A pending entry counts towards the total but not as paid: 25 and 60 received with 65 pending
 * give 150 and 85.
 */
const paid = (one: Entry) => (isPending(one) ? 0 : total(one));

const sum = (entries: Entry[], amount: (entry: Entry) => number): number =>
  reais(somarCentavos(entries.map((one) => signOf(one) * amount(one))));
