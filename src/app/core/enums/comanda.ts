/**
 * Situations of a comanda, as constants and as a type.
 */
export const SituacoesComanda = {
  Aberta: 'Aberta',
  Fechada: 'Fechada',
  Quitada: 'Quitada',
} as const;
export type SituacoesComanda = (typeof SituacoesComanda)[keyof typeof SituacoesComanda];
