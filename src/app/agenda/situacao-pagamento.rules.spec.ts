/*
 * Checks the rules behind the payment button of bookings and cash book entries: which choices it
 * offers, what the payment form begins with and which fields are written afterwards. Bookings and
 * entries are first brought into one common shape, and `tipo` then decides where they differ.
 * `toStrictEqual` is used where a key that is present but undefined must be told from one that is
 * absent.
 */
import type { Timestamp } from 'firebase/firestore';
import { OpcoesSituacoesPagamento } from '../core/enums/financeiro';
import type { Lancamento } from '../finance/lancamento.model';
import type { RetornoPagamento } from '../finance/pagamento.model';
import type { Agendamento } from '../scheduling/agendamento.model';
import {
  camposPagos,
  camposSemDetalhes,
  escolhasPagamento,
  infoPagamento,
  pagamentoAgendamento,
  pagamentoLancamento,
} from './situacao-pagamento.rules';

const agendamento = { id: 'a', usuario: 'ana', valor: 50, valores: { corte: 50 } };

// The client's finances need both the permission and a client, and the shop needs a client even
// when `loja` is true. An entry gets neither the extra item nor the shop.
it.each([
  {
    quem: 'who may change payments',
    tipo: 'agendamento' as const,
    cliente: 'ana',
    acesso: { pode: true, loja: true },
    esperado: [
      'Financeiro do Cliente',
      'Pendente',
      'Adicionar item extra',
      'Produtos / Loja',
      'Lançamentos associados',
    ],
  },
  {
    quem: 'everybody else',
    tipo: 'agendamento' as const,
    cliente: 'ana',
    acesso: { pode: false, loja: true },
    esperado: ['Adicionar item extra', 'Produtos / Loja'],
  },
  {
    quem: 'a client without a file',
    tipo: 'agendamento' as const,
    cliente: null,
    acesso: { pode: true, loja: true },
    esperado: ['Pendente', 'Adicionar item extra', 'Lançamentos associados'],
  },
  {
    quem: 'an entry',
    tipo: 'lancamento' as const,
    cliente: 'ana',
    acesso: { pode: true, loja: true },
    esperado: ['Financeiro do Cliente', 'Pendente', 'Lançamentos associados'],
  },
])('offers $quem what there is to do', ({ tipo, cliente, acesso, esperado }) => {
  // The payment situations are handed in, so without the permission the list is empty and
  // "Pendente" drops out. One option is enough to see where they are placed.
  const situacoes = acesso.pode ? OpcoesSituacoesPagamento.slice(0, 1) : [];
  expect(escolhasPagamento({ tipo, cliente }, situacoes, acesso).map(({ label }) => label)).toEqual(
    esperado,
  );
});

it('begins with the present payment only while it stays of the same kind', () => {
  const agora = new Date('2027-01-10T12:00:00Z');
  const paga = new Date('2027-01-02T12:00:00Z');
  const pgto = { formaPagamento: 'chave' };
  const pago = pagamentoAgendamento({
    ...agendamento,
    situacaoPagamento: 'Pix',
    dataSituacaoPagamento: paga as unknown as Timestamp,
    pgto,
  } as unknown as Agendamento);
  // Still Pix: the date of 2 January and the payment details are both kept.
  expect(infoPagamento(pago, 'Pix', agora)).toMatchObject({ data: paga, pgto, valor: 50 });
  // From Pix to cash the date stays, but the details belonged to the old kind and become null.
  expect(infoPagamento(pago, 'Dinheiro', agora)).toMatchObject({ data: paga, pgto: null });
  const aberto = pagamentoLancamento({ id: 'l', valor: 9 } as Lancamento);
  // Nothing was paid before, so the date is the present moment.
  expect(infoPagamento(aberto, 'Pix', agora)).toMatchObject({ data: agora, valor: 9 });
  const entrada = { id: 'l', tipo: 'Entrada', valor: 9 } as Lancamento;
  // The open amount is the full 9 for an unpaid "Entrada", and null once it is paid or when it is
  // a "Saída".
  const emAberto = (campos: object) =>
    infoPagamento(pagamentoLancamento({ ...entrada, ...campos }), 'Pix', agora).emAberto;
  expect([{}, { situacaoPagamento: 'Pix' }, { tipo: 'Saída' }].map(emAberto)).toEqual([
    9,
    null,
    null,
  ]);
});

it('stores prices by service and points of a booking only, and takes an old payment away', () => {
  const data = new Date();
  const retorno: RetornoPagamento = { data, valor: 40, valores: { corte: 40 }, fidelizacao: {} };
  // The empty `fidelizacao` of the form leaves no key behind, while `pgto` has to be there as
  // undefined for the old payment to go.
  expect(
    camposPagos({ tipo: 'agendamento', detalhes: {}, pgto: null }, 'Pix', retorno),
  ).toStrictEqual({
    dataSituacaoPagamento: data,
    valor: 40,
    valores: { corte: 40 },
    pgto: undefined,
  });
  // The booking had 30 points and the form returns null: that null is written, so points can be
  // taken away again.
  const detalhes = { fidelizacao: { pontos: 30 } };
  const semPontos = { ...retorno, fidelizacao: { pontos: null } };
  expect(
    camposPagos({ tipo: 'agendamento', detalhes, pgto: null }, 'Pix', semPontos),
  ).toMatchObject({
    fidelizacao: { pontos: null },
  });
  // Prices by service and the 4 points are dropped for an entry, even though the form returned
  // them.
  expect(
    camposPagos({ tipo: 'lancamento', detalhes, pgto: null }, 'Pix', {
      ...retorno,
      fidelizacao: { pontos: 4 },
    }),
  ).toStrictEqual({
    dataSituacaoPagamento: data,
    valor: 40,
    pgto: undefined,
  });
});

it('keeps the proof that was checked when a payment is corrected', () => {
  const arquivo = { id: 'foto', doc: 'd', caminho: 'c' };
  const validacao = { data: {} as Timestamp, usuario: 'u' };
  const pgto = { formaPagamento: 'a', comprovante: { arquivo, validacao } };
  // The form returns the same file without its `validacao`; the result must still carry the stored
  // one, or correcting the amount to 40 would undo the check.
  const corrigido = { valor: 40, pgto: { formaPagamento: 'a', comprovante: { arquivo } } };
  const registro = { tipo: 'agendamento', detalhes: {}, pgto } as const;
  expect(camposPagos(registro, 'Pix', corrigido as RetornoPagamento)).toMatchObject({ pgto });
});

// The booking takes the date passed in. For an entry the key must be absent altogether, since an
// undefined date would fail the strict comparison.
it('dates a booking that is owed again, and leaves an entry its date', () => {
  expect(camposSemDetalhes('agendamento', 'agora')).toStrictEqual({
    dataSituacaoPagamento: 'agora',
    pgto: undefined,
  });
  expect(camposSemDetalhes('lancamento', 'agora')).toStrictEqual({ pgto: undefined });
});
