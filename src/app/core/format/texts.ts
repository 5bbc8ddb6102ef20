const MINUSCULAS = new Set('a as com em por entre sem de da dos para sob desde'.split(' '));

/** What is not a text is given back unchanged. */
export function capitalizar<T>(texto: T): T;
export function capitalizar(texto: unknown): unknown {
  if (typeof texto !== 'string') {
    return texto;
  }
  const [primeira = '', ...resto] = texto.trim();
  return primeira.toLocaleUpperCase('pt-BR') + resto.join('').toLocaleLowerCase('pt-BR');
}

/** "SEGUNDA-FEIRA, 05 DE MARÇO" as "Segunda-Feira, 05 de Março". */
export function capitalizarPalavras<T>(texto: T): T;
export function capitalizarPalavras(texto: unknown): unknown {
  if (typeof texto !== 'string') {
    return texto;
  }
  return texto.toLocaleLowerCase('pt-BR').replace(/[^\s/-]+/g, (palavra) =>
    // Most of a date is numbers.
    MINUSCULAS.has(palavra) || /^\d/.test(palavra) ? palavra : capitalizar(palavra),
  );
}
