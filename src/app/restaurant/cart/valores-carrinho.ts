/*
 * Derives four streams from the cart's form, three of which also write back to it from a `tap`;
 * those writes happen only while somebody subscribes. `valorPago` puts the cashback into the form,
 * and `dinheiro` listens to that same field to work out how much cash is enough. It calls
 * `inject`, so it has to run in an injection context.
 */
import { inject } from '@angular/core';
import { type FormControl, Validators } from '@angular/forms';
import { combineLatest, distinctUntilChanged, map, switchMap, tap, type Observable } from 'rxjs';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import { compartilhar } from '../../core/utils/fluxos';
import { FidelizacaoService } from '../../finance/fidelizacao.service';
import { CardapioService } from '../cardapio.service';
import type { Pedido } from '../pedido.model';
import { restoPedido } from '../precos.rules';
import { valorAtual } from '../widgets/campos-retirada/formulario-retirada';
import { pontosPedido } from './carrinho.rules';
import { acompanhar, type FormularioCarrinho } from './formulario-carrinho';

/** What the order earns, the cashback that can go into it, and the cash that has to be enough for the rest. */
export function observarValores(
  { controls: campos }: FormularioCarrinho,
  usarCashback: FormControl<boolean>,
  cliente$: Observable<string | null>,
) {
  const cardapio = inject(CardapioService);
  const fidelizacao = inject(FidelizacaoService);
  const valor$ = acompanhar<number>(campos.valor);
  const { formaPagamento, valorDinheiro } = campos.teleEntrega.controls;

  // When the customer changes, `switchMap` drops the answer still pending for the previous one.
  const saldo$ = cliente$.pipe(
    switchMap((cliente) => fidelizacao.consultarCashbackDisponviel(cliente)),
  );
  // Never more than the order costs and never negative: a balance of 30 on an order of 20 gives
  // 20, a balance of -5 gives 0.
  const cashback$ = combineLatest([saldo$, valor$]).pipe(
    map(([cashback, valor]) => Math.max(0, Math.min(cashback?.saldo ?? 0, valor ?? 0))),
    distinctUntilChanged(),
    compartilhar(),
  );
  // In `valorPago`, a control that is off and a cashback of 0 both become null, so the form never
  // stores a payment of 0.
  return {
    cashback: cashback$,
    valorPago: combineLatest([cashback$, acompanhar<boolean>(usarCashback)]).pipe(
      map(([cashback]) => (usarCashback.value && cashback) || null),
      tap((valorPago) => campos.valorPago.setValue(valorPago)),
    ),
    pontos: combineLatest([
      acompanhar<Pedido['itens']>(campos.itens),
      cardapio.obterOpcoesCardapio(),
      fidelizacao.pontuarCliente(),
    ]).pipe(
      map(([itens, nos, regra]) => pontosPedido(itens, nos, regra)),
      tap((pontos) => campos.fidelizacao.setValue(pontos ? { pontos } : null)),
    ),
    dinheiro: combineLatest([
      acompanhar(formaPagamento),
      valor$,
      acompanhar(campos.valorPago),
    ]).pipe(
      tap(() => {
        // Of a cart that has just arrived, the streams tell one field after the other.
        const emDinheiro = valorAtual(formaPagamento) === SituacoesPagamento.Dinheiro;
        const [valor, valorPago] = [campos.valor.value ?? 0, campos.valorPago.value];
        // `setValidators` doesn't validate by itself; either branch below does so, through
        // `setValue` or `updateValueAndValidity`.
        valorDinheiro.setValidators(
          emDinheiro ? Validators.min(restoPedido({ valor, valorPago })) : null,
        );
        if (!emDinheiro && valorDinheiro.value) valorDinheiro.setValue(null);
        else valorDinheiro.updateValueAndValidity();
      }),
    ),
  };
}
