/*
 * Turns a raw value into the text shown for it, by a table that maps each key to a function from
 * text to text. formatarInformacao makes a text of the value, sends mobile phones to their own
 * formatter, and looks up all other keys in the table. The masks build on the pattern filler, on
 * the digit-by-digit number mask or on a plain replacement.
 */
import type { OpcaoPais } from '../time/i18n';
import { mascaraNumero } from './numbers';
import { aplicarPadrao } from './pattern';
import { formatarCelular } from './phones';

type Mascara = (texto: string) => string;

const padrao =
  (modelo: string): Mascara =>
  (texto) =>
    aplicarPadrao(texto, modelo);
const digitos: Mascara = (texto) => texto.replace(/\D/g, '');

// With a slash before the check digits: stored documents have it, and are looked up by this form.
const cpf = padrao('999.999.999/99');
// Since July 2026 the first twelve places may hold letters.
const cnpj: Mascara = (texto) => aplicarPadrao(texto.toUpperCase(), 'SS.SSS.SSS/SSSS-99');

const MASCARAS = {
  placa: (texto) => aplicarPadrao(texto.toUpperCase(), 'AAA-9S99'),
  pedido: (texto) => (texto.length > 6 ? `${texto.slice(0, 6)}-${texto.slice(6)}` : texto),
  comanda: (texto) => (texto.length === 1 ? `0${texto}` : texto),
  data: padrao('99/99/9999'),
  inteiro: (texto) => mascaraNumero(texto, 0),
  percentual: (texto) => mascaraNumero(texto, 1),
  valor: (texto) => mascaraNumero(texto, 2),
  dinheiro: (texto) => mascaraNumero(texto, 2, 'R$'),
  peso: (texto) => mascaraNumero(texto, 3),
  cpf,
  rg: digitos,
  numerico: digitos,
  cnpj,
  cnpjcpf: (texto) => {
    // Separators must go before counting: "123.456.789/01" is 14 characters long but holds 11
    // digits.
    const caracteres = texto.replace(/[^\da-z]/gi, '');
    // While somebody types, the form changes with the twelfth character or the first letter.
    return (caracteres.length > 11 || /[a-z]/i.test(caracteres) ? cnpj : cpf)(caracteres);
  },
  diaMes: padrao('99/99'),
  mesAno: padrao('99/99'),
  cartao: padrao('9999 9999 9999 9999'),
  cardHolder: (texto) => texto.replace(/[^a-z\d ]/gi, '').toUpperCase(),
  cvv: padrao('999'),
  horasMinutos: padrao('99:99'),
  telefone: (texto) => {
    // The last eleven digits drop a leading zero: "011987654321" becomes "11987654321". A 55
    // without "+" or "00" before it is not cut off here, as it may be an area code.
    const numero = digitos(texto.replace(/^\s*(\+|00)\s*55/, '')).slice(-11);
    return aplicarPadrao(numero, numero.length > 10 ? '(99) 99999-9999' : '(99) 9999-9999');
  },
  cep: padrao('99999-999'),
  uf: (texto) => aplicarPadrao(texto.toUpperCase(), 'AA'),
  bucket: (texto) => texto.replace(/[^a-z\d-]/g, ''),
} satisfies Record<string, Mascara>;

export type ChaveMascara = keyof typeof MASCARAS | 'celular';

/** A number is masked by its characters: 1234.5 under "valor" gives "123,45". */
export function formatarInformacao(
  chave: ChaveMascara,
  valor: unknown,
  paises: readonly OpcaoPais[],
  modeloCelular?: string | null,
): string {
  // Null and other types count as an empty text, which patterns leave empty but "valor" shows as
  // "0,00".
  const texto = typeof valor === 'string' || typeof valor === 'number' ? String(valor) : '';
  if (chave === 'celular') {
    return modeloCelular ? aplicarPadrao(texto, modeloCelular) : formatarCelular(texto, paises);
  }
  if (!Object.hasOwn(MASCARAS, chave)) {
    throw new Error(`Formato inválido! formatarInformacao(${chave}, ${valor}})`);
  }
  return MASCARAS[chave](texto);
}
