/*
 * Answers the financial overview of a period: money by category, by kind of record, by form of
 * payment and by the way orders were handed over. The counted lines are run through sums once for
 * each list, with a function that names the line's row or returns null to skip it. The result is a
 * list of named sums closed by the total, which section turns into amounts and shares into
 * percentages. That closing total is relied on, since shares takes the last sum as the whole.
 */
import { CoresTiposLancamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { reais } from '../../../src/app/core/format/money';
import type {
  CategoriaFinanceira,
  VisaoFinanceira,
} from '../../../src/app/reports/relatorios.model';
import type { Route } from '../../wire/rest';
import { withLedger, type Ledger } from '../finance/ledger';
import type { Line } from '../finance/records';
import { Pace } from '../pace';
import { byName } from '../lists';
import { itemParts } from './items';
import { Names } from './names';
import { countedLines, questionOf, reportReader } from './question';

export const routes: Route[] = [
  {
    method: 'POST',
    path: '/financeiro/mensal/visao-financeira/:e/:token',
    answer({ path: { e }, body, db, session }) {
      const member = reportReader(e, { db, session });
      const question = questionOf(body);
      return withLedger(e, db, async (ledger) => {
        const lines = await countedLines(question, member, ledger);
        return overview(lines, ledger, new Names(e, db));
      });
    },
  },
];

const { Entrada, Pacote, Saida, Pagamento } = TipoLancamento;
const TOTAL = 'Total';

const ofEntry = (name: string, type: string) => ({
  name,
  cor: CoresTiposLancamento[type] ?? 'dark',
  is: ({ lancamento }: Line) => lancamento === type,
});
/**
 * Besides naming the kinds, this list sets their order in the answer and their colours.
 */
const KINDS = [
  { name: 'Agendamentos', cor: 'dark', is: ({ tipo }: Line) => tipo === 'agendamento' },
  ofEntry('Entradas', Entrada),
  ofEntry('Pacotes', Pacote),
  ofEntry('Saídas', Saida),
  ofEntry('Pagamentos', Pagamento),
  { name: 'Pedidos', cor: 'medium', is: ({ tipo }: Line) => tipo === 'pedido' },
];

async function overview(lines: Line[], ledger: Ledger, names: Names): Promise<VisaoFinanceira> {
  // Without lines the answer has empty lists and no categorias.
  if (!lines.length) return NOTHING;
  const pace = new Pace();
  const byCategory = ({ id }: Line) =>
    names.list('categoriasLancamentos', ledger.accounts.entries.get(id)?.categorias) ||
    'Não categorizado';
  const byService = ({ service }: Line) => names.of('servicos', service) || 'Sem serviço';
  // The sign -1 below shows outgoing money as positive within its own section; in totalizadores
  // the same cents keep their minus.
  const entries = (type: string) =>
    sums(lines, pace, (line) => (line.lancamento === type ? byCategory(line) : null));
  const visits = (byPackage: boolean) =>
    sums(lines, pace, (line) =>
      line.tipo === 'agendamento' && line.byPackage === byPackage ? byService(line) : null,
    );
  const categorias = {
    entradas: section(await entries(Entrada)),
    pacotes: section(await entries(Pacote)),
    saidas: section(await entries(Saida), -1),
    pagamentos: section(await entries(Pagamento), -1),
    agendamentos: section(await visits(false)),
    agendamentosPacotes: section(await visits(true)),
    itensPedidos: await itemSection(lines, ledger, pace),
  };

  // Visits by package are listed in agendamentosPacotes alone and stay out of the totals and forms
  // of payment below.
  const money = lines.filter(({ byPackage }) => !byPackage);
  // Each line must fit one of the KINDS: for a new type of entry without a row there, find would
  // give undefined and reading its name would throw.
  const kinds = await sums(money, pace, (line) => KINDS.find(({ is }) => is(line))!.name);
  const order = [...KINDS.map(({ name }) => name), TOTAL];
  // Replaces the order by name with that of KINDS and keeps the total last.
  kinds.sort(([a], [b]) => order.indexOf(a) - order.indexOf(b));
  // Only money that comes in has a share here; negative and zero lines are skipped, so they do not
  // lower the whole.
  const income = await sums(money, pace, ({ cents, situation }) => (cents > 0 ? situation : null));
  return {
    categorias,
    totalizadores: kinds.length ? section(kinds) : [category([TOTAL, nothing()])],
    formasPagamentoReceita: shares(income).map(({ name, ...share }) => ({
      ...share,
      formaPagamento: name,
    })),
    ...(await formsOf(money, ledger, pace)),
  };
}

const NOTHING: VisaoFinanceira = {
  totalizadores: [],
  formasPagamentoReceita: [],
  formasPagamentoTipos: [],
  formasRetirada: [],
};

/** How each kind of record was paid, and how orders were handed over. */
export async function formsOf(
  lines: Line[],
  { accounts }: Ledger,
  pace: Pace,
): Promise<Pick<VisaoFinanceira, 'formasPagamentoTipos' | 'formasRetirada'>> {
  const formasPagamentoTipos: VisaoFinanceira['formasPagamentoTipos'] = [];
  // Percentages are within one kind, not of all the money, and each kind with lines closes with
  // its own total row.
  for (const { name: tipo, cor, is } of KINDS) {
    const ofKind = await sums(lines, pace, (line) => (is(line) ? line.situation : null));
    for (const { name, ...share } of shares(ofKind)) {
      formasPagamentoTipos.push({ ...share, tipo, cor, formaPagamento: name });
    }
  }
  // An order without a formaRetirada is counted under an empty name; null would drop it.
  const handedOver = await sums(lines, pace, ({ tipo, id }) =>
    tipo === 'pedido' ? (accounts.orders.get(id)?.formaRetirada ?? '') : null,
  );
  return {
    formasPagamentoTipos,
    formasRetirada: shares(handedOver).map(({ name, ...share }) => ({
      ...share,
      formaRetirada: name,
    })),
  };
}

/** By menu category, closed by the delivery fees and the total. */
export async function itemSection(
  lines: Line[],
  ledger: Ledger,
  pace: Pace,
): Promise<CategoriaFinanceira[]> {
  const categories = new Map<string, Sum>();
  const [fees, whole] = [nothing(), nothing()];
  // Tells "no items" from "items worth nothing": without items the list is empty, otherwise fees
  // and total are shown even at zero.
  let any = false;
  await pace.each(lines, (line) => {
    for (const { category, cents, quantity } of itemParts(line, ledger)) {
      any = true;
      // A null category marks the delivery fee, which gets its own row but still counts in the
      // whole. Quantities are told once an order, so an order with several lines does not count
      // its items twice.
      add(category === null ? fees : sumOf(categories, category), line, cents, quantity);
      add(whole, line, cents, quantity);
    }
  });
  return any ? section([...sorted(categories), ['Tele Entrega', fees], [TOTAL, whole]]) : [];
}

/** What some lines come to, in cents. */
interface Sum {
  /** Of records or items. */
  count: number;
  total: number;
  paid: number;
  /** The record counted last: its lines follow each other. */
  last?: string;
}
type Named = [name: string, sum: Sum];

const nothing = (): Sum => ({ count: 0, total: 0, paid: 0 });

function sumOf(sums: Map<string, Sum>, name: string): Sum {
  const sum = sums.get(name) ?? nothing();
  sums.set(name, sum);
  return sum;
}

function add(sum: Sum, line: Line, cents: number, count: number): void {
  sum.count += count;
  sum.total += cents;
  // A visit by package counts as paid even without a day of payment.
  if (line.paymentDay || line.byPackage) sum.paid += cents;
}

const sorted = (sums: Map<string, Sum>): Named[] => [...sums].sort(([a], [b]) => byName(a, b));

/** By name, closed by the total. A line without a name is left out. */
async function sums(
  lines: Line[],
  pace: Pace,
  nameOf: (line: Line) => string | null,
): Promise<Named[]> {
  const found = new Map<string, Sum>();
  const whole = nothing();
  await pace.each(lines, (line) => {
    const name = nameOf(line);
    if (name === null) return;
    // Each sum remembers its own last record, so a booking with two services counts once under
    // each and once in the total, not twice. This needs the lines of a record to follow each
    // other: in the order a, b, a, the record a would count twice.
    for (const sum of [sumOf(found, name), whole]) {
      add(sum, line, line.cents, Number(sum.last !== line.id));
      sum.last = line.id;
    }
  });
  return found.size ? [...sorted(found), [TOTAL, whole]] : [];
}

/** @param sign -1 for a list of what goes out */
const section = (sums: Named[], sign = 1): CategoriaFinanceira[] =>
  sums.map((named) => category(named, sign));

const category = ([name, { count, total, paid }]: Named, sign = 1): CategoriaFinanceira => ({
  quantidade: count,
  nmCategoria: name,
  vlPendente: reais(sign * (total - paid)),
  vlPago: reais(sign * paid),
  vlTotal: reais(sign * total),
});

/** The part of the whole that each has. */
function shares(sums: Named[]) {
  // Without sums whole is undefined, and it can also be zero; both give 0 per cent instead of a
  // division by zero. Otherwise the share is rounded to two decimals: 5000 of 15000 cents gives
  // 3333 / 100 = 33.33.
  const whole = sums.at(-1)?.[1].total;
  return sums.map(([name, { count, total }]) => ({
    name,
    quantidade: count,
    valor: reais(total),
    percentual: whole ? Math.round((total * 10_000) / whole) / 100 : 0,
  }));
}
