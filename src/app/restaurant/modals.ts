import {
  FICAR_ABERTO,
  type ModaisService,
  type ResultadoModal,
} from '../core/dialogs/modais.service';
import type { NoItem } from './cardapio-publicado.model';
import type { NovoItem } from './itens-pedido.rules';

/**
 * The staff puts an item together: a new one, also from what is chosen already, or one of the order being edited. Role
 * "salvar" or "excluir", with the item to be put into that order, or taken out.
 */
export function abrirItemPedido(
  modais: ModaisService,
  itemPedido: NovoItem,
): Promise<ResultadoModal<NovoItem>> {
  return modais.abrirModal<NovoItem>(
    () =>
      import('./item/modal-adicionar-item.component').then((m) => m.ModalAdicionarItemComponent),
    { itemPedido },
    FICAR_ABERTO,
  );
}

/** The staff picks an item of the whole menu: role "adicionar". */
export function abrirCardapio(modais: ModaisService): Promise<ResultadoModal<NoItem>> {
  return modais.abrirModal<NoItem>(() =>
    import('./menu/modal-cardapio.component').then((m) => m.ModalCardapioComponent),
  );
}
