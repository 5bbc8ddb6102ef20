import { PermissoesProfissional } from '../enums/profissional';
import type { PapeisEstabelecimento, PermissaoUsuario } from './permissao-usuario.model';

type Papel = 'administrador' | 'profissional' | 'cliente';
type Permissoes = PermissaoUsuario | null | undefined;

/** What the person is in one establishment; nothing for a stranger. */
export function papeisEm(
  permissoes: Permissoes,
  estabelecimento: string | null | undefined,
): PapeisEstabelecimento {
  const { estabelecimentos } = permissoes ?? {};
  return estabelecimento && estabelecimentos && Object.hasOwn(estabelecimentos, estabelecimento)
    ? estabelecimentos[estabelecimento]
    : {};
}

/** Whether the person belongs to the staff of the establishment. Platform administrators do, unless left out. */
export function ehDaEquipe(
  permissoes: Permissoes,
  estabelecimento: string | null | undefined,
  { somenteAdministrador = false, ignorarAdministradorGeral = false } = {},
): boolean {
  const { administrador, profissional } = papeisEm(permissoes, estabelecimento);
  return Boolean(
    (!ignorarAdministradorGeral && permissoes?.administradorGeral) ||
    administrador ||
    (!somenteAdministrador && profissional),
  );
}

/** One agenda of one's own is enough; administrators may act on all. */
export function podeUsarAgendas(
  permissoes: Permissoes,
  estabelecimento: string | null | undefined,
  agendas: string[],
): boolean {
  const proprias = papeisEm(permissoes, estabelecimento).agendas ?? [];
  return (
    ehDaEquipe(permissoes, estabelecimento, { somenteAdministrador: true }) ||
    agendas.some((agenda) => proprias.includes(agenda))
  );
}

const PAPEIS: Papel[] = ['administrador', 'profissional', 'cliente'];

/** The establishments where this is the person's highest role. */
export function estabelecimentosComo(permissoes: Permissoes, papel: Papel): string[] {
  return Object.entries(permissoes?.estabelecimentos ?? {})
    .filter(([, papeis]) => PAPEIS.find((p) => papeis[p]) === papel)
    .map(([id]) => id);
}

const OUTRAS_AGENDAS: Partial<Record<PermissoesProfissional, PermissoesProfissional>> = {
  [PermissoesProfissional.agendaPodeAgendarHorarios]:
    PermissoesProfissional.agendaPodeAgendarHorariosOutrasAgendas,
  [PermissoesProfissional.agendaPodeAtualizarSituacaoHorarios]:
    PermissoesProfissional.agendaPodeAtualizarSituacaoHorariosOutrasAgendas,
  [PermissoesProfissional.agendaPodeAtualizarProntuarioAtendimentos]:
    PermissoesProfissional.agendaPodeAtualizarProntuarioAtendimentosOutrasAgendas,
};

/**
 * The staff permission that an action on a booking asks for: on the agendas of other members some actions have a
 * permission of their own.
 */
export function permissaoParaAgendas(
  permissao: PermissoesProfissional,
  agendaPropria: boolean,
): PermissoesProfissional {
  return (!agendaPropria && OUTRAS_AGENDAS[permissao]) || permissao;
}
