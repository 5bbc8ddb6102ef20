/** The fields of a record that hold a number or a text. */
type Comparavel = string | number | null | undefined;

/**
 * Order of a list by these fields in turn: numbers by their value, texts by character code, and records without the
 * field after those that have it.
 */
export function compararPor<T>(...campos: (keyof T)[]): (a: T, b: T) => number {
  return (a, b) => {
    for (const campo of campos) {
      const ordem = compararValores(a[campo] as Comparavel, b[campo] as Comparavel);
      if (ordem) {
        return ordem;
      }
    }
    return 0;
  };
}

function compararValores(a: Comparavel, b: Comparavel): number {
  if (a == null || b == null) {
    return Number(a == null) - Number(b == null);
  }
  return Number(a > b) - Number(a < b);
}

/** Upper and lower case alike. Never 0: equal texts keep no order of their own. */
export function compararTextos(a: string | null | undefined, b: string | null | undefined): 1 | -1 {
  return (a ?? '').toLocaleLowerCase() > (b ?? '').toLocaleLowerCase() ? 1 : -1;
}
