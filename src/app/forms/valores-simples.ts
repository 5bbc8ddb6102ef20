import { converterOptionValor, isNull, isOp } from '../core/utils/opcoes';

/**
 * A form's values as they compare: options by their plain value, everything empty as null. A stored "id" and the option
 * that a picker makes of it are the same.
 */
export function valoresSimples(valor: unknown): unknown {
  if (isNull(valor)) return null;
  if (isOp(valor)) return valoresSimples(converterOptionValor(valor));
  if (Array.isArray(valor)) return valor.length ? valor.map(valoresSimples) : null;
  if (Object.getPrototypeOf(valor) !== Object.prototype) return valor;
  return Object.fromEntries(
    Object.entries(valor as object).map(([campo, interno]) => [campo, valoresSimples(interno)]),
  );
}
