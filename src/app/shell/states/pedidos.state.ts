/*
 * Keeps two independent slots in the store, each overwritten whole by its own action and read
 * through its own selector. Nothing here empties a slot after it was read: the value stays until
 * the same action is dispatched again, with null to clear it.
 */
import { Injectable } from '@angular/core';
import { Action, Selector, State, type StateContext } from '@ngxs/store';
import { AdicionarItemPedido, SetarPedidoPagamento } from './pedidos.actions';

export interface PedidosStateModel {
  pedidoPagamento: object | null;
  adicionarItem: object | null;
}

type Contexto = StateContext<PedidosStateModel>;

/** What one restaurant screen hands to the next, which takes it away after use. */
@State<PedidosStateModel>({
  name: 'PedidosState',
  defaults: { pedidoPagamento: null, adicionarItem: null },
})
@Injectable()
export class PedidosState {
  @Selector()
  static pedidoPagamento({ pedidoPagamento }: PedidosStateModel): object | null {
    return pedidoPagamento;
  }

  @Selector()
  static adicionarItem({ adicionarItem }: PedidosStateModel): object | null {
    return adicionarItem;
  }

  @Action(SetarPedidoPagamento)
  setarPedidoPagamento(ctx: Contexto, { payload }: SetarPedidoPagamento): void {
    // A patch, so that the other slot keeps what it holds.
    ctx.patchState({ pedidoPagamento: payload });
  }

  @Action(AdicionarItemPedido)
  adicionarItemPedido(ctx: Contexto, { payload }: AdicionarItemPedido): void {
    ctx.patchState({ adicionarItem: payload });
  }
}
