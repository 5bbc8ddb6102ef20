import { CoresTiposLancamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { reais, somarCentavos } from '../../../src/app/core/format/money';
import type {
  CategoriaFinanceira,
  VisaoFinanceira,
} from '../../../src/app/reports/relatorios.model';
import type { Route } from '../../wire/rest';
import { withLedger, type Ledger, type Line } from '../finance/lines';
import { Pace } from '../pace';
import { byName, groupBy } from './group-by';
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
const KINDS = [
  { name: 'Agendamentos', cor: 'dark', is: ({ tipo }: Line) => tipo === 'agendamento' },
  ofEntry('Entradas', Entrada),
  ofEntry('Pacotes', Pacote),
  ofEntry('Saídas', Saida),
  ofEntry('Pagamentos', Pagamento),
  { name: 'Pedidos', cor: 'medium', is: ({ tipo }: Line) => tipo === 'pedido' },
];

async function overview(lines: Line[], ledger: Ledger, names: Names): Promise<VisaoFinanceira> {
  if (!lines.length) return NOTHING;
  const money = lines.filter(({ byPackage }) => !byPackage);
  const ofType = (type: string) => lines.filter(({ lancamento }) => lancamento === type);
  const byCategory = ({ id }: Line) =>
    names.list('categoriasLancamentos', ledger.accounts.entries.get(id)?.categorias) ||
    'Não categorizado';
  const byService = ({ service }: Line) => names.of('servicos', service) || 'Sem serviço';
  const pace = new Pace();
  const categorias = await pace.parts<NonNullable<VisaoFinanceira['categorias']>>({
    entradas: () => section(ofType(Entrada), byCategory),
    pacotes: () => section(ofType(Pacote), byCategory),
    saidas: () => section(ofType(Saida), byCategory, -1),
    pagamentos: () => section(ofType(Pagamento), byCategory, -1),
    agendamentos: () =>
      section(
        money.filter(({ tipo }) => tipo === 'agendamento'),
        byService,
      ),
    agendamentosPacotes: () =>
      section(
        lines.filter(({ byPackage }) => byPackage),
        byService,
      ),
    itensPedidos: () => itemSection(lines, ledger),
  });
  const totals = await pace.parts({
    totalizadores: () => [
      ...KINDS.map(({ name, is }) => ({ name, lines: money.filter(is) }))
        .filter(({ lines }) => lines.length)
        .map(({ name, lines }) => category(name, lines)),
      category(TOTAL, money),
    ],
    formasPagamentoReceita: () =>
      shares(
        money.filter(({ cents }) => cents > 0),
        ({ situation }) => situation,
      ).map(({ name, ...share }) => ({ ...share, formaPagamento: name })),
    forms: () => formsOf(money, ledger),
  });
  const { forms, ...rest } = totals;
  return { categorias, ...rest, ...forms };
}

const NOTHING: VisaoFinanceira = {
  totalizadores: [],
  formasPagamentoReceita: [],
  formasPagamentoTipos: [],
  formasRetirada: [],
};

/** How each kind of record was paid, and how orders were handed over. */
export function formsOf(
  lines: Line[],
  { accounts }: Ledger,
): Pick<VisaoFinanceira, 'formasPagamentoTipos' | 'formasRetirada'> {
  const orders = lines.filter(({ tipo }) => tipo === 'pedido');
  return {
    formasPagamentoTipos: KINDS.flatMap(({ name: tipo, cor, is }) =>
      shares(lines.filter(is), ({ situation }) => situation).map(({ name, ...share }) => ({
        ...share,
        tipo,
        cor,
        formaPagamento: name,
      })),
    ),
    formasRetirada: shares(orders, ({ id }) => accounts.orders.get(id)?.formaRetirada ?? '').map(
      ({ name, ...share }) => ({ ...share, formaRetirada: name }),
    ),
  };
}

/** By menu category, closed by the delivery fees and the total. */
export function itemSection(lines: Line[], ledger: Ledger): CategoriaFinanceira[] {
  const parts = itemParts(lines, ledger);
  if (!parts.length) return [];
  const row = (name: string, some: typeof parts) => ({
    quantidade: some.reduce((sum, { quantity }) => sum + quantity, 0),
    nmCategoria: name,
    ...amounts(some, ({ line }) => line),
  });
  const products = parts.filter(({ category }) => category !== null);
  const fees = parts.filter(({ category }) => category === null);
  const categories = [...groupBy(products, ({ category }) => category ?? '')];
  return [
    ...categories.sort(([a], [b]) => byName(a, b)).map(([name, some]) => row(name, some)),
    row('Tele Entrega', fees),
    row(TOTAL, parts),
  ];
}

function section(lines: Line[], by: (line: Line) => string, sign = 1): CategoriaFinanceira[] {
  if (!lines.length) return [];
  return [
    ...[...groupBy(lines, by)]
      .sort(([a], [b]) => byName(a, b))
      .map(([name, some]) => category(name, some, sign)),
    category(TOTAL, lines, sign),
  ];
}

/** @param sign -1 for a list of what goes out */
const category = (name: string, lines: Line[], sign = 1): CategoriaFinanceira => ({
  quantidade: countRecords(lines),
  nmCategoria: name,
  ...amounts(lines, (line) => line, sign),
});

function amounts<T extends { cents: number }>(parts: T[], lineOf: (part: T) => Line, sign = 1) {
  let [total, paid] = [0, 0];
  for (const part of parts) {
    const { paymentDay, byPackage } = lineOf(part);
    total += part.cents;
    if (paymentDay || byPackage) paid += part.cents;
  }
  return {
    vlPendente: reais(sign * (total - paid)),
    vlPago: reais(sign * paid),
    vlTotal: reais(sign * total),
  };
}

/** By name, with the part of the whole that each has, and the total. */
function shares(lines: Line[], by: (line: Line) => string) {
  const whole = somarCentavos(lines.map(({ cents }) => cents));
  const row = (name: string, some: Line[]) => {
    const cents = somarCentavos(some.map((line) => line.cents));
    return {
      name,
      quantidade: countRecords(some),
      valor: reais(cents),
      percentual: whole ? Math.round((cents * 10_000) / whole) / 100 : 0,
    };
  };
  return lines.length
    ? [
        ...[...groupBy(lines, by)]
          .sort(([a], [b]) => byName(a, b))
          .map(([name, some]) => row(name, some)),
        row(TOTAL, lines),
      ]
    : [];
}

/** The lines of a record follow each other. */
function countRecords(lines: Line[]): number {
  let count = 0;
  let before: string | undefined;
  for (const { id } of lines) {
    if (id !== before) count++;
    before = id;
  }
  return count;
}
