/*
 * The formats of a loyalty programme, points or cashback, as constants, type and options.
 */
import { opcoesEnum } from './opcoes-enum';

export const FormatoFidelizacao = {
  Pontos: 'Pontos',
  Cashback: 'Cashback (R$)',
} as const;
export type FormatoFidelizacao = (typeof FormatoFidelizacao)[keyof typeof FormatoFidelizacao];

export const OpcoesFormato = opcoesEnum(FormatoFidelizacao);
