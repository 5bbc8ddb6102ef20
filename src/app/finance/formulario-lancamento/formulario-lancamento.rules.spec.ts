/*
 * Checks the rules of the entry form on plain objects: which kinds may be chosen, what a new entry
 * starts with, and how packages are described, priced, split and merged. The rules take the clock
 * and time zone from the region passed to them, or the time as an argument, so one fixed instant
 * makes each expected date exact. Days and hours go in as São Paulo wall time and come out as UTC
 * instants three hours later. Where toMatchObject is used, fields left out of the expectation are
 * not checked; toEqual also fails on surplus ones.
 */
import type { TipoLancamento } from '../../core/enums/financeiro';
import type { OpcaoServico } from '../../core/establishment/servico.model';
import type { Regiao } from '../../core/format/dates';
import type { Agendamento } from '../../scheduling/agendamento.model';
import type { Lancamento, OpcaoCategoria } from '../lancamento.model';
import {
  comPagamentoAtual,
  descricaoPacote,
  duplicarLancamento,
  itemExtraDoAgendamento,
  lancamentoDoDia,
  opcoesTiposLancamento,
  pacoteEditado,
  parcelarPacote,
  podeParcelar,
  sessoesInsuficientes,
  sugestaoDasCategorias,
  valorPorSessao,
} from './formulario-lancamento.rules';

/**
 * This is 12:30 in São Paulo, the time of day that lancamentoDoDia has to put on another date.
 */
const AGORA = new Date('2027-01-15T15:30:00Z');
const regiao: Regiao = {
  TIMEZONE: 'America/Sao_Paulo',
  LOCALE: null,
  obterHorarioAtual: () => AGORA,
};

// The fourth flag picks the preferred kind, the one that survives without the first right:
// "Pagamento Agenda" when true, "Entrada" when false. The other filters still apply to it, so the
// last row, preferring a kind whose own right is missing, ends with nothing.
it.each<[boolean, boolean, boolean, boolean, TipoLancamento[]]>([
  [true, true, true, false, ['Entrada', 'Pacote', 'Saída', 'Pagamento Agenda']],
  [true, false, false, true, ['Entrada', 'Saída']],
  [false, true, true, false, ['Entrada']],
  [false, true, true, true, ['Pagamento Agenda']],
  [false, false, true, true, []],
])(
  'offers kinds of entry by rights (%s, %s), packages (%s) and purpose (%s)',
  (entradasSaidas, pagamentoAgenda, pacotes, vale, tipos) => {
    const opcoes = opcoesTiposLancamento({ entradasSaidas, pagamentoAgenda, pacotes }, vale);
    expect(opcoes.map(({ valor }) => valor)).toEqual(tipos);
  },
);

it('begins an extra item at the end of its visit', () => {
  const agendamento = {
    ...({ id: 'a', agendas: ['x'] } as Agendamento),
    data: '2027-01-10',
    termino: '10:30',
    usuario: null,
    cliente: { nome: 'Zé' },
  };
  // The end 10:30 is local, hence 13:30 UTC. The name becomes the description because this client
  // has no file to link to.
  expect(itemExtraDoAgendamento(agendamento, regiao)).toMatchObject({
    dataLancamento: new Date('2027-01-10T13:30:00Z'),
    agendamentos: ['a'],
    descricao: 'Zé',
    itemExtra: true,
  });
  expect(itemExtraDoAgendamento({ ...agendamento, usuario: 'u' }, regiao).descricao).toBeNull();
  // The day comes from the argument and the 12:30 from the clock, so the result is 15:30 UTC on
  // the 10th, not on the 15th.
  expect(lancamentoDoDia('2027-01-10', true, regiao)).toEqual({
    dataLancamento: new Date('2027-01-10T15:30:00Z'),
    tipo: 'Pagamento Agenda',
  });
});

it('suggests amount and description', () => {
  const categorias = [
    { valor: '1', label: 'Pomada', extras: { valor: 30 } },
    { valor: '2', label: 'Pente', extras: {} },
  ] as OpcaoCategoria[];
  // The second category has no amount and adds nothing to the sum, yet its label still appears in
  // the description.
  expect(sugestaoDasCategorias(categorias, 'Zé')).toEqual({
    valor: 30,
    descricao: 'Zé - Pomada & Pente',
  });
  const servicos = [
    { valor: 'p', label: 'Corte', filhos: [{ valor: 'f', label: 'Tesoura' }] },
  ] as OpcaoServico[];
  // The chosen service is nested under another, so this holds only while the search covers
  // children as well as top-level options.
  expect(descricaoPacote('f', 10, servicos)).toBe('Tesoura com 10 sessões.');
  expect(descricaoPacote(null, 10, servicos)).toBe('Pacote com 10 sessões.');
  // 15000 cents over 4 divide evenly, while 10000 over 3 give 3333.33 and lose the fraction. Three
  // sessions then add up to 99.99, never more than the price.
  expect([valorPorSessao(150, 4), valorPorSessao(100, 3)]).toEqual([37.5, 33.33]);
});

it('splits a package over the months of a card, once', () => {
  const pacote = {
    id: 'p',
    valor: 100,
    cliente: 'c',
    descricao: 'Corte com 10 sessões.',
    dataSituacaoPagamento: new Date('2027-01-31T13:00:00Z'),
  };
  const [primeira, segunda, terceira] = parcelarPacote(pacote, 3, regiao);
  // 10000 cents do not divide by 3, so the first part takes the spare cent: 33.34 + 33.33 + 33.33
  // = 100. The package keeps its full amount, and 66.66 is left for the later entries.
  expect(primeira).toEqual({ ...pacote, valorPago: 33.34, valorPendente: 66.66 });
  // One month after 31 January is cut to the last day of February, with the local hour kept.
  expect(segunda).toMatchObject({
    id: 'p-parcela-2',
    valor: 33.33,
    dataLancamento: AGORA,
    dataSituacaoPagamento: new Date('2027-02-28T13:00:00Z'),
    descricao: 'Pagamento parcelado no cartão, 2ª parcela.\nCorte com 10 sessões.',
    valores: { p: 33.33 },
  });
  // Each date is counted from the first one, not from the previous instalment; otherwise the 28th
  // would carry over into March.
  expect(terceira.dataSituacaoPagamento).toEqual(new Date('2027-03-31T13:00:00Z'));

  expect(podeParcelar({})).toBe(true);
  // 66.66 is what splitting leaves pending on the package above, which is how a second split is
  // refused.
  expect(podeParcelar({ valorPendente: 66.66 })).toBe(false);
  expect(podeParcelar({ quitado: true })).toBe(false);
});

// Booked sessions are those sold minus the balance: 4 - 1 = 3, so 2 is too few and 3 just fits.
// Without a stored number of sessions there is nothing to compare with.
it.each([
  [2, { sessoes: 4, sessoesSaldo: 1 }, 'Este pacote já tem 3 sessões agendadas!'],
  [3, { sessoes: 4, sessoesSaldo: 1 }, null],
  // Nobody can say more of one that was cut before.
  [2, { sessoes: 2, sessoesSaldo: -1 }, null],
  [1, { sessoes: null }, null],
  [1, null, null],
])('%i sessions for a package that had %o', (sessoes, guardado, aviso) => {
  expect(sessoesInsuficientes(sessoes, guardado)).toBe(aviso);
});

it('copies an entry without what made it paid', () => {
  const lancamento = {
    ...({ id: 'l', valor: 10, pgto: { formaPagamento: 'x' } } as Lancamento),
    fatura: { estabelecimento: 'e', assinatura: 's' },
  };
  // The bill still names its establishment but loses its subscription, and the payment is replaced
  // whole rather than merged.
  expect(duplicarLancamento(lancamento, AGORA)).toMatchObject({
    id: null,
    valor: 10,
    situacaoPagamento: 'Pendente',
    pgto: { formaPagamento: null },
    fatura: { estabelecimento: 'e', assinatura: null },
  });
});

it('keeps of a stored package what the server knows of it', () => {
  // The balance survives because the edited package does not mention it. The null start is dropped
  // since the stored package has no such field; had it one, null would overwrite it.
  expect(pacoteEditado({ sessoes: 3, inicio: null }, { sessoes: 2, sessoesSaldo: 1 })).toEqual({
    sessoes: 3,
    sessoesSaldo: 1,
  });
});

it('offers the way in which an entry was paid, though it is no longer offered to others', () => {
  const b = { valor: 'b', label: 'Banco B' };
  const opcoes = [{ valor: 'Pix' as const, label: 'Pix', extras: { formasPagamento: [b] } }];
  const forma = { id: 'a', nome: 'Banco A', formaPadrao: 'Pix' as const };
  // Flattens each option to its value followed by the labels of its forms, so that order and
  // additions show in one array.
  const ofertas = (...[situacao, de]: [Lancamento['situacaoPagamento'], typeof forma | null]) =>
    comPagamentoAtual(opcoes, situacao, de).map(({ valor, extras }) => [
      valor,
      ...(extras?.formasPagamento ?? []).map(({ label }) => label),
    ]);
  // Form "a" is missing from the offered "Pix", so it is appended there after "b" instead of
  // making a second "Pix".
  expect(ofertas('Pix', forma)).toEqual([['Pix', 'Banco B', 'Banco A']]);
  // "Pago" is not among the offered options, so it is added at the end, without forms.
  expect(ofertas('Pago', null)).toEqual([['Pix', 'Banco B'], ['Pago']]);
  expect(ofertas(null, null)).toEqual([['Pix', 'Banco B']]);
});
