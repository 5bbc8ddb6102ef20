/*
 * Holds the map of clients with open debts for the rest of the app to select, and
 * SetarClientesPendentes swaps it as a whole.
 */
import { Injectable } from '@angular/core';
import { Action, Selector, State, type StateContext } from '@ngxs/store';
import { SetarClientesPendentes } from './clientes.actions';

export interface ClientesStateModel {
  clientesPendentes: Record<string, unknown>;
}

@State<ClientesStateModel>({ name: 'ClientesState', defaults: { clientesPendentes: {} } })
@Injectable()
export class ClientesState {
  /** Who still owes something has a truthy value under the own id. */
  @Selector()
  static clientesPendentes({ clientesPendentes }: ClientesStateModel): Record<string, unknown> {
    return clientesPendentes;
  }

  @Action(SetarClientesPendentes)
  setarClientesPendentes(
    ctx: StateContext<ClientesStateModel>,
    { payload }: SetarClientesPendentes,
  ): void {
    // Nothing is merged: ids absent from the new payload are gone, and a null payload empties the
    // map.
    ctx.patchState({ clientesPendentes: payload ?? {} });
  }
}
