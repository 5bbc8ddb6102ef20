import { centavos, reais, somarCentavos } from '../../../src/app/core/format/money';
import type { SituacaoFinanceiraCliente } from '../../../src/app/finance/consultas-financeiras.model';
import type { ExtratoPgtoAgendas } from '../../../src/app/finance/extrato-agendas.model';
import { pendente } from '../../../src/app/finance/quem-deve.rules';
import { valorSemCashback } from '../../../src/app/scheduling/valores-agendamento.rules';
import { withAccounts } from '../../domain/finance/books';
import { CLIENTS, type House } from './house';

/** Shares are rounded one by one: so many cents may be between a record and the entries that pay it. */
export const ROUNDED = 6;

export const PERIOD = {
  agenda: true,
  filtros: ['periodo'],
  periodo: { inicio: '2020-01-01', termino: '2035-12-31' },
};

/** All in cents. */
export interface Books {
  /** What came for anything. */
  received: number;
  /** By visit or sale, of what it costs: what nobody pays. Below 0 when more came. */
  waived: Map<string, number>;
  /** What is wrong by itself. */
  faults: string[];
}

interface Row {
  valor?: number | null;
  vlPago?: number | null;
  vlTotal?: number | null;
}
/** As much of the reports as is held against each other here. */
interface Report {
  totais?: Row[];
  totalizadores?: Row[];
  registros?: (Row & { id: string; cobrado?: boolean })[];
}
interface DayReport {
  totalizadoresTipos?: { vlPagoTotal?: number };
  totalizadoresFormaPgto?: Row[];
  agendas: Record<string, Record<string, Record<string, number> | undefined> | undefined>;
}

const sum = (rows: readonly Row[], field: keyof Row = 'valor'): number =>
  somarCentavos(rows.map((row) => centavos(row[field])));

/** Reads every figure that the staff sees, and holds them against each other. */
export async function readBooks(house: House): Promise<Books> {
  const { e } = house;
  const faults: string[] = [];
  const compare = (what: string, a: number, b: number, tolerance = 0) => {
    if (Math.abs(a - b) > tolerance) faults.push(`${what}: ${reais(a)} / ${reais(b)}`);
  };
  const monthly = (path: string, agrupamento?: string) =>
    house.ask<Report>(`${path}/${e}`, { ...PERIOD, agrupamento });
  const [days, cash, overview, bookings, statement, book, ledger] = await Promise.all([
    Promise.all(
      [0, 1, 2, 3, 4].map((ago) =>
        house.ask<DayReport>(`financeiro/diario/${e}/${house.day(ago)}`),
      ),
    ),
    monthly('financeiro/mensal/caixa', 'caixa'),
    monthly('financeiro/mensal/visao-financeira', 'caixa'),
    monthly('agendamentos/mensal'),
    house.ask<ExtratoPgtoAgendas>(`financeiro/extrato/agendas/${e}`, PERIOD),
    house.ask<Row[]>(`financeiro/entradas-saidas/${e}`),
    house.ask<(Row & { tipo: string })[]>(`financeiro/mensal/lancamentos/${e}`, PERIOD),
  ]);
  const ofDays = (pick: (day: DayReport) => (number | undefined)[]) =>
    somarCentavos(days.flatMap(pick).map(centavos));

  const received = centavos(cash.totais?.at(-1)?.vlPago);
  compare(
    'cash report / daily panels',
    received,
    ofDays((day) => [day.totalizadoresTipos?.vlPagoTotal]),
  );
  compare(
    'cash report / results',
    received,
    ofDays((day) => [day.agendas['total']?.['Resultado']?.['vlCaixa']]),
  );
  compare('cash report / overview', received, centavos(overview.totalizadores?.at(-1)?.vlPago));
  compare(
    'bookings report / daily panels',
    sum((bookings.registros ?? []).filter(({ cobrado }) => cobrado)),
    ofDays((day) => {
      const visits = day.agendas['total']?.['Agendamentos'];
      return [visits?.['vlTotal'], visits?.['vlPacote']];
    }),
  );
  const payouts = house.entries().filter(({ pagamento }) => pagamento);
  compare('paid lines / payouts', centavos(statement.totais?.vlPago), sum(payouts));
  const signed = ledger.map((row) => ({
    valor: ['Saída', 'Pagamento Agenda'].includes(row.tipo) ? -(row.valor ?? 0) : row.valor,
  }));
  compare('ledger list / entries report', sum(book, 'vlTotal'), sum(signed));

  for (const client of CLIENTS) {
    const { itensEmAberto } = await house.ask<SituacaoFinanceiraCliente>(
      `financeiro/cliente/${e}/${client}`,
    );
    compare(`account / payment dialog of ${client}`, sum(itensEmAberto), sum(house.owed(client)));
  }
  const onTab = CLIENTS.flatMap((client) => house.owed(client)).filter(
    (one) => one.tipo === 'agendamento' && one.registro.comanda,
  );
  const tab = house.db.get<{ valorPendente?: number }>(`${house.path}/comandas/mesa`);
  compare('tab / its visits', centavos(tab?.valorPendente), sum(onTab));

  const waived = new Map<string, number>();
  const total = await withAccounts(e, house.db, (accounts) => {
    const partsOf = (id: string) => accounts.partsOf(id).filter(({ byPackage }) => !byPackage);
    const add = (id: string, due: number) => {
      const parts = partsOf(id);
      if (parts.some(({ cents }) => cents < 0)) faults.push(`${id} is worth less than 0`);
      waived.set(id, due - somarCentavos(parts.map(({ cents }) => cents)));
    };
    for (const one of house.visits()) {
      if (one.pacote || !one.cobrado) continue;
      const due = centavos(valorSemCashback(one));
      add(one.id, due);
      const open = partsOf(one.id).filter(({ paid }) => !paid);
      const owed = open.some(({ cents }) => cents);
      // Of a cent that several instalments are to pay, each may bring less than half.
      const lessThanCents =
        open.length > 0 && house.payers(one.id).some(({ valores }) => valores![one.id]);
      if (due && one.quitado && owed) faults.push(`${one.id} settled, and owed`);
      if (due && !one.quitado && !owed && !lessThanCents) {
        faults.push(`${one.id} neither settled nor owed`);
      }
    }
    const free = new Set(
      house
        .visits()
        .filter((one) => one.pacote || !one.cobrado)
        .map(({ id }) => id),
    );
    for (const one of house.entries()) {
      if (pendente(one) && Object.keys(one.valores ?? {}).some((id) => free.has(id))) {
        faults.push(`${one.id} is owed for a visit that is cancelled, or paid by its package`);
      }
      if ([one.valor, one.valorPago, one.valorPendente].some((amount) => (amount ?? 0) < 0)) {
        faults.push(`${one.id} has a negative amount`);
      }
      if (!Object.keys(one.valores ?? {}).length && one.tipo !== 'Pagamento Agenda') {
        add(one.id, centavos(one.valor));
      }
    }
    const income = [...accounts.bookings.keys(), ...accounts.entries.keys()].filter(
      (id) => accounts.entries.get(id)?.tipo !== 'Pagamento Agenda',
    );
    const paid = income.flatMap(partsOf).filter((part) => part.paid);
    return somarCentavos(paid.map(({ cents }) => cents));
  });
  return { received: total, waived, faults };
}

/** What a step says that it did, in cents. */
export interface Done {
  told: string;
  /** What came or went; null when only the records can tell. */
  got?: number | null;
  /** What nobody owes any more, of all records together; null when the person was told that there is a difference. */
  waived?: number | null;
}

/**
 * Owed, received and knowingly waived are what was charged: what a step waives is known, and nothing else changes what a
 * record lacks.
 */
export function faultsOf(done: Done, before: Books, after: Books, house: House): string[] {
  const { got = 0, waived = 0 } = done;
  const faults = [...after.faults];
  const moved = after.received - before.received;
  if (got !== null && Math.abs(moved - got) > ROUNDED) {
    faults.push(`received: ${reais(moved)} / should be ${reais(got)}`);
  }
  let sum = 0;
  for (const [id, cents] of after.waived) {
    const stored =
      house.db.get<{ situacaoPagamento?: string }>(house.visit(id)) ??
      house.db.get(house.entry(id))!;
    // What is owed as a whole lacks nothing.
    const known = pendente(stored) ? 0 : (before.waived.get(id) ?? 0);
    const interestEnds = !waived && known < 0 && known < cents && cents <= ROUNDED;
    if (Number.isNaN(known) || interestEnds) continue;
    if (Math.abs(cents - known) <= ROUNDED) {
      after.waived.set(id, known);
      continue;
    }
    sum += cents - known;
    if (waived === 0)
      faults.push(`owed or received: ${id} lacks ${reais(cents)}, not ${reais(known)}`);
  }
  // Visits that are called off keep what they lacked, unless that has changed unseen.
  for (const [id, cents] of before.waived) {
    if (!after.waived.has(id)) after.waived.set(id, waived === null ? NaN : cents);
  }
  if (waived && Math.abs(sum - waived) > 3 * ROUNDED) {
    faults.push(`waived: ${reais(sum)} / should be ${reais(waived)}`);
  }
  return faults;
}
