import { CategoriaTeleEntrega } from '../core/enums/pedido';
import { centavos, dividirIgual, reais } from '../core/format/money';
import { formatarValor } from '../core/format/numbers';
import type { Cardapio, NoCategoria } from './cardapio-publicado.model';
import type { ItemPedido, Pedido } from './pedido.model';
import {
  atualizarValores,
  combosOferecidos,
  ehTaxaEntrega,
  escolherIngredientes,
  itensEmOrdem,
  obterCategoria,
  obterItem,
  taxaEntrega,
} from './precos.rules';
import type { OpcaoTeleEntrega } from './restaurante.model';

type ComItens = Pick<Pedido, 'itens' | 'areas' | 'valor'>;

/** As the item form gives it: `valor` is that of one unit, `fidelizacao` counts for all. */
export type NovoItem = Omit<ItemPedido, 'id'> & { id?: string | null };

export interface ContextoItem {
  cardapio: Cardapio;
  /** Several units are one entry; those with a combo never are. */
  agrupar: boolean;
  /** Each greater than the one before. */
  novoId: () => string;
}

/** With the delivery fee. More is not read of an order, and nobody serves a longer one. */
export const MAXIMO_LINHAS = 500;
export const PEDIDO_LONGO = 'Este pedido tem itens demais, divida-o em mais de um pedido!';

/** Adds an item, or puts it in the place of the one with its id. Throws what people read when the order gets too long. */
export function adicionarItem<P extends ComItens>(
  pedido: P,
  novo: NovoItem,
  { cardapio, agrupar, novoId }: ContextoItem,
): P {
  const { quantidade: pedida, total: _total, id: proprio, ...item } = novo;
  const quantidade = Math.max(1, Math.trunc(pedida ?? 1));
  const partes = partesDoCombo(novo, cardapio);
  const combo = partes.length ? item.combo : null;
  const juntos = agrupar && !combo;
  const pontos = item.fidelizacao?.pontos;

  const outras = Object.values(pedido.itens ?? {}).filter(({ id }) => id !== proprio).length;
  const linhas = juntos ? 1 : quantidade * (1 + partes.length);
  if (outras + linhas >= MAXIMO_LINHAS) throw new Error(PEDIDO_LONGO);

  const pontosUnidade = dividirIgual(centavos(pontos), juntos ? 1 : quantidade);
  const itens = { ...pedido.itens };
  for (const [unidade, parte] of pontosUnidade.entries()) {
    const id = (!unidade && proprio) || novoId();
    itens[id] = {
      ...item,
      id,
      combo,
      fidelizacao: pontos ? { pontos: reais(parte) } : null,
      ...(juntos &&
        quantidade > 1 && { quantidade, total: reais(centavos(item.valor) * quantidade) }),
    };
    trocarPartes(itens, id, combo, partes, novoId);
  }
  return atualizarValores({ ...pedido, itens: taxaNoFim(itens) });
}

export function removerItem<P extends ComItens>(pedido: P, id: string): P {
  const restantes = Object.entries(pedido.itens ?? {}).filter(
    ([chave, { itemCombo }]) => chave !== id && itemCombo !== id,
  );
  return atualizarValores({ ...pedido, itens: Object.fromEntries(restantes) });
}

/**
 * Charges the chosen delivery option, and nothing without one. An order that is charged rightly comes back as the same
 * object.
 */
export function cobrarEntrega<P extends ComItens>(
  pedido: P,
  opcao: OpcaoTeleEntrega | null | undefined,
  novoId: () => string,
): { pedido: P; mensagem: string | null } {
  const atual = Object.values(pedido.itens ?? {}).find(ehTaxaEntrega);
  if (!opcao) return { pedido: atual ? removerItem(pedido, atual.id) : pedido, mensagem: null };
  const { valor: taxaAtual, mensagem } = taxaEntrega(opcao, pedido.itens);
  // What somebody has paid for it already stays its price.
  const valor = Math.max(taxaAtual ?? 0, atual?.valorPago ?? 0) || null;
  if (atual?.item === opcao.valor && (atual.valor ?? null) === valor) return { pedido, mensagem };
  const id = atual?.id ?? novoId();
  const taxa: ItemPedido = {
    ...(atual?.valorPago && { valorPago: atual.valorPago }),
    id,
    categoria: CategoriaTeleEntrega,
    nomeCategoria: 'Tele Entrega',
    item: opcao.valor,
    nome: opcao.label,
    area: null,
    valor,
  };
  const itens = taxaNoFim({ ...pedido.itens, [id]: taxa });
  return { pedido: atualizarValores({ ...pedido, itens }), mensagem };
}

/** What customers see of an order: without the parts of combos, which stand with their item. */
export const linhasPedido = (itens: Pedido['itens']): ItemPedido[] =>
  itensEmOrdem(itens).filter(({ itemCombo }) => !itemCombo);

/** What was ordered, as people count it: the delivery fee is none of it. */
export const produtosPedido = (itens: Pedido['itens']): ItemPedido[] =>
  linhasPedido(itens).filter((item) => !ehTaxaEntrega(item));

/** Whether there is anything in it besides the delivery fee. */
export const temProdutos = ({ itens }: Pick<Pedido, 'itens'>): boolean =>
  Object.values(itens ?? {}).some((item) => !ehTaxaEntrega(item));

/** Those of the menu whose days and hours the order keeps. */
export function categoriasDosItens(itens: Pedido['itens'], cardapio: Cardapio): NoCategoria[] {
  const produtos = Object.values(itens ?? {}).filter((item) => !ehTaxaEntrega(item));
  const ids = [...new Set(produtos.map(({ categoria }) => categoria))].sort();
  return ids.flatMap((id) => obterCategoria(cardapio, id) ?? []);
}

/** One line for each category of which too few items are in the order. */
export function faltasMinimo(itens: Pedido['itens'], cardapio: Cardapio): string[] {
  const quantidades = new Map<string, number>();
  for (const { categoria, quantidade } of linhasPedido(itens)) {
    const contada = obterCategoria(cardapio, categoria)?.extras.quantidadeMinimaItens?.[0];
    if (contada) quantidades.set(contada, (quantidades.get(contada) ?? 0) + (quantidade ?? 1));
  }
  return [...quantidades].flatMap(([id, quantidade]) => {
    const no = obterCategoria(cardapio, id);
    const minimo = no?.extras.quantidadeMinimaItens?.[1] ?? 0;
    const falta = minimo - quantidade;
    if (falta <= 0) return [];
    const unidades = falta === 1 ? '1 unidade' : `${falta} unidades`;
    return `Pedido mínimo de ${minimo} unidades, adicione mais ${unidades} de qualquer ítem da categoria '${no!.labelCompleto}'!`;
  });
}

/** One line for each item of which the order has more than there is. */
export function faltasEstoque(itens: Pedido['itens'], cardapio: Cardapio): string[] {
  return [...quantidadesPorItem(itens)].flatMap(([id, quantidade]) => {
    const no = obterItem(cardapio, id);
    const estoque = no?.extras.quantidadeEstoque ?? Infinity;
    if (quantidade <= estoque) return [];
    return estoque > 0
      ? `Temos somente ${estoque} de '${no!.label}' em estoque!`
      : `'${no!.label}' está esgotado!`;
  });
}

/** What a customer has to see before the order is sent: the menu has changed since. */
export const avisoPedidoMudou = (valor: number | undefined, sumiram: boolean): string =>
  sumiram
    ? 'Alguns itens do seu pedido não estão mais disponíveis, confira o seu pedido e conclua novamente!'
    : `O valor do seu pedido mudou para R$ ${formatarValor(valor, 'valor')}, confira o seu pedido e conclua novamente!`;

/** How many of each item of the menu an order takes, those in combos too. */
export function quantidadesPorItem(itens: Pedido['itens']): Map<string, number> {
  const quantidades = new Map<string, number>();
  for (const item of Object.values(itens ?? {})) {
    if (!item.item || ehTaxaEntrega(item)) continue;
    quantidades.set(item.item, (quantidades.get(item.item) ?? 0) + (item.quantidade ?? 1));
  }
  return quantidades;
}

/** The items that come with the chosen combo; none when it is no longer offered. */
export function partesDoCombo(
  { item, combo }: Pick<ItemPedido, 'item' | 'combo'>,
  cardapio: Cardapio,
): Omit<ItemPedido, 'id'>[] {
  const no = obterItem(cardapio, item);
  if (!combo || !no) return [];
  const combos = combosOferecidos(no, obterCategoria(cardapio, no.extras.categoria));
  const itens = combos.find(({ valor }) => valor === combo)?.extras?.itens ?? [];
  return itens.flatMap(({ id, variacao }) => {
    const parte = obterItem(cardapio, id);
    if (!parte) return [];
    const { categoria, nomeCategoria, area, ingredientes } = parte.extras;
    return {
      categoria,
      nomeCategoria,
      area: area ?? null,
      item: id,
      nome: parte.label,
      variacao: variacao ?? null,
      valor: 0,
      ingredientes:
        escolherIngredientes(ingredientes, null)?.map((um) => ({ ...um, valor: 0 })) ?? null,
      upgrades: null,
      realizado: false,
      combo,
    };
  });
}

/** An item that keeps its combo keeps the parts that it has. */
function trocarPartes(
  itens: Record<string, ItemPedido>,
  dono: string,
  combo: string | null | undefined,
  partes: Omit<ItemPedido, 'id'>[],
  novoId: () => string,
): void {
  const atuais = Object.values(itens).filter(({ itemCombo }) => itemCombo === dono);
  for (const { id } of atuais.filter((atual) => atual.combo !== combo)) delete itens[id];
  const mantidas = atuais.filter((atual) => atual.combo === combo).map(({ item }) => item);
  for (const parte of partes) {
    const mantida = mantidas.indexOf(parte.item);
    if (mantida >= 0) {
      mantidas.splice(mantida, 1);
      continue;
    }
    const id = novoId();
    itens[id] = { ...parte, id, itemCombo: dono };
  }
}

/** The delivery fee has the greatest id, as the items are read in the order of their ids. */
export function taxaNoFim(itens: Record<string, ItemPedido>): Record<string, ItemPedido> {
  const taxa = Object.values(itens).find(ehTaxaEntrega);
  const ultimo = itensEmOrdem(itens).at(-1);
  if (!taxa || ultimo === taxa) return itens;
  const { [taxa.id]: _taxa, ...outros } = itens;
  const id = String(Number(ultimo!.id) + 1);
  return { ...outros, [id]: { ...taxa, id } };
}
