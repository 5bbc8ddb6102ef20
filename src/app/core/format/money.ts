/**
 * Amounts are counted in whole cents, so that shares add up and equal sums are equal. They become reais again only
 * where they are stored or shown.
 */

/** Half a cent goes up, by the decimal value: 1.005 reais are 101 cents, though the binary number is just below. */
export function centavos(reais: number | null | undefined): number {
  const exatos = (reais ?? 0) * 100;
  const inteiros = Math.round(exatos);
  // Only close to half a cent does the binary number decide otherwise than the decimal one.
  return Math.abs(exatos - inteiros) < 0.499 && Math.abs(exatos) < 1e12
    ? inteiros
    : Math.round(Number(exatos.toPrecision(15)));
}

export const reais = (centavos: number): number => centavos / 100;

/** An amount in reais without parts of a cent. */
export const arredondarReais = (valor: number): number => reais(centavos(valor));

export const somarReais = (valores: readonly (number | null | undefined)[]): number =>
  reais(somarCentavos(valores.map(centavos)));

/** What is left of an amount in reais; below 0 when more was taken away than there was. */
export const restoReais = (
  valor: number | null | undefined,
  ...descontos: (number | null | undefined)[]
): number => reais(centavos(valor) - somarCentavos(descontos.map(centavos)));

// The functions below take and give whole cents.

export const somarCentavos = (valores: readonly number[]): number =>
  valores.reduce((soma, valor) => soma + valor, 0);

/** As much of the amount as the part is of the whole, half a cent up; nothing of a whole of 0. */
export const proporcao = (valor: number, parte: number, todo: number): number =>
  todo ? Math.floor((2 * valor * parte + todo) / (2 * todo)) : 0;

/** Equal parts, rounded down; the first one takes what is left over. */
export function dividirIgual(valor: number, partes: number): number[] {
  const parte = Math.trunc(valor / partes);
  return Array.from({ length: partes }, (_, i) => (i ? parte : valor - parte * (partes - 1)));
}

/**
 * Parts in proportion to the weights, which add up to the amount: running totals are rounded, not each part by itself.
 * Without any weight the parts are equal.
 */
export function ratear(valor: number, pesos: readonly number[]): number[] {
  const total = somarCentavos(pesos);
  if (!total) return pesos.length ? dividirIgual(valor, pesos.length) : [];
  let peso = 0;
  let distribuido = 0;
  return pesos.map((atual) => {
    peso += atual;
    const parte = proporcao(valor, peso, total) - distribuido;
    distribuido += parte;
    return parte;
  });
}

/**
 * Several amounts, such as the payments of one order, each in proportion to the weights. Taken together, a weight has its
 * part of their sum: the cents that single payments are rounded by do not add up.
 */
export function ratearJuntos(valores: readonly number[], pesos: readonly number[]): number[][] {
  let resto = ratear(somarCentavos(valores), pesos);
  return valores.map((valor) => {
    const partes = ratear(valor, resto);
    resto = resto.map((cents, i) => cents - partes[i]);
    return partes;
  });
}
