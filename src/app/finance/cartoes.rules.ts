import cards from 'card-validator';

/** Names under which the cards are kept, where the library has another. */
const NOMES: Record<string, string> = { 'American Express': 'Amex', 'Diners Club': 'Diners' };

/** The brand of a complete card number; null for one that no brand has. */
export function bandeiraDoCartao(numero: string | null): string | null {
  const { card, isValid } = cards.number(numero?.replace(/\D/g, ''));
  const nome = isValid ? card?.niceType : null;
  return nome ? (NOMES[nome] ?? nome) : null;
}
