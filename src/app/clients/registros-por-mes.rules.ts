import { RegraExibicaoProntuariosAvaliacoes } from '../core/enums/agendamento';

/** The server counts again within this time after a save or a deletion. */
export const ESPERA_RESUMO = 10_000;

/** How many records or assessments a client has in each month, the newest first; counted by the server. */
export interface RegistrosPorMes {
  quantidade: number;
  meses: MesRegistros[];
}

export interface MesRegistros {
  /** "yyyy-MM" */
  mes: string;
  quantidade: number;
  /** Ids; each answer has one of the two. */
  prontuarios?: string[];
  avaliacoes?: string[];
}

/**
 * The months that are open at first, where the establishment wants them open: from the newest on, up to and including
 * the one with which more than `limite` records are shown.
 */
export function mesesAbertos(
  meses: readonly MesRegistros[] | null | undefined,
  regra: RegraExibicaoProntuariosAvaliacoes | null | undefined,
  limite: number,
): Record<string, true> {
  const abertos: Record<string, true> = {};
  if (regra !== RegraExibicaoProntuariosAvaliacoes.Expandidos) return abertos;
  let mostrados = 0;
  for (const { mes, quantidade } of meses ?? []) {
    if (mostrados > limite) break;
    abertos[mes] = true;
    mostrados += quantidade;
  }
  return abertos;
}
