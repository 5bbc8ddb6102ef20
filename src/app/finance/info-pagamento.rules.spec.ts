/*
 * Checks how bookings, entries and orders show their payment: its date, its situation, whose it
 * is, and whether it can be undone, charged or given a receipt. The same fields mean different
 * things by kind of record, so several cases pass similar data under different kinds. An order
 * goes by whether it is settled, the others by their payment situation.
 */
import { comprovanteAguardando } from './comprovante.rules';
import {
  canceladoSemCobranca,
  clienteDoRegistro,
  dataPagamentoMostrada,
  podeSerDesfeito,
  type RegistroPago,
  situacaoMostrada,
  temRecibo,
  valorParaColar,
} from './info-pagamento.rules';
import type { TipoRegistro } from './registro-financeiro.model';

/**
 * Plain words can stand in for timestamps because the rule under test hands dates on without
 * reading them; the cast only satisfies the types.
 */
const data = (texto: string) => texto as never;

// Validation decides the order of preference. Before it, the sending date comes first, then the
// payment date; after it, the payment date wins and the validation date is the fallback.
it.each<[RegistroPago, string | undefined]>([
  [{ dataSituacaoPagamento: data('paga') }, 'paga'],
  [{ pgto: { comprovante: { data: data('enviada') } } }, 'enviada'],
  [
    {
      dataSituacaoPagamento: data('paga'),
      pgto: {
        comprovante: { data: data('enviada'), validacao: { data: data('vista'), usuario: null } },
      },
    },
    'paga',
  ],
  [{ pgto: { comprovante: { validacao: { data: data('vista'), usuario: null } } } }, 'vista'],
])('of %j the payment date is %s', (registro, esperada) => {
  expect(dataPagamentoMostrada(registro)).toBe(esperada);
});

it('knows an order by whether it is settled, and whose a record is', () => {
  // The situation "Pix" is ignored for an order: without the settled flag it still counts as
  // pending.
  expect(situacaoMostrada('pedido', { situacaoPagamento: 'Pix' })).toBe('Pendente');
  expect(situacaoMostrada('pedido', { quitado: true })).toBe('Pago');
  expect(situacaoMostrada('lancamento', {})).toBe('Pendente');
  // Both fields are filled, so the result shows which one each kind reads.
  const registro = { usuario: 'u', cliente: 'c' };
  expect(clienteDoRegistro('agendamento', registro)).toBe('u');
  expect(clienteDoRegistro('pedido', registro)).toBe('c');
  expect(temRecibo('lancamento', { quitado: true, agendamentos: ['a'] })).toBe(true);
  // An empty list counts as no visits, just like a missing one.
  expect(temRecibo('lancamento', { quitado: true, agendamentos: [] })).toBe(false);
});

// A part payment makes an order reversible but not a booking, whose amount paid is not looked at.
// In the second row the 5 paid stand beside -5 points, and valorRecebido must not count them as
// money received.
it.each<[TipoRegistro, RegistroPago, boolean]>([
  ['pedido', { valorPago: 57.86 }, true],
  ['pedido', { valorPago: 5, fidelizacao: { pontos: -5 } }, false],
  ['pedido', { quitado: true }, true],
  ['agendamento', { situacaoPagamento: 'Pix' }, true],
  ['agendamento', { valorPago: 5 }, false],
])('of a %s with %j the payment can be taken back: %s', (tipo, registro, pode) => {
  expect(podeSerDesfeito(tipo, registro)).toBe(pode);
});

it('asks nobody to pay for what was called off, unless that is charged', () => {
  const cancelado = { situacao: 'Cancelado' };
  expect(canceladoSemCobranca('agendamento', cancelado)).toBe(true);
  // The charge matters for bookings only; a cancelled order is never asked for, whatever that flag
  // says.
  expect(canceladoSemCobranca('agendamento', { ...cancelado, cobrado: true })).toBe(false);
  expect(canceladoSemCobranca('pedido', cancelado)).toBe(true);
  expect(canceladoSemCobranca('agendamento', { situacao: 'Aguardando Confirmação' })).toBe(false);
  expect(canceladoSemCobranca('lancamento', {})).toBe(false);
});

it('knows a proof that waits for the staff', () => {
  const arquivo = { id: 'f' };
  const validacao = { data: data('vista'), usuario: 'rafael' };
  // A file without validation is waiting; once validation exists, or with no proof at all, nothing
  // is.
  expect(comprovanteAguardando({ comprovante: { arquivo } as never })).toBe(true);
  expect(comprovanteAguardando({ comprovante: { arquivo, validacao } as never })).toBe(false);
  expect(comprovanteAguardando({ formaPagamento: 'x' })).toBe(false);
});

it('copies an amount as banks read it', () => {
  // Two decimals are kept even for whole amounts, and thousands get no separator: 1234 becomes
  // "1234,00", not "1.234,00".
  expect([32.5, 1234].map(valorParaColar)).toEqual(['32,50', '1234,00']);
});
