import { CoresTiposLancamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { reais, somarCentavos } from '../../../src/app/core/format/money';
import type {
  CategoriaFinanceira,
  VisaoFinanceira,
} from '../../../src/app/reports/relatorios.model';
import type { Route } from '../../wire/rest';
import { withLedger, type Ledger, type Line } from '../finance/lines';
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

function overview(lines: Line[], ledger: Ledger, names: Names): VisaoFinanceira {
  const money = lines.filter(({ byPackage }) => !byPackage);
  const visits = lines.filter(({ tipo, byPackage }) => tipo === 'agendamento' && !byPackage);
  const ofType = (type: string) => lines.filter(({ lancamento }) => lancamento === type);
  const byCategory = ({ id }: Line) =>
    names.list('categoriasLancamentos', ledger.accounts.entries.get(id)?.categorias) ||
    'Não categorizado';
  const byService = ({ service }: Line) => names.of('servicos', service) || 'Sem serviço';
  const categorias = {
    entradas: section(ofType(Entrada), byCategory),
    pacotes: section(ofType(Pacote), byCategory),
    saidas: section(ofType(Saida), byCategory, -1),
    pagamentos: section(ofType(Pagamento), byCategory, -1),
    agendamentos: section(visits, byService),
    agendamentosPacotes: section(
      lines.filter(({ byPackage }) => byPackage),
      byService,
    ),
    itensPedidos: itemSection(lines, ledger),
  };
  const kinds = KINDS.map(({ name, is }) => ({ name, lines: money.filter(is) }));
  const income = shares(
    money.filter(({ cents }) => cents > 0),
    ({ situation }) => situation,
  );
  return {
    ...(lines.length && { categorias }),
    totalizadores: lines.length
      ? [
          ...kinds.flatMap(({ name, lines }) => (lines.length ? category(name, lines) : [])),
          category(TOTAL, money),
        ]
      : [],
    formasPagamentoReceita: income.map(({ name, ...share }) => ({
      ...share,
      formaPagamento: name,
    })),
    ...formsOf(money, ledger),
  };
}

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
    ...amounts(some.map(({ line, cents }) => ({ cents, paid: !!line.paymentDay }))),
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
  ...amounts(
    lines.map(({ cents, paymentDay, byPackage }) => ({
      cents: sign * cents,
      paid: !!paymentDay || byPackage,
    })),
  ),
});

function amounts(parts: { cents: number; paid: boolean }[]) {
  const total = somarCentavos(parts.map(({ cents }) => cents));
  const paid = somarCentavos(parts.map((part) => (part.paid ? part.cents : 0)));
  return { vlPendente: reais(total - paid), vlPago: reais(paid), vlTotal: reais(total) };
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

const countRecords = (lines: Line[]): number => new Set(lines.map(({ id }) => id)).size;
