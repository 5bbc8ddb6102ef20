/*
 * Pins down the pure rules behind the booking dialog: building a record from form values, finding
 * what changed against a stored one, wording the delete question and deriving templates. One base
 * form is varied per case through `montar`, so each test shows just the fields that matter to it.
 * Casts stand in where a partial object is enough for the rule.
 */
import { expect, it } from 'vitest';
import type { Agendamento } from '../../scheduling/agendamento.model';
import {
  montarAgendamento,
  mudancasAgendamento,
  mudancasPagamento,
  perguntaExcluir,
  receitaEditada,
  receitaPadrao,
  type ValoresFormulario,
} from './montar-agendamento.rules';

/**
 * The prices add up to 50.1 + 40.2 = 90.3, the null one adding nothing. `cliente` is filled with
 * nulls although the client is registered, as the form holds both variants side by side.
 */
const formulario: ValoresFormulario = {
  data: '2027-01-04',
  inicio: '10:00',
  termino: '11:00',
  duracao: '01:00',
  servicos: ['corte'],
  etapas: [],
  informativos: null,
  valores: { corte: 50.1, barba: 40.2, brinde: null },
  fidelizacao: { pontos: 0 },
  comanda: null,
  cadastrado: 'sim',
  usuario: 'ana',
  cliente: { nome: null, telefone: null, pet: null },
  pet: 'rex',
  pacote: null,
  extras: { nomePessoa: null },
  dataSituacaoPagamento: null,
};
/**
 * The agenda is fixed to `['a']`, and points are off unless the second argument turns them on.
 */
const montar = (mais: Partial<ValoresFormulario> = {}, pontua = false) =>
  montarAgendamento({ ...formulario, ...mais }, ['a'], pontua);

it('makes the booking of a registered client', () => {
  expect(montar()).toMatchObject({
    agendas: ['a'],
    etapas: null,
    valor: 90.3,
    usuario: 'ana',
    pet: 'rex',
    cliente: null,
    extras: null,
  });
  // A missing key and a null differ: without points `fidelizacao` is absent, while with them 0
  // points are written as null. Likewise, no prices at all give a null total and not 0.
  expect(montar()).not.toHaveProperty('fidelizacao');
  expect(montar({}, true).fidelizacao).toBeNull();
  expect(montar({ valores: {} }).valor).toBeNull();
});

it('makes the booking of somebody without a file: what belongs to a registered client goes', () => {
  const cliente = { nome: 'Marlene', telefone: '+5551999000000', pet: null };
  // `usuario` and `pet` still come from the base form, so the test shows that `cadastrado: 'nao'`
  // clears values that are really there.
  const avulso = {
    cadastrado: 'nao',
    cliente,
    pacote: 'p',
    extras: { nomePessoa: 'Bia' },
  } as const;
  expect(montar(avulso)).toMatchObject({
    cliente,
    usuario: null,
    pet: null,
    pacote: null,
    extras: null,
  });
});

it('writes of a stored booking only what was changed, and the client along with answers', () => {
  // An undefined `etapas` against the null that `montar` gives must not count as a change, nor
  // must `id` and `estabelecimento`, which the new record lacks.
  const guardado = { ...montar(), id: 'x', estabelecimento: 'e', etapas: undefined } as Agendamento;
  expect(mudancasAgendamento(montar() as Agendamento, guardado)).toEqual({});
  expect(
    mudancasAgendamento(montar({ inicio: '11:00', termino: '12:00' }) as Agendamento, guardado),
  ).toEqual({ inicio: '11:00', termino: '12:00' });
  // `usuario` is `'ana'` on both sides and still has to be in the result, because answers are
  // written together with their client.
  const informativos = [{ id: 'alergia', titulo: 'Alergia', valor: 'Látex' }];
  expect(mudancasAgendamento(montar({ informativos }) as Agendamento, guardado)).toEqual({
    informativos,
    usuario: 'ana',
  });
});

// Each row holds a name, the new fields, the stored fields and the expected changes. An empty
// `pgto` object is already enough to keep the payment from being reopened.
it.each([
  ['a package pays what is open', { pacote: 'p' }, {}, { situacaoPagamento: 'Pago' }],
  ['but not what is paid', { pacote: 'p' }, { situacaoPagamento: 'Pix' }, {}],
  [
    'without the package it is owed again',
    {},
    { pacote: 'p', situacaoPagamento: 'Pago' },
    { situacaoPagamento: 'Pendente' },
  ],
  ['but not what somebody paid', {}, { pacote: 'p', situacaoPagamento: 'Pago', pgto: {} }, {}],
  ['the same minute', { dataSituacaoPagamento: '10:00:30' }, { quitado: true }, {}],
  ['another minute', { dataSituacaoPagamento: '10:01:00' }, { quitado: true }, 'data'],
  ['nothing is paid yet', { dataSituacaoPagamento: '10:01:00' }, {}, {}],
])('payment: %s', (_, campos, guardado, mudancas) => {
  // The formatter cuts to the minute: `10:00:30` becomes `10:00`, equal to the stored time, while
  // `10:01:00` differs.
  const mudou = mudancasPagamento(
    { pacote: null, dataSituacaoPagamento: null, ...campos } as never,
    { dataSituacaoPagamento: '10:00:00', ...guardado } as never,
    (hora) => String(hora).slice(0, 5),
  );
  // The word `data` stands for the row's own new fields, so the date is expected whole, with its
  // seconds.
  expect(mudou).toEqual(mudancas === 'data' ? campos : mudancas);
});

// The `$` in the first two patterns requires the question to end there, with no sentence about
// money after it. An empty list means no entries, undefined that they are unknown.
it.each([
  ['nothing was paid', { situacaoPagamento: 'Pendente' }, [], /agendamento\?$/],
  ['a package paid', { situacaoPagamento: 'Pago', pacote: 'p' }, [], /agendamento\?$/],
  ['paid alone', { situacaoPagamento: 'Pix' }, [{ valores: null }], /sairá do caixa/],
  ['paid by entries', { situacaoPagamento: 'Pix' }, [{ valores: { x: 5 } }], /continua no caixa/],
  ['nobody knows how', { situacaoPagamento: 'Pix' }, undefined, /pagamento registrado/],
  [
    'its proof waits',
    { pgto: { comprovante: { arquivo: { id: 'a', doc: '/x/a', caminho: 'a.png' } } } },
    [],
    /não foi validado/,
  ],
] as const)(
  'says what becomes of the money of a deleted visit: %s',
  (_, campos, lancamentos, texto) => {
    expect(perguntaExcluir({ id: 'x', ...campos }, lancamentos)).toMatch(texto);
  },
);

it('hands on to many bookings what they can have in common', () => {
  const receita = receitaPadrao({ ...montar(), estabelecimento: 'e', comanda: 'c', id: 'x' });
  expect(receita).toMatchObject({ estabelecimento: 'e', data: '2027-01-04', usuario: 'ana' });
  // `cliente` is null in the built record, so this demands that the key itself be gone and not
  // merely empty.
  for (const campo of ['id', 'comanda', 'cliente']) expect(receita).not.toHaveProperty(campo);
});

it.each([
  ['the same client keeps them', ['ana'], { pet: 'rex', extras: { nomePessoa: 'Leo' } }],
  ['another client has others', ['bia'], { pet: null, extras: null }],
  ['and so have several', ['ana', 'bia'], { pet: null, extras: null }],
])('pet and dependent in a template: %s', (_, usuario, esperado) => {
  // Pet and dependent are the same on both sides, so only the list of clients decides whether they
  // survive. The template was made for `['ana']`; adding `'bia'` clears them just as replacing her
  // does.
  const dela = { estabelecimento: 'e', pet: 'rex', extras: { nomePessoa: 'Leo' } };
  expect(receitaEditada({ ...dela, usuario }, { ...dela, usuario: ['ana'] })).toMatchObject(
    esperado,
  );
});
