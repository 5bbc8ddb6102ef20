/*
 * Tests the booking rules as plain functions, without Angular. Small factories build the options,
 * and results are often cut down to ids or days so that the expectations stay short. The cases
 * cover the way from services and agendas to days, times and stages, and end with cashback and
 * what is sent. Where toBe is used, the same array must come back, not an equal copy.
 */
import { describe, expect, it } from 'vitest';
import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import type { OpcaoServico } from '../../core/establishment/servico.model';
import type { EtapaAgendamento } from '../agendamento.model';
import type { DiaAgenda, OpcaoHorario, ServicoEscolhido } from '../horario.model';
import type { SolicitacaoAgendamento } from './solicitacao-agendamento.model';
import {
  agendasServicos,
  buscaDias,
  cashbackUtilizavel,
  cidadesDasAgendas,
  diasDisponiveis,
  horariosComAntecedencia,
  infoEtapas,
  prepararSolicitacao,
  resumirEtapas,
  servicosDasAgendas,
  servicosOferecidos,
} from './solicitacao.rules';

/**
 * Without a second argument cidade is undefined, which makes an agenda that belongs to no city.
 */
const agenda = (valor: string, cidade?: string): OpcaoAgenda => ({
  valor,
  label: valor,
  extras: { cidade },
});
const servico = (valor: string, extras: ServicoEscolhido['extras'] = {}): ServicoEscolhido => ({
  valor,
  label: valor,
  extras,
});
const horario = (valor: string): OpcaoHorario => ({ valor, label: valor });
/**
 * Reduces options to their ids; null becomes undefined, so a missing list is not mistaken for an
 * empty one.
 */
const valores = (opcoes: { valor: unknown }[] | null) => opcoes?.map(({ valor }) => valor);

describe('Services and agendas', () => {
  it('asks for a city only where there are several', () => {
    // Two agendas share city x and the third has none, so there is one city and nothing to ask.
    expect(cidadesDasAgendas([agenda('a', 'x'), agenda('b', 'x'), agenda('c')])).toEqual([]);
    expect(cidadesDasAgendas([agenda('a', 'x'), agenda('b', 'y')])).toEqual(['x', 'y']);
  });

  // Each row holds a name, the chosen services and the ids expected out of a, b and c. An explicit
  // agenda wins over the candidates in agendas, a single candidate is taken as it is, and several
  // leave the service unbound. The agenda x is not offered and drops out.
  it.each<[string, ServicoEscolhido[], string[]]>([
    ['the chosen one', [servico('1', { agenda: 'b', agendas: ['a', 'b'] })], ['b']],
    ['the only one', [servico('1', { agendas: ['c'] })], ['c']],
    ['none of several', [servico('1', { agendas: ['a', 'b'] })], []],
    ['each once', [servico('1', { agenda: 'a' }), servico('2', { agendas: ['a'] })], ['a']],
    ['none that is not offered', [servico('1', { agenda: 'x' })], []],
  ])('binds services to %s', (_, servicos, esperadas) => {
    const oferecidas = ['a', 'b', 'c'].map((id) => agenda(id));
    expect(valores(agendasServicos(servicos, oferecidas))).toEqual(esperadas);
  });

  it('offers what the agendas of the chosen city do', () => {
    const todas = ['a', 'b', 'c'].map((id) => agenda(id));
    // The group itself lists a, but its only child is done by c alone. With just a and b left the
    // group must go, since nothing in it can be chosen.
    const grupo = {
      ...servico('4', { agendas: ['a', 'c'] }),
      filhos: [servico('5', { agendas: ['c'] })],
    };
    const opcoes = [
      servico('1', { agendas: ['a', 'b', 'c'] }),
      servico('2', { agendas: ['c'] }),
      grupo,
    ] as OpcaoServico[];
    // When the city leaves all agendas in place, the very same array comes back.
    expect(servicosDasAgendas(opcoes, todas, todas)).toBe(opcoes);
    // The match also checks the length, so service 2 and the group are gone. Service 1 stays, with
    // its agendas cut from a, b, c to a and b.
    expect(servicosDasAgendas(opcoes, todas, todas.slice(0, 2))).toMatchObject([
      { valor: '1', extras: { agendas: ['a', 'b'] } },
    ]);
  });

  it('lets go of services that are no longer offered, or no longer by their agenda', () => {
    // Service 2 exists only as a child of 1, so finding it proves that the search goes down into
    // filhos.
    const opcoes = [
      { ...servico('1'), filhos: [servico('2', { agendas: ['a', 'b'] })] },
    ] as OpcaoServico[];
    // Agenda c is not among a and b. When no service is left the result is null, not an empty
    // list.
    expect(servicosOferecidos([servico('2', { agenda: 'c' })], opcoes)).toBeNull();
    expect(servicosOferecidos([servico('2', { agenda: 'b' })], opcoes)).toHaveLength(1);
    const escolhidos = [servico('2', { agendas: ['a', 'b'], agenda: 'b' })];
    // A choice that still holds entirely comes back as the same array; the next case, with service
    // 3 dropped, compares by content.
    expect(servicosOferecidos(escolhidos, opcoes)).toBe(escolhidos);
    expect(servicosOferecidos([...escolhidos, servico('3')], opcoes)).toEqual(escolhidos);
    expect(servicosOferecidos([servico('3')], opcoes)).toBeNull();
    expect(servicosOferecidos(null, opcoes)).toBeNull();
  });

  it('takes over a new price and length of a chosen service, with whom it was chosen', () => {
    // The agenda and the avatar belong to the choice, whereas the price belongs to the offer.
    const antes = {
      ...servico('1', { agenda: 'a', agendas: ['a'], valor: 20 }),
      avatar: 'ana.png',
    };
    const agora = servico('1', { agendas: ['a'], valor: 25, duracao: '00:30' }) as OpcaoServico;
    // The price goes from 20 to 25 and the length is new, while the avatar and agenda a are
    // carried over from the earlier choice.
    expect(servicosOferecidos([antes], [agora])).toEqual([
      { ...agora, avatar: 'ana.png', extras: { ...agora.extras, agenda: 'a' } },
    ]);
  });
});

describe('Days and times', () => {
  const dia = (data: string, limites: Partial<DiaAgenda> = {}): DiaAgenda => ({
    data: `2027-01-${data}`,
    horarios: '[]',
    ...limites,
  });
  // Agenda a takes all but C on the 6th, only A and B on the 5th, and everything on the 4th. Its
  // days stand in reverse, so the expected order also proves the sorting. Agenda b has just the
  // 4th, and c the 5th without limits.
  const dias = {
    a: [
      dia('06', { servicos: ['C'], atende: false }),
      dia('05', { servicos: ['A', 'B'], atende: true }),
      dia('04'),
    ],
    b: [dia('04')],
    c: [dia('05')],
  };
  const oferecidas = ['a', 'b'].map((id) => agenda(id));
  // For A and C only the 4th remains: on the 5th agenda a does not do C, on the 6th it excludes
  // it, and b is there on neither day. No services at all leave every day open.
  it.each([
    [[], ['04', '05', '06']],
    [['A'], ['04', '05', '06']],
    [
      ['A', 'B'],
      ['04', '05', '06'],
    ],
    [['A', 'C'], ['04']],
    [['C'], ['04']],
  ])('offers the days for %j', (servicos, esperados) => {
    const escolhidos = servicos.map((id) => servico(id, { agendas: ['a', 'b'] }));
    const achados = diasDisponiveis(dias, buscaDias(escolhidos, oferecidas));
    expect(achados.map((um) => um.slice(8))).toEqual(esperados);
  });

  it('offers a day on which each service has an agenda of its own', () => {
    // The two services share no agenda. On the 4th a does A and b does C; on the 5th c does C
    // instead; on the 6th only a is there. Once c is not offered, the 5th drops out.
    const escolhidos = [servico('A', { agendas: ['a'] }), servico('C', { agendas: ['b', 'c'] })];
    const achados = (quais: OpcaoAgenda[]) =>
      diasDisponiveis(dias, buscaDias(escolhidos, quais)).map((um) => um.slice(8));
    expect(achados([...oferecidas, agenda('c')])).toEqual(['04', '05']);
    expect(achados(oferecidas), 'in another city').toEqual(['04']);
  });

  const HORARIOS = ['00:30', '01:00', '01:15', '09:00', '11:30', '11:45'].map(horario);
  // A time must lie later than now plus the notice; one exactly on the limit is left out. In São
  // Paulo 13:00Z is 10:00, and 1.5 hours lead to 11:30, so 11:45 is the first. In Manaus the limit
  // is 10:30, which lets 11:30 in. Over midnight, 02:00Z is 23:00 on the 4th, so two hours of
  // notice end at 01:00 on the 5th and 01:15 is the first.
  it.each([
    // São Paulo is three hours behind UTC, Manaus four.
    ['no notice', '2027-01-04T14:30:00Z', null, '04', 'America/Sao_Paulo', ['11:45']],
    ['an hour and a half', '2027-01-04T13:00:00Z', 1.5, '04', 'America/Sao_Paulo', ['11:45']],
    ['another zone', '2027-01-04T13:00:00Z', 1.5, '04', 'America/Manaus', ['11:30', '11:45']],
    ['a day that is over', '2027-01-05T13:00:00Z', 0, '04', 'America/Sao_Paulo', []],
    ['notice over midnight, today', '2027-01-05T02:00:00Z', 2, '04', 'America/Sao_Paulo', []],
    [
      ...['notice over midnight, tomorrow', '2027-01-05T02:00:00Z', 2, '05', 'America/Sao_Paulo'],
      ['01:15', '09:00', '11:30', '11:45'],
    ],
  ] as [string, string, number | null, string, string, string[]][])(
    'leaves the notice: %s',
    (_, agora, antecedencia, dia, zona, esperados) => {
      const data = `2027-01-${dia}`;
      // The current moment and the zone are arguments, so the result does not depend on the clock
      // or the zone of the machine.
      const livres = horariosComAntecedencia(HORARIOS, data, new Date(agora), antecedencia, zona);
      expect(valores(livres)).toEqual(esperados);
    },
  );

  it('takes over what belongs to a time, and without one only lets go of the stages', () => {
    const extras = {
      etapas: null,
      agendas: ['a'],
      inicio: '09:00',
      termino: '09:30',
      duracaoCliente: '00:30',
      duracao: '00:45',
    };
    // Splits off inicio, which is not taken over in either case, and agendas, which depend on the
    // second argument: true leaves them out, false includes them.
    const { inicio: _, agendas, ...campos } = extras;
    expect(infoEtapas({ ...horario('09:00'), extras }, true)).toEqual(campos);
    expect(infoEtapas({ ...horario('09:00'), extras }, false)).toEqual({ ...campos, agendas });
    // Without a time the result holds etapas alone. The other fields are absent rather than null,
    // so merging it would not clear them.
    expect(infoEtapas(null, false)).toEqual({ etapas: null });
  });

  it('sums up the stages by name', () => {
    const etapas = ['Corte', 'Corte', 'Barba'].map((nome, i) => ({ nome, agenda: `${i}` }));
    // The name decides, although the agendas differ: the first Corte stays, the second is dropped,
    // and the order is kept.
    expect(resumirEtapas(etapas as EtapaAgendamento[])).toEqual([etapas[0], etapas[2]]);
    expect(resumirEtapas(null)).toEqual([]);
  });
});

describe('Cashback and answers', () => {
  // The smaller of balance and price, but not below zero: 80 against 50 gives 50, and 20 against
  // 50 gives 20. Null on either side counts as nothing to use.
  it.each([
    [80, 50, 50],
    [20, 50, 20],
    [null, 50, 0],
    [80, null, 0],
    [-5, 50, 0],
  ])('of a balance of %s and a price of %s, %s can be used', (saldo, valor, utilizavel) => {
    expect(cashbackUtilizavel(saldo, valor)).toBe(utilizavel);
  });

  it('sends used cashback as points lost, and no loyalty entry without points', () => {
    const enviar = (parte: Partial<SolicitacaoAgendamento>) =>
      prepararSolicitacao(parte as SolicitacaoAgendamento).fidelizacao;
    // The cashback replaces the points to be earned instead of being set off against them: 20 used
    // and 5 to earn give -20, not -15.
    expect(enviar({ valorPago: 20, fidelizacao: { pontos: 5 } })).toEqual({ pontos: -20 });
    expect(enviar({ valorPago: null, fidelizacao: { pontos: 5 } })).toEqual({ pontos: 5 });
    // An entry whose points are null becomes null as a whole, while a request that had no entry
    // stays without one, as the next case shows.
    expect(enviar({ valorPago: null, fidelizacao: { pontos: null } })).toBeNull();
    expect(enviar({ valorPago: null })).toBeUndefined();
  });
});
