/*
 * Turns the items of an order into lines and hands each to app-item-pedido with its number,
 * counted from 1. The list is kept in a linked signal, so it outlives a moment in which the order
 * is null.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  input,
  linkedSignal,
} from '@angular/core';
import { linhasPedido } from '../../restaurant/itens-pedido.rules';
import type { ItemPedido, Pedido } from '../../restaurant/pedido.model';
import { ItemPedidoComponent } from './item-pedido/item-pedido.component';

/**
 * Asking for no more than the items lets a caller pass a part of an order.
 */
type ComItens = Pick<Pedido, 'itens'>;

/** The items of an order, numbered; a combo is listed once. */
@Component({
  selector: 'app-info-itens-pedido',
  imports: [ItemPedidoComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (item of itens(); track item.id) {
      <app-item-pedido
        [itemPedido]="item"
        [index]="$index + 1"
        [mostrarIngredientes]="!simplificado()"
      />
    }
  `,
  styles: `
    app-item-pedido {
      padding-block: 8px;
      border-top: 1px solid var(--ion-border-color);
    }
    app-item-pedido:last-of-type {
      border-bottom: 1px solid var(--ion-border-color);
    }
  `,
})
export class InfoItensPedidoComponent {
  readonly pedido = input<ComItens | null>();
  readonly simplificado = input(false, { transform: booleanAttribute });

  /** While an order is read anew, the items stay. */
  protected readonly itens = linkedSignal<ComItens | null | undefined, ItemPedido[]>({
    source: this.pedido,
    // Without an order, the previous list is returned, or an empty one at the start. An order
    // whose items are gone is still an order, so it does replace the list.
    computation: (pedido, antes) => (pedido ? linhasPedido(pedido.itens) : (antes?.value ?? [])),
  });
}
