/*
 * Checks the pure booking rules with fixed moments and small hand-made records, without a backend.
 * The cases cover the situation a booking gets, the check for changes made meanwhile, the order of
 * the financial list and the answers kept for a client. Records hold just the fields a rule reads,
 * hence the casts.
 */
import type { Timestamp } from 'firebase/firestore';
import type { Lancamento } from '../finance/lancamento.model';
import type { Agendamento } from './agendamento.model';
import {
  historicoComAtual,
  juntarRegistrosFinanceiros,
  mudouDesde,
  realizadoAoPagar,
  respostasPorCliente,
  situacaoInicial,
} from './agendamentos.rules';

it('takes what starts later as confirmed, the rest as done', () => {
  const agora = new Date('2026-03-10T12:00:00Z');
  expect(situacaoInicial(new Date('2026-03-10T12:01:00Z'), agora)).toBe('Confirmado');
  // A visit that starts at this very moment already counts as done, since the comparison is
  // strict.
  expect(situacaoInicial(agora, agora)).toBe('Realizado');
});

// The limit is one hour ahead: 30 minutes before the start is close enough, 120 is not. A start
// ten hours ago has no lower limit to fail, but an open payment or a cancelled booking rules it
// out.
it.each([
  { em: 30, pagamento: 'Pix', realizado: true },
  { em: -600, pagamento: 'Convênio', realizado: true },
  { em: 120, pagamento: 'Pix', realizado: false },
  { em: -30, pagamento: 'Pendente', realizado: false },
  { em: 30, pagamento: 'Pix', situacao: 'Cancelado' as const, realizado: false },
])('paid $pagamento $em minutes before its start: done is $realizado', (caso) => {
  const agora = new Date('2026-03-10T12:00:00Z');
  const dataHoraInicio = new Date(agora.getTime() + caso.em * 60_000) as unknown as Timestamp;
  const { situacao = 'Confirmado' } = caso;
  expect(realizadoAoPagar({ situacao, dataHoraInicio }, caso.pagamento, agora)).toBe(
    caso.realizado,
  );
});

it('puts the former situation at the head of the history', () => {
  const antiga = { situacao: 'Aguardando Confirmação' as const, data: null };
  expect(historicoComAtual({ situacao: 'Confirmado', historicoSituacoes: [antiga] })).toEqual([
    { situacao: 'Confirmado', data: null },
    antiga,
  ]);
});

it('puts a paid visit into a package by a second press too, when the answer to the first was lost', () => {
  const visto = { situacaoPagamento: 'Pago' as const };
  const gravado = { ...visto, pacote: 'p', pgto: {} };
  // The stored package already equals the wanted one, and an empty `pgto` counts the same as the
  // missing one that was seen.
  expect(mudouDesde(visto, gravado, { pacote: 'p' })).toBe(false);
  // A payment form was neither seen before nor part of the change, so somebody else must have
  // stored it.
  expect(mudouDesde(visto, { ...gravado, pgto: { formaPagamento: 'f' } }, { pacote: 'p' })).toBe(
    true,
  );
});

it('joins bookings and entries by date, bookings first at the same moment', () => {
  const agendamento = (id: string, dataHoraInicio: number, dataCadastro = 0) =>
    ({ id, dataHoraInicio, dataCadastro }) as unknown as Agendamento;
  const lancamento = { id: 'l', dataLancamento: 2, valor: 10 } as unknown as Lancamento;
  const agendamentos = [agendamento('c', 3), agendamento('b', 2, 9), agendamento('a', 2, 5)];
  const ids = (ordem: 'asc' | 'desc') =>
    juntarRegistrosFinanceiros(agendamentos, [lancamento], ordem, Number).map(({ id }) => id);

  // At moment 2 the bookings come before the entry, and 'a' before 'b' because 5 is less than 9.
  expect(ids('asc')).toEqual(['a', 'b', 'l', 'c']);
  // The direction turns both dates round but not the type: 'b' now precedes 'a', yet the entry
  // still follows the bookings.
  expect(ids('desc')).toEqual(['c', 'b', 'a', 'l']);
  expect(juntarRegistrosFinanceiros(null, [lancamento], 'asc', Number)).toMatchObject([
    { tipo: 'lancamento', valor: 10, data: 2 },
  ]);
});

it("keeps what was asked about a dependent out of the client's file", () => {
  const cpf = (valor: string) => [{ id: 'cpf', titulo: 'CPF', valor }];
  const respostas = respostasPorCliente([
    { usuario: 'ana', informativos: cpf('da Ana') },
    { usuario: 'ana', informativos: cpf('do filho'), extras: { nomePessoa: 'Filho da Ana' } },
    { usuario: 'bia', informativos: cpf('da filha'), extras: { nomePessoa: 'Filha da Bia' } },
  ]);
  // The son's answer has the same question id and comes later, so it would replace Ana's if it
  // were counted. Bia answered just for her daughter and gets no entry at all.
  expect([...respostas]).toEqual([['ana', cpf('da Ana')]]);
});
