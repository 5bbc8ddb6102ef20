import { ehRegistro } from './copiar';

/**
 * Whether two values hold the same data, at any depth. Moments are compared by their instant. A field without a
 * value (undefined, or a function) is the same as no field; null is a value.
 */
export function iguais(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) {
    return true;
  }
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((item, i) => iguais(item, b[i]));
  }
  if (ehRegistro(a) && ehRegistro(b)) {
    const campos = camposComValor(a);
    return (
      campos.length === camposComValor(b).length &&
      campos.every((campo) => Object.hasOwn(b, campo) && iguais(a[campo], b[campo]))
    );
  }
  if (temIsEqual(a) && temIsEqual(b) && a.constructor === b.constructor) {
    return a.isEqual(b);
  }
  const instante = obterInstante(a);
  return instante !== null && Object.is(instante, obterInstante(b));
}

/** Whether two records differ in any field; a missing record counts as an empty one. */
export function diffObjetos(a: unknown, b: unknown): boolean {
  return !iguais(a ?? {}, b ?? {});
}

function camposComValor(registro: Record<string, unknown>): string[] {
  return Object.keys(registro).filter(
    (campo) => registro[campo] !== undefined && typeof registro[campo] !== 'function',
  );
}

/** Timestamps, references and positions of the database client compare themselves. */
function temIsEqual(valor: unknown): valor is { isEqual(outro: unknown): boolean } {
  return typeof (valor as { isEqual?: unknown } | null)?.isEqual === 'function';
}

function obterInstante(valor: unknown): number | null {
  if (valor instanceof Date) {
    return valor.getTime();
  }
  const marca = valor as { toMillis?: () => number } | null | undefined;
  return typeof marca?.toMillis === 'function' ? marca.toMillis() : null;
}
