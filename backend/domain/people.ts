import { copiarPerfil } from '../../src/app/clients/cliente.rules';
import type {
  PapeisEstabelecimento,
  PermissaoUsuario,
} from '../../src/app/core/identity/permissao-usuario.model';
import { ehDaEquipe } from '../../src/app/core/identity/permissoes.rules';
import { idOf } from '../documents/path';
import type { Documents, Write } from '../types';
import { ErroNegocio } from './call';
import { withdrawStaffNotices } from './notifications';
import { on } from './on';
import * as read from './reading';

/** Roles follow the records that the administration screens write. */
export const triggers = ['administradores', 'profissionais', 'clientes'].map((kind) =>
  on(`/estabelecimentos/{e}/${kind}`, ({ e }, changes, db) =>
    changes.flatMap(({ path }) => rolesIn(e, idOf(path), db)),
  ),
);

function rolesIn(e: string, p: string, db: Documents): Write[] {
  // Staff also keep files of clients who have no account: those have no roles.
  const stored = db.get<PermissaoUsuario>(`/permissoes/${p}`);
  if (!stored) return [];
  const { [e]: _, ...others } = stored.estabelecimentos ?? {};
  const roles = rolesOf(e, p, db);
  const estabelecimentos = roles ? { ...stored.estabelecimentos, [e]: roles } : others;
  const left = ehDaEquipe(stored, e) && !ehDaEquipe({ ...stored, estabelecimentos }, e);
  return [
    { update: `/permissoes/${p}`, value: { estabelecimentos } },
    ...(left ? withdrawStaffNotices(e, p, db) : []),
  ];
}

const clientFile = read.record({ dataUltimoAcesso: read.date });

function rolesOf(e: string, p: string, db: Documents): PapeisEstabelecimento | null {
  const path = `/estabelecimentos/${e}`;
  const member = db.get(`${path}/profissionais/${p}`);
  const { dataUltimoAcesso } = clientFile(db.get(`${path}/clientes/${p}`));
  const roles = {
    administrador: db.get(`${path}/administradores/${p}`) !== null,
    profissional: member !== null,
    // A file that the staff made does not make somebody a registered client.
    cliente: dataUltimoAcesso !== undefined,
    agendas: read.member(member).agendas ?? [],
  };
  return roles.administrador || roles.profissional || roles.cliente ? roles : null;
}

const blocked = read.record({
  bloqueio: read.record({ ativo: read.flag, mensagem: read.wholeText }),
});

/**
 * Whom the staff has blocked neither books nor orders, and reads what they wrote about it. Files that the staff made have
 * the phone alone in common with the person's account; customers write any phone into their own.
 */
export function checkNotBlocked(e: string, who: Caller, db: Documents): void {
  const bloqueio = blockOf(e, who, db);
  if (bloqueio)
    throw new ErroNegocio(bloqueio.mensagem || 'Entre em contato com o estabelecimento!');
}

interface Caller {
  client: string | null;
  phone?: string | null;
}

/** Null for who isn't blocked. */
export function blockOf(e: string, { client, phone }: Caller, db: Documents) {
  const files = `/estabelecimentos/${e}/clientes`;
  const telefone = phone ?? db.get(`/usuarios/${client}`)?.['telefone'];
  const own = [
    client && db.get(`${files}/${client}`),
    ...(telefone ? db.entries(files, ['telefone', '==', telefone]) : [])
      .filter(([id]) => !db.get(`/usuarios/${id}`))
      .map(([, file]) => file),
  ];
  return own.map(blocked).find((file) => file.bloqueio?.ativo)?.bloqueio ?? null;
}

/** Who leaves is known again by his phone alone: whoever is blocked may have written another one into the own file. */
export function phoneOfBlocked(usuario: string, db: Documents): Write[] {
  const telefone = db.get(`/usuarios/${usuario}`)?.['telefone'];
  if (!telefone) return [];
  return db
    .ids('/estabelecimentos')
    .map((e) => `/estabelecimentos/${e}/clientes/${usuario}`)
    .filter((file) => blocked(db.get(file)).bloqueio?.ativo)
    .map((file) => ({ update: file, value: { telefone } }));
}

const text = read.orNull(read.text);
const point = read.whole({ latitude: read.number(), longitude: read.number() }, {});
const parts = { rua: text, numero: text, bairro: text };

/**
 * What people tell about themselves. Establishments take it over into their own files, which the staff could not open with
 * a value of another kind.
 */
export const person = read.record({
  nome: text,
  foto: read.orNull(
    read.whole(
      { id: read.id, doc: read.text },
      { caminho: text, url: text, mimeType: text, comprimida: read.flag },
    ),
  ),
  email: text,
  telefone: text,
  diaMesAniversario: text,
  anoNascimento: text,
  localizacao: read.orNull(
    read.whole(
      { endereco: text },
      {
        localizacao: read.orNull(point),
        pontoReferencia: text,
        completo: read.orNull(
          read.whole(parts, { complemento: text, cidade: text, pontoReferencia: text }),
        ),
      },
    ),
  ),
});

/** Who comes for the first time: without a file the staff would not know the name. What they wrote in one stays. */
export function firstFile(e: string, usuario: string, db: Documents): Write[] {
  const path = `/estabelecimentos/${e}/clientes/${usuario}`;
  const stored = db.get(`/usuarios/${usuario}`);
  if (!stored || db.get(path)) return [];
  const told = Object.fromEntries(Object.entries(person(stored)).filter(([, value]) => value));
  const { doPerfil } = copiarPerfil(told, null);
  return [{ set: path, value: { ...told, doPerfil, usuario, dataUltimoAcesso: new Date() } }];
}
