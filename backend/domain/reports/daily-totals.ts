/*
 * Answers the money of one day at an establishment, for each agenda and for all together. The
 * ledger's lines are first cut down to what the member may see, and all later figures come from
 * that one list. It is split into a group for each agenda plus a total, on which totals and
 * bySituation run, while details and cash take the lines directly. Sums are made in cents and
 * turned into reais at their end; money that goes out has negative cents. In the figures, null
 * means that there is nothing to tell, which is not the same as zero.
 */
import { SituacoesPagamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { reais, somarCentavos, somarReais } from '../../../src/app/core/format/money';
import { pode, type MembroEquipe } from '../../../src/app/core/identity/equipe.rules';
import type {
  DetalhamentoValor,
  Figura,
  Figuras,
  TotalizadorAgenda,
  TotalizadorDiario,
} from '../../../src/app/reports/totalizador-diario.model';
import type { Documents } from '../../types';
import type { Route } from '../../wire/rest';
import { withLedger, type Ledger } from '../finance/ledger';
import type { Line } from '../finance/records';
import { groupBy } from '../lists';
import * as read from '../reading';
import { checkPermission, staffMember } from '../rights';
import { Names } from './names';

export const routes: Route[] = [
  {
    method: 'GET',
    path: '/financeiro/diario/:e/:dia/:token',
    answer({ path: { e, dia }, db, session }) {
      checkPermission(e, PermissoesProfissional.agendaPodeVisualizarSuaComissao, { db, session });
      const member = staffMember(e, { db, session });
      // A dia that read.day does not accept is answered with null, before a ledger is opened.
      return read.day(dia)
        ? withLedger(e, db, (ledger) => dailyTotals(e, dia, member, ledger, db))
        : null;
    },
  },
];

const TOTAL = 'total';
const { Entrada, Pacote, Saida, Pagamento } = TipoLancamento;

/** Of the agendas that the member may see; what is the house's alone only with access to the reports. */
async function dailyTotals(
  e: string,
  day: string,
  member: MembroEquipe,
  ledger: Ledger,
  db: Documents,
): Promise<TotalizadorDiario> {
  const reports = pode(member, PermissoesProfissional.financeiroPodeVisualizarRelatoriosMensais);
  const seesAll = pode(member, PermissoesProfissional.agendaPodeVisualizarTodasAgendas);
  // A line with an agenda needs that agenda to be visible, and one without needs access to the
  // reports. Without that access only bookings and payouts remain, so sales and expenses are
  // hidden even if they belong to an agenda the member sees.
  const maySee = ({ agenda, tipo, lancamento }: Line) =>
    (agenda ? seesAll || member.agendas.includes(agenda) : reports) &&
    (reports || tipo === 'agendamento' || lancamento === Pagamento);
  const lines = (await ledger.lines(day, day)).filter(maySee);

  const used = new Set(lines.map(({ agenda }) => agenda));
  // An agenda with lines on this day is shown even if it is no longer active; an active one is
  // shown without lines too, if the member may see it.
  const agendas = db
    .ids(`/estabelecimentos/${e}/agenda`)
    .map((id) => ({ id, ...ledger.earnings.agenda(id) }))
    .filter(({ id, ativa }) => used.has(id) || (ativa && (seesAll || member.agendas.includes(id))));
  const earns = agendas.map(({ comissaoEstabelecimento }) => comissaoEstabelecimento !== undefined);
  // The total takes all visible lines, also those without an agenda, so it can differ from the sum
  // of the other groups.
  const groups: Group[] = [
    ...agendas.map(({ id, nome = '' }, i) => ({
      id,
      name: nome,
      earns: earns[i],
      lines: lines.filter(({ agenda }) => agenda === id),
    })),
    { id: TOTAL, name: 'Agendas', earns: earns.includes(true), lines },
  ];
  const byGroup = <T>(value: (group: Group) => T): Record<string, T> =>
    Object.fromEntries(groups.map((group) => [group.id, value(group)]));
  // Without access to the reports, false is spread at the end, which adds no keys: the cash totals
  // are then absent from the answer, not zero.
  return {
    agendas: byGroup((group) => totals(group, day, reports)),
    situacoesPagamento: byGroup((group) => bySituation(group.lines, day)),
    detalhamentos: details(lines, day, ledger, new Names(e, db)),
    ...(reports && cash(lines.filter(({ paymentDay }) => paymentDay === day))),
  };
}

/** The lines of an agenda, or of all. */
interface Group {
  id: string;
  name: string;
  /** Has a commission. */
  earns: boolean;
  lines: Line[];
}

/**
 * Builds the figures of one group. Payouts, sales and expenses appear only if there are such
 * lines, but Resultado is there for whoever has the reports, even on an empty day.
 */
function totals({ id, name, earns, lines }: Group, day: string, reports: boolean) {
  const entries = (...types: string[]) =>
    lines.filter(({ lancamento }) => lancamento && types.includes(lancamento));
  const bookings = lines.filter(({ tipo }) => tipo === 'agendamento');
  const whole = figures(bookings, day);
  // One booking with a share is enough, even if the agenda itself has no commission. Bookings
  // without a share then count as zero for the agenda and go to the house whole: with 108 for the
  // agenda out of 250, the house has 142.
  const shared = earns || bookings.some(({ share }) => share !== null);
  const ofAgenda = figures(bookings, day, ({ share }) => share ?? 0);
  const result: TotalizadorAgenda = {
    Agendamentos: {
      agenda: id,
      nmAgenda: name,
      ...whole,
      ...named('Agenda', shared ? ofAgenda : NONE),
      ...named('Estabelecimento', shared ? add(whole, negative(ofAgenda)) : whole),
    },
  };

  const payouts = entries(Pagamento);
  // Payouts come with negative cents and are shown as positive amounts, which is why they are
  // negated again wherever they are subtracted.
  const Pagamentos = negative(figures(payouts, day));
  if (payouts.length) {
    result.Pagamentos = Pagamentos;
    if (shared) result.RestoComissao = add(ofAgenda, negative(Pagamentos));
  }
  if (!reports) return result;

  const sales = entries(Entrada, Pacote);
  const expenses = entries(Saida);
  const Entradas = figures(sales, day);
  const Saidas = negative(figures(expenses, day));
  const Receita = add(whole, Entradas);
  if (sales.length) Object.assign(result, { Entradas, Receita });
  if (expenses.length) result.Saidas = Saidas;
  // This also works without sales, expenses or payouts, as the totals of no lines are zero. Only
  // vlPacote can be null there, and add skips it.
  result.Resultado = add(Receita, negative(Saidas), negative(Pagamentos));
  return result;
}

/** @param amount in cents */
function figures(lines: Line[], day: string, amount = ({ cents }: Line) => cents): Figuras {
  const sum = (some: Line[]) => reais(somarCentavos(some.map(amount)));
  const ofDay = lines.filter(({ serviceDay }) => serviceDay === day);
  const visits = ofDay.filter(({ byPackage }) => byPackage);
  const sold = ofDay.filter(({ byPackage }) => !byPackage);
  return {
    vlTotal: sum(sold),
    vlPago: sum(sold.filter(({ paymentDay }) => paymentDay)),
    vlPacote: visits.length ? sum(visits) : null,
    vlCaixa: sum(lines.filter(({ paymentDay }) => paymentDay === day)),
  };
}

const FIGURES: Figura[] = ['vlTotal', 'vlPago', 'vlPacote', 'vlCaixa'];
const NONE: Figuras = { vlTotal: null, vlPago: null, vlPacote: null, vlCaixa: null };

const each = (value: (name: Figura) => number | null) =>
  Object.fromEntries(FIGURES.map((name) => [name, value(name)])) as unknown as Figuras;

/**
 * Adds name by name and skips null: 25 and null give 25, while null and null stay null.
 */
const add = (...all: Figuras[]): Figuras =>
  each((name) => {
    const known = all.map((one) => one[name]).filter((value) => value !== null);
    return known.length ? somarReais(known) : null;
  });

/**
 * The && hands null and 0 through as they are, so null does not turn into a number and zero does
 * not become -0.
 */
const negative = (one: Figuras): Figuras => each((name) => one[name] && -one[name]);

const named = <P extends string>(part: P, one: Figuras) =>
  Object.fromEntries(FIGURES.map((name) => [`${name}${part}`, one[name]])) as Record<
    `${Figura}${P}`,
    number | null
  >;

/**
 * The rows follow the order of SituacoesPagamento, not that of the lines, and a situation without
 * bookings on the day has no row.
 */
function bySituation(lines: Line[], day: string) {
  const sums = new Map<string, number>();
  for (const { tipo, serviceDay, situation, cents } of lines) {
    if (tipo !== 'agendamento' || serviceDay !== day) continue;
    sums.set(situation, (sums.get(situation) ?? 0) + cents);
  }
  return Object.values(SituacoesPagamento)
    .filter((situation) => sums.has(situation))
    .map((situation) => ({ situacaoPagamento: situation, vlTotal: reais(sums.get(situation)!) }));
}

/** One row for each service and each entry. */
function details(lines: Line[], day: string, ledger: Ledger, names: Names): DetalhamentoValor[] {
  // Lines that share record, service and agenda are added up in one row; a booking with two
  // services gets two. Orders have no rows here.
  const groups = groupBy(
    lines.filter(({ tipo }) => tipo !== 'pedido'),
    ({ id, service, agenda }) => [id, service, agenda].join(),
  );
  const rows = [...groups.values()].map((ofRecord) => {
    const [{ tipo, id, agenda, service, client }] = ofRecord;
    return {
      start: `${tipo} ${ledger.start(id)}`,
      row: {
        agenda: agenda ?? TOTAL,
        [tipo]: id,
        nmCliente: names.of('clientes', client) || ledger.guestName(id),
        nmAgenda: names.of('agenda', agenda),
        nmServico: names.of('servicos', service),
        ...figures(ofRecord, day),
      },
    };
  });
  // The start text begins with the kind, so rows are sorted by kind first and by time within it.
  return rows.sort((a, b) => (a.start < b.start ? -1 : 1)).map(({ row }) => row);
}

/** What came in and went out, by kind and by means. */
function cash(
  lines: Line[],
): Pick<TotalizadorDiario, 'totalizadoresTipos' | 'totalizadoresFormaPgto'> {
  const sum = (some: Line[]) => reais(somarCentavos(some.map(({ cents }) => cents)));
  const entries = (type: string) => sum(lines.filter(({ lancamento }) => lancamento === type));
  const records = (kind: Line['tipo']) => sum(lines.filter(({ tipo }) => tipo === kind));
  const means = [...new Set(lines.map(({ situation }) => situation))].sort();
  // Outgoing sums are negated to be shown as positive, while vlPagoTotal adds the signed cents:
  // 240 + 100 - 40 - 15 = 285.
  return {
    totalizadoresTipos: {
      vlPagoAgenda: records('agendamento'),
      vlPagoEntradas: entries(Entrada),
      vlPagoPacotes: entries(Pacote),
      vlPagoSaidas: -entries(Saida),
      vlPagoPagamentos: -entries(Pagamento),
      vlPagoPedidos: records('pedido'),
      vlPagoTotal: sum(lines),
    },
    totalizadoresFormaPgto: means.map((formaPagamento) => ({
      formaPagamento,
      valor: sum(lines.filter(({ situation }) => situation === formaPagamento)),
    })),
  };
}
