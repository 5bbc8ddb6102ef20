import type { Imagem } from '../core/files/imagem.model';

/** What an item is offered in, such as sizes. */
export interface Variacao {
  nome: string;
  valor?: number | null;
  ativa?: boolean;
}

/** One choice, or several under the keys "0", "1", ... */
export type Variacoes = Variacao[] | Record<string, { label: string; variacoes: Variacao[] }>;

export interface CategoriaCardapio {
  id: string;
  nome: string;
  /** Null for a category at the top. */
  idCategoriaPai: string | null;
  /** Kept by the server. */
  possuiFilhas?: boolean;
  foto?: Imagem | null;
  /** For its items, and the categories below it, that have none of their own. */
  variacoes?: Variacoes | null;
  /** Percent off every item. */
  desconto?: number | null;
  publica?: boolean;
  ativa?: boolean;
  ordem?: number | null;
}

/** An ingredient in an item, a flavour or a category, with what may differ there. */
export interface LinhaIngrediente {
  id: string;
  min?: number | null;
  max?: number | null;
  valor?: number | null;
}

export interface ItemCardapio {
  id: string;
  nome: string;
  categoria: string;
  foto?: Imagem | null;
  variacoes?: Variacoes | null;
  ingredientes?: LinhaIngrediente[] | null;
  valor?: number | null;
  fidelizacao?: { pontos?: number | null } | null;
  publico?: boolean;
  ativo?: boolean;
  ordem?: number | null;
}

/** What customers choose within an item, such as the flavours of a pizza. */
export interface Sabor {
  id: string;
  nome: string;
  categoria: string;
  foto?: Imagem | null;
  ingredientes?: LinhaIngrediente[] | null;
  valor?: number | null;
  ativo?: boolean;
  ordem?: number | null;
}

export interface Ingrediente {
  id: string;
  nome: string;
  categorias: string[];
  qtdMinima?: number | null;
  qtdMaxima?: number | null;
  /** For each extra portion. */
  valor?: number | null;
  ordem?: number | null;
}

/** Items that are sold together. */
export interface Combo {
  id: string;
  nome: string;
  foto?: Imagem | null;
  valor?: number | null;
  ativo?: boolean;
  ordem?: number | null;
}

/** How much there is of an item; items without it never run out. */
export interface EstoqueItem {
  /** Id of the item, also the document's. */
  item: string;
  quantidade?: number | null;
  /** What orders have left of it; kept by the server. */
  saldo?: number | null;
}
