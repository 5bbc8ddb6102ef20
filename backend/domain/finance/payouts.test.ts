import { expect, test } from 'vitest';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import type { ExtratoPgtoAgendas } from '../../../src/app/finance/extrato-agendas.model';
import { askReport } from '../../testing/report';
import type { Documents } from '../../types';
import { paidBefore, routes } from './payouts';

const {
  agendaPodeVisualizarTodasAgendas: todas,
  financeiroExtratoPgtoAgendas: pays,
  financeiroExtratoPgtoAgendasRelatorio: reads,
  financeiroPodeVisualizarRelatoriosMensais: reports,
} = PermissoesProfissional;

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
const ask = (permissoes: PermissoesProfissional[]) =>
  askReport<ExtratoPgtoAgendas>(routes[0], { mes: '2026-05' }, records, {
    agendas: ['a'],
    permissoes,
  });

test.each([
  ['who pays agendas', [pays], 'Bia Leo'],
  ['who sees all agendas in the reports', [reads, todas, reports], 'Bia Leo'],
  ['a professional', [reads, todas], 'Bia'],
])('%s reads the statements of the right agendas', async (_, permissoes, expected) => {
  const { registros } = await ask(permissoes);
  expect(registros.map(({ nmAgenda }) => nmAgenda).join(' ')).toBe(expected);
});

test('without a permission there is no statement', async () => {
  await expect(ask([reports])).rejects.toThrow('permissão');
});

test('a visit can be paid out once its package is paid', async () => {
  const byPackage = { ...visit('a'), quitado: true, pacote: 'p' };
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
  const halfYear = payout(...Array.from({ length: 700 }, (_, i) => i));
  const db = { entries: () => [['old', halfYear]] } as unknown as Documents;
  expect(paidBefore('e', 'new', payout(699), db)).toBe(true);
  expect(paidBefore('e', 'new', payout(700), db)).toBe(false);
});
