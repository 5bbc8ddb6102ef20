/*
 * Turns the items of an order into options for the voucher form. In the filter `valor` is the
 * item's price, and items priced 0 or without a price drop out; in the map it is the item's key.
 */
import type { Opcao } from '../../core/utils/opcao.model';
import type { ItemPedido, Pedido } from '../../restaurant/pedido.model';
import { marcaQuantidade, textoVariacao } from '../../restaurant/textos-pedido.rules';

/** The items that vouchers can be printed for, each with how many there are. */
export const opcoesVales = ({
  itens,
}: Pick<Pedido, 'itens'>): Opcao<string, { quantidade: number }>[] =>
  Object.entries(itens ?? {})
    .filter(([, { valor }]) => valor)
    .map(([valor, item]) => ({
      valor,
      label: strItem(item),
      extras: { quantidade: item.quantidade || 1 },
    }));

/**
 * The variation follows in brackets, and an empty text for it adds nothing.
 */
function strItem({ quantidade, nome, variacao }: ItemPedido): string {
  const texto = textoVariacao(variacao);
  return marcaQuantidade(quantidade) + nome + (texto && ` (${texto})`);
}
