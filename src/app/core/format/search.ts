import Fuse from 'fuse.js/basic';
import { concat, ignoreElements, map, Observable, of, switchMap, timer } from 'rxjs';
import {
  comPalavras,
  deUmaVez,
  indexar,
  normalizar,
  POR_PASSO,
  type Indice,
  type Passos,
} from './word-index';

/** With fewer matching words than this, records that only resemble the term are searched too. */
const SUFICIENTES = 5;
const PAUSA_DIGITACAO = 250;
/** Work on long lists lets go of the page after so many milliseconds, so that a key press is never kept waiting. */
const VEZ = 8;

/**
 * The records that hold every word of the term, best match first, and after them, when they are few, those that
 * resemble it. A key may lead into nested fields ("extras.apelido"). Without a term the list comes back whole.
 */
export function buscarRegistros<T>(
  termo: unknown,
  lista: readonly T[],
  chaves: readonly string[],
  limite = 20,
): T[] {
  if (!ehTermo(termo)) return lista as T[];
  const indice = deUmaVez(indexar(lista, chaves));
  const exatos = comPalavras(termo, lista, indice, limite);
  return bastam(exatos, limite)
    ? exatos
    : juntar(exatos, deUmaVez(parecidos(termo, lista, indice, limite)), limite);
}

/**
 * The same for long lists, with each key press: the matching words at once, and the slower search for what resembles
 * the term only after a pause. "Nothing found" comes after both. Use it under `switchMap`.
 */
export function buscarEnquantoDigita<T>(
  termo: unknown,
  lista: readonly T[],
  chaves: readonly string[],
  limite = 20,
): Observable<T[]> {
  const indice$ = aosPoucos(() => indexar(lista, chaves));
  if (!ehTermo(termo)) {
    // Whoever sees the whole list may type next.
    return concat(of(lista as T[]), indice$.pipe(ignoreElements()));
  }
  return indice$.pipe(
    switchMap((indice) => {
      const exatos = comPalavras(termo, lista, indice, limite);
      if (bastam(exatos, limite)) return of(exatos);
      const todos$ = timer(PAUSA_DIGITACAO).pipe(
        switchMap(() => aosPoucos(() => parecidos(termo, lista, indice, limite))),
        map((achados) => juntar(exatos, achados, limite)),
      );
      return exatos.length ? concat(of(exatos), todos$) : todos$;
    }),
  );
}

const ehTermo = (termo: unknown): termo is string => typeof termo === 'string' && !!termo.trim();

const bastam = (exatos: unknown[], limite: number): boolean =>
  exatos.length >= Math.min(SUFICIENTES, limite);

const juntar = <T>(exatos: T[], achados: T[], limite: number): T[] =>
  [...new Set([...exatos, ...achados])].slice(0, limite);

function* parecidos<T>(
  termo: string,
  lista: readonly T[],
  { textos }: Indice,
  limite: number,
): Passos<T[]> {
  const achados: { item: T; score: number }[] = [];
  for (let i = 0; i < textos.length; i += POR_PASSO) {
    const fuse = new Fuse(textos.slice(i, i + POR_PASSO), {
      includeScore: true,
      ignoreLocation: true,
      threshold: 0.35,
    });
    for (const { refIndex, score = 1 } of fuse.search(normalizar(termo), { limit: limite })) {
      achados.push({ item: lista[i + refIndex], score });
    }
    yield;
  }
  return achados
    .sort((a, b) => a.score - b.score)
    .slice(0, limite)
    .map(({ item }) => item);
}

/** The result, at once when it takes no longer than a turn; who no longer waits for it ends the work. */
const aosPoucos = <T>(comecar: () => Passos<T>): Observable<T> =>
  new Observable((assinante) => {
    const passos = comecar();
    let outraVez: ReturnType<typeof setTimeout> | undefined;
    const continuar = () => {
      const fim = performance.now() + VEZ;
      let passo = passos.next();
      while (!passo.done && performance.now() < fim) passo = passos.next();
      if (passo.done) {
        assinante.next(passo.value);
        assinante.complete();
      } else {
        outraVez = setTimeout(continuar);
      }
    };
    continuar();
    return () => clearTimeout(outraVez);
  });
