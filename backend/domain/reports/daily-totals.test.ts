/*
 * Checks the daily report from end to end: one set of records is committed to a test server, and
 * each test asks the route over HTTP with the token of a different person. The records are written
 * once and shared by the tests, so the expected sums hang on the whole list, and adding a visit
 * changes the figures below. The second test also writes a member record of its own and asks
 * before and after the permission is granted.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import type { TotalizadorDiario } from '../../../src/app/reports/totalizador-diario.model';
import { startTestServer, type TestServer } from '../../testing/server';
import type { Data, Write } from '../../types';

const E = '/estabelecimentos/e';
const DAY = '2026-03-10';
/**
 * Noon in São Paulo, three hours behind UTC, so it falls on DAY by both clocks.
 */
const NOON = new Date(`${DAY}T15:00:00Z`);
let back: TestServer;

/**
 * A visit that took place and is unpaid, unless told otherwise: value is spread last and replaces
 * any of the defaults.
 */
const visit = (id: string, value: Data): Write => ({
  set: `${E}/agendamentos/${id}`,
  value: {
    data: DAY,
    inicio: '09:00',
    usuario: 'cli',
    situacao: 'Realizado',
    agendas: ['bia'],
    servicos: ['corte'],
    situacaoPagamento: 'Pendente',
    ...value,
  },
});
const entry = (id: string, value: Data): Write => ({
  set: `${E}/lancamentos/${id}`,
  value: {
    tipo: 'Entrada',
    data: DAY,
    dataLancamento: NOON,
    situacaoPagamento: 'Pix',
    dataSituacaoPagamento: NOON,
    ...value,
  },
});

// 'yesterday' was served the day before but paid on DAY, so it counts as cash and not in the day's
// total. 'cancelled' has a price that would stand out in any sum that took it in.
beforeAll(async () => {
  back = await startTestServer();
  const paid = { situacaoPagamento: 'Pix', dataSituacaoPagamento: NOON };
  await back.db.commit([
    { set: E, value: { fusoHorario: 'America/Sao_Paulo' } },
    { set: `${E}/agenda/bia`, value: { nome: 'Bia', ativa: true, comissaoEstabelecimento: 40 } },
    { set: `${E}/agenda/leo`, value: { nome: 'Leo', ativa: true } },
    { set: `${E}/servicos/corte`, value: { nome: 'Corte' } },
    { set: `${E}/clientes/cli`, value: { nome: 'Rui' } },
    visit('paid', { valor: 100, ...paid }),
    // In the evening there it is the next day already by the universal clock.
    visit('late', {
      valor: 50,
      inicio: '23:30',
      ...paid,
      dataSituacaoPagamento: new Date('2026-03-11T02:45:00Z'),
    }),
    visit('owed', { valor: 30 }),
    visit('package', { valor: 25, pacote: 'pack' }),
    visit('leo', { valor: 70, agendas: ['leo'], ...paid }),
    visit('cancelled', { valor: 999, situacao: 'Cancelado' }),
    visit('yesterday', { valor: 20, data: '2026-03-09', ...paid }),
    entry('pack', { tipo: 'Pacote', valor: 100, pacote: { sessoes: 4 } }),
    entry('bill', { tipo: 'Saída', valor: 40 }),
    entry('advance', { tipo: 'Pagamento Agenda', valor: 15, agendaDestino: 'bia' }),
  ]);
});
afterAll(() => back.stop());

async function ask(token: string): Promise<TotalizadorDiario> {
  return (await fetch(`${back.url}/api/financeiro/diario/e/${DAY}/${token}`)).json();
}

test('a day: what it brings by the day of the visits, and what came in', async () => {
  const { token } = await back.person({ e: { administrador: true } });
  const { agendas, situacoesPagamento, totalizadoresTipos, detalhamentos } = await ask(token);
  // The day's visits of 100 + 50 + 30 make 180, of which 150 is paid; cash adds yesterday's 20 and
  // gives 170. With 40 per cent for the house, the agenda has 108 of the 180, 102 of the cash and
  // 15 of the package visit's 25. The advance of 15 leaves 93 and 87.
  expect(agendas['bia']).toMatchObject({
    Agendamentos: {
      vlTotal: 180,
      vlPago: 150,
      vlPacote: 25,
      vlCaixa: 170,
      vlTotalAgenda: 108,
      vlTotalEstabelecimento: 72,
      vlPacoteAgenda: 15,
    },
    Pagamentos: { vlCaixa: 15 },
    RestoComissao: { vlTotal: 93, vlCaixa: 87 },
  });
  // Leo has no commission set, so the agenda's part is null and not zero.
  expect(agendas['leo'].Agendamentos).toMatchObject({ vlTotal: 70, vlTotalAgenda: null });
  // Leo's 70 goes to the house whole: 72 + 70 = 142. Resultado is 250 + 100 - 40 - 15 = 295, and
  // in cash 240 + 100 - 40 - 15 = 285.
  expect(agendas['total']).toMatchObject({
    Agendamentos: { vlTotal: 250, vlCaixa: 240, vlTotalAgenda: 108, vlTotalEstabelecimento: 142 },
    Entradas: { vlTotal: 100 },
    Saidas: { vlTotal: 40 },
    Resultado: { vlTotal: 295, vlCaixa: 285 },
  });
  // These go by the day of the visit, so yesterday's 20 is missing from Pix. The package visit is
  // listed as Pacote although its record says Pendente.
  expect(situacoesPagamento['bia']).toEqual([
    { situacaoPagamento: 'Pendente', vlTotal: 30 },
    { situacaoPagamento: 'Pix', vlTotal: 150 },
    { situacaoPagamento: 'Pacote', vlTotal: 25 },
  ]);
  expect(totalizadoresTipos).toMatchObject({ vlPagoAgenda: 240, vlPagoTotal: 285 });
  expect(detalhamentos.find(({ agendamento }) => agendamento === 'paid')).toMatchObject({
    nmCliente: 'Rui',
    nmAgenda: 'Bia',
    nmServico: 'Corte',
    vlCaixa: 100,
  });
});

test('a professional sees the own agendas, nothing of the house or of others', async () => {
  const { id, token } = await back.person({ e: { profissional: true } });
  const { agendaPodeVisualizarSuaComissao } = PermissoesProfissional;
  const member = { usuario: id, agendas: ['bia'], permissoes: [] as string[] };
  const allow = (permissoes: string[]) =>
    back.db.commit([{ set: `${E}/profissionais/${id}`, value: { ...member, permissoes } }]);
  await allow([]);
  expect(await ask(token)).toEqual({ error: expect.any(String) });

  await allow([agendaPodeVisualizarSuaComissao]);
  const answer = await ask(token);
  expect(Object.keys(answer.agendas)).toEqual(['bia', 'total']);
  expect(answer.agendas['total'].Agendamentos).toMatchObject({ vlTotal: 180, vlCaixa: 170 });
  expect(answer.agendas['total']).not.toHaveProperty('Resultado');
  // The quotes keep "pack" from matching the visit called package, which this member does see.
  expect(JSON.stringify(answer)).not.toMatch(/leo|bill|"pack"/);
  expect(answer.totalizadoresTipos).toBeUndefined();
});
