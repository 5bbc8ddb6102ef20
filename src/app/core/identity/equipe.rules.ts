import { PermissoesProfissional } from '../enums/profissional';
import { permissaoParaAgendas } from './permissoes.rules';

/** Who works at an establishment, with all that decides what he may do there. */
export interface MembroEquipe {
  /** Of the establishment or of the platform: may do everything that the staff does. */
  administrador: boolean;
  /** The own ones. */
  agendas: readonly string[];
  permissoes: readonly string[];
}

export const pode = (membro: MembroEquipe, permissao: PermissoesProfissional): boolean =>
  membro.administrador || membro.permissoes.includes(permissao);

/** For an action on a booking: on the agendas of others some have a permission of their own. */
export function podeNasAgendas(
  membro: MembroEquipe,
  permissao: PermissoesProfissional,
  agendas: readonly string[],
): boolean {
  const propria = agendas.some((agenda) => membro.agendas.includes(agenda));
  return pode(membro, permissaoParaAgendas(permissao, propria));
}

/** The agendas of which the monthly reports tell the member; null for all, and what belongs to none. */
export function agendasDosRelatorios(membro: MembroEquipe): readonly string[] | null {
  const todas =
    pode(membro, PermissoesProfissional.agendaPodeVisualizarTodasAgendas) &&
    pode(membro, PermissoesProfissional.financeiroPodeVisualizarRelatoriosMensais);
  return todas ? null : membro.agendas;
}
