/*
 * Holds the fixed choices around orders: how they are handed over, numbered, sorted and printed,
 * and which situations they pass through. Most sets come as a constant, a union type of its values
 * and an option list derived from it, so a new member reaches all three. Colours and icons of the
 * situations stand in tables of their own, read by the situation's value.
 */
import { opcoesEnum, type Tabela } from './opcoes-enum';

/** Category of the item that carries an order's delivery fee; no menu category has it. */
export const CategoriaTeleEntrega = 'tele-entrega';

export const FormaRetirada = {
  Imediata: 'Imediata',
  Mesa: 'Entregue na Mesa',
  Local: 'Retirar no Local',
  TeleEntrega: 'Tele Entrega',
} as const;
export type FormaRetirada = (typeof FormaRetirada)[keyof typeof FormaRetirada];

/**
 * The values double as labels, so rewording one also changes the value that is compared:
 * `FormaRetirada.Mesa` is 'Entregue na Mesa', not 'Mesa'.
 */
export const OpcoesRetirada = opcoesEnum(FormaRetirada);

/** How a ticket separates items, and flavours. */
export const SeparacaoItens = {
  Normal: '& (Sem quebra de linha)',
  QuebraLinha: 'Com Quebra Linha',
} as const;
export type SeparacaoItens = (typeof SeparacaoItens)[keyof typeof SeparacaoItens];

/**
 * The ampersand and the bracketed remark are part of the value; compare with
 * `SeparacaoItens.Normal` instead of retyping the text.
 */
export const OpcoesSeparacaoItens = opcoesEnum(SeparacaoItens);

export const NumeracaoPedidos = {
  Diaria: 'Diária',
  Unica: 'Única',
} as const;
export type NumeracaoPedidos = (typeof NumeracaoPedidos)[keyof typeof NumeracaoPedidos];

export const OpcoesNumeracaoPedidos = opcoesEnum(NumeracaoPedidos);

export const OrdenacaoPedidos = {
  Horario: 'Horário',
  NumeroPedido: 'Número Pedido',
} as const;
export type OrdenacaoPedidos = (typeof OrdenacaoPedidos)[keyof typeof OrdenacaoPedidos];

export const OpcoesOrdenacaoPedidos = opcoesEnum(OrdenacaoPedidos);

export const SituacoesPedido = {
  AguardandoConfirmacao: 'Aguardando Confirmação',
  Confirmado: 'Confirmado',
  Cancelado: 'Cancelado',
  SaiuEntrega: 'Saiu p/ Entrega',
  Realizado: 'Realizado',
} as const;
export type SituacoesPedido = (typeof SituacoesPedido)[keyof typeof SituacoesPedido];

/**
 * Confirmed and completed orders share 'success', so a situation can't be told from its colour. A
 * situation without an entry here fails to compile.
 */
export const SituacoesCores: Tabela = {
  [SituacoesPedido.AguardandoConfirmacao]: 'warning',
  [SituacoesPedido.Confirmado]: 'success',
  [SituacoesPedido.Cancelado]: 'danger',
  [SituacoesPedido.SaiuEntrega]: 'facebook',
  [SituacoesPedido.Realizado]: 'success',
} satisfies Record<SituacoesPedido, string>;

export const SituacoesIcones: Tabela = {
  [SituacoesPedido.AguardandoConfirmacao]: 'assets/aguardando-confirmacao.svg',
  [SituacoesPedido.Confirmado]: 'assets/confirmado.svg',
  [SituacoesPedido.Cancelado]: 'assets/cancelado.svg',
  [SituacoesPedido.SaiuEntrega]: 'assets/entrega.svg',
  [SituacoesPedido.Realizado]: 'assets/realizado.svg',
} satisfies Record<SituacoesPedido, string>;

/**
 * Carries only value and label, in the order of the members; colour and icon have to be read from
 * the two tables above.
 */
export const OpcoesSituacoes = opcoesEnum(SituacoesPedido);

/** What an order hands on to its copy. */
export const CamposReplicacaoPedido = [
  'cliente',
  'clienteNaoCadastrado',
  'formaRetirada',
  'mesa',
  'teleEntrega',
  'itens',
  'areas',
  'valor',
  'observacoes',
] as const;
