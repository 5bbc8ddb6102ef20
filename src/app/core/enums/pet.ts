/*
 * Supplies the choices for a pet's sex and for care entries; the option lists derive from the
 * constants, whose accented values, as 'Fêmea', are also the labels.
 */
import { opcoesEnum } from './opcoes-enum';

export const SexoPet = {
  Macho: 'Macho',
  Femea: 'Fêmea',
} as const;
export type SexoPet = (typeof SexoPet)[keyof typeof SexoPet];

export const OpcoesSexoPet = opcoesEnum(SexoPet);

/** Kind of an entry in a pet's care record. */
export const CategoriaControle = {
  Vacina: 'Vacina',
  Vermifugo: 'Vermífugo',
  Antipulga: 'Antipulga',
  Medicamento: 'Medicamento',
} as const;
export type CategoriaControle = (typeof CategoriaControle)[keyof typeof CategoriaControle];

export const OpcoesCategoriaControle = opcoesEnum(CategoriaControle);
