/*
 * Wraps the record of one order in a modal with a title bar, handing on nothing but the order's
 * id. Leaving through the bar calls `fechar` with the role 'fechar', and its type
 * `FecharModal<never>` rules out any data for the opener.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { RegistroPedidoComponent } from '../widgets/registro-pedido/registro-pedido.component';

@Component({
  selector: 'app-modal-registro-pedido',
  imports: [NavModalComponent, RegistroPedidoComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Pedido" (sair)="fechar()({ role: 'fechar' })">
      <app-registro-pedido mostrarData [id]="pedido()" />
    </nav-modal>
  `,
})
export class ModalRegistroPedidoComponent {
  /** Its id. */
  readonly pedido = input.required<string>();
  readonly fechar = input.required<FecharModal<never>>();
}
