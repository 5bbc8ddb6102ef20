/*
 * General choices: yes or no, and the countries for phone numbers. A country is known by its
 * prefix, which keys the tables of flags, masks and placeholders.
 */
import type { Opcao } from '../utils/opcao.model';
import { opcoesEnum, type Tabela } from './opcoes-enum';

/**
 * Written by hand because the values are booleans, with no constants behind them.
 */
export const OpcoesSimNao: Opcao<boolean>[] = [
  { valor: true, label: 'Sim' },
  { valor: false, label: 'Não' },
];

/** By international prefix. */
export const PaisesTelefone = {
  Brasil: '+55',
  Italia: '+39',
} as const;
export type PaisesTelefone = (typeof PaisesTelefone)[keyof typeof PaisesTelefone];

export const IconePaisesTelefone: Tabela = {
  [PaisesTelefone.Brasil]: 'assets/bandeiras/brasil.svg',
  [PaisesTelefone.Italia]: 'assets/bandeiras/italia.svg',
} satisfies Record<PaisesTelefone, string>;

/** "9" stands for a digit. */
export const MascaraPaisesTelefone: Readonly<Record<PaisesTelefone, string>> = {
  [PaisesTelefone.Brasil]: '(99) 99999-9999',
  [PaisesTelefone.Italia]: '999 999 9999',
};

/**
 * Same shape as the mask, with 0 for 9, so a changed mask needs its placeholder changed too.
 */
export const PlaceholderPaisesTelefone: Readonly<Record<PaisesTelefone, string>> = {
  [PaisesTelefone.Brasil]: '(00) 00000-0000',
  [PaisesTelefone.Italia]: '000 000 0000',
};

export const OpcoesPaisesTelefone = opcoesEnum(PaisesTelefone, {
  avatares: IconePaisesTelefone,
  // For "+39" this adds the mask "999 999 9999" and the placeholder "000 000 0000".
  extras: (pais) => ({
    mascara: MascaraPaisesTelefone[pais],
    placeholder: PlaceholderPaisesTelefone[pais],
  }),
});
