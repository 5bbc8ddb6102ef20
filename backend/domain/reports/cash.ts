/*
 * Builds the financial report of a period from the lines of the ledger, grouped by week and day or
 * by client and day. The routes differ only in the grouping they add to the question, which also
 * decides the day on which a line counts. Lines are picked once, then summed for the whole report
 * and again for each group, day and record. Sums stay in cents until they are put into a row.
 * Finished weeks or clients go one by one into a written list, and this all happens while the
 * ledger is open.
 */
import { diaMes } from '../../../src/app/core/format/dates';
import { reais } from '../../../src/app/core/format/money';
import type {
  DiaFinanceiro,
  GrupoFinanceiro,
  RegistroDoDia,
  RelatorioFinanceiro,
  ServicoFinanceiro,
  TotalAgenda,
  Totais,
} from '../../../src/app/reports/relatorios.model';
import type { Data } from '../../types';
import { WrittenList } from '../../wire/long-json';
import type { Route } from '../../wire/rest';
import { addDays } from '../clock';
import { withLedger, type Ledger } from '../finance/ledger';
import type { Line } from '../finance/records';
import { Pace } from '../pace';
import type { Caller } from '../rights';
import { byName, groupBy, groupMany, sortMany } from '../lists';
import { SoldItems } from './items';
import { Names } from './names';
import { countedDay, countedLines, questionOf, reportReader, type Question } from './question';

/** By the day of the money, by that of the service, or by client. */
export const routes: Route[] = Object.entries({
  caixa: '/caixa',
  lancamento: '',
  cliente: '/cliente',
}).map(([agrupamento, path]) => ({
  method: 'POST',
  path: `/financeiro/mensal${path}/:e/:token`,
  // The grouping comes after the body, so that of the route wins over one sent with the question.
  answer: ({ path: { e }, body, db, session }) =>
    cashReport(e, { ...body, agrupamento }, { db, session }),
}));

/** As it is sent: the groups of a year are too many to be kept until all of them are there. */
type Sent = Omit<RelatorioFinanceiro, 'semanas' | 'clientes'> & {
  [K in 'semanas' | 'clientes']?: WrittenList;
};

function cashReport(e: string, body: Data, caller: Caller): Promise<Sent> {
  const member = reportReader(e, caller);
  const question = questionOf(body);
  return withLedger(e, caller.db, async (ledger) => {
    const lines = await countedLines(question, member, ledger);
    // The grouping further down needs at least one line, so an empty period ends here, with
    // neither weeks nor clients.
    if (!lines.length) return { totais: null, totaisItensPedidos: [] };
    const report = new CashReport(question, ledger, new Names(e, caller.db));
    // The two plain sums that come along are left out, as the last row of totais holds the same
    // figures.
    const { totais, totaisItensPedidos } = await report.sums(lines);
    return {
      totais,
      totaisItensPedidos,
      ...(question.agrupamento === 'cliente'
        ? { clientes: await report.clients(lines) }
        : { semanas: await report.weeks(lines) }),
    };
  });
}

type Semana = NonNullable<RelatorioFinanceiro['semanas']>[number];
type Cliente = NonNullable<RelatorioFinanceiro['clientes']>[number];

class CashReport {
  private readonly pace = new Pace();
  /**
   * The day under which a line is shown. It may be used only for lines that have a counted day,
   * which is what the exclamation mark in the constructor relies on.
   */
  private readonly dayOf: (line: Line) => string;

  constructor(
    private readonly question: Question,
    private readonly ledger: Ledger,
    private readonly names: Names,
  ) {
    const day = countedDay(question);
    this.dayOf = (line) => day(line)!;
  }

  async weeks(lines: Line[]): Promise<WrittenList> {
    const { first, last } = this.question;
    const days = groupBy(lines, this.dayOf);
    // Weeks are known by their Sunday, which getUTCDay counts as 0. Wednesday 2026-05-06 gives 3
    // and goes back to 2026-05-03. Noon in UTC keeps the weekday independent of the zone of the
    // server.
    const weeks = groupBy(days.keys(), (day) =>
      addDays(day, -new Date(`${day}T12:00Z`).getUTCDay()),
    );
    const written = new WrittenList();
    for (const [sunday, daysOfWeek] of [...weeks].sort(byKey)) {
      const ofWeek = daysOfWeek.flatMap((day) => days.get(day)!);
      // The label stays within the period. For May 2026 the first week begins on Sunday 26 April
      // but is shown from 1 May, and the last one ends on 31 May instead of 6 June.
      const from = sunday < first ? first : sunday;
      const saturday = addDays(sunday, 6);
      const until = saturday > last ? last : saturday;
      const semana = `${diaMes(from)} à ${diaMes(until)}`;
      written.add({ semana, ...(await this.group(ofWeek)) } satisfies Semana);
    }
    return written;
  }

  async clients(lines: Line[]): Promise<WrittenList> {
    // Two clients may have the same name. Guests are known by nothing else.
    const whose = ({ id, client }: Line) => client ?? ` ${this.ledger.guestName(id)}`;
    // The space before a guest's name keeps it apart from the ids: a guest called '1' does not end
    // up with client '1'. Guests without a name share one key.
    const clients = await groupMany(lines, whose, this.pace);
    const named: { nmCliente: string; ofClient: Line[] }[] = [];
    // The first line is enough, since lines of one group have the same client or guest name. An
    // empty name becomes 'Sem cliente' before sorting, so the group is placed under the name that
    // is shown.
    await this.pace.each(clients.values(), (ofClient) =>
      named.push({ nmCliente: this.client(ofClient[0]) || 'Sem cliente', ofClient }),
    );
    const sorted = await sortMany(named, (a, b) => byName(a.nmCliente, b.nmCliente), this.pace);
    const written = new WrittenList();
    for (const { nmCliente, ofClient } of sorted) {
      written.add({ nmCliente, ...(await this.group(ofClient)) } satisfies Cliente);
    }
    return written;
  }

  async sums(lines: Line[]): Promise<Totais> {
    const sums = new Sums(this.ledger, this.names);
    await this.pace.each(lines, (line) => sums.add(line));
    return sums.totais();
  }

  /**
   * Needs at least one line, because the first day is taken apart below without a check.
   */
  private async group(lines: Line[]): Promise<GrupoFinanceiro> {
    const dias: DiaFinanceiro[] = [];
    const days = [...groupBy(lines, this.dayOf)].sort(byKey);
    await this.pace.each(days, ([data, ofDay]) => dias.push(this.day(data, ofDay)));
    // If there is only one day, its sums are those of the group and need not be added up again.
    // Its date and records are taken out first, as they belong to the day and not to the group.
    const [{ data, registros, ...ofOnlyDay }] = dias;
    return { ...(dias.length === 1 ? ofOnlyDay : await this.sums(lines)), dias };
  }

  private day(data: string, lines: Line[]): DiaFinanceiro {
    const sums = new Sums(this.ledger, this.names);
    for (const line of lines) sums.add(line);
    const registros: RegistroDoDia[] = [];
    // Holds just the lines of this day, so a booking whose lines count on two days has a record on
    // each, with the amounts of that day.
    for (const ofRecord of groupBy(lines, ({ id }) => id).values()) {
      registros.push(this.record(ofRecord));
    }
    registros.sort((a, b) => Number(a.dataLancamento > b.dataLancamento) || -1);
    return { data, ...sums.totais(), registros };
  }

  private client({ id, client }: Line): string {
    return client ? this.names.of('clientes', client) : this.ledger.guestName(id);
  }

  /**
   * An empty description gives way to the names of the categories. What is no entry is taken for
   * an order, and trim removes the space if that has no number.
   */
  private describe(id: string): string {
    const { entries, orders } = this.ledger.accounts;
    const entry = entries.get(id);
    return entry
      ? entry.descricao || this.names.list('categoriasLancamentos', entry.categorias)
      : `Pedido ${orders.get(id)?.numero ?? ''}`.trim();
  }

  /**
   * Expects lines of one record, at least one; kind, id and client are read from the first.
   */
  private record(lines: Line[]): RegistroDoDia {
    const [{ tipo, id }] = lines;
    const { vlTotal, vlPago, vlPacote } = figures(lines);
    const dataLancamento = this.ledger.start(id);
    const nmCliente = this.client(lines[0]);
    // Each field by name: a year has 100,000 of these.
    if (tipo !== 'agendamento') {
      return {
        tipo,
        id,
        dataLancamento,
        nmCliente,
        vlTotalRegistro: vlTotal,
        vlTotalPago: vlPago,
        dsLancamento: this.describe(id),
        vlTotal,
        vlPago,
      };
    }
    // One service of one agenda may be spread over several lines, for example when it is paid in
    // parts; these become one row. A single line needs no grouping.
    const services =
      lines.length > 1
        ? [...groupBy(lines, ({ service, agenda }) => `${service} ${agenda}`).values()]
        : [lines];
    return {
      tipo,
      id,
      dataLancamento,
      nmCliente,
      vlTotalRegistro: vlTotal,
      vlTotalPago: vlPago,
      nmAgendas: this.names.list('agenda', unique(lines, 'agenda')),
      vlTotalPacote: vlPacote,
      vlTotalAgendas: shares(lines),
      lancamentos: unique(lines, 'payer'),
      registros: services.map((ofService) => this.service(ofService)),
    };
  }

  private service(lines: Line[]): ServicoFinanceiro {
    const [{ service, agenda, paymentDay }] = lines;
    const { vlTotal, vlPacote } = figures(lines);
    // One line that is neither paid nor covered by a package leaves the whole service without a
    // payment date. Otherwise the date is that of the first line, or the day on which it counts if
    // a package covers it and it has no payment day.
    const paid = lines.every(({ paymentDay, byPackage }) => paymentDay || byPackage);
    return {
      nmServico: this.names.of('servicos', service),
      nmAgenda: this.names.of('agenda', agenda),
      vlTotal,
      vlPacote,
      vlAgenda: shares(lines),
      dataPagamento: paid ? (paymentDay ?? this.dayOf(lines[0])) : undefined,
    };
  }
}

/** By agenda, and the items of the orders. */
class Sums {
  /**
   * Lines without an agenda are kept under '', which becomes the row 'Estabelecimento'.
   */
  private readonly agendas = new Map<string, Figures>();
  private readonly whole = new Figures();
  /** Most days of most clients have none. */
  private items?: SoldItems;

  constructor(
    private readonly ledger: Ledger,
    private readonly names: Names,
  ) {}

  add(line: Line): void {
    const id = line.agenda ?? '';
    let ofAgenda = this.agendas.get(id);
    if (!ofAgenda) this.agendas.set(id, (ofAgenda = new Figures()));
    ofAgenda.add(line);
    this.whole.add(line);
    // Of the three kinds of record only orders have items to list.
    if (line.tipo !== 'pedido') return;
    this.items ??= new SoldItems(this.ledger);
    this.items.add(line);
  }

  totais(): Totais {
    const rows: TotalAgenda[] = [];
    for (const [id, ofAgenda] of this.agendas) {
      const nmAgenda = id ? this.names.of('agenda', id) : 'Estabelecimento';
      rows.push({ nmAgenda, ordem: id ? 1 : 2, ...ofAgenda.inReais() });
    }
    // Agendas come first by name, then the house. The total is added after sorting and so stays
    // last, where readers of the list expect it.
    rows.sort((a, b) => a.ordem - b.ordem || byName(a.nmAgenda, b.nmAgenda));
    const whole = this.whole.inReais();
    const { vlTotal, vlPago } = whole;
    const totais = [...rows, { nmAgenda: 'Total', ordem: 3, ...whole }];
    return { vlTotal, vlPago, totais, totaisItensPedidos: this.items?.rows() ?? [] };
  }
}

/** In cents; null while no package pays anything. */
class Figures {
  private total = 0;
  private paid = 0;
  private byPackage: number | null = null;

  /**
   * What a package covers counts neither as total nor as paid. A paid line of 6000 cents and one
   * of 4000 by package give a total of 60, 60 paid and 40 by package. Any payment day on a package
   * line is ignored here, or its money would be counted again.
   */
  add({ cents, byPackage, paymentDay }: Line): void {
    if (byPackage) {
      this.byPackage = (this.byPackage ?? 0) + cents;
    } else {
      this.total += cents;
      if (paymentDay) this.paid += cents;
    }
  }

  inReais() {
    const { total, paid, byPackage } = this;
    // Compared with null and not by truth, so a package that covers 0 cents still shows 0.
    const vlPacote = byPackage === null ? null : reais(byPackage);
    return { vlTotal: reais(total), vlPago: reais(paid), vlPacote };
  }
}

function figures(lines: Line[]) {
  const sum = new Figures();
  for (const line of lines) sum.add(line);
  return sum.inReais();
}

/**
 * Added up in cents and converted once, so no rounding piles up; a line without a share counts as
 * 0.
 */
const shares = (lines: Line[]): number =>
  reais(lines.reduce((sum, { share }) => sum + (share ?? 0), 0));

/**
 * Keeps the order of first appearance and skips lines without the value, so the result may be
 * empty.
 */
function unique(lines: Line[], of: 'agenda' | 'payer'): string[] {
  const found: string[] = [];
  for (const { [of]: id } of lines) if (id && !found.includes(id)) found.push(id);
  return found;
}

/**
 * Keys come from a Map and are never equal, so there is no case for 0. Days written as year,
 * month, day sort correctly as text.
 */
const byKey = ([a]: [string, unknown], [b]: [string, unknown]): number => (a < b ? -1 : 1);
