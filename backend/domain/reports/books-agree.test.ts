/*
 * Fills a test server with a generated month of business and checks that separate reports come to
 * the same sums. The checks go by the day of the service, by the day of the money, through the
 * cash book, by what agendas earn and by what clients owe. For the money, a recount straight from
 * the stored records serves as a measure that uses none of the reports. Server and token are
 * shared, while each seed writes to an establishment of its own.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { arredondarReais, restoReais, somarReais } from '../../../src/app/core/format/money';
import type { SituacaoFinanceiraCliente } from '../../../src/app/finance/consultas-financeiras.model';
import type { ExtratoPgtoAgendas } from '../../../src/app/finance/extrato-agendas.model';
import type {
  LinhaRelatorioLancamentos,
  RelatorioFinanceiro,
  VisaoFinanceira,
} from '../../../src/app/reports/relatorios.model';
import type { LinhaRelatorioAgendamentos } from '../../../src/app/scheduling/relatorio-agendamentos.model';
import type { TotalizadorDiario } from '../../../src/app/reports/totalizador-diario.model';
import { AGENDAS, business, CLIENTS, DAYS, MONTH } from '../../testing/business';
import { startTestServer, type TestServer } from '../../testing/server';
import type { Data } from '../../types';
import { clockOf } from '../clock';

const SEEDS = [1, 2, 3];

let back: TestServer;
let token: string;
beforeAll(async () => {
  back = await startTestServer();
  // One person is administrator of e1, e2 and e3, so a single token opens the reports of each
  // seed.
  const everywhere = Object.fromEntries(SEEDS.map((seed) => [`e${seed}`, { administrador: true }]));
  token = (await back.person(everywhere)).token;
});
afterAll(() => back.stop());

test.each(SEEDS)('a month of business, the books agree to the cent: %i', async (seed) => {
  const e = `e${seed}`;
  await business(back, token, e, seed);

  // Without a body init stays undefined and fetch sends a GET; with one it is a POST. The status
  // is checked before the answer is read, so a refused question fails here and not in a later sum.
  const ask = async <T>(path: string, body?: Data): Promise<T> => {
    const init = body && { method: 'POST', body: JSON.stringify(body) };
    const answer = await fetch(`${back.url}/api/${path}/${token}`, init);
    expect(answer.status).toBe(200);
    return answer.json();
  };
  const month = { agenda: true, filtros: ['mensal'], mes: MONTH };
  const days = await Promise.all(
    DAYS.map((day) => ask<TotalizadorDiario>(`financeiro/diario/${e}/${day}`)),
  );
  // The figure may give several amounts for a day, which are all added up. Missing ones are
  // allowed, as not each day has each kind of business.
  const sumDays = (figure: (day: TotalizadorDiario) => (number | null | undefined)[]) =>
    somarReais(days.flatMap(figure));
  const overview = (agrupamento: string) =>
    ask<VisaoFinanceira>(`financeiro/mensal/visao-financeira/${e}`, { ...month, agrupamento });
  // The lists of totals that are read this way end with the row for the whole.
  const last = <T>(list: T[] | null | undefined) => list?.at(-1);

  // By the day of the service
  const { registros } = await ask<{ registros: LinhaRelatorioAgendamentos[] }>(
    `agendamentos/mensal/${e}`,
    month,
  );
  // The report also lists visits that are not charged; they count as 0 here.
  const worth = somarReais(registros.map(({ cobrado, valor }) => (cobrado ? valor : 0)));
  const bySale = await overview('lancamento');
  // Without this floor the equalities below would also hold for a month in which nothing was sold.
  expect(worth).toBeGreaterThan(1000);
  // What packages cover is kept apart from the other sales, so the two figures must be added to
  // reach the worth of the visits.
  expect(
    sumDays(({ agendas }) => [
      agendas['total'].Agendamentos?.vlTotal,
      agendas['total'].Agendamentos?.vlPacote,
    ]),
  ).toBe(worth);
  expect(
    somarReais([
      last(bySale.categorias?.agendamentos)?.vlTotal,
      last(bySale.categorias?.agendamentosPacotes)?.vlTotal,
    ]),
  ).toBe(worth);

  // By the day of the money
  const received = recount(e);
  expect(received).not.toBe(0);
  expect(sumDays(({ totalizadoresTipos }) => [totalizadoresTipos?.vlPagoTotal])).toBe(received);
  // The cash of the agendas does not include the orders; with them it must come to the same money.
  expect(
    sumDays(({ agendas, totalizadoresTipos }) => [
      agendas['total'].Resultado?.vlCaixa,
      totalizadoresTipos?.vlPagoPedidos,
    ]),
  ).toBe(received);
  const cash = await ask<RelatorioFinanceiro>(`financeiro/mensal/caixa/${e}`, month);
  expect(last(cash.totais)?.vlPago).toBe(received);
  expect(somarReais(cash.semanas!.flatMap(({ dias }) => dias.map(({ vlPago }) => vlPago)))).toBe(
    received,
  );
  expect(last((await overview('caixa')).totalizadores)?.vlPago).toBe(received);

  // The cash book
  const entries = await ask<LinhaRelatorioLancamentos[]>(
    `financeiro/mensal/lancamentos/${e}`,
    month,
  );
  const book = await ask<{ mes: string; vlTotal: number }[]>(`financeiro/entradas-saidas/${e}`);
  // Amounts come without a sign, and the kind decides: an 'Entrada' of 100 and a 'Saída' of 30
  // leave 70.
  const signed = entries.map(({ tipo, valor }) =>
    tipo === 'Entrada' || tipo === 'Pacote' ? valor : -valor,
  );
  // A month that is not in the book gives undefined, which equals no sum.
  expect(somarReais(signed)).toBe(book.find(({ mes }) => mes === MONTH)?.vlTotal);

  // What agendas earn
  for (const agenda of AGENDAS) {
    const statement = await ask<ExtratoPgtoAgendas>(`financeiro/extrato/agendas/${e}`, {
      ...month,
      agenda,
    });
    const lines = statement.registros.filter(({ tipo }) => tipo === 'Horário');
    // The statement may hold visits that the monthly report does not count as charged, so both
    // sides are brought to the same visits by their ids.
    const charged = new Set(registros.filter(({ cobrado }) => cobrado).map(({ id }) => id));
    expect(
      somarReais(
        lines
          .filter(({ agendamento }) => charged.has(agendamento!))
          .map(({ vlBloqueado, vlLiberado }) => vlBloqueado ?? vlLiberado),
      ),
    ).toBe(
      sumDays(({ agendas }) => [
        agendas[agenda].Agendamentos?.vlTotalAgenda,
        agendas[agenda].Agendamentos?.vlPacoteAgenda,
      ]),
    );
  }

  // What clients owe
  const accounts = await Promise.all(
    CLIENTS.map((client) => ask<SituacaoFinanceiraCliente>(`financeiro/cliente/${e}/${client}`)),
  );
  const owed = somarReais(
    accounts.flatMap(({ itensEmAberto }) => itensEmAberto.map(({ valor }) => valor)),
  );
  // Debts are not bound to one month, so this question covers two whole years.
  const all = {
    ...month,
    filtros: ['periodo'],
    periodo: { inicio: '2026-01-01', termino: '2027-12-31' },
  };
  const byClient = await ask<RelatorioFinanceiro>(`financeiro/mensal/cliente/${e}`, all);
  // Guests and sales without a client have rows too, but no account to compare with.
  const known = byClient.clientes!.filter(({ nmCliente }) => CLIENTS.includes(nmCliente));
  const open = known.map(({ vlTotal, vlPago }) => restoReais(vlTotal, vlPago));
  // Instalments still to come are open in the report but not in the client's account, so they are
  // added to what is owed. The sum is rounded because adding decimals can leave a tiny remainder.
  expect(somarReais(open)).toBe(arredondarReais(owed + toCome(e)));
});

/** The same month from the stored records alone: what each says that was taken. */
function recount(e: string): number {
  const path = `/estabelecimentos/${e}`;
  // Moves the moment back three hours before its month is read: 01:00 UTC on the first of June is
  // still 22:00 on 31 May. Values that are no Date never match.
  const inMonth = (date: unknown) =>
    date instanceof Date &&
    new Date(date.getTime() - 3 * 3_600_000).toISOString().startsWith(MONTH);
  const taken = ({ situacaoPagamento, dataSituacaoPagamento }: Data) =>
    situacaoPagamento !== 'Pendente' && inMonth(dataSituacaoPagamento);
  const entries = back.db.list(`${path}/lancamentos`);
  // The keys of valores are ids of bookings that were settled through an entry. Their money is
  // counted with that entry, so counting the booking as well would double it.
  const named = new Set(entries.flatMap(({ valores }) => Object.keys(valores ?? {})));
  const bookings = back.db
    .list(`${path}/agendamentos`)
    .filter((one) => taken(one) && !one['pacote'] && !named.has(one['id'] as string));
  const payments = back.db
    .list(`${path}/restaurante/pedidos/pagamentos`)
    .filter(({ data }) => inMonth(data));
  const out = ['Saída', 'Pagamento Agenda'];
  return somarReais([
    ...bookings.map(({ valor }) => valor as number),
    ...payments.map(({ valor }) => valor as number),
    ...entries.filter(taken).map(({ tipo, valorPago, valor }) => {
      // What was really paid goes before the agreed amount, even if it is 0. The kinds in out
      // leave the till and are subtracted.
      const own = (valorPago ?? valor) as number;
      return out.includes(tipo as string) ? -own : own;
    }),
  ]);
}

/** Instalments of cards: paid for the client, still to come for the house. */
function toCome(e: string): number {
  // Money dated today counts as arrived; only later days are still to come.
  const { read, today } = clockOf(back.db.get(`/estabelecimentos/${e}`));
  return somarReais(
    back.db
      .list(`/estabelecimentos/${e}/lancamentos`, ['situacaoPagamento', '!=', 'Pendente'])
      .filter(({ dataSituacaoPagamento }) => read(dataSituacaoPagamento) > today)
      .map(({ valor }) => valor as number),
  );
}
