import { reais } from '../../../src/app/core/format/money';
import type {
  DiaFinanceiro,
  GrupoFinanceiro,
  RegistroFinanceiroDia,
  RelatorioFinanceiro,
  TotalAgenda,
} from '../../../src/app/reports/relatorios.model';
import type { Data } from '../../types';
import type { Route } from '../../wire/rest';
import { addDays } from '../clock';
import { withLedger, type Ledger } from '../finance/lines';
import { Pace } from '../pace';
import type { Caller } from '../rights';
import { byName, groupBy } from './group-by';
import { soldItems } from './items';
import { Names } from './names';
import { countedLines, questionOf, reportReader, type Counted, type Question } from './question';

/** By the day of the money, by that of the service, or by client. */
export const routes: Route[] = Object.entries({
  caixa: '/caixa',
  lancamento: '',
  cliente: '/cliente',
}).map(([agrupamento, path]) => ({
  method: 'POST',
  path: `/financeiro/mensal${path}/:e/:token`,
  answer: ({ path: { e }, body, db, session }) =>
    cashReport(e, { ...body, agrupamento }, { db, session }),
}));

function cashReport(e: string, body: Data, caller: Caller): Promise<RelatorioFinanceiro> {
  const member = reportReader(e, caller);
  const question = questionOf(body);
  return withLedger(e, caller.db, async (ledger) => {
    const lines = await countedLines(question, member, ledger);
    if (!lines.length) return { totais: null, totaisItensPedidos: [] };
    const report = new CashReport(ledger, new Names(e, caller.db));
    const { totais, totaisItensPedidos } = await report.sums(lines);
    return {
      totais,
      totaisItensPedidos,
      ...(question.agrupamento === 'cliente'
        ? { clientes: await report.clients(lines) }
        : { semanas: await report.weeks(lines, question) }),
    };
  });
}

class CashReport {
  private readonly pace = new Pace();

  constructor(
    private readonly ledger: Ledger,
    private readonly names: Names,
  ) {}

  async weeks(lines: Counted[], { first, last }: Question) {
    const days = groupBy(lines, ({ day }) => day);
    const weeks = groupBy(days.keys(), (day) =>
      addDays(day, -new Date(`${day}T12:00Z`).getUTCDay()),
    );
    const found: (GrupoFinanceiro & { semana: string })[] = [];
    for (const [sunday, daysOfWeek] of [...weeks].sort(byKey)) {
      const ofWeek = daysOfWeek.flatMap((day) => days.get(day)!);
      const from = sunday < first ? first : sunday;
      const saturday = addDays(sunday, 6);
      const until = saturday > last ? last : saturday;
      found.push({ semana: `${short(from)} à ${short(until)}`, ...(await this.group(ofWeek)) });
    }
    return found;
  }

  async clients(lines: Counted[]) {
    // Two clients may have the same name. Guests are known by nothing else.
    const clients = groupBy(lines, ({ id, client }) => client ?? ` ${this.ledger.guestName(id)}`);
    const found: (GrupoFinanceiro & { nmCliente: string })[] = [];
    for (const ofClient of clients.values()) {
      const nmCliente = this.client(ofClient[0]) || 'Sem cliente';
      found.push({ nmCliente, ...(await this.group(ofClient)) });
    }
    return found.sort((a, b) => byName(a.nmCliente, b.nmCliente));
  }

  async sums(lines: Counted[]) {
    const totais = await this.byAgenda(lines);
    const { vlTotal, vlPago } = totais[totais.length - 1];
    const totaisItensPedidos = await soldItems(lines, this.ledger, this.pace);
    return { vlTotal: vlTotal ?? 0, vlPago, totais, totaisItensPedidos };
  }

  private async group(lines: Counted[]): Promise<GrupoFinanceiro> {
    const dias: DiaFinanceiro[] = [];
    const days = [...groupBy(lines, ({ day }) => day)].sort(byKey);
    for (const [data, ofDay] of days) {
      const records = groupBy(ofDay, ({ id }) => id);
      const registros: RegistroFinanceiroDia[] = [];
      await this.pace.each(records.values(), (lines) => registros.push(this.record(lines)));
      registros.sort((a, b) => Number(a.dataLancamento > b.dataLancamento) || -1);
      dias.push({ data, ...(await this.sums(ofDay)), registros });
    }
    return { ...(await this.sums(lines)), dias };
  }

  private async byAgenda(lines: Counted[]): Promise<TotalAgenda[]> {
    const agendas = new Map<string, Figures>();
    const whole = new Figures();
    await this.pace.each(lines, (line) => {
      const id = line.agenda ?? '';
      const ofAgenda = agendas.get(id) ?? new Figures();
      agendas.set(id, ofAgenda);
      ofAgenda.add(line);
      whole.add(line);
    });
    const rows = [...agendas].map(([id, ofAgenda]) => ({
      nmAgenda: id ? this.names.of('agenda', id) : 'Estabelecimento',
      ordem: id ? 1 : 2,
      ...ofAgenda.inReais(),
    }));
    rows.sort((a, b) => a.ordem - b.ordem || byName(a.nmAgenda, b.nmAgenda));
    return [...rows, { nmAgenda: 'Total', ordem: 3, ...whole.inReais() }];
  }

  private client({ id, client }: Counted): string {
    return client ? this.names.of('clientes', client) : this.ledger.guestName(id);
  }

  private describe(id: string): string {
    const { entries, orders } = this.ledger.accounts;
    const entry = entries.get(id);
    return entry
      ? entry.descricao || this.names.list('categoriasLancamentos', entry.categorias)
      : `Pedido ${orders.get(id)?.numero ?? ''}`.trim();
  }

  private record(lines: Counted[]): RegistroFinanceiroDia {
    const [{ tipo, id }] = lines;
    const { vlTotal, vlPago, vlPacote } = figures(lines);
    const common = {
      tipo,
      id,
      dataLancamento: this.ledger.start(id),
      nmCliente: this.client(lines[0]),
      vlTotalRegistro: vlTotal,
      vlTotalPago: vlPago,
    };
    if (tipo !== 'agendamento') {
      return { ...common, dsLancamento: this.describe(id), vlTotal, vlPago };
    }
    const services =
      lines.length > 1
        ? [...groupBy(lines, ({ service, agenda }) => `${service} ${agenda}`).values()]
        : [lines];
    const payers = lines.flatMap(({ payer }) => payer ?? []);
    return {
      ...common,
      nmAgendas: this.names.list('agenda', unique(lines.flatMap(({ agenda }) => agenda ?? []))),
      vlTotalPacote: vlPacote,
      vlTotalAgendas: sum(lines, ({ share }) => share ?? 0),
      lancamentos: unique(payers),
      registros: services.map((ofService) => {
        const [{ service, agenda }] = ofService;
        const paid = ofService.every(({ paymentDay, byPackage }) => paymentDay || byPackage);
        const { vlTotal, vlPacote } = figures(ofService);
        return {
          nmServico: this.names.of('servicos', service),
          nmAgenda: this.names.of('agenda', agenda),
          vlTotal,
          vlPacote,
          vlAgenda: sum(ofService, ({ share }) => share ?? 0),
          ...(paid && { dataPagamento: ofService[0].paymentDay ?? ofService[0].day }),
        };
      }),
    };
  }
}

/** In cents; null while no package pays anything. */
class Figures {
  private total = 0;
  private paid = 0;
  private byPackage: number | null = null;

  add({ cents, byPackage, paymentDay }: Counted): void {
    if (byPackage) {
      this.byPackage = (this.byPackage ?? 0) + cents;
    } else {
      this.total += cents;
      if (paymentDay) this.paid += cents;
    }
  }

  inReais() {
    const { total, paid, byPackage } = this;
    const vlPacote = byPackage === null ? null : reais(byPackage);
    return { vlTotal: reais(total), vlPago: reais(paid), vlPacote };
  }
}

function figures(lines: Counted[]) {
  const sum = new Figures();
  for (const line of lines) sum.add(line);
  return sum.inReais();
}

const sum = (lines: Counted[], amount: (line: Counted) => number): number =>
  reais(lines.reduce((before, line) => before + amount(line), 0));

const unique = (ids: string[]): string[] => [...new Set(ids)];

const byKey = ([a]: [string, unknown], [b]: [string, unknown]): number => (a < b ? -1 : 1);

const short = (day: string): string => `${day.slice(8)}/${day.slice(5, 7)}`;
