/*
 * Checks two functions that take a stored entry and the fields about to change, and give those
 * fields back with what follows from them: the paid amount, or the share of each visit. Where
 * nothing follows, the changes come back as they were.
 */
import { acertarPartes, acertarValorPago } from './lancamento.rules';

it('what was paid of an entry follows its corrected amount, and goes with its payment', () => {
  const pago = { valor: 60, valorPago: 60, valorPendente: 0 };
  const comDesconto = { ...pago, valorPago: 54 };
  const pendente = { situacaoPagamento: 'Pendente' as const };
  expect(acertarValorPago(pago, { valor: 50 })).toEqual({ valor: 50, valorPago: 50 });
  // With 54 paid of 60 the two amounts differ, so a corrected valor of 50 says nothing about what
  // was paid.
  expect(acertarValorPago(comDesconto, { valor: 50 })).toEqual({ valor: 50 });
  expect(acertarValorPago(comDesconto, pendente)).toMatchObject({ valorPago: null });
  // Its instalments are entries of their own.
  const emParte = { valor: 60, valorPago: 20, valorPendente: 40 };
  expect(acertarValorPago(emParte, pendente)).toEqual(pendente);
  expect(acertarValorPago({ valor: 60 }, { valor: 50 })).toEqual({ valor: 50 });
});

it('what an entry pays of each visit makes its corrected amount', () => {
  const resto = { valor: 70, valores: { a: 35, b: 35 } };
  // 60.01 can't be halved in whole cents: the first visit takes the odd one, so that the shares
  // still add up to the new amount.
  expect(acertarPartes(resto, { valor: 60.01 })).toEqual({
    valor: 60.01,
    valores: { a: 30.01, b: 30 },
  });
  expect(acertarPartes(resto, { descricao: 'x' })).toEqual({ descricao: 'x' });
  expect(acertarPartes({ valor: 70 }, { valor: 60 })).toEqual({ valor: 60 });
});
