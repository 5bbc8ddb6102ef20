/*
 * Checks that one person's share becomes one payment for each order, and that a discount is spread
 * over payments without losing a cent. Shares come in as whole cents, while payments hold reais.
 */
import { expect, it } from 'vitest';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import type { PagamentoPedido } from '../../finance/plano-pagamento.model';
import type { ItemEmAberto } from '../../restaurant/pedido.rules';
import { comDesconto, pagamentosDaParte } from './pagamentos-parte.rules';

const { Pix } = SituacoesPagamento;

it('makes one payment for each order, of what is above nothing', () => {
  // Two customers may choose an item at the same moment: then it has the same id in both orders.
  const registros = [
    { id: 'p/1', pedido: { id: 'p' }, item: { id: '1', valorPago: 4 } },
    { id: 'q/1', pedido: { id: 'q' }, item: { id: '1' } },
    { id: 'p/2', pedido: { id: 'p' }, item: { id: '2' } },
    { id: 'r/3', pedido: { id: 'r' }, item: { id: '3' } },
  ] as ItemEmAberto[];
  // The sums are cents: order p gets 1010 + 13 = 1023, so 10.23. Item r/3 has 0, so order r gets
  // no payment at all.
  const parte = { valor: 1030, itens: { 'p/1': 1010, 'q/1': 7, 'p/2': 13, 'r/3': 0 } };
  const comum = { formaPagamento: Pix };
  expect(pagamentosDaParte(parte, registros, Pix)).toEqual([
    { ...comum, pedido: 'p', valor: 10.23, itens: { 1: 10.1, 2: 0.13 }, pagos: { 1: 4, 2: 0 } },
    { ...comum, pedido: 'q', valor: 0.07, itens: { 1: 0.07 }, pagos: { 1: 0 } },
  ]);
});

// In the third row each floored share is 0, as 1 * 2 / 3 is below one cent. The 2 cents left over
// go to the first two payments, and neither may give more than its own cent.
it.each([
  [[30, 70], 10, [27, 63], [3, 7]],
  [[33.33, 66.67], 10, [29.99, 60.01], [3.34, 6.66]],
  [[0.01, 0.01, 0.01], 0.02, [0, 0, 0.01], [0.01, 0.01, 0]],
  [[20, 5], 25, [0, 0], [20, 5]],
  [[20, 5], 0, [20, 5], [undefined, undefined]],
])('shares a discount: %j less %f', (valores, desconto, cobrados, descontos) => {
  const pagamentos = valores.map((valor) => ({ valor }) as PagamentoPedido);
  const novos = comDesconto(pagamentos, desconto);
  expect(novos.map(({ valor }) => valor)).toEqual(cobrados);
  expect(novos.map((um) => um.desconto)).toEqual(descontos);
});
