export function ehRegistro(valor: unknown): valor is Record<string, unknown> {
  if (typeof valor !== 'object' || valor === null) {
    return false;
  }
  const prototipo = Object.getPrototypeOf(valor);
  return prototipo === Object.prototype || prototipo === null;
}

/**
 * Copies records and lists in depth. Everything else (files, timestamps and references of the database) is kept
 * as it is: a copy would lose its class.
 */
export function copiar<T>(valor: T): T {
  if (Array.isArray(valor)) {
    return valor.map(copiar) as T;
  }
  if (ehRegistro(valor)) {
    return Object.fromEntries(
      Object.entries(valor).map(([campo, conteudo]) => [campo, copiar(conteudo)]),
    ) as T;
  }
  return valor;
}
