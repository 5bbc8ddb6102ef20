import { inject, Injectable, Injector } from '@angular/core';
import { firstValueFrom, from, of, switchMap, type Observable } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { RecordService } from '../core/data/record-service';
import { PermissoesService } from '../core/identity/permissoes.service';
import { ComprovantesService } from '../finance/comprovantes.service';
import type { Pagamento } from '../finance/pagamento.model';
import type { PagamentoPedido } from '../finance/plano-pagamento.model';
import type { DispositivoImpressora } from '../media/printer/plugin-impressora';
import type { Pedido } from './pedido.model';

/** The orders of the current establishment, and the one that a customer is putting together. */
@Injectable({ providedIn: 'root' })
export class PedidosService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly comprovantes = inject(ComprovantesService);
  private readonly injector = inject(Injector);
  private readonly permissoes = inject(PermissoesService);

  private readonly pedidos = new RecordService<Pedido>('restaurante/pedidos/realizados');
  private readonly andamento = new RecordService<Pedido>('restaurante/pedidos/andamento');

  obterPedido(id: string | null | undefined): Observable<Pedido | null> {
    return this.pedidos.obter(id);
  }

  /** The signed-in person's cart. */
  obterPedidoAndamento(): Observable<Pedido | null> {
    return this.permissoes.idUsuario$.pipe(switchMap((usuario) => this.andamento.obter(usuario)));
  }

  /**
   * Rejects with the server's reason; then nothing is booked.
   *
   * @param realizados the orders are done as well
   * @param id made for one payment: sent again after a lost answer, it books nothing twice
   */
  async salvarPagamentosPedidos(
    pagamentos: PagamentoPedido[],
    realizados = false,
    pgto: Pagamento | null = null,
    id = this.bancoDados.gerarNovoId(),
  ): Promise<unknown> {
    const e = (await firstValueFrom(this.permissoes.estabelecimento$))!;
    const pedido = { tipo: 'pedido' as const, id: pagamentos[0].pedido };
    const { formaPagamento = null, comprovante } =
      (await this.comprovantes.guardarComprovante(pgto, e, pedido)) ?? {};
    return firstValueFrom(
      this.bancoDados.executarFuncao('salvarPagamentosPedidos', {
        id,
        e,
        pagamentos,
        realizados,
        pgto: { formaPagamento, comprovante: { arquivo: comprovante?.arquivo ?? null } },
      }),
    );
  }

  /** While subscribed, this phone prints the establishment's tickets; without a printer it does nothing. */
  imprimirPedidos(impressora: DispositivoImpressora | null): Observable<unknown> {
    if (!impressora) return of(null);
    return from(import('./estacao-impressao.service')).pipe(
      switchMap((m) => this.injector.get(m.EstacaoImpressaoService).imprimirFila()),
    );
  }
}
