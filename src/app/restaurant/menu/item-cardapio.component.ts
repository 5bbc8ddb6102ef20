import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { Store } from '@ngxs/store';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { AdicionarItemPedido } from '../../shell/states/pedidos.actions';
import type { ItemVisto } from './itens-cardapio.rules';

/**
 * An item of the menu: a row, or with `class="cartao"` a card. One that is picked waits in `PedidosState` for the screen
 * around the menu, which takes it from there.
 */
@Component({
  selector: 'app-item-cardapio',
  imports: [UtilsClickDirective, UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './item-cardapio.component.html',
  styleUrl: './item-cardapio.component.css',
})
export class ItemCardapioComponent {
  readonly item = input.required<ItemVisto>();

  private readonly store = inject(Store);

  protected adicionar(): void {
    this.store.dispatch(new AdicionarItemPedido(this.item().no));
  }
}
