import type { ModaisService, ResultadoModal } from '../core/dialogs/modais.service';
import type { Pedido } from '../restaurant/pedido.model';

/** The staff makes or corrects an order. */
export function abrirPedido(
  modais: ModaisService,
  pedido: Partial<Pedido> | null = null,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () => import('./editor/modal-pedido.component').then((m) => m.ModalPedidoComponent),
    { pedido },
    { backdropDismiss: false, keyboardClose: false },
  );
}

/** One order by itself. */
export function abrirRegistroPedido(
  modais: ModaisService,
  pedido: string,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () =>
      import('./modal-registro-pedido/modal-registro-pedido.component').then(
        (m) => m.ModalRegistroPedidoComponent,
      ),
    { pedido },
  );
}
