/*
 * Checks the statement of what agendas earned and the rule that keeps payouts from paying twice.
 * The statement tests send small sets of records through the report route and look at names,
 * amounts and flags of the lines. The tests of spoilsPayouts hand it a change and a stub of the
 * database, so no server runs there. The last test joins a statement with real commits to a
 * started server, to see the trigger settle an advance.
 */
import { expect, onTestFinished, test } from 'vitest';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import type { ExtratoPgtoAgendas } from '../../../src/app/finance/extrato-agendas.model';
import { askReport } from '../../testing/report';
import { startTestServer } from '../../testing/server';
import type { Data, Documents } from '../../types';
import { routes, spoilsPayouts } from './payouts';

const {
  agendaPodeVisualizarTodasAgendas: todas,
  financeiroExtratoPgtoAgendas: pays,
  financeiroExtratoPgtoAgendasRelatorio: reads,
  financeiroPodeVisualizarRelatoriosMensais: reports,
} = PermissoesProfissional;

/**
 * Worth 10 reais and charged; at the 50 percent of the agendas below, the share is 5.
 */
const visit = (agenda: string) => ({
  data: '2026-05-04',
  agendas: [agenda],
  servicos: ['corte'],
  valores: { corte: 10 },
  valor: 10,
  cobrado: true,
});
const records = {
  'agenda/a': { nome: 'Bia', comissaoEstabelecimento: 50 },
  'agenda/b': { nome: 'Leo', comissaoEstabelecimento: 50 },
  'agendamentos/1': visit('a'),
  'agendamentos/2': visit('b'),
};
/**
 * The one who asks has agenda a, Bia's, as his own; only the permissions vary.
 */
const ask = (permissoes: PermissoesProfissional[]) =>
  askReport<ExtratoPgtoAgendas>(routes[0], { mes: '2026-05' }, records, {
    agendas: ['a'],
    permissoes,
  });

// In the last row the reports permission is missing, so seeing all agendas does not help and the
// list stays at the own one.
test.each([
  ['who pays agendas', [pays], 'Bia Leo'],
  ['who sees all agendas in the reports', [reads, todas, reports], 'Bia Leo'],
  ['a professional', [reads, todas], 'Bia'],
])('%s reads the statements of the right agendas', async (_, permissoes, expected) => {
  const { registros } = await ask(permissoes);
  expect(registros.map(({ nmAgenda }) => nmAgenda).join(' ')).toBe(expected);
});

test('without a permission there is no statement', async () => {
  // The reports permission widens the choice of agendas but does not open the statement itself.
  await expect(ask([reports])).rejects.toThrow('permissão');
});

test('a visit can be paid out once its package is paid', async () => {
  const byPackage = { ...visit('a'), quitado: true, pacote: 'p' };
  // The visit is settled in all three cases, so the package decides: 10 still pending blocks the
  // share of 5, 10 paid frees it, and a package worth 0 has nothing to wait for.
  for (const [valor, situacaoPagamento, expected] of [
    [10, 'Pendente', { vlBloqueado: 5, liberado: false }],
    [10, 'Pix', { vlLiberado: 5, liberado: true }],
    [0, 'Pendente', { vlLiberado: 5, liberado: true }],
  ]) {
    const { registros } = await askReport<ExtratoPgtoAgendas>(
      routes[0],
      { mes: '2026-05' },
      {
        'agenda/a': records['agenda/a'],
        'agendamentos/1': byPackage,
        'lancamentos/p': { tipo: 'Pacote', valor, situacaoPagamento },
      },
      { agendas: ['a'], permissoes: [pays] },
    );
    expect(registros).toMatchObject([expected]);
  }
});

test('of a payout for half a year, the last visit is known as paid, too', () => {
  const payout = (...visits: number[]) => ({
    tipo: 'Pagamento',
    pagamento: { servicos: Object.fromEntries(visits.map((id) => [`v${id}`, ['corte']])) },
  });
  // Names v0 to v699, so 699 is a repeat and 700 the first free number.
  const halfYear = payout(...Array.from({ length: 700 }, (_, i) => i));
  // Whatever is asked, the stub answers with the same stored payout; the filter by type plays no
  // part here.
  const db = { entries: () => [['old', halfYear]] } as unknown as Documents;
  const spoils = (after: Data) => spoilsPayouts('e', { path: '/new', before: null, after }, db);
  expect(spoils(payout(699))).toBe(true);
  expect(spoils(payout(700))).toBe(false);
});

test('a payout is worth something, and keeps the advances that it has deducted as they were', () => {
  const advance = { tipo: 'Pagamento Agenda', valor: 50, situacaoPagamento: 'Dinheiro' };
  const payout = { tipo: 'Pagamento Agenda', valor: 0, pagamento: { vales: ['deducted'] } };
  const db = { entries: () => [['payout', payout]] } as unknown as Documents;
  const spoils = (id: string, before: Data | null, after: Data | null) =>
    spoilsPayouts('e', { path: `/${id}`, before, after }, db);
  // Zero is accepted, as advances may use up the whole earning. The stored payout has the same id,
  // so it is not held against itself.
  expect(spoils('payout', null, payout)).toBe(false);
  // Names nothing, so the sign of the amount alone decides.
  expect(spoils('other', null, { ...payout, valor: -15, pagamento: null })).toBe(true);
  // Deleting the advance or changing its amount, agenda or situation would falsify the payout that
  // has deducted the 50; a new description leaves the sum alone.
  for (const [after, spoilt] of [
    [null, true],
    [{ ...advance, valor: 40 }, true],
    [{ ...advance, agendaDestino: 'leo' }, true],
    [{ ...advance, situacaoPagamento: 'Pendente' }, true],
    [{ ...advance, descricao: 'Vale' }, false],
  ] as const) {
    expect(spoils('deducted', advance, after)).toBe(spoilt);
    // No payout names this one, so even its deletion passes.
    expect(spoils('free', advance, after)).toBe(false);
  }
});

test('an advance is deducted whoever has entered it, and is paid from then on', async () => {
  const back = await startTestServer();
  // Registered before the first assertion, so the server stops even if one fails.
  onTestFinished(() => back.stop());
  const E = '/estabelecimentos/e';
  const advance = { tipo: 'Pagamento Agenda', agendaDestino: 'a', data: '2026-05-04', valor: 20 };
  const { registros } = await askReport<ExtratoPgtoAgendas>(
    routes[0],
    { mes: '2026-05' },
    { 'agenda/a': records['agenda/a'], 'lancamentos/vale': advance },
    { agendas: ['a'], permissoes: [pays] },
  );
  // The advance has no situation stored and still shows: 20 handed out are minus 20 to pay.
  expect(registros).toMatchObject([{ vale: 'vale', vlLiberado: -20, liberado: true }]);

  const dataSituacaoPagamento = new Date('2026-05-30T12:00:00Z');
  const payout = { tipo: 'Pagamento Agenda', valor: 0, pagamento: { vales: ['vale'] } };
  // The trigger reacts to the new payout and finds the advance pending. The date must come from
  // the payout, not from the moment the trigger runs.
  await back.db.commit([
    { set: `${E}/lancamentos/vale`, value: { ...advance, situacaoPagamento: 'Pendente' } },
    { set: `${E}/lancamentos/payout`, value: { ...payout, dataSituacaoPagamento } },
  ]);
  expect(back.db.get(`${E}/lancamentos/vale`)).toMatchObject({
    situacaoPagamento: 'Pago',
    dataSituacaoPagamento,
  });
});
