import type { Timestamp } from 'firebase/firestore';
import type { Imagem } from '../core/files/imagem.model';

/** What an item is offered in, such as sizes. */
export interface Variacao {
  nome: string;
  valor?: number | null;
  ativa?: boolean;
}

/** One choice, or several under the keys "0", "1", ... */
export type Variacoes = Variacao[] | Record<string, { label: string; variacoes: Variacao[] }>;

/** The name of the chosen variation; of a composite choice, one for each group. */
export type VariacaoEscolhida = string | Record<string, string>;

export interface CategoriaCardapio {
  id: string;
  nome: string;
  descricao?: string | null;
  /** Null for a category at the top. */
  idCategoriaPai: string | null;
  /** Kept by the server. */
  possuiFilhas?: boolean;
  foto?: Imagem | null;
  /** For its items, and the categories below it, that have none of their own. */
  variacoes?: Variacoes | null;
  /** Where its items are prepared. */
  area?: string | null;
  /** Paid extras, for its items that have none of their own. */
  upgrades?: LinhaIngrediente[] | null;
  /** Likewise, ids of combos. */
  combos?: string[] | null;
  /** Notice that the kitchen needs. */
  horasAntecedencia?: number | null;
  /** Percent off every item. */
  desconto?: number | null;
  /** Of its items in one order. */
  quantidadeMinimaItens?: number | null;
  exibirBotaoTelaInicial?: boolean;
  exibirCampoObservacoes?: boolean;
  /** False: its items are shown, but not sold in the app. */
  adicionarCarinho?: boolean;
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
  /** As a scanner reads it. */
  codigo?: string | null;
  descricao?: string | null;
  foto?: Imagem | null;
  /** Further pictures, under the keys "0", "1", ... */
  imagens?: Record<string, Imagem> | null;
  variacoes?: Variacoes | null;
  /** With a minimum of 0 the customer may leave it out. */
  ingredientes?: LinhaIngrediente[] | null;
  upgrades?: LinhaIngrediente[] | null;
  /** How many flavours one may choose; none without it. */
  sabores?: number | null;
  /** How many one must choose. */
  saboresObrigatorios?: number | null;
  combos?: string[] | null;
  /** None while its variations carry the price. */
  valor?: number | null;
  /** For the tax invoice. */
  nfce?: {
    codigoProduto?: number | null;
    nrCFOP?: string | null;
    nrNCM?: string | null;
  } | null;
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
  /** Chosen again for the same item, it costs again. */
  somarOcorrencias?: boolean;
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
  /** Ids of the items that come with it. */
  itens?: string[] | null;
  /** By item: in which variation it comes. */
  variacoes?: Record<string, VariacaoEscolhida | null> | null;
  /** On top of the item that it is ordered with. */
  valor?: number | null;
  ativo?: boolean;
  ordem?: number | null;
}

/** How much there is of an item; items without it never run out. */
export interface EstoqueItem {
  /** Id of the item, also the document's. */
  item: string;
  nome?: string | null;
  quantidade?: number | null;
  /** What orders have left of it; kept by the server. */
  saldo?: number | null;
  pedidosAposAtualizacao?: number;
  dataAtualizacao?: Timestamp;
}
