/*
 * Defines the choices for menu layout and for printing, and derives the option lists from them.
 * Two lists depart from their constants: printer models get labels of their own, and the print
 * types leave one member out.
 */
import { opcoesEnum } from './opcoes-enum';

export const LayoutCardapio = {
  Lista: 'Lista',
  Grid: 'Grid',
} as const;
export type LayoutCardapio = (typeof LayoutCardapio)[keyof typeof LayoutCardapio];

export const OpcoesLayoutCardapio = opcoesEnum(LayoutCardapio);

export const ModeloImpressora = {
  EPSON: 'epson',
  STAR: 'star',
} as const;
export type ModeloImpressora = (typeof ModeloImpressora)[keyof typeof ModeloImpressora];

/**
 * 'star' is shown as 'OUTRAS', so it stands for whatever printer isn't listed by name; the stored
 * value stays 'star'.
 */
export const OpcoesModeloImpressora = opcoesEnum(ModeloImpressora, {
  labels: { [ModeloImpressora.EPSON]: 'EPSON', [ModeloImpressora.STAR]: 'OUTRAS' },
});

/** What an order's print job prints. */
export const TipoImpressao = {
  Completa: 'Ticket Completo',
  DuasViasCompleto: '2 Ticket Completo',
  Areas: 'Tickets Separados p/ Área',
  Vale: 'Ticket Vale / Ficha',
  DuasVias: 'Ticket Completo + Tickets Separados p/ Área',
} as const;
/**
 * Still includes the voucher, which the option list below filters out: a value of this type
 * needn't be among the offered choices.
 */
export type TipoImpressao = (typeof TipoImpressao)[keyof typeof TipoImpressao];

/** The choices of the default; a voucher is only printed on demand. */
export const OpcoesTiposImpressao = opcoesEnum(TipoImpressao).filter(
  ({ valor }) => valor !== TipoImpressao.Vale,
);

export const TamanhoFonteImpressao = {
  Normal: 'Normal',
  Grande: 'Grande',
} as const;
export type TamanhoFonteImpressao =
  (typeof TamanhoFonteImpressao)[keyof typeof TamanhoFonteImpressao];

export const OpcoesTamanhosFonteImpressao = opcoesEnum(TamanhoFonteImpressao);
