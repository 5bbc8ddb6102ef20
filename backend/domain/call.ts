import type { Data, Documents, Session, Sms } from '../types';
import type { Identity } from '../wire/identity';

/** What a server function knows besides its params. */
export interface Call {
  project: string;
  db: Documents;
  /** The caller; null when nobody is signed in. */
  session: Session | null;
  identity: Identity;
  sms: Sms;
  /** The network address that the call came from. */
  address: string;
}

export type ServerFunction = (params: Data, call: Call) => unknown;

/** A refusal that the user reads: its message is shown as it stands. */
export class ErroNegocio extends Error {}

/**
 * An id that a caller sent, which becomes part of a path; a client's may be a phone number. The store keeps names like
 * `__x__` for itself, and every record seems to have something under "constructor".
 */
export function documentId(id: unknown): string {
  if (typeof id !== 'string' || !/^(?!__.*__$)[\w+-]{1,100}$/.test(id) || id in {}) {
    throw new ErroNegocio('Não foi possível concluir a operação, os dados estão incompletos!');
  }
  return id;
}
