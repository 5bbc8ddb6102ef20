import type { NoCardapio, NoCategoria, NoItem, OpcoesVariacao } from '../cardapio-publicado.model';
import { precoNoCardapio } from '../precos-cardapio.rules';

/** An item as the menu shows it. */
export interface ItemVisto {
  no: NoItem;
  /** Id of the menu's item. */
  id: string;
  foto?: string | null;
  /** Customers see it too. */
  publico: boolean;
  estoque: string;
  /** The choices, each group with its name. */
  variacoes: { label: string; opcoes: string[] }[];
  ingredientes: string;
  /** Null while there is none to show; `inicial` while there are higher ones. */
  preco: { valor: number; inicial: boolean } | null;
  /** It can be ordered, not only looked at. */
  comCarrinho: boolean;
}

/** @param revisao a store reviews the app: no prices and no cart then */
export function verItem(no: NoItem, categoria: NoCategoria, revisao: boolean): ItemVisto {
  const { publico, quantidadeEstoque, variacoes, ingredientes } = no.extras;
  const { valor, inicial } = precoNoCardapio(no, categoria);
  return {
    no,
    id: no.valor,
    foto: typeof no.avatar === 'string' ? no.avatar : no.avatar?.url,
    publico: publico && categoria.extras.publica,
    estoque: quantidadeEstoque
      ? `Disponível: ${quantidadeEstoque} ${quantidadeEstoque > 1 ? 'unidades' : 'unidade'}`
      : '',
    variacoes: variacoes ? grupos(variacoes) : [],
    ingredientes: (ingredientes ?? []).map(({ nome }) => nome).join(', '),
    preco: revisao || valor === null ? null : { valor, inicial },
    comCarrinho: !revisao && valor !== null && !!categoria.extras.adicionarCarinho,
  };
}

const grupos = (variacoes: OpcoesVariacao): ItemVisto['variacoes'] =>
  (Array.isArray(variacoes) ? [{ label: '', opcoes: variacoes }] : Object.values(variacoes)).map(
    ({ label, opcoes }) => ({ label, opcoes: opcoes.map((opcao) => opcao.label) }),
  );

/** The rows of a grid. Each has a key of its own. */
export function emFileiras<T extends { id: string }>(
  itens: readonly T[],
  colunas: number,
): { id: string; itens: T[] }[] {
  const fileiras = [];
  for (let i = 0; i < itens.length; i += colunas) {
    fileiras.push({ id: itens[i].id, itens: itens.slice(i, i + colunas) });
  }
  return fileiras;
}

/** The category at the top that is the wanted one, or holds it at any depth; else the first. */
export function categoriaDoTopo(
  categorias: readonly NoCardapio[],
  id: string | null | undefined,
): NoCategoria | null {
  const contem = (no: NoCardapio): boolean => no.valor === id || !!no.filhos?.some(contem);
  return (categorias.find(contem) ?? categorias.at(0) ?? null) as NoCategoria | null;
}
