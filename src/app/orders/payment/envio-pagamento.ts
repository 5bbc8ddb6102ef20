import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { firstValueFrom, skip, timer } from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import type { SituacoesPagamento } from '../../core/enums/financeiro';
import { iguais } from '../../core/utils/diff-objetos';
import { converterOptionValor } from '../../core/utils/opcoes';
import type { PagamentoPedido } from '../../finance/plano-pagamento.model';
import { PedidosService } from '../../restaurant/pedidos.service';
import { abrirPagamentoPedidos, prepararPagamento } from '../modals';
import { ContaPagamento } from './conta-pagamento';
import type { PagamentoConfirmado } from './gestao-modal-pagamento.component';
import { comDesconto, pagamentosDaParte } from './pagamentos-parte.rules';

/** For the live orders to show a payment: before, the others would be told too much. */
const ESPERA_PEDIDOS = 10_000;
const CONFIRA =
  'Um pagamento desta conta acabou de ser registrado. Confira o que ainda falta pagar antes de confirmar outro!';

/** Has what one person pays of the bill checked, and books it once. */
@Injectable()
export class EnvioPagamento {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly conta = inject(ContaPagamento);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);
  private readonly comLoading = comLoading();

  private readonly devidos$ = toObservable(this.conta.devidos);
  private pagando = false;
  /** Since the last payment was sent: it failed; the live orders show one. Both, when only its answer got lost. */
  private falhou = false;
  private registrado = false;
  /** Sent again after a lost answer, a payment keeps its id: the server books it once. */
  private tentativa: { id: string; pagamentos: PagamentoPedido[] } | null = null;

  constructor() {
    void prepararPagamento(this.modais);
    this.conta.retomada$.pipe(takeUntilDestroyed()).subscribe(() => {
      this.registrado = true;
      if (this.falhou) void this.modais.alerta(CONFIRA);
    });
  }

  /**
   * One payment at a time, from the press on its button until it is booked or given up. False when an amount has to be
   * corrected first.
   */
  async pagar(pagante: number): Promise<boolean> {
    if (this.pagando) return true;
    // The amount typed last may have been handed over by this very press.
    this.conta.concluirDigitacao();
    if (this.conta.formulario.invalid) return false;
    this.pagando = true;
    await this.confirmar(pagante).finally(() => (this.pagando = false));
    return true;
  }

  private async confirmar(pagante: number): Promise<void> {
    const registros = this.conta.registros();
    const { formaPagamento } = this.conta.lancamentos.at(pagante).controls;
    const itensPagamento = pagamentosDaParte(
      this.conta.divisao().partes[pagante],
      registros,
      converterOptionValor(formaPagamento.value) as SituacoesPagamento,
    );
    if (!itensPagamento.length) return;
    this.conta.guardar(pagante);
    const { role, data } = await abrirPagamentoPedidos(this.modais, {
      pedidos: Object.fromEntries(registros.map(({ pedido }) => [pedido.id, pedido])),
      itensPagamento,
    });
    if (role !== 'confirmar' || !data) return this.conta.esquecer();
    if (await this.enviar(itensPagamento, data)) this.conta.concluir();
  }

  /** Null when it was not booked, or nobody knows. */
  private async enviar(
    itensPagamento: PagamentoPedido[],
    { desconto, bandeiraCartao, realizados, pgto }: PagamentoConfirmado,
  ): Promise<true | null> {
    const pagamentos = comDesconto(itensPagamento, desconto).map((pagamento) => ({
      ...pagamento,
      ...(bandeiraCartao && { bandeiraCartao }),
    }));
    if (!iguais(this.tentativa?.pagamentos, pagamentos)) {
      this.tentativa = { id: this.bancoDados.gerarNovoId(), pagamentos };
    }
    const { id } = this.tentativa!;
    this.falhou = this.registrado = false;
    const pago = await this.comLoading(
      'Salvando...',
      async () => {
        const mostrado = firstValueFrom(this.devidos$.pipe(skip(1)), { defaultValue: null });
        await this.pedidos.salvarPagamentosPedidos(pagamentos, realizados, pgto, id);
        await Promise.race([mostrado, firstValueFrom(timer(ESPERA_PEDIDOS))]);
        return true as const;
      },
      {
        aoFalhar: (erro) => {
          this.falhou = true;
          this.modais.mostrarErro(this.registrado ? CONFIRA : erro);
        },
      },
    );
    if (pago) this.tentativa = null;
    return pago;
  }
}
