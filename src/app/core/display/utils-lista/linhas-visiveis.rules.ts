/** Counts for a row until the first ones were on screen. */
export const ALTURA = 66;
/** Up to this length a list is there as a whole: the browser's own search and printing find every row. */
const CURTA = 50;
/** Of a longer list, rows are ready so far beyond the visible part. */
const FOLGA = 600;

/** The rows that exist, `fim` not included, and the room that the others take above and below. */
export interface Faixa {
  inicio: number;
  fim: number;
  antes: number;
  depois: number;
}

/** How far beyond the visible part rows are to be made. */
export const folgaFinal = (topos: readonly number[]): number =>
  topos.length - 1 <= CURTA ? topos.at(-1)! : FOLGA;

/**
 * Where each row begins, and last where the list ends. `alturas` holds the rows that were on screen once; the others
 * count as `estimada`.
 */
export function somarAlturas(
  chaves: readonly unknown[],
  alturas: ReadonlyMap<unknown, number>,
  estimada: number,
): number[] {
  const topos = [0];
  for (const chave of chaves) topos.push(topos.at(-1)! + (alturas.get(chave) ?? estimada));
  return topos;
}

export function linhaEm(topos: readonly number[], y: number): number {
  const seguinte = topos.findIndex((topo) => topo > y);
  return seguinte < 0 ? Math.max(topos.length - 2, 0) : Math.max(seguinte - 1, 0);
}

/**
 * `topo` is where in the list the visible part begins; rows are kept ready as far as `folga` beyond it. Below 0, only
 * some of what is seen is there.
 */
export function faixaVisivel(
  topos: readonly number[],
  topo: number,
  tamanho: number,
  folga: number,
): Faixa {
  const linhas = topos.length - 1;
  const inicio = linhaEm(topos, topo - Math.max(folga, 0));
  const fim = Math.min(linhaEm(topos, topo + tamanho + folga) + 1, linhas);
  return { inicio, fim, antes: topos[inicio], depois: topos[linhas] - topos[fim] };
}
