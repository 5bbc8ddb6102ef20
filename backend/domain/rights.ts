import type { PermissoesProfissional } from '../../src/app/core/enums/profissional';
import type { PermissaoUsuario } from '../../src/app/core/identity/permissao-usuario.model';
import { pode, type MembroEquipe } from '../../src/app/core/identity/equipe.rules';
import { ehDaEquipe } from '../../src/app/core/identity/permissoes.rules';
import type { Documents, Session } from '../types';
import { ErroNegocio } from './call';
import * as read from './reading';

/** Who is calling, and whether this person may: what a function or a REST answer asks before it does anything. */
export interface Caller {
  db: Documents;
  session: Session | null;
}

export function profileOf(db: Documents, session: Pick<Session, 'uid'> | null): string | null {
  return session && (db.get<{ usuario: string }>(`/contas/${session.uid}`)?.usuario ?? null);
}

/** The caller's profile id. */
export function callerProfile({ db, session }: Caller): string {
  const profile = profileOf(db, session);
  if (!profile) throw new ErroNegocio('Você precisa estar logado para fazer isso!');
  return profile;
}

/** The caller's profile id, who must work at the establishment. */
export function staffProfile(e: string, caller: Caller): string {
  const profile = callerProfile(caller);
  if (!ehDaEquipe(caller.db.get<PermissaoUsuario>(`/permissoes/${profile}`), e)) {
    throw new ErroNegocio('Você não possui permissão para fazer isso!');
  }
  return profile;
}

/** What a person is to the staff of an establishment; null for who doesn't belong to it. */
export function memberOf(e: string, profile: string | null, db: Documents): MembroEquipe | null {
  const roles = profile ? db.get<PermissaoUsuario>(`/permissoes/${profile}`) : null;
  if (!ehDaEquipe(roles, e)) return null;
  const { agendas = [], permissoes = [] } = read.member(
    db.get(`/estabelecimentos/${e}/profissionais/${profile}`),
  );
  return {
    administrador: ehDaEquipe(roles, e, { somenteAdministrador: true }),
    agendas,
    permissoes,
  };
}

/** The caller, who must work at the establishment. */
export function staffMember(e: string, caller: Caller): MembroEquipe {
  return memberOf(e, staffProfile(e, caller), caller.db)!;
}

/** Clients ask for what is theirs, the staff for anybody's. */
export function checkClientOrStaff(e: string, client: string, caller: Caller): void {
  if (callerProfile(caller) !== client) staffProfile(e, caller);
}

/** Administrators may do everything, a member of the staff what was allowed to him. */
export function checkPermission(
  e: string,
  permission: PermissoesProfissional,
  caller: Caller,
): void {
  if (!pode(staffMember(e, caller), permission)) {
    throw new ErroNegocio('Você não possui permissão para fazer isso!');
  }
}
