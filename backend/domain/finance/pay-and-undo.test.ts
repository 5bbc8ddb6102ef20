/*
 * Plays payments, undone payments and cancellations against a test server and checks that the sums
 * still owed add up. Payments are planned by the app's own rules in `planned` and committed
 * straight to the database, while undoing goes through the server function, so both sides must
 * agree on the records they leave. The tests share one server and one administrator token from
 * `beforeAll`. Each seed has its own establishment, and the later tests reuse the first three
 * under other clients or ids. Sums are compared in whole cents, exactly or within a few cents
 * where shares are rounded.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Regiao } from '../../../src/app/core/format/dates';
import { centavos, dividirIgual, reais, somarCentavos } from '../../../src/app/core/format/money';
import type { SituacaoFinanceiraCliente } from '../../../src/app/finance/consultas-financeiras.model';
import type { Lancamento } from '../../../src/app/finance/lancamento.model';
import type { DadosPagamento, ModoPagamento } from '../../../src/app/finance/plano-pagamento.model';
import { planejarPagamento } from '../../../src/app/finance/plano-pagamento.rules';
import { registroFinanceiro } from '../../../src/app/finance/registro-financeiro.rules';
import type { Agendamento } from '../../../src/app/scheduling/agendamento.model';
import { startTestServer, type TestServer } from '../../testing/server';
import type { Data, Write } from '../../types';
import { withAccounts } from './books';

const SEEDS = Array.from({ length: 12 }, (_, i) => i + 1);
const STEPS = 14;
/**
 * A fixed clock: the region handed to the payment rules reports this moment, so no result depends
 * on the day the tests run.
 */
const NOW = new Date('2026-03-12T12:00:00Z');
const REGION: Regiao = {
  TIMEZONE: 'America/Sao_Paulo',
  LOCALE: null,
  obterHorarioAtual: () => NOW,
};

let back: TestServer;
let token: string;
beforeAll(async () => {
  back = await startTestServer();
  // One person administers e1 to e12, so the same token can undo payments in whichever
  // establishment a test uses.
  const roles = Object.fromEntries(SEEDS.map((seed) => [`e${seed}`, { administrador: true }]));
  token = (await back.person(roles)).token;
});
afterAll(() => back.stop());

test.each(SEEDS)(
  'whatever is paid, taken back and cancelled, in whatever way: the rest is owed, no more and no less: %i',
  async (seed) => {
    let state = seed * 977;
    // A linear congruential generator in place of Math.random, so a failing seed can be run again
    // with the same draws in the same order. `>>> 0` keeps the state an unsigned 32-bit integer,
    // so the quotient stays below 1 and the result lies between 0 and below - 1. Seed 1 starts at
    // 977; its next state, 2640145148, is about 0.61 of the range, so dice(2) would give 1.
    const dice = (below: number): number => {
      state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
      return Math.floor((state / 2 ** 32) * below);
    };
    const pick = <T>(list: readonly T[]): T => list[dice(list.length)];
    const { db } = back;
    const e = `e${seed}`;
    const path = `/estabelecimentos/${e}`;
    // A function rather than a constant, so that each record draws its own price, from 1000 to
    // 9999 cents.
    const common = () => ({ situacaoPagamento: 'Pendente', valor: reais(1000 + dice(9000)) });
    const day = '2026-03-02';
    const start = { usuario: 'rui', data: day, inicio: '10:00', situacao: 'Realizado' };
    const sale = { tipo: 'Entrada', cliente: 'rui', data: day, dataLancamento: NOW };
    await db.commit([
      { set: path, value: { id: e } },
      ...['v1', 'v2', 'v3', 'v4'].map((id): Write => ({
        set: `${path}/agendamentos/${id}`,
        value: { id, ...start, ...common() },
      })),
      ...['s1', 's2'].map((id): Write => ({
        set: `${path}/lancamentos/${id}`,
        value: { id, ...sale, ...common() },
      })),
    ]);
    const visits = () => db.list<Agendamento>(`${path}/agendamentos`);
    const entries = () => db.list<Lancamento>(`${path}/lancamentos`);
    const open = ({ situacaoPagamento }: { situacaoPagamento?: string | null }) =>
      situacaoPagamento === 'Pendente';
    // What a client could be asked to pay now. A visit counts only while it is 'Realizado', so
    // cancelling one takes it out of this list even if it is still 'Pendente'.
    const pending = () => [
      ...visits()
        .filter((one) => open(one) && one.situacao === 'Realizado')
        .map((registro) => registroFinanceiro({ tipo: 'agendamento', registro })),
      ...entries()
        .filter(open)
        .map((registro) => registroFinanceiro({ tipo: 'lancamento', registro })),
    ];

    async function pay(step: number): Promise<void> {
      // Each open record is taken with an even chance. None may be left, and then there is nothing
      // to pay and the step does nothing.
      const registros = pending().filter(() => dice(2));
      const total = somarCentavos(registros.map(({ valor }) => centavos(valor)));
      if (!total) return;
      const tipo = pick<ModoPagamento>(['total', 'parcial', 'parcelado', 'cartao']);
      // A partial payment is between 1 cent and the whole total, so it can also happen to leave no
      // rest.
      const paid = tipo === 'parcial' ? 1 + dice(total) : total;
      // Payments are dated by their step: step 0 falls 14 minutes before NOW and step 13 one
      // minute before, so later payments carry later dates.
      await db.commit(
        planned(
          e,
          {
            id: `p${step}`,
            usuario: 'rui',
            registros,
            tipo,
            dataSituacaoPagamento: new Date(NOW.getTime() - 60_000 * (STEPS - step)),
            valorPago: reais(paid),
            valorRestante: reais(total - paid),
            parcelas: dividirIgual(paid, 1 + dice(3)).map((part) => ({
              data: '2026-03-10',
              valor: reais(part),
            })),
          },
          !!dice(2),
        ),
      );
    }

    async function undo(): Promise<void> {
      // The `tipo` set here overwrites the entry's own, such as 'Entrada', because the server
      // function wants the kind of record instead. Cancelled visits are not filtered out, so their
      // payments can be undone too.
      const paid = [
        ...visits().map((one) => ({ ...one, tipo: 'agendamento' })),
        ...entries().map((one) => ({ ...one, tipo: 'lancamento' })),
      ].filter((one) => !open(one));
      if (!paid.length) return;
      const { id, tipo } = pick(paid);
      const { status } = await back.call('desfazerPagamento', { e, tipo, id }, token);
      expect(status).toBe(200);
    }

    async function cancelOrResume(): Promise<void> {
      const { id, situacao } = pick(visits());
      const other = situacao === 'Realizado' ? 'Cancelado' : 'Realizado';
      // Only the visit itself is written. Instalments and other entries that hang on it have to be
      // adjusted in consequence of this commit, which is what the checks after each step rely on.
      await db.commit([{ update: `${path}/agendamentos/${id}`, value: { situacao: other } }]);
    }

    for (let step = 0; step < STEPS; step++) {
      // `pay` stands twice, so half of the steps on average are payments and there is something to
      // undo.
      await [pay, pay, undo, cancelOrResume][dice(4)](step);

      const offered = somarCentavos(pending().map(({ valor }) => centavos(valor)));
      // The client's own page must list exactly what `pending` offers, with no tolerance for
      // rounding.
      const answer = await fetch(`${back.url}/api/financeiro/cliente/${e}/rui/${token}`);
      const { itensEmAberto } = (await answer.json()) as SituacaoFinanceiraCliente;
      expect(somarCentavos(itensEmAberto.map(({ valor }) => centavos(valor)))).toBe(offered);

      const held = visits().filter(({ situacao }) => situacao === 'Realizado');
      // Only the original sales and the visits that took place are traced. Entries made by
      // payments are left out, since they stand for the same money and would count it twice.
      const records = [...held, ...entries().filter(({ id }) => ['s1', 's2'].includes(id))];
      await withAccounts(e, db, (accounts) => {
        const due = records.flatMap(({ id }) => accounts.partsOf(id).filter(({ paid }) => !paid));
        const cents = somarCentavos(due.map((part) => part.cents));
        // Up to 6 cents may differ, because a debt split among several records over several
        // payments is rounded at each share.
        expect(Math.abs(offered - cents), `step ${step}`).toBeLessThan(7);
        for (const { id, valor, quitado } of records) {
          const parts = accounts.partsOf(id);
          const worth = somarCentavos(parts.map(({ cents }) => cents));
          // Shares are rounded one by one.
          expect(Math.abs(worth - centavos(valor)), `${id}, step ${step}`).toBeLessThan(7);
          // An unpaid part of 0 cents is no debt, so a record with only such parts must still be
          // `quitado`.
          const owed = parts.some(({ paid, cents }) => !paid && cents);
          expect(quitado, `${id}, step ${step}`).toBe(!owed);
        }
      });
    }
  },
);

// Entry i names each of the i entries before it, so the number of chains doubles with each entry.
// A walk that followed each chain anew would not end in time; the limit at the end catches that.
test('payments that name each other in thousands of ways keep nobody waiting', async () => {
  const { db } = back;
  const path = '/estabelecimentos/e1/lancamentos';
  const ids = Array.from({ length: 40 }, (_, i) => `tangled${i}`);
  const begun = performance.now();
  await db.commit(
    ids.map((id, i): Write => {
      const paid = ids.slice(0, i);
      const rest = { tipo: 'Entrada', valor: 10, valorPago: 1, valorPendente: 9 };
      const payment = { situacaoPagamento: 'Pix', dataSituacaoPagamento: NOW };
      const value = { id, ...rest, ...payment, dataLancamento: NOW, lancamentos: paid };
      return {
        set: `${path}/${id}`,
        value: { ...value, valores: Object.fromEntries(paid.map((one) => [one, 1])) },
      };
    }),
  );
  const cents = await withAccounts('e1', db, (accounts) =>
    somarCentavos(ids.flatMap((id) => accounts.partsOf(id).map((part) => part.cents))),
  );
  // Each entry is worth 10 but had 1 paid, and its other 9 are pending. Together the 40 must come
  // to 4000 cents, not 40000.
  expect(cents).toBe(ids.length * 100);
  expect(performance.now() - begun).toBeLessThan(5_000);
});

test('a visit that was paid by instalments of instalments is owed again to the cent', async () => {
  const { db } = back;
  const path = '/estabelecimentos/e2';
  const visit = { usuario: 'ana', data: '2026-03-02', inicio: '10:00', situacao: 'Realizado' };
  await db.commit(
    ['a', 'b', 'c'].map((id) => ({
      set: `${path}/agendamentos/${id}`,
      value: { id, ...visit, valor: 1000, situacaoPagamento: 'Pendente' },
    })),
  );
  // Filtering by client keeps out what the random runs left in this establishment for 'rui'.
  const pending = () =>
    [
      ...db
        .list<Agendamento>(`${path}/agendamentos`, ['usuario', '==', 'ana'])
        .map((registro) => registroFinanceiro({ tipo: 'agendamento', registro })),
      ...db
        .list<Lancamento>(`${path}/lancamentos`, ['cliente', '==', 'ana'])
        .map((registro) => registroFinanceiro({ tipo: 'lancamento', registro })),
    ].filter(({ registro }) => (registro as Lancamento).situacaoPagamento === 'Pendente');
  // Each round pays what the round before left open: x pays the three visits, y the instalments of
  // x, z those of y. `pending()` must therefore be read after the previous commit. Each time
  // 300000 cents are split into 12 parts of 25000.
  for (const id of ['x', 'y', 'z']) {
    const parcelas = dividirIgual(300_000, 12).map((valor) => ({
      data: '2026-04-10',
      valor: reais(valor),
    }));
    await db.commit(
      planned('e2', {
        id,
        usuario: 'ana',
        registros: pending(),
        tipo: 'parcelado',
        valorPago: 3000,
        parcelas,
      }),
    );
  }
  await back.call('desfazerPagamento', { e: 'e2', tipo: 'agendamento', id: 'a' }, token);
  // The total must be unchanged, whether a part of it is owed by visit a itself or by instalments
  // that remain.
  expect(somarCentavos(pending().map(({ valor }) => centavos(valor)))).toBe(300_000);
});

test('of instalments of instalments a cancelled visit takes its price, but for a cent', async () => {
  const { db } = back;
  const path = '/estabelecimentos/e3';
  const visit = { usuario: 'lia', data: '2026-03-02', inicio: '10:00', situacao: 'Realizado' };
  // The prices add up to 100.00 but do not divide evenly over 7 instalments, so shares have to be
  // rounded twice.
  const prices = { first: 26.45, second: 33.37, third: 40.18 };
  await db.commit(
    Object.entries(prices).map(([id, valor]) => ({
      set: `${path}/agendamentos/${id}`,
      value: { id, ...visit, valor, situacaoPagamento: 'Pendente' },
    })),
  );
  const visits = db
    .list<Agendamento>(`${path}/agendamentos`, ['usuario', '==', 'lia'])
    .map((registro) => registroFinanceiro({ tipo: 'agendamento', registro }));
  const pending = () =>
    db
      .list<Lancamento>(`${path}/lancamentos`, ['cliente', '==', 'lia'])
      .filter(({ situacaoPagamento }) => situacaoPagamento === 'Pendente')
      .map((registro) => registroFinanceiro({ tipo: 'lancamento', registro }));
  // The records are given as functions because y can only find its own after x has been committed.
  for (const [id, registros] of [
    ['x', () => visits],
    ['y', pending],
  ] as const) {
    const parcelas = dividirIgual(10_000, 7).map((valor) => ({
      data: '2026-04-10',
      valor: reais(valor),
    }));
    const dados = { id, usuario: 'lia', tipo: 'parcelado', valorPago: 100, parcelas } as const;
    await db.commit(planned('e3', { ...dados, parcelas: [...parcelas], registros: registros() }));
  }
  await db.commit([{ update: `${path}/agendamentos/first`, value: { situacao: 'Cancelado' } }]);
  const owed = () => somarCentavos(pending().map(({ valor }) => centavos(valor)));
  // Without the first visit 10000 - 2645 = 7355 cents are left, give or take one. Resuming it must
  // bring the 10000 back.
  expect(Math.abs(owed() - 7355)).toBeLessThan(2);
  await db.commit([{ update: `${path}/agendamentos/first`, value: { situacao: 'Realizado' } }]);
  expect(Math.abs(owed() - 10_000)).toBeLessThan(2);
});

/** What the app writes for a payment, when nobody else has changed the records. */
function planned(
  e: string,
  dados: Omit<DadosPagamento, 'situacaoPagamento' | 'dataSituacaoPagamento'> &
    Partial<DadosPagamento>,
  recibo = false,
): Write[] {
  // The defaults come first, so a caller can give its own date, as the random runs do. The records
  // as they were read are passed as the current ones too.
  const plan = planejarPagamento(
    { situacaoPagamento: 'Pix', dataSituacaoPagamento: NOW, ...dados },
    dados.registros.map(({ registro }) => registro as Agendamento | Lancamento),
    {
      estabelecimento: e,
      regiao: REGION,
      recibo,
      imprimirRecibo: false,
      historicoSituacoes: false,
      autoria: {},
    },
  );
  // A string in place of a plan is the reason why the payment was refused; throwing makes it fail
  // the test.
  if (typeof plan === 'string') throw new Error(plan);
  return plan.flatMap((write): Write[] => {
    // Deletions and writes without a path are left out; the rest become a `set` for 'setar' and an
    // `update` otherwise.
    if (write.operacao === 'excluir' || !write.caminho) return [];
    const value = write.valor as Data;
    const { operacao, caminho } = write;
    return [operacao === 'setar' ? { set: caminho, value } : { update: caminho, value }];
  });
}
