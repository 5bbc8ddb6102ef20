import { CamposReplicacaoPedido } from '../../core/enums/pedido';
import type { ItemPedido, Pedido } from '../../restaurant/pedido.model';
import type { Cardapio } from '../../restaurant/cardapio-publicado.model';
import type { RegraPontuacaoCliente } from '../../finance/fidelizacao.model';
import {
  itensEmOrdem,
  montarItem,
  obterCategoria,
  obterItem,
  pontosItem,
} from '../../restaurant/precos.rules';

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

/**
 * The copy earns no more than its items do by today's menu and programme: who may not agree on amounts could not save it.
 *
 * @param regra null without a loyalty programme
 */
export function comPontosDeHoje(
  copia: Partial<Pedido>,
  cardapio: Cardapio,
  regra: RegraPontuacaoCliente | null,
): Partial<Pedido> {
  const pontosHoje = (item: ItemPedido): number => {
    const no = obterItem(cardapio, item.item);
    if (!regra || regra.apenasCliente || !no) return 0;
    const { valor } = montarItem(item, no, obterCategoria(cardapio, no.extras.categoria));
    const preco = Math.min(item.valor ?? 0, valor);
    return pontosItem(item.quantidade, preco, no, regra.percentual) ?? 0;
  };
  const itens = Object.entries(copia.itens ?? {}).map(([id, item]) => {
    const pontos = Math.min(item.fidelizacao?.pontos ?? 0, pontosHoje(item));
    return [id, item.fidelizacao ? { ...item, fidelizacao: pontos ? { pontos } : null } : item];
  });
  return { ...copia, ...(copia.itens && { itens: Object.fromEntries(itens) }) };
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
