import { computed, Directive, inject, input } from '@angular/core';
import { Store } from '@ngxs/store';
import { AdicionarItemPedido } from '../../shell/states/pedidos.actions';
import type { NoCategoria, NoItem } from '../cardapio-publicado.model';
import { verItem } from './itens-cardapio.rules';

/**
 * The items of a category, as a list or as a grid. An item that is picked waits in `PedidosState` for the screen around
 * the menu, which takes it from there.
 */
@Directive()
export abstract class ItensCardapio {
  private readonly store = inject(Store);

  readonly categoria = input.required<NoCategoria>();
  readonly itens = input.required<readonly NoItem[]>();
  /** A store reviews the app. */
  readonly revisao = input(false);

  protected readonly vistos = computed(() =>
    this.itens().map((item) => verItem(item, this.categoria(), this.revisao())),
  );
  protected readonly comCarrinho = computed(
    () => !this.revisao() && this.categoria().extras.adicionarCarinho,
  );

  protected adicionar(item: NoItem): void {
    this.store.dispatch(new AdicionarItemPedido(item));
  }
}
