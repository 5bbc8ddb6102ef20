import type { OpcaoPais } from '../time/i18n';
import { aplicarPadrao } from './pattern';

const CODIGO_BRASIL = '+55';
const CODIGOS = [
  CODIGO_BRASIL,
  '+39',
  '+598',
  '+54',
  '+56',
  '+595',
  '+591',
  '+51',
  '+57',
  '+52',
] as const;

/** The country code with which the phone begins. */
export const paisTelefone = (telefone?: string | null): string | null =>
  CODIGOS.find((codigo) => telefone?.startsWith(codigo)) ?? null;

/** The stored form of a phone: "+", country code and digits. Null when it is no phone of that country. */
export function celularToSys(
  telefone?: string | null,
  codigoPadrao: string = CODIGO_BRASIL,
): string | null {
  const codigoProprio = paisTelefone(telefone);
  if (!telefone || (telefone.startsWith('+') && !codigoProprio)) {
    return null;
  }
  const codigo = codigoProprio ?? codigoPadrao;
  const digitos = telefone.replace(codigo, '').replace(/\D/g, '');
  switch (codigo) {
    case '+598':
    case '+54':
    case '+56':
    case '+595':
    case '+591':
    case '+51':
    case '+57':
    case '+52':
      return digitos ? codigo + digitos : null;
    case '+39':
      return digitos.length === 10 ? codigo + digitos : null;
    default:
      return celularBrasileiro(digitos);
  }
}

/** Older numbers lack the 9 with which every mobile begins today. */
function celularBrasileiro(digitos: string): string | null {
  if (/^\d\d[89]\d{7}$/.test(digitos)) {
    return `${CODIGO_BRASIL}${digitos.slice(0, 2)}9${digitos.slice(2)}`;
  }
  return digitos.length === 11 ? CODIGO_BRASIL + digitos : null;
}

/** Shows a phone without its country code, in the way of its country. */
export function formatarCelular(telefone: string, paises: readonly OpcaoPais[]): string {
  const codigo = paisTelefone(telefone);
  const pais = paises.find(({ valor }) => valor === codigo);
  const padrao = pais ? pais.extras?.mascara : '(99) 99999-9999';
  return padrao ? aplicarPadrao(telefone.replace(codigo ?? '', ''), padrao) : telefone;
}
