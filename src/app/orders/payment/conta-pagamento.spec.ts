/*
 * Plays a split bill through payments whose confirmation and live orders arrive in either order.
 * Each test starts from the same three parts, and reading them first runs the effect that rebuilds
 * the rows when items or people change.
 */
import { TestBed } from '@angular/core/testing';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import type { ItemPedido, Pedido } from '../../restaurant/pedido.model';
import { ContaPagamento } from './conta-pagamento';

const { CartaoDebito, Dinheiro, Pix } = SituacoesPagamento;
const pedido = { id: 'p' } as Pedido;
const registro = (id: string, valor: number, valorPago = 0) => ({
  id,
  pedido,
  item: { id, valor, valorPago } satisfies ItemPedido,
});

function montar() {
  TestBed.configureTestingModule({ providers: [ContaPagamento] });
  const conta = TestBed.inject(ContaPagamento);
  const ver = () => {
    TestBed.tick();
    return conta.lancamentos
      .getRawValue()
      .map(({ valor, formaPagamento }) => [valor, formaPagamento]);
  };
  conta.registros.set([registro('a', 60), registro('b', 30)]);
  conta.dividir(3);
  // Runs the effect, so that the three rows exist before an item is pinned and a form of payment
  // chosen.
  ver();
  // The 60 stays shared, 20 each, and the 30 goes to the person at index 2, who then owes 50.
  conta.fixar('b', 2, true);
  conta.lancamentos.at(1).controls.formaPagamento.setValue(Pix);
  return { conta, ver };
}

const divididos = [
  [20, Dinheiro],
  [20, Pix],
  [50, Dinheiro],
];

it('keeps the parts of the others when one has paid, however soon the orders show it', () => {
  const { conta, ver } = montar();
  expect(ver()).toEqual(divididos);
  const pagos = [registro('a', 60, 20), registro('b', 30)];

  conta.guardar(0);
  conta.registros.set(pagos);
  expect(ver()).toEqual(divididos.slice(1));
  conta.concluir();
  expect(ver()).toEqual(divididos.slice(1));
  expect(conta.pessoas()).toBe(2);

  // Now the answer comes before the orders do, and somebody chooses anew meanwhile.
  conta.guardar(1);
  conta.concluir();
  // The orders still show 70 owed, so the amount is provisional, while Pix already belongs to the
  // one who is left.
  expect(ver()).toMatchObject([[expect.any(Number), Pix]]);
  conta.lancamentos.at(0).controls.formaPagamento.setValue(CartaoDebito);
  conta.registros.set([registro('a', 60, 40)]);
  expect(ver()).toEqual([[20, CartaoDebito]]);
});

it('stays as it was when a payment fails, and begins anew with other items', () => {
  const { conta, ver } = montar();
  conta.guardar(0);
  conta.esquecer();
  conta.concluir();
  expect(ver()).toEqual(divididos);

  conta.guardar(0);
  // Item c was not on the bill, so 40 + 30 is split anew among three, with the odd cent for the
  // first.
  conta.registros.set([registro('a', 60, 20), registro('c', 30)]);
  expect(ver().map(([valor]) => valor)).toEqual([23.34, 23.33, 23.33]);
});
