/** Decimals by kind of value; "inteiro-sf" is shown without thousands separators. */
export const PRECISAO_VALOR = {
  'inteiro-sf': null,
  inteiro: 0,
  percentual: 2,
  valor: 2,
  peso: 3,
} as const;

export type TipoValor = keyof typeof PRECISAO_VALOR;

/**
 * Reads a text digit by digit from the right, as a cash machine does: with two decimals "1", "12", "123" show as
 * "0,01", "0,12", "1,23". A minus sign is not kept.
 */
export function mascaraNumero(texto: string, precisao: number, unidade = ''): string {
  const digitos = texto.replace(/\D/g, '').padStart(precisao + 1, '0');
  const corte = digitos.length - precisao;
  const inteiros = digitos
    .slice(0, corte)
    .replace(/^0+(?=\d)/, '')
    .replace(/\B(?=(\d{3})+$)/g, '.');
  const decimais = precisao > 0 ? `,${digitos.slice(corte)}` : '';
  return `${unidade && `${unidade} `}${inteiros}${decimais}`;
}

/** A number is shown by its value; a text, as it comes from an input, digit by digit. */
export function formatarValor(valor: unknown, tipo?: TipoValor | (string & {})): string {
  const precisao = PRECISAO_VALOR[tipo as TipoValor] ?? 0;
  const texto = typeof valor === 'number' ? numeroFixo(valor, precisao) : String(valor || '');
  if (!texto) {
    return '';
  }
  const formatado = (texto.startsWith('-') ? '-' : '') + mascaraNumero(texto, precisao);
  return tipo === 'inteiro-sf' ? formatado.replaceAll('.', '') : formatado;
}

function numeroFixo(valor: number, precisao: number): string {
  if (!Number.isFinite(valor)) {
    return '';
  }
  const texto = valor.toFixed(precisao);
  // What is left of a sum may be a hair below zero: that is no "-0,00".
  return Number(texto) === 0 ? texto.replace('-', '') : texto;
}

/** "1.234,50" as 1234.5; null for nothing, not-a-number for a text that does not begin with a number. */
export function formatarValorSys(valor: unknown): number | null {
  if (typeof valor === 'number') {
    return valor;
  }
  return valor ? parseFloat(String(valor).replaceAll('.', '').replace(',', '.')) : null;
}
