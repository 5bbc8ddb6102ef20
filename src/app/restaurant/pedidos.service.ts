import { inject, Injectable, Injector } from '@angular/core';
import { firstValueFrom, from, map, of, switchMap, type Observable } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { onde } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { restoReais } from '../core/format/money';
import { PermissoesService } from '../core/identity/permissoes.service';
import { Memoizar } from '../core/utils/memoizar';
import { ComprovantesService } from '../finance/comprovantes.service';
import type { Pagamento } from '../finance/pagamento.model';
import type { PagamentoPedido } from '../finance/plano-pagamento.model';
import type { DispositivoImpressora } from '../media/printer/plugin-impressora';
import type { ItemPedido, Pedido } from './pedido.model';

type Id = string | null | undefined;

/** An item that is not paid, or not all of it. */
export interface ItemEmAberto {
  id: string;
  pedido: Pedido;
  item: ItemPedido;
}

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

  /** What is still to be paid, with a row for each unpaid item. Without a day, a table or a client, of all of them. */
  @Memoizar()
  obterRegistrosPagamento(data?: Id, mesa?: Id, cliente?: Id): Observable<ItemEmAberto[]> {
    const filtros = Object.entries({ data, mesa, cliente }).filter(([, valor]) => valor);
    return this.pedidos
      .obterTodos(
        ...filtros.map(([campo, valor]) => onde(campo, '==', valor)),
        onde('cancelado', '==', false),
        onde('quitado', '==', false),
      )
      .pipe(map((pedidos) => pedidos.flatMap(itensEmAberto)));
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

const itensEmAberto = (pedido: Pedido): ItemEmAberto[] =>
  Object.entries(pedido.itens ?? {})
    .filter(([, { total, valor, valorPago }]) => restoReais(total ?? valor, valorPago) > 0)
    .map(([id, item]) => ({ id, pedido, item }));
