import { dividirIgual, proporcao, ratear, ratearJuntos, somarCentavos } from '../core/format/money';

/** What one payment does to one of its records, in cents. */
export interface ParteRegistro {
  pago: number;
  aberto: number;
}

/**
 * Shares a payment over its records by their values, all in cents. Each share is rounded by itself, half a cent up.
 * Records without a value are worth what the payment and the rest leave for them.
 *
 * @param aberto what is still owed afterwards; what is neither paid nor owed was let off
 * @param limitados records whose shares together are never more than the payment, however small it is
 */
export function partesDoPagamento(
  valores: readonly number[],
  pago: number,
  aberto: number,
  limitados: readonly boolean[] = [],
): ParteRegistro[] {
  const { total, valores: completos } = completarValores(valores, pago + aberto);
  const comDesconto = pago + aberto < total;
  let disponivel = pago;
  return completos.map((valor, i) => {
    const proporcional = proporcao(valor, pago, total);
    const parte = limitados[i] ? Math.min(proporcional, disponivel) : proporcional;
    if (limitados[i]) disponivel -= parte;
    return {
      pago: parte,
      aberto: comDesconto ? proporcao(valor, aberto, total) : Math.max(0, valor - parte),
    };
  });
}

/** What one record gets of a payment in instalments, in cents. */
export interface ParcelasRegistro {
  /** One amount for each instalment. */
  parcelas: number[];
  /** To be paid by them. Interest only raises what is paid. */
  aberto: number;
}

/** Spreads each record over the instalments like their amounts, which are whole again in the shares of each. */
export function partesDasParcelas(
  valores: readonly number[],
  parcelas: readonly number[],
): ParcelasRegistro[] {
  const soma = somarCentavos(parcelas);
  const { total, valores: completos } = completarValores(valores, soma);
  const partes = soma === total ? completos : ratear(soma, completos);
  const porParcela = ratearJuntos(parcelas, partes);
  return partes.map((parte, i) => ({
    parcelas: porParcela.map((umaParcela) => umaParcela[i]),
    aberto: Math.min(parte, completos[i]),
  }));
}

function completarValores(valores: readonly number[], dinheiro: number) {
  const conhecido = somarCentavos(valores);
  const semValor = valores.filter((valor) => !valor).length;
  const total = semValor ? Math.max(conhecido, dinheiro) : conhecido;
  const faltam = semValor ? dividirIgual(total - conhecido, semValor) : [];
  return { total, valores: valores.map((valor) => valor || faltam.shift()!) };
}
