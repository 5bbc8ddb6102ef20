/**
 * Amounts are counted in whole cents, so that shares add up and equal sums are equal. They become reais again only
 * where they are stored or shown.
 */

/** Half a cent goes up, by the decimal value: 1.005 reais are 101 cents, though the binary number is just below. */
export const centavos = (reais: number | null | undefined): number =>
  Math.round(Number(((reais ?? 0) * 100).toPrecision(15)));

export const reais = (centavos: number): number => centavos / 100;

/** An amount in reais without parts of a cent. */
export const arredondarReais = (valor: number): number => reais(centavos(valor));

export const somarReais = (valores: readonly (number | null | undefined)[]): number =>
  reais(valores.reduce<number>((soma, valor) => soma + centavos(valor), 0));
