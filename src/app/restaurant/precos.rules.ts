import { CategoriaTeleEntrega } from '../core/enums/pedido';
import { arredondarReais, centavos, reais, restoReais, somarReais } from '../core/format/money';
import { isNull } from '../core/utils/opcoes';
import type { VariacaoEscolhida } from './cardapio.model';
import type {
  Cardapio,
  NoCategoria,
  NoCombo,
  NoIngrediente,
  NoItem,
  NoSabor,
  OpcaoVariacao,
  OpcoesVariacao,
} from './cardapio-publicado.model';
import type { IngredienteItem, ItemPedido, Pedido, SaborItem } from './pedido.model';
import { custa, faixaPrecos } from './precos-cardapio.rules';
import type { OpcaoTeleEntrega } from './restaurante.model';

/**
 * What everything costs: pickers, item form, cart, the staff's editor and the server count with these functions, so that
 * all show one figure. Prices come from the published menu, never from the order; amounts are in reais, without parts of
 * a cent.
 */

/** Quantities that one may choose. An ingredient with a minimum of 0 is in the item, and may be left out. */
export function limitesIngrediente({ min, max }: NoIngrediente, upgrade = false) {
  const minimo = upgrade ? 0 : Math.max(min ?? 0, 0);
  return { minimo, maximo: Math.max(max ?? 1, minimo, upgrade ? 0 : 1) };
}

/**
 * An ingredient in the chosen quantity, or as it comes with the item. Its first portion belongs to the item; an upgrade
 * is paid from the first one on.
 */
export function escolherIngrediente(
  no: NoIngrediente,
  quantidade?: number | null,
  upgrade = false,
): IngredienteItem {
  const { minimo, maximo } = limitesIngrediente(no, upgrade);
  const padrao = upgrade ? 0 : minimo || 1;
  const escolhida = Math.min(Math.max(Math.trunc(quantidade ?? padrao), minimo), maximo);
  const pagas = upgrade ? escolhida : Math.max(escolhida - 1, 0);
  return {
    id: no.id,
    nome: no.nome,
    quantidade: escolhida,
    valor: reais(pagas * centavos(no.valor)),
  };
}

type Escolhidos = readonly Pick<IngredienteItem, 'id' | 'quantidade'>[] | null | undefined;

/** All that the item has, in the menu's order; null when that is nothing. */
export function escolherIngredientes(
  nos: readonly NoIngrediente[] | null | undefined,
  escolhidos: Escolhidos,
): IngredienteItem[] | null {
  return ouNull((nos ?? []).map((no) => escolherIngrediente(no, quantidadeDe(no, escolhidos))));
}

/** Only what was added; null when that is nothing. */
export function escolherUpgrades(
  nos: readonly NoIngrediente[] | null | undefined,
  escolhidos: Escolhidos,
): IngredienteItem[] | null {
  const todos = (nos ?? []).map((no) =>
    escolherIngrediente(no, quantidadeDe(no, escolhidos), true),
  );
  return ouNull(todos.filter(({ quantidade }) => quantidade > 0));
}

/**
 * The flavours that are still offered, in the order chosen. One that is chosen again costs again only where the menu says
 * so; its extra ingredients always do.
 */
export function escolherSabores(
  nos: readonly NoSabor[] | null | undefined,
  escolhidos: readonly Pick<SaborItem, 'id' | 'ingredientes'>[] | null | undefined,
): SaborItem[] {
  const vistos = new Set<string>();
  return (escolhidos ?? []).flatMap((escolhido) => {
    const no = nos?.find(({ valor }) => valor === escolhido.id);
    if (!no) return [];
    const repetido = vistos.has(no.valor);
    vistos.add(no.valor);
    const proprio = repetido && !no.extras?.somarOcorrencias ? 0 : no.extras?.valor;
    const ingredientes = escolherIngredientes(no.extras?.ingredientes, escolhido.ingredientes);
    const valor = somarReais([proprio, ...valoresDe(ingredientes)]);
    return [{ id: no.valor, nome: no.label, valor: valor || null, ingredientes }];
  });
}

/** What is chosen of each group; null while a choice is missing, or no longer offered. */
function opcoesEscolhidas(
  opcoes: OpcoesVariacao | null | undefined,
  variacao: VariacaoEscolhida | null | undefined,
): OpcaoVariacao[] | null {
  const escolhas = Array.isArray(opcoes)
    ? [opcoes.find(({ valor }) => valor === variacao)]
    : Object.values(opcoes ?? {}).map((grupo) =>
        grupo.opcoes.find(
          ({ valor }) => typeof variacao === 'object' && valor === variacao?.[grupo.label],
        ),
      );
  return escolhas.every((opcao) => opcao !== undefined) ? escolhas : null;
}

/** Null while a choice is missing, or no longer offered. */
export function valorVariacao(
  opcoes: OpcoesVariacao | null | undefined,
  variacao: VariacaoEscolhida | null | undefined,
): number | null {
  const escolhas = opcoesEscolhidas(opcoes, variacao);
  return escolhas && somarReais(escolhas.map(({ extras }) => extras?.valor));
}

/** The item's own extras, else its category's, without those that are ingredients of it already. */
export function upgradesOferecidos(no: NoItem, categoria: NoCategoria | null): NoIngrediente[] {
  const ingredientes = (no.extras.ingredientes ?? []).map(({ id }) => id);
  const upgrades = no.extras.upgrades ?? categoria?.extras.upgrades ?? [];
  return upgrades.filter(({ id }) => !ingredientes.includes(id));
}

export const combosOferecidos = (no: NoItem, categoria: NoCategoria | null): NoCombo[] =>
  no.extras.combos ?? categoria?.extras.combos ?? [];

/** Told where somebody wants what `montarItem` finds without a price. */
export const SEM_PRECO = 'Este item ainda não tem preço e não pode ser pedido!';

/** What customers choose of an item. */
export type EscolhaItem = Pick<
  ItemPedido,
  'variacao' | 'sabores' | 'ingredientes' | 'upgrades' | 'combo'
>;

export interface ItemMontado {
  /** As far as the menu offers it, with today's prices. */
  escolha: EscolhaItem;
  /** Of one unit, without what the combo costs. */
  valorSemCombo: number;
  /** Of one unit. */
  valor: number;
  /** The size, or flavours that one must choose, are missing. */
  incompleto: boolean;
  /** Nothing gives it a price, or nothing that was chosen does: it can't be ordered so. */
  semPreco: boolean;
}

/** An item as it was put together, also while that is still going on. */
export function montarItem(
  escolhido: EscolhaItem,
  no: NoItem,
  categoria: NoCategoria | null,
): ItemMontado {
  const { valor: proprio, variacoes, sabores: maximo = 0, saboresObrigatorios = 1 } = no.extras;
  const oferecidos = categoria?.extras.sabores;
  const tamanho = opcoesEscolhidas(variacoes, escolhido.variacao);
  const base = [proprio, ...(tamanho ?? []).map(({ extras }) => extras?.valor)];
  const sabores = escolherSabores(oferecidos, escolhido.sabores).slice(0, maximo);
  const incompleto = !tamanho || sabores.length < Math.min(saboresObrigatorios, maximo);
  const ingredientes = escolherIngredientes(no.extras.ingredientes, escolhido.ingredientes);
  const upgrades = escolherUpgrades(upgradesOferecidos(no, categoria), escolhido.upgrades);
  const combo = combosOferecidos(no, categoria).find(({ valor }) => valor === escolhido.combo);
  const valorSemCombo = somarReais([
    ...base,
    ...valoresDe(sabores),
    ...valoresDe(ingredientes),
    ...valoresDe(upgrades),
  ]);
  return {
    escolha: {
      variacao: tamanho && variacoes ? escolhido.variacao : null,
      sabores: ouNull(sabores),
      ingredientes,
      upgrades,
      combo: combo?.valor ?? null,
    },
    valorSemCombo,
    valor: somarReais([valorSemCombo, combo?.extras?.valor]),
    incompleto,
    semPreco: incompleto
      ? !faixaPrecos(no.extras, oferecidos)
      : base.every(isNull) &&
        !sabores.some(({ id }) => oferecidos?.some((sabor) => sabor.valor === id && custa(sabor))),
  };
}

/** Points or cashback that an item earns: its own points for each unit, else the programme's share of the value. */
export function pontosItem(
  quantidade: number | null | undefined,
  valor: number | null | undefined,
  no: NoItem | null | undefined,
  percentual: number | null | undefined,
): number | null {
  const unidades = quantidade || 1;
  const proprios = no?.extras.fidelizacao?.pontos;
  if (typeof proprios === 'number') return unidades * proprios || null;
  if (typeof percentual !== 'number') return null;
  return arredondarReais((unidades * centavos(valor) * percentual) / 10_000) || null;
}

export const valorTotal = ({ total, valor }: Pick<ItemPedido, 'total' | 'valor'>): number =>
  total ?? valor ?? 0;

export const ehTaxaEntrega = ({ categoria }: Pick<ItemPedido, 'categoria'>): boolean =>
  categoria === CategoriaTeleEntrega;

/** In the order in which they were added, as their ids count; the delivery fee stands last. */
export const itensEmOrdem = (itens: Pedido['itens']): ItemPedido[] =>
  Object.values(itens ?? {}).sort((a, b) => Number(a.id) - Number(b.id));

type ComItens = Pick<Pedido, 'itens' | 'areas' | 'valor'>;

/** The order with the areas and the value that its items make. */
export function atualizarValores<P extends ComItens>(pedido: P): P {
  const itens = itensEmOrdem(pedido.itens);
  return {
    ...pedido,
    // The delivery fee has none: where each area has its ticket, the delivery gets one too.
    areas: [...new Set(itens.map(({ area }) => area ?? null))],
    valor: somarReais(itens.map(valorTotal)),
    itens: itens.length ? pedido.itens : null,
  };
}

/**
 * The items as the menu has them now. What is no longer sold, or not in that size, is left out; `equipe` may also order
 * what customers don't see. The delivery fee stays as it is: `taxaEntrega` tells it.
 */
export function atualizarPrecos<P extends ComItens>(
  pedido: P,
  cardapio: Cardapio,
  equipe: boolean,
): P {
  const itens: Record<string, ItemPedido> = {};
  for (const item of itensEmOrdem(pedido.itens)) {
    const atual = item.itemCombo || ehTaxaEntrega(item) ? item : comPreco(item, cardapio, equipe);
    if (atual) itens[item.id] = atual;
  }
  for (const { id, itemCombo, combo } of Object.values(itens)) {
    if (itemCombo && (!combo || itens[itemCombo]?.combo !== combo)) delete itens[id];
  }
  return atualizarValores({ ...pedido, itens });
}

function comPreco(item: ItemPedido, cardapio: Cardapio, equipe: boolean): ItemPedido | null {
  const no = obterItem(cardapio, item.item);
  if (!no || (!no.extras.publico && !equipe)) return null;
  const { escolha, valor, incompleto, semPreco } = montarItem(
    item,
    no,
    obterCategoria(cardapio, no.extras.categoria),
  );
  if (incompleto || semPreco || (!valor && item.valor)) return null;
  const { categoria, nomeCategoria, area = null } = no.extras;
  // The total of a single unit would hide its price.
  const { quantidade: pedida, total: _total, ...unidade } = item;
  const quantidade = Math.trunc(pedida ?? 1);
  return {
    ...unidade,
    ...escolha,
    nome: no.label,
    categoria,
    nomeCategoria,
    area,
    valor,
    ...(quantidade > 1 && { quantidade, total: reais(centavos(valor) * quantidade) }),
  };
}

export function obterItem(cardapio: Cardapio, id: string | null | undefined): NoItem | null {
  const no = cardapio.get(id ?? '');
  return no?.extras.tipo === 'item' ? (no as NoItem) : null;
}

export function obterCategoria(
  cardapio: Cardapio,
  id: string | null | undefined,
): NoCategoria | null {
  const no = cardapio.get(id ?? '');
  return no?.extras.tipo === 'categoria' ? (no as NoCategoria) : null;
}

/** Null when the delivery is free: without a fee, or for an order that is worth enough without it. */
export function taxaEntrega(
  opcao: OpcaoTeleEntrega,
  itens: Pedido['itens'],
): { valor: number | null; mensagem: string | null } {
  const { valor, gratis } = opcao.extras ?? {};
  const pedidos = Object.values(itens ?? {}).filter((item) => !ehTaxaEntrega(item));
  const soma = centavos(somarReais(pedidos.map(valorTotal)));
  const minimo = centavos(gratis?.valorMinimo);
  return !valor || (minimo && minimo <= soma)
    ? { valor: null, mensagem: null }
    : { valor, mensagem: gratis?.mensagem || null };
}

/** What is left to pay once the cashback is taken off; it is also the least cash that will do. */
export const restoPedido = ({ valor, valorPago }: Pick<Pedido, 'valor' | 'valorPago'>): number =>
  restoReais(valor, valorPago);

/** Below 0 while the cash is too little; null without any. */
export const troco = (
  pedido: Pick<Pedido, 'valor' | 'valorPago'>,
  dinheiro: number | null | undefined,
): number | null => (dinheiro ? restoReais(dinheiro, restoPedido(pedido)) : null);

const quantidadeDe = ({ id }: NoIngrediente, escolhidos: Escolhidos): number | undefined =>
  escolhidos?.find((escolhido) => escolhido.id === id)?.quantidade;

const valoresDe = (lista: readonly { valor?: number | null }[] | null) =>
  (lista ?? []).map(({ valor }) => valor);

const ouNull = <T>(lista: T[]): T[] | null => (lista.length ? lista : null);
