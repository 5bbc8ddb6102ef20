import { inject } from '@angular/core';
import { type FormControl, Validators } from '@angular/forms';
import { combineLatest, distinctUntilChanged, map, switchMap, tap, type Observable } from 'rxjs';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import { compartilhar } from '../../core/utils/fluxos';
import { FidelizacaoService } from '../../finance/fidelizacao.service';
import type { Pedido } from '../pedido.model';
import { restoPedido } from '../precos.rules';
import { pontosPedido } from './carrinho.rules';
import { acompanhar, type FormularioCarrinho } from './formulario-carrinho';

/** What the order earns, the cashback that can go into it, and the cash that has to be enough for the rest. */
export function observarValores(
  { controls: campos }: FormularioCarrinho,
  usarCashback: FormControl<boolean>,
  cliente$: Observable<string | null>,
) {
  const fidelizacao = inject(FidelizacaoService);
  const valor$ = acompanhar<number>(campos.valor);
  const { formaPagamento, valorDinheiro } = campos.teleEntrega.controls;

  const saldo$ = cliente$.pipe(
    switchMap((cliente) => fidelizacao.consultarCashbackDisponviel(cliente)),
  );
  const cashback$ = combineLatest([saldo$, valor$]).pipe(
    map(([cashback, valor]) => Math.max(0, Math.min(cashback?.saldo ?? 0, valor ?? 0))),
    distinctUntilChanged(),
    compartilhar(),
  );
  return {
    cashback: cashback$,
    valorPago: combineLatest([cashback$, acompanhar<boolean>(usarCashback)]).pipe(
      map(([cashback, usar]) => (usar && cashback) || null),
      tap((valorPago) => campos.valorPago.setValue(valorPago)),
    ),
    pontos: acompanhar<Pedido['itens']>(campos.itens).pipe(
      map(pontosPedido),
      tap((pontos) => campos.fidelizacao.setValue(pontos ? { pontos } : null)),
    ),
    dinheiro: combineLatest([
      acompanhar<string>(formaPagamento),
      valor$,
      acompanhar<number>(campos.valorPago),
    ]).pipe(
      tap(([forma, valor, valorPago]) => {
        const emDinheiro = forma === SituacoesPagamento.Dinheiro;
        const minimo = restoPedido({ valor: valor ?? 0, valorPago });
        valorDinheiro.setValidators(emDinheiro ? Validators.min(minimo) : null);
        if (!emDinheiro && valorDinheiro.value) valorDinheiro.setValue(null);
        else valorDinheiro.updateValueAndValidity();
      }),
    ),
  };
}
