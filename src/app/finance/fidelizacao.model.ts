import type { BlocoConteudo } from '../core/content/bloco-conteudo.model';
import type { FormatoFidelizacao } from '../core/enums/fidelizacao';

/** The establishment's loyalty programme: document "config/fidelizacao" below it. */
export interface ConfigFidelizacao {
  formato?: FormatoFidelizacao;
  /** Percentage of the price that what has no points of its own earns. */
  percentual?: number | null;
  /** Only what clients book or order themselves earns points. */
  apenasRegistrosCliente?: boolean;
  /** Whether clients may spend it themselves, and how many reais at once. */
  cashback?: { utilizacaoCliente?: boolean; limiteUtilizacaoPorVez?: number | null } | null;
  mesesValidade?: number | null;
  /** Shown to clients; older ones are plain HTML. */
  informacoes?: BlocoConteudo | string | null;
}

/** How the current screen counts points. None are earned while `funcionario` and `apenasCliente` are both true. */
export interface RegraPontuacaoCliente {
  funcionario: boolean;
  apenasCliente: boolean;
  cashback: boolean;
  percentual?: number | null;
}

/** A row of a client's statement: points, or reais with cashback; below 0 what was spent. */
export interface PontuacaoFidelidade {
  pontos: number;
  descricao: string;
  /** After this row. */
  saldo: number;
}
