import type { Opcao } from '../core/utils/opcao.model';
import type { ReferenciaRegistro } from './registro-financeiro.model';

/** By client id: who still owes something. */
export type ClientesPendentes = Record<string, unknown>;

interface TotalEntradasSaidas {
  vlTotal: number;
  vlPago: number;
}

/** A month "yyyy-MM" of the cash book, with its days "yyyy-MM-dd". */
export interface MesEntradasSaidas extends TotalEntradasSaidas {
  mes: string;
  dias: (TotalEntradasSaidas & { dia: string })[];
}

/** A client's account, by month. */
export interface SituacaoFinanceiraCliente {
  itensEmAberto: MesDaConta[];
  itensPagos: MesDaConta[];
}

export interface MesDaConta {
  /** "yyyy-MM" */
  mes: string;
  valor: number;
  registros: ReferenciaRegistro[];
}

/** The months that reports can be asked for. */
export interface OpcoesMeses {
  opcoes: Opcao<string>[];
  /** The present one. */
  atual: string;
  agendamentoContinuo?: unknown;
}
