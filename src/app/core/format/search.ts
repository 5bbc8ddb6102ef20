import Fuse from 'fuse.js/basic';
import { concat, ignoreElements, map, Observable, of, switchMap, timer } from 'rxjs';

/** With fewer matching words than this, records that only resemble the term are searched too. */
const SUFICIENTES = 5;
const PAUSA_DIGITACAO = 250;
/** Work on long lists lets go of the page after so many milliseconds, so that a key press is never kept waiting. */
const VEZ = 8;
const POR_PASSO = 250;

interface Indice {
  /** For each record the normalised words of all its fields, each after a blank. */
  textos: string[];
  /** The same by the fields as they are stored: the next list takes them over for all records that did not change. */
  prontos: Map<string, string>;
}

/** Lists are replaced, never changed in place: an index lives as long as its list. */
const indices = new WeakMap<readonly unknown[], Map<string, Indice>>();
const ultimos = new Map<string, WeakRef<Indice>>();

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

/** Only the records that hold every word of the term, in any field. */
export const buscarPalavras = <T>(
  termo: string,
  lista: readonly T[],
  chaves: readonly string[],
  limite = 20,
): T[] => comPalavras(termo, lista, deUmaVez(indexar(lista, chaves)), limite);

const ehTermo = (termo: unknown): termo is string => typeof termo === 'string' && !!termo.trim();

const bastam = (exatos: unknown[], limite: number): boolean =>
  exatos.length >= Math.min(SUFICIENTES, limite);

const juntar = <T>(exatos: T[], achados: T[], limite: number): T[] =>
  [...new Set([...exatos, ...achados])].slice(0, limite);

function comPalavras<T>(
  termo: string,
  lista: readonly T[],
  { textos }: Indice,
  limite: number,
): T[] {
  const inicio = ` ${normalizar(termo)}`;
  const palavras = inicio.split(' ').filter(Boolean);
  if (palavras.length === 0) {
    return [];
  }
  const comecam: T[] = [];
  const emPalavras: T[] = [];
  const contem: T[] = [];
  for (let i = 0; i < textos.length && comecam.length < limite; i++) {
    const texto = textos[i];
    if (!palavras.every((palavra) => texto.includes(palavra))) {
      continue;
    }
    if (texto.startsWith(inicio)) {
      comecam.push(lista[i]);
    } else if (palavras.every((palavra) => texto.includes(` ${palavra}`))) {
      emPalavras.push(lista[i]);
    } else {
      contem.push(lista[i]);
    }
  }
  return [...comecam, ...emPalavras, ...contem].slice(0, limite);
}

/** Work in steps; between two of them the page may do something else. */
type Passos<T> = Generator<void, T>;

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

function* indexar(lista: readonly unknown[], chaves: readonly string[]): Passos<Indice> {
  const chave = chaves.join();
  const pronto = indices.get(lista)?.get(chave);
  if (pronto) return pronto;

  const caminhos = chaves.map((caminho) => caminho.split('.'));
  const conhecidos = ultimos.get(chave)?.deref()?.prontos;
  const indice: Indice = { textos: [], prontos: new Map() };
  for (const registro of lista) {
    const campos = caminhos.map((caminho) => lerCampo(registro, caminho) ?? '');
    const guardado = campos.join('\n');
    let texto = conhecidos?.get(guardado);
    texto ??= campos.map(palavrasDoCampo).join('');
    indice.prontos.set(guardado, texto);
    if (indice.textos.push(texto) % POR_PASSO === 0) yield;
  }
  indices.set(lista, (indices.get(lista) ?? new Map<string, Indice>()).set(chave, indice));
  ultimos.set(chave, new WeakRef(indice));
  return indice;
}

function deUmaVez<T>(passos: Passos<T>): T {
  let passo = passos.next();
  while (!passo.done) passo = passos.next();
  return passo.value;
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

function lerCampo(registro: unknown, caminho: readonly string[]): unknown {
  let valor = registro;
  for (const campo of caminho)
    valor = (valor as Record<string, unknown> | null | undefined)?.[campo];
  return valor;
}

function palavrasDoCampo(valor: unknown): string {
  if (valor === '') {
    return '';
  }
  const texto = normalizar(String(valor));
  // Phones and documents are also typed without their separators.
  const digitos = /\d \d/.test(texto) ? ` ${texto.replace(/\D/g, '')}` : '';
  return ` ${texto}${digitos}`;
}

/** Small letters without accents, one blank in place of everything that is neither letter nor digit. */
const normalizar = (texto: string): string =>
  texto
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
