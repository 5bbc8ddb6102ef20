import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { centavos, reais, somarCentavos } from '../../../src/app/core/format/money';
import type { MesEntradasSaidas } from '../../../src/app/finance/consultas-financeiras.model';
import type { Route } from '../../wire/rest';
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
        const days = new Map<string, Entry[]>();
        await new Pace().each(entries.values(), (one) => {
          if (!one.data) return;
          const ofDay = days.get(one.data);
          if (ofDay) ofDay.push(one);
          else days.set(one.data, [one]);
        });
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
      const field = tipo === 'agendamento' ? 'agendamentos' : 'lancamentos';
      return read
        .all(db, collectionOf(e, 'lancamento'), entry, [field, 'array-contains', id])
        .filter((one) => one.valores?.[id] !== undefined && !isPayout(one))
        .map((one) => one.id);
    },
  },
];

function byMonth(days: Map<string, Entry[]>): MesEntradasSaidas[] {
  const months = new Map<string, MesEntradasSaidas>();
  for (const [dia, ofDay] of [...days].sort(([a], [b]) => (a < b ? 1 : -1))) {
    const mes = dia.slice(0, 7);
    const month = months.get(mes) ?? { mes, vlTotal: 0, vlPago: 0, dias: [] };
    const day = { dia, vlTotal: sum(ofDay, total), vlPago: sum(ofDay, paid) };
    months.set(mes, {
      mes,
      vlTotal: reais(centavos(month.vlTotal) + centavos(day.vlTotal)),
      vlPago: reais(centavos(month.vlPago) + centavos(day.vlPago)),
      dias: [...month.dias, day],
    });
  }
  return [...months.values()];
}

/** What is left of a partial payment stands in an entry of its own. */
const total = ({ valorPago, valor }: Entry) => centavos(valorPago ?? valor);
const paid = (one: Entry) => (isPending(one) ? 0 : total(one));

const sum = (entries: Entry[], amount: (entry: Entry) => number): number =>
  reais(somarCentavos(entries.map((one) => signOf(one) * amount(one))));
