import type { Opcao } from '../../core/utils/opcao.model';
import { isOp } from '../../core/utils/opcoes';

/** A tree is given as options with `filhos`, or as records, each under `valor`, with `filhos`. */
export interface NoTreeview {
  valor: unknown;
  filhos?: NoTreeview[] | null;
}

export const StatusTreeview = { Desmarcado: 0, Parcial: 1, Marcado: 2 } as const;
export type StatusTreeview = (typeof StatusTreeview)[keyof typeof StatusTreeview];

/** One row. The rows stand in tree order, each node followed by its descendants. */
export interface ItemTreeview {
  /** Its place among all rows. */
  indice: number;
  /** The record or option; null in the row that marks everything. */
  valor: unknown;
  nivel: number;
  /** Place of the parent's row, -1 at the top. */
  pai: number;
  /** Place after its last descendant. */
  fim: number;
  /** How many leaves it holds; a leaf is its own only one. */
  folhas: number;
}

/**
 * For each row how many of its leaves are marked. So one click costs its own leaves and their ancestors, and no group
 * is ever counted again. Like the flags of open and hidden rows, it is replaced and never changed.
 */
export type Marcas = Int32Array;
export type Sinais = Uint8Array;

export const ehGrupo = ({ indice, fim }: ItemTreeview): boolean => fim > indice + 1;

export function status({ indice, folhas }: ItemTreeview, marcas: Marcas): StatusTreeview {
  if (!marcas[indice]) return StatusTreeview.Desmarcado;
  return marcas[indice] === folhas ? StatusTreeview.Marcado : StatusTreeview.Parcial;
}

/** @param comRaiz one more row above all others, which become its children */
export function montarItens(
  nos: readonly (NoTreeview | Opcao)[],
  comRaiz: boolean,
): ItemTreeview[] {
  const itens: ItemTreeview[] = [];
  const incluir = (valor: unknown, filhos: readonly NoTreeview[], nivel: number, pai: number) => {
    const item = { indice: itens.length, valor, nivel, pai, fim: 0, folhas: 0 };
    itens.push(item);
    for (const filho of filhos) item.folhas += incluirNo(filho, nivel + 1, item.indice);
    item.folhas ||= 1;
    item.fim = itens.length;
    return item.folhas;
  };
  const incluirNo = (no: NoTreeview, nivel: number, pai: number) =>
    incluir(isOp(no) ? no : no.valor, no.filhos ?? [], nivel, pai);

  if (comRaiz && nos.length) incluir(null, nos, 0, -1);
  else nos.forEach((no) => incluirNo(no, 0, -1));
  return itens;
}

/** The leaves that a form's value names, by the records themselves or by their field `trackId`. */
export function marcarValor(itens: ItemTreeview[], valor: unknown, trackId: string): Marcas {
  const marcas = new Int32Array(itens.length);
  const chaves = new Set<unknown>();
  for (const elemento of Array.isArray(valor) ? valor : []) {
    chaves.add(elemento).add(lerCampo(elemento, trackId));
  }
  chaves.delete(undefined);
  if (!chaves.size) return marcas;
  for (const { indice, valor } of itens) {
    if (chaves.has(valor) || chaves.has(lerCampo(valor, trackId))) marcas[indice] = 1;
  }
  contarGrupos(itens, marcas, 0, itens.length);
  return marcas;
}

/**
 * Marks or unmarks a row with all its leaves.
 *
 * @param ocultos leaves to leave as they are
 */
export function marcarItem(
  itens: ItemTreeview[],
  marcas: Marcas,
  { indice, pai, fim }: ItemTreeview,
  marcar: boolean,
  ocultos?: Sinais | null,
): Marcas {
  const novas = marcas.slice();
  for (let i = indice; i < fim; i++) {
    if (!ocultos?.[i]) novas[i] = marcar ? 1 : 0;
  }
  contarGrupos(itens, novas, indice, fim);
  const diferenca = novas[indice] - marcas[indice];
  for (let i = pai; i >= 0; i = itens[i].pai) novas[i] += diferenca;
  return novas;
}

/** Sets the groups of a whole subtree, or of the whole tree, to the sum of their leaves. */
function contarGrupos(itens: ItemTreeview[], marcas: Marcas, inicio: number, fim: number): void {
  for (let i = inicio; i < fim; i++) {
    if (ehGrupo(itens[i])) marcas[i] = 0;
  }
  for (let i = fim - 1; i > inicio; i--) {
    const { pai } = itens[i];
    if (pai >= inicio) marcas[pai] += marcas[i];
  }
}

/** Whether a click marks the row: while any leaf that it would reach is unmarked. */
export function falta(
  itens: ItemTreeview[],
  marcas: Marcas,
  item: ItemTreeview,
  ocultos?: Sinais | null,
): boolean {
  if (!ocultos) return marcas[item.indice] < item.folhas;
  for (let i = item.indice; i < item.fim; i++) {
    if (!ehGrupo(itens[i]) && !ocultos[i] && !marcas[i]) return true;
  }
  return false;
}

/** During a search a group stands for those of its leaves that are shown, or for all of them when none is. */
export const foraDoAlcance = (
  itens: ItemTreeview[],
  { indice, fim }: ItemTreeview,
  ocultos: Sinais | null,
): Sinais | null =>
  itens.slice(indice, fim).some((item) => !ehGrupo(item) && !ocultos?.[item.indice])
    ? ocultos
    : null;

/** What the form gets: the marked leaves in tree order. */
export function valoresMarcados(itens: ItemTreeview[], marcas: Marcas): unknown[] | null {
  const valores: unknown[] = [];
  for (const item of itens) {
    if (marcas[item.indice] && !ehGrupo(item)) valores.push(item.valor);
  }
  return valores.length ? valores : null;
}

/** Rows that are neither candidates nor lead to one; null when nothing is filtered. */
export function ocultar(
  itens: ItemTreeview[],
  marcas: Marcas,
  achados: ItemTreeview[] | null,
  filtro: StatusTreeview | null,
): Sinais | null {
  if (!achados && filtro === null) return null;
  const ocultos = new Uint8Array(itens.length).fill(1);
  for (const item of achados ?? itens) {
    if (filtro !== null && status(item, marcas) !== filtro) continue;
    for (let i = item.indice; i >= 0; i = itens[i].pai) ocultos[i] = 0;
  }
  return ocultos;
}

/** Opens or closes the groups from one place up to another. */
export function abrirGrupos(
  abertos: Sinais,
  aberto: boolean,
  inicio = 0,
  fim = abertos.length,
): Sinais {
  return abertos.slice().fill(aberto ? 1 : 0, inicio, fim);
}

/**
 * The rows on screen: those that no filter hides and no closed group holds.
 *
 * @param achados of these, the visible ones come first, in this order
 */
export function itensVisiveis(
  itens: ItemTreeview[],
  abertos: Sinais,
  ocultos: Sinais | null,
  achados: ItemTreeview[] | null,
): ItemTreeview[] {
  const visiveis: ItemTreeview[] = [];
  for (let i = 0; i < itens.length; i = abertos[i] ? i + 1 : itens[i].fim) {
    if (!ocultos?.[i]) visiveis.push(itens[i]);
  }
  if (!achados) return visiveis;
  const restantes = new Set(visiveis);
  const primeiros = achados.filter((item) => restantes.delete(item));
  return [...primeiros, ...restantes];
}

const lerCampo = (valor: unknown, campo: string): unknown =>
  (valor as Record<string, unknown> | null | undefined)?.[campo];
