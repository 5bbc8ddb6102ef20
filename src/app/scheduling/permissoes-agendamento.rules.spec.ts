/*
 * Checks who may write a booking and its clinical record, mostly from a table of cases. Each row
 * gives a booking before and after, with null where there is none, and the sets of permissions
 * that suffice. The test body builds a member from each set and expects a yes, then one with the
 * permissions that no set names and expects a no, unless the case needs none. Clinical records
 * have a test of their own.
 */
import { PermissoesProfissional } from '../core/enums/profissional';
import type { MembroEquipe } from '../core/identity/equipe.rules';
import type { Agendamento } from './agendamento.model';
import { podeGravarAgendamento, podeGravarProntuario } from './permissoes-agendamento.rules';

const {
  agendaPodeAgendarHorarios: agendar,
  agendaPodeAgendarHorariosOutrasAgendas: agendarOutras,
  agendaPodeAtualizarSituacaoHorarios: situacao,
  agendaPodeAtualizarSituacaoHorariosOutrasAgendas: situacaoOutras,
  agendaPodeAtualizarSituacaoPagamento: pagamento,
  agendaPodeAtualizarValoresAgendamento: valores,
  agendaPodeExcluirAgendamento: excluir,
  agendaPodeAtualizarProntuarioAtendimentos: prontuario,
} = PermissoesProfissional;

/**
 * Holds only the agenda 'minha' and exactly the permissions passed, so without arguments he has
 * none.
 */
const membro = (...permissoes: string[]): MembroEquipe => ({
  administrador: false,
  agendas: ['minha'],
  permissoes,
});

/**
 * Has no situacaoPagamento, which the rules read as pending. valores is keyed by service id: a row
 * that swaps servicos for 'x' and leaves valores alone compares 50 for the old service with 0 for
 * the new one.
 */
const meu = {
  ...({ agendas: ['minha'], servicos: ['corte'], situacao: 'Confirmado' } as const),
  ...({ inicio: '09:00', valor: 50, valores: { corte: 50 } } as const),
} as unknown as Agendamento;
const deOutro = { ...meu, agendas: ['outra'] };
const pago = { ...meu, situacaoPagamento: 'Pix' };
/**
 * Merges one level deep, so a nested fidelizacao or valores is replaced whole. The rules treat
 * null like a missing field: replica: null on a booking without a series is no change.
 */
const mudado = (antes: Agendamento, depois: object) => ({ ...antes, ...depois }) as Agendamento;

// Permissions in an inner list are needed together, the lists themselves are alternatives: taking
// replica away passes with agendar or with excluir alone. For a service taken out, 80 down to 50,
// a booking paid by 'Pix' needs valores besides agendar. Under 'Convênio' agendar is enough, since
// a health plan does not count as money received.
it.each<[string, Agendamento | null, Agendamento | null, string[][]]>([
  // what, before, after, each set of permissions that is enough
  ['making one', null, meu, [[agendar]]],
  ['making one for somebody else', null, deOutro, [[agendarOutras]]],
  ['making one that earns points', null, mudado(meu, { fidelizacao: { pontos: 5 } }), [[agendar]]],
  [
    'making one that earns more than its services',
    null,
    mudado(meu, { fidelizacao: { pontos: 6 } }),
    [[agendar, valores]],
  ],
  ['deleting', meu, null, [[excluir]]],
  ['another time', meu, mudado(meu, { inicio: '10:00' }), [[agendar]]],
  ['another time for somebody else', deOutro, mudado(deOutro, { inicio: '8' }), [[agendarOutras]]],
  ['giving it to somebody else', meu, deOutro, [[agendar, agendarOutras]]],
  ['ending a series', meu, mudado(meu, { replica: null, extras: null }), [[]]],
  ['ending a series', mudado(meu, { replica: {} }), meu, [[agendar], [excluir]]],
  ['cancelling', meu, mudado(meu, { situacao: 'Cancelado' }), [[situacao]]],
  ['cancelling another’s', deOutro, mudado(deOutro, { situacao: 'Cancelado' }), [[situacaoOutras]]],
  ['done', meu, mudado(meu, { situacao: 'Realizado', dataSituacao: new Date() }), [[]]],
  ['receiving what is owed', meu, mudado(pago, { valor: 45, situacao: 'Realizado' }), [[]]],
  ['taking back a payment', pago, mudado(pago, { situacaoPagamento: 'Pendente' }), [[pagamento]]],
  [
    'taking it out of its package',
    mudado(pago, { pacote: 'p', situacaoPagamento: 'Pago' }),
    mudado(meu, { pacote: null, situacaoPagamento: 'Pendente' }),
    [[agendar]],
  ],
  ['another price', meu, mudado(meu, { valor: 40, valores: { corte: 40 } }), [[valores]]],
  ['another price and time', meu, mudado(meu, { inicio: '8', valor: 40 }), [[valores, agendar]]],
  ['more points', meu, mudado(meu, { fidelizacao: { pontos: 9 } }), [[valores]]],
  ['more points with a payment', meu, mudado(pago, { fidelizacao: { pontos: 9 } }), [[valores]]],
  [
    'another price as if it were paid',
    meu,
    mudado(meu, { valor: 40, dataSituacaoPagamento: new Date() }),
    [[valores]],
  ],
  [
    'another time for what a customer booked',
    mudado(meu, { valores: null }),
    mudado(meu, { inicio: '10:00', fidelizacao: { pontos: 0 } }),
    [[agendar]],
  ],
  [
    'another time for what a package pays',
    mudado(meu, { pacote: 'p', valores: null, valor: null }),
    mudado(meu, { pacote: 'p', inicio: '10:00' }),
    [[agendar]],
  ],
  ['other services with their price', meu, mudado(meu, { servicos: ['x'], valor: 9 }), [[agendar]]],
  [
    'other services with more points than they earn',
    meu,
    mudado(meu, { servicos: ['x'], fidelizacao: { pontos: 6 } }),
    [[agendar, valores]],
  ],
  [
    'taking a service out of what was paid',
    mudado(pago, { servicos: ['corte', 'barba'], valor: 80 }),
    pago,
    [[agendar, valores]],
  ],
  [
    'taking a service out of what a health plan pays',
    mudado(pago, { servicos: ['corte', 'barba'], valor: 80, situacaoPagamento: 'Convênio' }),
    mudado(pago, { situacaoPagamento: 'Convênio' }),
    [[agendar]],
  ],
  ['another service for what was paid', pago, mudado(pago, { servicos: ['x'] }), [[agendar]]],
  ['what the server keeps', meu, mudado(meu, { quitado: true, dataHoraInicio: null }), [[]]],
])('%s', (_, antes, depois, bastam) => {
  // The services earn at most 5 points here: a new booking with 5 passes without valores, one with
  // 6 does not.
  const pode = (quem: MembroEquipe) => podeGravarAgendamento(quem, antes, depois, () => 5);
  const todas = [
    ...[agendar, agendarOutras, situacao, situacaoOutras, pagamento, valores, excluir],
  ];
  for (const permissoes of bastam) {
    expect(pode(membro(...permissoes))).toBe(true);
  }
  // Leaves out each permission named in any set. For [[agendar, valores]] five of the seven remain
  // and must not be enough; for [[]] all seven remain and must pass, hence the look at the first
  // set's length.
  const demais = todas.filter((permissao) => !bastam.flat().includes(permissao));
  expect(pode(membro(...demais))).toBe(!bastam[0].length);
  expect(pode({ ...membro(), administrador: true })).toBe(true);
});

// The third argument tells whether the booking is new. Only then does agendar stand in for
// prontuario, which is all that sets the last two calls apart.
it('a clinical record is changed by who may, and copied by who repeats a booking', () => {
  expect([
    podeGravarProntuario(membro(prontuario), ['minha'], false),
    podeGravarProntuario(membro(prontuario), ['outra'], false),
    podeGravarProntuario(membro(agendar), ['minha'], false),
    podeGravarProntuario(membro(agendar), ['minha'], true),
  ]).toEqual([true, false, false, true]);
});
