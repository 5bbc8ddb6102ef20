/*
 * Answers three questions about restaurant orders: which ones fit a client's name, which days have
 * any, and what one day adds up to. Rights are checked before orders are read: through
 * `staffProfile` for the first two, through `pode` or `maySeeAgenda` for the totals. The search
 * works on the accounts, the totals on the lines of the ledger.
 */
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { buscarPalavras } from '../../../src/app/core/format/word-index';
import { pode } from '../../../src/app/core/identity/equipe.rules';
import type { TotalizadorDiarioPedidos } from '../../../src/app/restaurant/totalizador-pedidos.model';
import type { Documents } from '../../types';
import type { Route } from '../../wire/rest';
import { documentId } from '../call';
import { withAccounts } from '../finance/books';
import { withLedger } from '../finance/ledger';
import { Pace } from '../pace';
import * as read from '../reading';
import { formsOf, itemSection } from '../reports/overview';
import { maySeeAgenda, reportReader } from '../reports/question';
import { staffMember, staffProfile, type Caller } from '../rights';
import { ordersOf } from './settings';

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
      // Text that is not a day is dropped. Days written year first sort by date as plain text.
      return db
        .texts(ordersOf(e), 'data')
        .filter((text) => read.day(text))
        .sort();
    },
  },
  ...['/:token', '/:agenda/:token'].map((rest): Route => ({
    method: 'GET',
    path: `/pedidos/totalizador-diario/:e/:dia${rest}`,
    // Both paths come here. Without `:agenda` the lines are not narrowed to one.
    answer: ({ path: { e, dia, agenda }, db, session }) =>
      read.day(dia) ? totals(e, dia, agenda, { db, session }) : null,
  })),
];

const named = read.record({ nome: read.text, apelido: read.text });

/** Ids of orders, the newest first, by the client's name. */
const findByClient = (e: string, text: string, db: Documents): Promise<string[]> =>
  withAccounts(e, db, (accounts) => {
    const orders = [...accounts.orders.values()]
      .sort((a, b) => Number(b.dataCadastro ?? 0) - Number(a.dataCadastro ?? 0))
      .map(({ id, cliente, clienteNaoCadastrado }) => {
        const { nome, apelido } = named(
          cliente ? db.get(`/estabelecimentos/${e}/clientes/${cliente}`) : null,
        );
        return { id, texto: [nome, apelido, clienteNaoCadastrado?.nome].filter(Boolean).join(' ') };
      });
    // The match decides which orders are found, not their sequence: filtering `orders` keeps the
    // newest first, and the cut to fifty comes last, so it drops the oldest matches.
    const found = new Set(buscarPalavras(text, orders, ['texto'], orders.length));
    return orders
      .filter((one) => found.has(one))
      .slice(0, MOST_FOUND)
      .map(({ id }) => id);
  });

/** What the orders of a day come to; without the cancelled ones. */
function totals(
  e: string,
  day: string,
  agenda: string | undefined,
  caller: Caller,
): Promise<TotalizadorDiarioPedidos> {
  const takesOrders = pode(
    staffMember(e, caller),
    PermissoesProfissional.restaurantesPainelPedidos,
  );
  // Whoever may use the orders panel sees the lines of all agendas; others need the rights of a
  // report reader.
  const maySee = takesOrders ? () => true : maySeeAgenda(reportReader(e, caller));
  return withLedger(e, caller.db, async (ledger) => {
    // The range alone is not enough: `serviceDay` must be the day asked for, too.
    const lines = (await ledger.lines(day, day)).filter(
      (line) =>
        line.tipo === 'pedido' &&
        line.serviceDay === day &&
        (!agenda || line.agenda === agenda) &&
        maySee(line.agenda),
    );
    const pace = new Pace();
    return {
      itensPedidos: await itemSection(lines, ledger, pace),
      ...(await formsOf(lines, ledger, pace)),
    };
  });
}
