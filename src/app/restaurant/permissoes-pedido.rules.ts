import { PermissoesProfissional } from '../core/enums/profissional';
import { pode, type MembroEquipe } from '../core/identity/equipe.rules';
import { centavos, restoReais, somarReais } from '../core/format/money';
import { iguais } from '../core/utils/diff-objetos';
import type { ItemPedido, Pedido } from './pedido.model';
import { SITUACOES_BLOQUEIO } from './pedido.rules';
import { ehTaxaEntrega, valorTotal } from './precos.rules';

type Gravado = Partial<Pedido> | null;

/**
 * Whether the member may make, correct (from `antes` to `depois`) or delete the order. Everybody on the staff takes
 * orders and moves them on; money that was paid for one is only booked by the server.
 *
 * @param ganhos the most points that its items earn by the menu
 * @param noCardapio what the menu asks for an item now; null for one that it no longer has
 */
export function podeGravarPedido(
  membro: MembroEquipe,
  antes: Gravado,
  depois: Gravado,
  ganhos: () => number,
  noCardapio: (item: ItemPedido) => number | null,
): boolean {
  const {
    restaurantesPodeAtualizarPedido,
    restaurantesPodeAtualizarValoresPedido,
    restaurantesPodeExcluirPedido,
  } = PermissoesProfissional;
  if (!depois) return pode(membro, restaurantesPodeExcluirPedido);
  if (pagos(depois).some((valor, i) => valor > pagos(antes)[i])) return false;
  if (!antes) {
    const pontos = maisPontos(depois);
    return (
      pontos === 0 ||
      pode(membro, restaurantesPodeAtualizarPedido) ||
      pode(membro, restaurantesPodeAtualizarValoresPedido) ||
      pontos <= ganhos()
    );
  }

  const encerrado =
    SITUACOES_BLOQUEIO.includes(antes.situacao) && antes.situacao !== depois.situacao;
  if (encerrado && !membro.administrador) return false;
  if (iguais(conta(antes), conta(depois))) return true;
  return (
    pode(membro, restaurantesPodeAtualizarPedido) &&
    (pode(membro, restaurantesPodeAtualizarValoresPedido) ||
      !Object.values(depois.itens ?? {}).some((item) =>
        maisBarato(item, antes.itens?.[item.id], noCardapio),
      ))
  );
}

/** Whether an item costs less than it did in the order, and than the menu asks for it: that is for who sets prices. */
function maisBarato(
  item: ItemPedido,
  antes: ItemPedido | undefined,
  noCardapio: (item: ItemPedido) => number | null,
): boolean {
  // Neither a part of a combo nor the delivery has a price on the menu.
  if (item.itemCombo || ehTaxaEntrega(item)) return false;
  const [valor, guardado] = [item, antes].map((um) => centavos(um?.valor));
  const mesmo = !!antes && iguais(escolha(antes), escolha(item));
  if (!mesmo || valor < guardado) {
    const preco = noCardapio(item);
    if (preco === null ? mesmo : valor < centavos(preco)) return true;
  }
  const total = valorTotal(item);
  return centavos(total) < valor * (item.quantidade ?? 1) && total !== (antes && valorTotal(antes));
}

/** What decides the price. */
const escolha = ({ item, variacao, sabores, ingredientes, upgrades, combo }: ItemPedido) =>
  [item, variacao, sabores, ingredientes, upgrades, combo].map((um) => um ?? null);

/** What is to be paid: cashback is taken off it. */
const conta = ({ itens, valor, fidelizacao }: Partial<Pedido>) => [
  itens ?? null,
  valor || 0,
  fidelizacao?.pontos || 0,
];

/** The next correction counts the points of the items again. */
const maisPontos = ({ itens, fidelizacao }: Partial<Pedido>): number => {
  const porItem = Object.values(itens ?? {}).map((item) => item.fidelizacao?.pontos ?? 0);
  return Math.max(0, fidelizacao?.pontos ?? 0, somarReais(porItem.map((um) => Math.max(0, um))));
};

const pagos = (pedido: Gravado) => [
  pedido?.valorPago ?? 0,
  restoReais(pedido?.valorPago, pedido?.cashbackPago),
  somarReais(Object.values(pedido?.itens ?? {}).map(({ valorPago }) => valorPago)),
];
