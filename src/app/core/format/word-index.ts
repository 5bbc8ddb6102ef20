/** How much of a long list is a step. */
export const POR_PASSO = 250;

export interface Indice {
  /** For each record the normalised words of all its fields, each after a blank. */
  textos: string[];
  /** The same by the fields as they are stored: the next list takes them over for all records that did not change. */
  prontos: Map<string, string>;
}

/** Lists are replaced, never changed in place: an index lives as long as its list. */
const indices = new WeakMap<readonly unknown[], Map<string, Indice>>();
const ultimos = new Map<string, WeakRef<Indice>>();

/** Only the records that hold every word of the term, in any field. */
export const buscarPalavras = <T>(
  termo: string,
  lista: readonly T[],
  chaves: readonly string[],
  limite = 20,
): T[] => comPalavras(termo, lista, deUmaVez(indexar(lista, chaves)), limite);

export function comPalavras<T>(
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
export type Passos<T> = Generator<void, T>;

export function* indexar(lista: readonly unknown[], chaves: readonly string[]): Passos<Indice> {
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

export function deUmaVez<T>(passos: Passos<T>): T {
  let passo = passos.next();
  while (!passo.done) passo = passos.next();
  return passo.value;
}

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
export const normalizar = (texto: string): string =>
  texto
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
