/** What an agenda earned, and what of it was paid out. */
export interface ExtratoPgtoAgendas {
  totais: {
    vlBloqueado: number;
    vlLiberado: number;
    /** Advances that were not deducted yet. */
    vlVales: number;
    vlPago: number;
  };
  registros: LinhaExtratoAgenda[];
}

/** The agenda's part of one service or order, or an advance that it got. */
export interface LinhaExtratoAgenda {
  /** The same in every answer. */
  id: string;
  /** As ISO text. */
  data: string;
  nmAgenda?: string;
  tipo: TipoLinhaExtrato;
  categorias?: string | null;
  descricao?: string | null;
  cliente?: string | null;
  formaPagamento?: string | null;
  /** Only while the client has not paid. */
  vlBloqueado?: number | null;
  /** Below 0 for an advance. */
  vlLiberado?: number | null;
  /** Can be paid out now. */
  liberado?: boolean;
  /** The entry of an advance. */
  vale?: string | null;
  agendamento?: string | null;
  servico?: string | null;
  /** When it was paid out. */
  dataPagamentoAgenda?: string | null;
}

export const TipoLinhaExtrato = {
  Horario: 'Horário',
  Pedido: 'Pedido',
  Vale: 'Vale / Adiantamento',
} as const;
export type TipoLinhaExtrato = (typeof TipoLinhaExtrato)[keyof typeof TipoLinhaExtrato];

/** One agenda, over some days or in one month "yyyy-MM". */
export interface FiltroExtratoAgendas {
  agenda?: string | null;
  mes?: string | null;
  filtros?: string[];
  /** Days "yyyy-MM-dd". */
  periodo?: { inicio?: string | null; termino?: string | null } | null;
}
