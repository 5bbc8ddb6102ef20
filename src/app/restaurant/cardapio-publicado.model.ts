import type { Opcao } from '../core/utils/opcao.model';
import type { VariacaoEscolhida } from './cardapio.model';

/**
 * The menu as the server publishes it for ordering: one tree, made anew whenever a record changes. Everything that sells
 * reads this one; the records themselves are for the menu's editor.
 */
export type NoCardapio = NoCategoria | NoItem;

/** Has either categories below it, or items. */
export interface NoCategoria extends No<ExtrasCategoria> {
  filhos?: NoCardapio[] | null;
}

export interface NoItem extends No<ExtrasItem> {
  filhos?: null;
}

interface No<E extends object> extends Omit<Opcao<string, E>, 'filhos'> {
  extras: E;
}

export interface ExtrasCategoria {
  tipo: 'categoria';
  publica: boolean;
  descricao?: string;
  /** False: its items are shown, but not sold in the app. */
  adicionarCarinho: boolean;
  exibirCampoObservacoes: boolean;
  /** The category whose items are counted, and the least number of them in one order. */
  quantidadeMinimaItens?: [categoria: string, minimo: number];
  horasAntecedencia?: number;
  /** For its items that have none of their own. */
  upgrades?: NoIngrediente[];
  combos?: NoCombo[];
  sabores?: NoSabor[];
}

export interface ExtrasItem {
  tipo: 'item';
  publico: boolean;
  categoria: string;
  nomeCategoria: string;
  area?: string;
  codigo?: string;
  descricao?: string;
  imagens?: { url: string }[];
  /** In every variation; none while these carry the price. */
  valor?: number;
  /** The lowest of several prices. */
  valorInicial?: number;
  variacoes?: OpcoesVariacao;
  variacoesCompostas?: boolean;
  ingredientes?: NoIngrediente[];
  upgrades?: NoIngrediente[];
  combos?: NoCombo[];
  /** How many flavours one may choose, and must. */
  sabores?: number;
  saboresObrigatorios?: number;
  fidelizacao?: { pontos: number };
  /** What is left of it; never sold out without it. */
  quantidadeEstoque?: number;
}

export interface NoIngrediente {
  id: string;
  nome: string;
  min?: number | null;
  max?: number | null;
  valor?: number | null;
}

export type NoSabor = Opcao<
  string,
  { valor?: number; somarOcorrencias?: boolean; ingredientes?: NoIngrediente[] }
>;

export type NoCombo = Opcao<
  string,
  { valor?: number; itens: { id: string; variacao?: VariacaoEscolhida | null }[] }
>;

/** `valor` is the variation's name: orders and tickets show it as it is stored. */
export type OpcaoVariacao = Opcao<string, { valor?: number }>;

/** One choice, or one in each group. */
export type OpcoesVariacao =
  OpcaoVariacao[] | Record<string, { label: string; opcoes: OpcaoVariacao[] }>;

/** Every category and item of the published menu by its id, private ones included. */
export type Cardapio = ReadonlyMap<string, NoCardapio>;
