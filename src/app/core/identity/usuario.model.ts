import type { User } from 'firebase/auth';
import { comLimite } from '../utils/com-limite';

/** The signed-in identity. The person's profile is another record. */
export interface Usuario {
  id: string;
  tipo: 'telefone' | 'facebook' | 'apple';
  /** The id at the provider. */
  tipoId: string;
  telefone?: string | null;
  nome?: string | null;
  email?: string | null;
  foto?: string | null;
  /** Empty while it could not be renewed for lack of a connection. */
  token: string;
  /** The token's claims; access rights are read from their own document. */
  permissoes: Record<string, unknown>;
}

/** A token that still serves is there at once. */
const LIMITE_SEM_SERVIDOR = 300;

/**
 * Null for nobody, and for who signed in by a provider that the app doesn't know: the first entry decides.
 *
 * @param online false where nobody can renew a token that ran out
 */
export async function criarUsuario(user: User | null, online = true): Promise<Usuario | null> {
  const identidade = user && lerIdentidade(user);
  if (!identidade) {
    return null;
  }
  const pedido = user.getIdTokenResult().catch((erro) => {
    // Who starts the app without a network is still signed in.
    if (erro.code === 'auth/network-request-failed') {
      return null;
    }
    throw erro;
  });
  const resultado = await (online ? pedido : comLimite(pedido, LIMITE_SEM_SERVIDOR, null));
  return { ...identidade, token: resultado?.token ?? '', permissoes: resultado?.claims ?? {} };
}

function lerIdentidade(user: User): Omit<Usuario, 'token' | 'permissoes'> | null {
  const [provedor] = user.providerData;
  const ids = { id: user.uid, tipoId: provedor?.uid };
  const pessoa = { nome: provedor?.displayName, email: provedor?.email, foto: provedor?.photoURL };
  switch (provedor?.providerId) {
    case 'phone':
    case 'custom':
      return { ...ids, tipo: 'telefone', telefone: provedor.phoneNumber ?? user.phoneNumber };
    case 'facebook.com':
      return { ...ids, ...pessoa, tipo: 'facebook' };
    case 'apple.com':
      return { ...ids, ...pessoa, tipo: 'apple' };
    default:
      return null;
  }
}
