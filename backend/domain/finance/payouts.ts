/*
 * Works out what agendas earned, which part can be paid out and which part was, and keeps earlier
 * payouts consistent. A request passes from the route through the permission check to Statement,
 * which turns bookings, orders and advances into lines; these are sorted and summed into totals.
 * The line id links the parts: payouts name it, the statement looks it up among the amounts
 * already paid, and spoilsPayouts searches other payouts for it. The triggers settle deducted
 * advances and keep copies of deleted records that a payout names, which the statement reads back
 * in.
 */
import { isDeepStrictEqual } from 'node:util';
import { RegraPagamentoAgendas } from '../../../src/app/core/enums/agendamento';
import { SituacoesPagamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { centavos, reais } from '../../../src/app/core/format/money';
import {
  agendasDosRelatorios,
  pode,
  type MembroEquipe,
} from '../../../src/app/core/identity/equipe.rules';
import {
  TipoLinhaExtrato,
  type ExtratoPgtoAgendas,
  type LinhaExtratoAgenda,
} from '../../../src/app/finance/extrato-agendas.model';
import { CAMPOS_DO_VALE } from '../../../src/app/finance/permissoes-lancamento.rules';
import type { TipoRegistro } from '../../../src/app/finance/registro-financeiro.model';
import { idOf } from '../../documents/path';
import type { Change, Data, Documents, Write } from '../../types';
import type { Route } from '../../wire/rest';
import { ErroNegocio } from '../call';
import { clockOf, type Clock } from '../clock';
import { on } from '../on';
import { Pace } from '../pace';
import * as read from '../reading';
import { sortByMoment } from '../lists';
import { listed, Names } from '../reports/names';
import { questionOf, type Question } from '../reports/question';
import { staffMember } from '../rights';
import type { Accounts } from './accounts';
import { withAccounts } from './books';
import { Earnings, namedBy, percentOf } from './earnings';
import { isAdvance } from './paid-out';
import {
  booking,
  collectionOf,
  entry,
  isPayout,
  isPending,
  order,
  situationOf,
  type Booking,
  type Entry,
  type Order,
} from './records';

/**
 * The names double as keys of a kept copy, so they must match the fields of deletedRecord.
 */
const KINDS: TipoRegistro[] = ['agendamento', 'lancamento', 'pedido'];

export const triggers = [
  // The agenda has got what a payout deducts: from then on it counts in the cash book, too.
  on(collectionOf('{e}', 'lancamento'), ({ e }, changes, db) =>
    changes.flatMap(({ before, after }): Write[] => {
      const payout = entry(after);
      // Only a newly stored payout settles advances. The update below lands in the same
      // collection, but it has a before and so starts nothing further here.
      if (before || !isPayout(payout)) return [];
      return (payout.pagamento?.vales ?? []).flatMap((id) => {
        const path = `${collectionOf(e, 'lancamento')}/${id}`;
        const advance = db.get(path);
        const { dataSituacaoPagamento = new Date() } = payout;
        const value = { situacaoPagamento: SituacoesPagamento.Pago, dataSituacaoPagamento };
        // A missing advance is skipped, and one already paid keeps its date.
        return advance && isPending(entry(advance)) ? [{ update: path, value }] : [];
      });
    }),
  ),
  // What was paid out stays in the statement, also once the booking, the order or the advance is deleted.
  on(
    KINDS.map((kind) => collectionOf('{e}', kind)),
    ({ e }, changes, db) => {
      const deleted = changes.filter(({ after }) => !after);
      // The payouts are read only when something was deleted, so ordinary edits cost no query.
      const paid = deleted.length ? payoutsOf(e, db).flatMap(namedBy) : [];
      return deleted.flatMap(({ path, before }): Write[] => {
        const id = idOf(path);
        // The paths come from the collections registered above, so one of the kinds has to fit.
        const kind = KINDS.find((one) => path.startsWith(`${collectionOf(e, one)}/`))!;
        // A booking is paid by service, under names such as v1-corte. The dash in the prefix keeps
        // v1 from matching v10-corte; orders and entries are named by their bare id.
        const named = paid.some((line) =>
          kind === 'agendamento' ? line.startsWith(`${id}-`) : line === id,
        );
        // Uncharged and cancelled, the copy earns nothing by itself: it shows as long as a payout
        // names it, and drops out of the statement if that payout goes.
        const value = { ...before, id, cobrado: false, cancelado: true };
        return named ? [{ set: `${deletedOf(e)}/${id}`, value: { [kind]: value } }] : [];
      });
    },
  ),
];

export const routes: Route[] = [
  {
    // What agendas earned, what of it can be paid out, and what was.
    method: 'POST',
    path: '/financeiro/extrato/agendas/:e/:token',
    answer({ path: { e }, body, db, session }): Promise<ExtratoPgtoAgendas> {
      // Comes first, so that a member without permission gets the error before the question is
      // even read.
      const known = agendasOfStatements(staffMember(e, { db, session }));
      const question = questionOf(body);
      const all = question.agenda ? [question.agenda] : db.ids(`/estabelecimentos/${e}/agenda`);
      // Asking for an agenda that the member may not see gives an empty statement, not an error.
      const agendas = all.filter((id) => !known || known.includes(id));
      return agendaStatement(e, agendas, question, db);
    },
  },
];

/**
 * All of it happens inside withAccounts, because Statement keeps reading the accounts while it
 * builds lines. The totals are taken from the finished lines, so both parts of the answer agree.
 */
export function agendaStatement(
  e: string,
  agendas: string[],
  question: Question,
  db: Documents,
): Promise<ExtratoPgtoAgendas> {
  return withAccounts(e, db, async (accounts) => {
    const statement = new Statement(e, accounts, db, question, new Set(agendas));
    const lines = await statement.lines();
    const pace = new Pace();
    const registros = await sortByMoment(lines, ({ data }) => data, pace);
    return { totais: await totals(registros, pace), registros };
  });
}

/** Null for all: who pays agendas sees them all, others those of the monthly reports. */
function agendasOfStatements(member: MembroEquipe): readonly string[] | null {
  // Tested first, so that a member with both permissions gets the wider view.
  if (pode(member, PermissoesProfissional.financeiroExtratoPgtoAgendas)) return null;
  if (pode(member, PermissoesProfissional.financeiroExtratoPgtoAgendasRelatorio)) {
    return agendasDosRelatorios(member);
  }
  throw new ErroNegocio('Você não possui permissão para fazer isso!');
}

const settings = read.record({ agendamentos: read.record({ regraPagamentoAgendas: read.text }) });

/**
 * One of the three is filled, depending on the collection that the record was deleted from. The
 * content stays raw here and goes through booking, order or entry later.
 */
const deletedRecord = read.record({
  agendamento: read.anything,
  lancamento: read.anything,
  pedido: read.anything,
});
const deletedOf = (e: string) => `/estabelecimentos/${e}/excluidosPagos`;

/**
 * Builds the lines for one question. The constructor loads what the lines share: names, earnings,
 * the payment rule and the deleted records. After that, lines runs over the three kinds of
 * records; each builder filters by period, client, agenda and situation and hands its amount to
 * withAmount, where it becomes paid, free or blocked.
 */
class Statement {
  private readonly path: string;
  private readonly clock: Clock;
  private readonly earnings: Earnings;
  private readonly names: Names;
  /** Paid out before they were deleted. */
  private readonly deleted: { bookings: Booking[]; orders: Order[]; entries: Entry[] };
  /** The house also pays for what it has not received yet. */
  private readonly paysBlocked: boolean;

  /**
   * The set of agendas admits undefined so that a record without an agenda can be looked up
   * directly; it is not found and gives no line.
   */
  constructor(
    e: string,
    private readonly accounts: Accounts,
    db: Documents,
    private readonly question: Question,
    private readonly agendas: ReadonlySet<string | undefined>,
  ) {
    this.clock = clockOf(db.get(`/estabelecimentos/${e}`));
    this.path = `/estabelecimentos/${e}`;
    this.earnings = new Earnings(e, accounts, db);
    this.names = new Names(e, db);
    const { agendamentos } = settings(db.get(this.path));
    this.paysBlocked = agendamentos?.regraPagamentoAgendas === RegraPagamentoAgendas.Todos;
    const deleted = read.all(db, deletedOf(e), deletedRecord);
    // Needs the earnings from above: entries are kept here only if a payout still names them,
    // while bookings and orders are checked when their lines are built. The id of the document
    // overrides one inside the copy.
    this.deleted = {
      bookings: deleted.flatMap(({ id, agendamento }) =>
        agendamento ? { ...booking(agendamento), id } : [],
      ),
      orders: deleted.flatMap(({ id, pedido }) => (pedido ? { ...order(pedido), id } : [])),
      entries: deleted.flatMap(({ id, lancamento }) =>
        lancamento && this.earnings.paidOut.has(id) ? { ...entry(lancamento), id } : [],
      ),
    };
  }

  async lines(): Promise<LinhaExtratoAgenda[]> {
    const { accounts, deleted } = this;
    const { first, last } = this.question;
    const lines: LinhaExtratoAgenda[] = [];
    const pace = new Pace();
    // The deleted records come without any limit in time, so the builders have to test the day
    // themselves.
    for (const bookings of [accounts.around('bookings', first, last), deleted.bookings]) {
      await pace.each(bookings, (booking) => lines.push(...this.ofBooking(booking)));
    }
    for (const orders of [accounts.around('orders', first, last), deleted.orders]) {
      await pace.each(orders, (order) => lines.push(...this.ofOrder(order)));
    }
    for (const entries of [accounts.around('entries', first, last), deleted.entries]) {
      await pace.each(entries, (entry) => lines.push(...this.ofAdvance(entry)));
    }
    return lines;
  }

  /**
   * Days are compared as text, which works for year, month, day: 2026-05-04 lies between
   * 2026-05-01 and 2026-05-31. A missing day becomes an empty text, sorts before any date and
   * falls out.
   */
  private includes(day = '', client: string | undefined): boolean {
    const { first, last, cliente } = this.question;
    return first <= day && day <= last && (!cliente || client === cliente);
  }

  /**
   * A missing situation counts as pending. One match is enough for an order paid in several ways;
   * if a situation is asked for and the record has none to offer, the answer is no.
   */
  private isPaidAsAsked(...situations: (string | undefined)[]): boolean {
    const { situacaoPagamento: asked } = this.question;
    return !asked || situations.some((one = SituacoesPagamento.Pendente) => one === asked);
  }

  /** One line a service. */
  private ofBooking(booking: Booking): LinhaExtratoAgenda[] {
    const { id, usuario } = booking;
    const { servico } = this.question;
    if (!this.includes(booking.data, usuario)) return [];
    if (!this.isPaidAsAsked(situationOf(booking))) return [];
    return this.earnings.ofBooking(booking).flatMap((earning) => {
      const { agenda } = earning;
      // An uncharged visit shows only where a payout has paid this very service, as with the
      // deleted copies.
      if (!this.agendas.has(agenda) || !(booking.cobrado || earning.paidOut)) return [];
      if (servico && !servico.includes(earning.service)) return [];
      // The id must be formed the way payouts name it, otherwise withAmount would not find what
      // was paid and would offer the service again.
      const line = {
        id: `${id}-${earning.service}`,
        tipo: TipoLinhaExtrato.Horario,
        data: iso(booking.dataHoraInicio) || `${booking.data}T${booking.inicio ?? '00:00'}`,
        nmAgenda: this.names.of('agenda', agenda),
        descricao: this.earnings.service(earning.service).nome,
        cliente: this.names.of('clientes', usuario) || booking.cliente?.nome,
        formaPagamento: situationOf(booking),
        agendamento: id,
        servico: earning.service,
      };
      return this.withAmount(line, earning.share ?? 0, this.isReceived(booking));
    });
  }

  /** A package pays its visits at once, but brings no money before it is paid itself; one that was a present never will. */
  private isReceived({ quitado, pacote }: Booking): boolean {
    // Without a package the list is empty, the test holds and the visit's own quitado decides.
    // With one, each part must be paid or worth nothing: an open part of 1000 cents blocks, one of
    // 0 does not.
    const ofPackage = pacote ? this.accounts.partsOf(pacote) : [];
    return !!quitado && ofPackage.every(({ paid, cents }) => paid || !cents);
  }

  /** The staff chooses who is credited with an order. */
  private ofOrder(order: Order): LinhaExtratoAgenda[] {
    // Without a day of its own, the order falls on the day of its creation by the clock of the
    // house.
    const day = order.data ?? this.clock.read(order.dataCadastro);
    // An order has no service, so a question for one leaves orders out.
    if (this.question.servico || !this.includes(day, order.cliente)) return [];
    const paid = this.earnings.paidOut.get(order.id);
    if (order.cancelado && !paid) return [];
    // The agenda that was paid wins over the one credited now, so reassigning an order does not
    // move a line already paid.
    const agenda = paid?.agenda ?? order.agenda;
    if (!agenda || !this.agendas.has(agenda)) return [];
    const situations = this.accounts.partsOf(order.id).map(({ situation }) => situation);
    if (!this.isPaidAsAsked(...situations)) return [];
    const { nome, comissaoPedidos = 0 } = this.earnings.agenda(agenda);
    const line = {
      id: order.id,
      tipo: TipoLinhaExtrato.Pedido,
      data: iso(order.dataCadastro),
      nmAgenda: nome,
      categorias: listed(Object.values(order.itens ?? {}).map((item) => item.nomeCategoria)),
      descricao: `Pedido ${order.numero ?? ''}`.trim(),
      cliente: this.names.of('clientes', order.cliente) || order.clienteNaoCadastrado?.nome,
      formaPagamento: listed(
        this.accounts.paymentsOf(order.id).map(({ formaPagamento }) => formaPagamento),
      ),
    };
    // With a worth of 30 reais and a commission of 10 percent the share is 3 reais. A missing
    // commission counts as 0 and gives no line, unless the order was paid out.
    const share = percentOf(this.accounts.worthOf(order), comissaoPedidos);
    return this.withAmount(line, share, !!order.quitado);
  }

  /** What the agenda got before, and still has to earn. */
  private ofAdvance(entry: Entry): LinhaExtratoAgenda[] {
    const { id, agendaDestino, descricao, valor } = entry;
    // Looked up by id, so that an advance once deducted stays listed even if its present type
    // would no longer let it in.
    const paid = this.earnings.paidOut.get(id);
    // Also one that is pending: not everybody who hands out an advance may say that it is paid.
    if (!(isPayout(entry) && isAdvance(entry)) && !paid) return [];
    const agenda = paid?.agenda ?? agendaDestino;
    if (!this.agendas.has(agenda)) return [];
    if (this.question.servico || !this.includes(entry.data, entry.cliente)) return [];
    if (!this.isPaidAsAsked(entry.situacaoPagamento)) return [];
    const line = {
      id,
      tipo: TipoLinhaExtrato.Vale,
      data: iso(entry.dataLancamento),
      nmAgenda: this.names.of('agenda', agenda),
      categorias: this.names.list('categoriasLancamentos', entry.categorias),
      descricao,
      formaPagamento: entry.situacaoPagamento,
      vale: id,
    };
    // Negative, because the money has been handed out: 20 reais become minus 2000 cents. Passed as
    // received, an advance does not end up among the blocked amounts.
    return this.withAmount(line, -centavos(valor), true);
  }

  /** A line that was paid out keeps the amount of the payout, whatever has changed since. */
  private withAmount(
    line: LinhaExtratoAgenda,
    cents: number,
    received: boolean,
  ): LinhaExtratoAgenda[] {
    // Comes before the test for zero, so a paid line remains even if the record is worth nothing
    // by now.
    const paid = this.earnings.paidOut.get(line.id);
    if (paid) {
      const dataPagamentoAgenda = iso(paid.date);
      return [{ ...line, vlLiberado: reais(paid.cents), liberado: false, dataPagamentoAgenda }];
    }
    if (!cents) return [];
    // An amount not yet received stays under vlBloqueado even where the house pays it early;
    // liberado is then what tells that it can be paid.
    return received
      ? [{ ...line, vlLiberado: reais(cents), liberado: true }]
      : [{ ...line, vlBloqueado: reais(cents), liberado: this.paysBlocked }];
  }
}

/**
 * Adds up in cents and converts once at the end, so that many small amounts do not drift as
 * decimal fractions would.
 */
async function totals(
  lines: LinhaExtratoAgenda[],
  pace: Pace,
): Promise<ExtratoPgtoAgendas['totais']> {
  let [blocked, free, advances, paid] = [0, 0, 0, 0];
  await pace.each(lines, ({ vlBloqueado, vlLiberado, vale, dataPagamentoAgenda }) => {
    const cents = centavos(vlLiberado);
    // The order of the tests matters: a deducted advance counts as paid, no longer among the
    // advances. Open advances are not netted: 5 free and an advance of 20 give vlLiberado 5 and
    // vlVales 20.
    if (dataPagamentoAgenda) paid += cents;
    else if (vale) advances += cents;
    else free += cents;
    if (!dataPagamentoAgenda) blocked += centavos(vlBloqueado);
  });
  return {
    vlBloqueado: reais(blocked),
    vlLiberado: reais(free),
    vlVales: Math.abs(reais(advances)),
    vlPago: reais(paid),
  };
}

/**
 * The empty text for a missing date lets callers fall back with ||, as bookings do.
 */
const iso = (date: Date | undefined): string => date?.toISOString() ?? '';

/** Whether an entry pays an agenda twice for the same, or less than nothing, or undoes what a payout has deducted. */
export function spoilsPayouts(e: string, { path, before, after }: Change, db: Documents): boolean {
  // A creation has no before and a deletion no after, so each meets one half of the test; an edit
  // can fail either.
  const id = idOf(path);
  return (
    (!!after && (paidBefore(e, id, after, db) || isNegative(entry(after)))) ||
    (!!before && changesDeducted(e, id, before, after, db))
  );
}

/** Whether a payout names a service, an order or an advance that another one has paid already. */
function paidBefore(e: string, id: string, payout: Data, db: Documents): boolean {
  // An entry that names nothing cannot pay twice, so the payouts are not read for it.
  const mine = namedBy(entry(payout));
  if (!mine.length) return false;
  // The entry itself is left out, or every later edit of a payout would clash with its own stored
  // names.
  const others = new Set(
    payoutsOf(e, db)
      .filter((other) => other.id !== id)
      .flatMap(namedBy),
  );
  return mine.some((one) => others.has(one));
}

/** The advances exceed what there is to pay: they stay for the next payout. */
const isNegative = (payout: Omit<Entry, 'id'>): boolean =>
  isPayout(payout) && centavos(payout.valor) < 0;

/** An advance keeps what the payout that has deducted it was worked out from. */
function changesDeducted(
  e: string,
  id: string,
  before: Data,
  after: Data | null,
  db: Documents,
): boolean {
  // The type before the change counts, as the new one may differ or be gone.
  if (!isPayout(entry(before))) return false;
  // A deletion leaves after null and so keeps nothing. Fields are compared by content, so two
  // equal dates or lists count as unchanged.
  const kept =
    after && CAMPOS_DO_VALE.every((field) => isDeepStrictEqual(before[field], after[field]));
  // The payouts are read last, and only if a field that matters has changed.
  return !kept && payoutsOf(e, db).some(({ pagamento }) => pagamento?.vales?.includes(id));
}

/**
 * The condition spares reading the rest of the cash book. Each call reads anew, so callers should
 * ask once for a batch of changes.
 */
const payoutsOf = (e: string, db: Documents): Entry[] =>
  read.all(db, collectionOf(e, 'lancamento'), entry, ['tipo', '==', TipoLancamento.Pagamento]);
