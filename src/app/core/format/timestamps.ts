/**
 * A moment that needs no zone: a date or a timestamp of the database. The first screen does with this; texts are read
 * in `dates.ts`, which weighs much more.
 */
export function timestampToDate(valor: unknown): Date | null {
  const data = temToDate(valor) ? valor.toDate() : valor;
  return data instanceof Date && !Number.isNaN(data.getTime()) ? data : null;
}

const temToDate = (valor: unknown): valor is { toDate(): Date } =>
  typeof (valor as { toDate?: unknown } | null)?.toDate === 'function';
