/** "0.17.5" as "001705": two digits for each part of the version. */
export const codigoVersao = (versao?: string | null): string =>
  versao
    ? versao
        .split('.')
        .map((parte) => parte.replace(/\D/, '').padStart(2, '0').slice(-2))
        .join('')
    : '';

/** Versions compare as these numbers do. */
export const nrCodigoVersao = (versao?: string | null): number => Number(codigoVersao(versao));

const emDecimais =
  (arredondar: (numero: number) => number) =>
  (numero: number, decimais = 2): number => {
    const fator = 10 ** decimais;
    return arredondar(numero * fator) / fator;
  };

export const floor = emDecimais(Math.floor);
export const ceil = emDecimais(Math.ceil);
/** A half goes up. It sees the binary number: 1.005 becomes 1. Amounts of money are rounded by `centavos`. */
export const round = emDecimais(Math.round);
