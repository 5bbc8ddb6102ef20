import type { Documents, Session } from '../types';
import { callerProfile, ErroNegocio } from './function';

interface Roles {
  administradorGeral?: boolean;
  estabelecimentos?: Record<string, { administrador?: boolean; profissional?: boolean }>;
}

/** The caller's profile id, who must work at the establishment. */
export function staffProfile(e: string, caller: { db: Documents; session: Session | null }) {
  const profile = callerProfile(caller);
  const roles = caller.db.get<Roles>(`/permissoes/${profile}`);
  const here = roles?.estabelecimentos?.[e];
  if (!roles?.administradorGeral && !here?.administrador && !here?.profissional) {
    throw new ErroNegocio('Você não possui permissão para fazer isso!');
  }
  return profile;
}
