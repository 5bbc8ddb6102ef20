import { expect, it } from 'vitest';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import type { PagamentoPedido } from '../../finance/plano-pagamento.model';
import type { ItemEmAberto } from '../../restaurant/pedido.rules';
import { comDesconto, pagamentosDaParte } from './pagamentos-parte.rules';

const { Pix } = SituacoesPagamento;

it('makes one payment for each order, of what is above nothing', () => {
  const registros = [
    { id: 'a', pedido: { id: 'p' } },
    { id: 'b', pedido: { id: 'q' } },
    { id: 'c', pedido: { id: 'p' } },
    { id: 'd', pedido: { id: 'r' } },
  ] as ItemEmAberto[];
  const parte = { valor: 1030, itens: { a: 1010, b: 7, c: 13, d: 0 } };
  expect(pagamentosDaParte(parte, registros, Pix)).toEqual([
    { pedido: 'p', valor: 10.23, itens: { a: 10.1, c: 0.13 }, formaPagamento: Pix },
    { pedido: 'q', valor: 0.07, itens: { b: 0.07 }, formaPagamento: Pix },
  ]);
});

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
