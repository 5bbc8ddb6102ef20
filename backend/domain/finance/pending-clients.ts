/*
 * Collects the clients with something open and answers with an object that has their ids as keys.
 * The queries narrow down the records by situation and date, and the open amount then decides for
 * visits and orders.
 */
import { SituacoesPagamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { valorEmAberto } from '../../../src/app/finance/registro-financeiro.rules';
import type { Route } from '../../wire/rest';
import type { Condition, Data } from '../../types';
import { clockOf } from '../clock';
import * as read from '../reading';
import { staffProfile } from '../rights';
import { booking, collectionOf, order } from './records';

/** Nobody owes for a visit that cashback covers. */
const visitor = (stored: Data) => {
  // A visit of 20 with 20 of cashback passes the query, which sees only valor, but has 0 open and
  // so gives no client.
  const registro = booking(stored);
  return valorEmAberto({ tipo: 'agendamento', registro }) > 0 ? registro.usuario : undefined;
};
const payer = ({ cliente }: Data) => read.id(cliente);

export const routes: Route[] = [
  {
    // The clients who owe for past visits, entries or orders; the staff sees them marked.
    method: 'GET',
    path: '/financeiro/clientes/pendentes/:e/:token',
    answer({ path: { e }, db, session }) {
      // Stands before the queries, as it throws for whoever is not on the staff.
      staffProfile(e, { db, session });
      const now = new Date();
      const open: Condition[] = [
        ['situacaoPagamento', '==', SituacoesPagamento.Pendente],
        ['valor', '>', 0],
      ];
      const path = `/estabelecimentos/${e}`;
      // Visits and entries count from their moment on, orders only from the next day.
      const clients = [
        ...db.described(
          `${path}/agendamentos`,
          visitor,
          ...open,
          ['cobrado', '==', true],
          ['dataHoraInicio', '<=', now],
        ),
        ...db.described(
          `${path}/lancamentos`,
          payer,
          ...open,
          ['tipo', 'in', [TipoLancamento.Entrada, TipoLancamento.Pacote]],
          ['dataLancamento', '<=', now],
        ),
        ...read
          .all(
            db,
            collectionOf(e, 'pedido'),
            order,
            ['quitado', '==', false],
            ['cancelado', '==', false],
            ['data', '<', clockOf(db.get(path)).today],
          )
          .filter((one) => valorEmAberto({ tipo: 'pedido', registro: one }) > 0)
          .map(({ cliente }) => cliente),
      ];
      // Records without a client drop out, and a client found several times becomes one key.
      return Object.fromEntries(clients.flatMap((id) => (id ? [[id, true]] : [])));
    },
  },
];
