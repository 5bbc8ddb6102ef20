/** Four figures of a day, in reais; null where there is none. */
export interface Figuras {
  /** By the day of the service. */
  vlTotal: number | null;
  /** As much of it as was paid. */
  vlPago: number | null;
  /** Paid by packages, beside the forecast. */
  vlPacote: number | null;
  /** What came in on this day, whatever for. */
  vlCaixa: number | null;
}
export type Figura = keyof Figuras;

/** The same figures as two parts: `vlTotalAgenda`, `vlTotalEstabelecimento` and so on. */
type PartesFiguras = Record<`${Figura}${'Agenda' | 'Estabelecimento'}`, number | null>;

/** The bookings of the day. `vlTotalAgenda` is null without a commission. */
export interface TotalizadorAgendamentos extends Figuras, PartesFiguras {
  /** An agenda's id, or "total". */
  agenda: string;
  nmAgenda: string;
}

export interface TotalizadorAgenda extends Partial<
  Record<'Pagamentos' | 'RestoComissao' | 'Entradas' | 'Receita' | 'Saidas' | 'Resultado', Figuras>
> {
  Agendamentos?: TotalizadorAgendamentos;
}

/** One booking's service, or one entry, behind the figures. */
export interface DetalhamentoValor extends Figuras {
  agenda: string;
  agendamento?: string;
  lancamento?: string;
  nmCliente?: string;
  nmAgenda?: string;
  nmServico?: string;
}

/** The money of one day of the agendas, as the server adds it up. Keys are agenda ids, and "total" for all together. */
export interface TotalizadorDiario {
  agendas: Record<string, TotalizadorAgenda>;
  situacoesPagamento: Record<string, { situacaoPagamento: string; vlTotal: number }[]>;
  detalhamentos: DetalhamentoValor[];
  /** What came in and went out on this day. */
  totalizadoresTipos?: TotalizadoresTipos;
  totalizadoresFormaPgto?: { formaPagamento: string; valor: number }[];
}

export type TotalizadoresTipos = Record<
  | 'vlPagoAgenda'
  | 'vlPagoEntradas'
  | 'vlPagoPacotes'
  | 'vlPagoSaidas'
  | 'vlPagoPagamentos'
  | 'vlPagoPedidos'
  | 'vlPagoTotal',
  number
>;
