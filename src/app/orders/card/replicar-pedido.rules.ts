import { CamposReplicacaoPedido } from '../../core/enums/pedido';
import type { ItemPedido, Pedido } from '../../restaurant/pedido.model';
import { itensEmOrdem } from '../../restaurant/precos.rules';

const DOS_ITENS: readonly string[] = ['itens', 'valor', 'areas'];

/**
 * A new order like a stored one, for the editor; nothing of how that one went is in it.
 *
 * @param novoId each greater than the one before; without it the copy has no items
 */
export function replicarPedido(pedido: Pedido, novoId?: () => string): Partial<Pedido> {
  const copia: Partial<Pedido> = Object.fromEntries(
    CamposReplicacaoPedido.filter(
      (campo) => pedido[campo] !== undefined && (novoId || !DOS_ITENS.includes(campo)),
    ).map((campo) => [campo, pedido[campo]]),
  );
  return novoId && copia.itens ? { ...copia, itens: copiarItens(copia.itens, novoId) } : copia;
}

/** The parts of a combo belong to the copy of its item. */
function copiarItens(
  itens: Record<string, ItemPedido>,
  novoId: () => string,
): Record<string, ItemPedido> {
  const ids = new Map(itensEmOrdem(itens).map(({ id }) => [id, novoId()]));
  return Object.fromEntries(
    itensEmOrdem(itens).map(({ realizado: _, valorPago: _pago, ...item }) => {
      const id = ids.get(item.id)!;
      return [id, { ...item, id, itemCombo: ids.get(item.itemCombo ?? '') ?? null }];
    }),
  );
}
