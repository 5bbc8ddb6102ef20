/*
 * Ties each situation of the invoice to a colour name; `satisfies` makes the compiler ask for a
 * colour when a situation is added.
 */
import type { Tabela } from './opcoes-enum';

/** Situation of a consumer e-invoice. */
export const SituacaoNota = {
  Pendente: 'Pendente',
  Autorizada: 'Autorizada',
  Cancelada: 'Cancelada',
} as const;
export type SituacaoNota = (typeof SituacaoNota)[keyof typeof SituacaoNota];

export const CorSituacaoNota: Tabela = {
  [SituacaoNota.Pendente]: 'warning',
  [SituacaoNota.Autorizada]: 'success',
  [SituacaoNota.Cancelada]: 'danger',
} satisfies Record<SituacaoNota, string>;
