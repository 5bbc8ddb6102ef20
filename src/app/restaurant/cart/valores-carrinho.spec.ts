/*
 * Checks, on a real cart form, how the cash field follows the order's total and the way of
 * payment.
 */
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { merge, of } from 'rxjs';
import { montarNucleo } from '../../../testing/nucleo';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import { criarFormularioCarrinho } from './formulario-carrinho';
import { observarValores } from './valores-carrinho';

it('a cart that arrives keeps the cash that needs change, until it is paid in another way', async () => {
  montarNucleo();
  const formulario = criarFormularioCarrinho();
  const { formaPagamento, valorDinheiro } = formulario.controls.teleEntrega.controls;
  const usarCashback = new FormControl(false, { nonNullable: true });
  const { dinheiro, valorPago } = TestBed.runInInjectionContext(() =>
    observarValores(formulario, usarCashback, of(null)),
  );
  // The streams write to the form from their `tap`, so nothing happens until somebody subscribes.
  merge(dinheiro, valorPago).subscribe();
  // That a value stays is true at once, so `waitFor` would prove nothing there; a fixed wait lets
  // the streams run first.
  const pausa = () => new Promise((resolve) => setTimeout(resolve, 200));
  await pausa();

  formulario.patchValue({ valor: 80 });
  formaPagamento.setValue(SituacoesPagamento.Dinheiro);
  valorDinheiro.setValue(100);
  await pausa();
  expect(valorDinheiro.value).toBe(100);
  formulario.patchValue({ valor: 120 });
  // The 100 in cash was enough for 80 but isn't for 120: the amount stays and the field turns
  // invalid.
  await vi.waitFor(() => expect(valorDinheiro.errors).toMatchObject({ min: { min: 120 } }));
  formaPagamento.setValue(SituacoesPagamento.Pix);
  await vi.waitFor(() => expect(valorDinheiro.value).toBeNull());
});
