/*
 * Asks one report in a store of its own. The records are committed together with an account, its
 * permissions and a profile, then the route is called directly, without a server, and its answer
 * is put together from pieces and parsed.
 */
import type { PermissoesProfissional } from '../../src/app/core/enums/profissional';
import { openStores } from '../documents/stores';
import type { Data } from '../types';
import { longJson } from '../wire/long-json';
import type { Route } from '../wire/rest';

const E = '/estabelecimentos/e';
/**
 * The question is spread over these defaults, so a test can replace either.
 */
const MONTH = { agenda: true, filtros: ['mensal'] };

/**
 * What a report tells of a month of these records, given by their path below the establishment.
 *
 * @param member somebody with less rights than an administrator
 */
export async function askReport<T>(
  { answer }: Route,
  question: Data,
  records: Record<string, object>,
  member?: { agendas: string[]; permissoes: PermissoesProfissional[] },
): Promise<T> {
  const db = (await openStores(null)).get('teste').documents;
  const roles = { profissional: true, administrador: !member };
  // The session's uid leads to account u, that to person p, and p to the roles at establishment e.
  // Without a member, p is an administrator and the profile is empty.
  await db.commit([
    { set: '/contas/u', value: { usuario: 'p' } },
    { set: '/permissoes/p', value: { estabelecimentos: { e: roles } } },
    { set: `${E}/profissionais/p`, value: { ...member } },
    ...Object.entries(records).map(([path, value]) => ({
      set: `${E}/${path}`,
      value: { ...value },
    })),
  ]);
  const session = { uid: 'u', phone: null };
  const files = { embed: () => Promise.resolve(null) };
  const body = { ...MONTH, ...question };
  const { pieces } = await longJson(await answer({ path: { e: 'e' }, body, db, session, files }));
  return JSON.parse(pieces.join('')) as T;
}
