import { acertarValorPago } from './lancamento.rules';

it('what was paid of an entry follows its corrected amount, and goes with its payment', () => {
  const pago = { valor: 60, valorPago: 60, valorPendente: 0 };
  const comDesconto = { ...pago, valorPago: 54 };
  const pendente = { situacaoPagamento: 'Pendente' as const };
  expect(acertarValorPago(pago, { valor: 50 })).toEqual({ valor: 50, valorPago: 50 });
  expect(acertarValorPago(comDesconto, { valor: 50 })).toEqual({ valor: 50 });
  expect(acertarValorPago(comDesconto, pendente)).toMatchObject({ valorPago: null });
  // Its instalments are entries of their own.
  const emParte = { valor: 60, valorPago: 20, valorPendente: 40 };
  expect(acertarValorPago(emParte, pendente)).toEqual(pendente);
  expect(acertarValorPago({ valor: 60 }, { valor: 50 })).toEqual({ valor: 50 });
});
