/*
 * Shows a dialog with a notice that this part of the app is still being built, and closes with the
 * role "fechar".
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import type { Pedido } from '../../restaurant/pedido.model';

@Component({
  selector: 'app-modal-pedido',
  imports: [NavModalComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Pedido" (sair)="fechar()({ role: 'fechar' })">
      <p class="ion-padding">Esta parte do aplicativo ainda está em construção.</p>
    </nav-modal>
  `,
})
export class ModalPedidoComponent {
  readonly pedido = input.required<Partial<Pedido>>();
  /**
   * The input holds a function, hence the double call in the template: first read, then close.
   */
  readonly fechar = input.required<FecharModal<never>>();
}
