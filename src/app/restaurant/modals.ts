import type { ModaisService, ResultadoModal } from '../core/dialogs/modais.service';
import type { NoItem } from './cardapio-publicado.model';
import type { NovoItem } from './itens-pedido.rules';
import type { ItemPedido } from './pedido.model';

/**
 * The staff puts an item together: a new one, or one of the order being edited. Role "salvar" or "excluir", with the item
 * to be put into that order, or taken out.
 */
export function abrirItemPedido(
  modais: ModaisService,
  item: { itemCardapio: NoItem } | { itemPedido: ItemPedido },
): Promise<ResultadoModal<NovoItem>> {
  return modais.abrirModal<NovoItem>(
    () =>
      import('./item/modal-adicionar-item.component').then((m) => m.ModalAdicionarItemComponent),
    item,
  );
}

/** The staff picks an item of the whole menu: role "adicionar". */
export function abrirCardapio(modais: ModaisService): Promise<ResultadoModal<NoItem>> {
  return modais.abrirModal<NoItem>(() =>
    import('./menu/modal-cardapio.component').then((m) => m.ModalCardapioComponent),
  );
}
