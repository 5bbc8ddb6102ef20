import Fuse from 'fuse.js/basic';
import { concat, map, of, timer, type Observable } from 'rxjs';

/** With fewer matching words than this, records that only resemble the term are searched too. */
const SUFICIENTES = 5;
const PAUSA_DIGITACAO = 250;

interface Indice<T> {
  /** For each record the normalised words of all its fields, each after a blank. */
  textos: string[];
  tolerante?: Fuse<T>;
}

/** Lists are replaced, never changed in place: an index lives as long as its list. */
const indices = new WeakMap<readonly unknown[], Map<string, Indice<unknown>>>();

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
  if (typeof termo !== 'string' || !termo.trim()) {
    return lista as T[];
  }
  const exatos = buscarPalavras(termo, lista, chaves, limite);
  if (exatos.length >= Math.min(SUFICIENTES, limite)) {
    return exatos;
  }
  const indice = obterIndice(lista, chaves);
  indice.tolerante ??= new Fuse(lista, {
    keys: [...chaves],
    ignoreDiacritics: true,
    ignoreLocation: true,
    threshold: 0.35,
  });
  const parecidos = indice.tolerante.search(termo, { limit: limite }).map(({ item }) => item);
  return [...new Set([...exatos, ...parecidos])].slice(0, limite);
}

/**
 * For long lists, with each key press: the matching words at once, and the slower search for what resembles the term
 * only after a pause. Use it under `switchMap`.
 */
export function buscarEnquantoDigita<T>(
  termo: unknown,
  lista: readonly T[],
  chaves: readonly string[],
  limite = 20,
): Observable<T[]> {
  if (typeof termo !== 'string' || !termo.trim()) {
    return of(lista as T[]);
  }
  const exatos = buscarPalavras(termo, lista, chaves, limite);
  return exatos.length >= Math.min(SUFICIENTES, limite)
    ? of(exatos)
    : concat(
        of(exatos),
        timer(PAUSA_DIGITACAO).pipe(map(() => buscarRegistros(termo, lista, chaves, limite))),
      );
}

/** Only the records that hold every word of the term, in any field. */
export function buscarPalavras<T>(
  termo: string,
  lista: readonly T[],
  chaves: readonly string[],
  limite = 20,
): T[] {
  const inicio = ` ${normalizar(termo)}`;
  const palavras = inicio.split(' ').filter(Boolean);
  if (palavras.length === 0) {
    return [];
  }
  const comecam: T[] = [];
  const comPalavras: T[] = [];
  const contem: T[] = [];
  const { textos } = obterIndice(lista, chaves);
  for (let i = 0; i < textos.length && comecam.length < limite; i++) {
    const texto = textos[i];
    if (!palavras.every((palavra) => texto.includes(palavra))) {
      continue;
    }
    if (texto.startsWith(inicio)) {
      comecam.push(lista[i]);
    } else if (palavras.every((palavra) => texto.includes(` ${palavra}`))) {
      comPalavras.push(lista[i]);
    } else {
      contem.push(lista[i]);
    }
  }
  return [...comecam, ...comPalavras, ...contem].slice(0, limite);
}

function obterIndice<T>(lista: readonly T[], chaves: readonly string[]): Indice<T> {
  let porChaves = indices.get(lista);
  if (!porChaves) {
    indices.set(lista, (porChaves = new Map()));
  }
  const chave = chaves.join();
  let indice = porChaves.get(chave) as Indice<T> | undefined;
  if (!indice) {
    const caminhos = chaves.map((caminho) => caminho.split('.'));
    indice = { textos: lista.map((registro) => textoDeBusca(registro, caminhos)) };
    porChaves.set(chave, indice as Indice<unknown>);
  }
  return indice;
}

const textoDeBusca = (registro: unknown, caminhos: readonly string[][]): string =>
  caminhos.map((caminho) => palavrasDoCampo(lerCampo(registro, caminho))).join('');

const lerCampo = (registro: unknown, caminho: readonly string[]): unknown =>
  caminho.reduce(
    (valor, campo) => (valor as Record<string, unknown> | null | undefined)?.[campo],
    registro,
  );

function palavrasDoCampo(valor: unknown): string {
  if (valor === null || valor === undefined || valor === '') {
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
