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
