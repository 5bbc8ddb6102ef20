import type { Data, Documents, Session } from '../types';
import type { Identity } from '../wire/identity';

/** What a server function knows besides its params. */
export interface Call {
  project: string;
  db: Documents;
  /** The caller; null when nobody is signed in. */
  session: Session | null;
  identity: Identity;
  sms: Sms;
}

/** Sends a text message; here it is printed in the terminal. */
export interface Sms {
  code: string;
  send(phone: string, text: string): void;
}

export type ServerFunction = (params: Data, call: Call) => unknown;

/** A refusal that the user reads: its message is shown as it stands. */
export class ErroNegocio extends Error {}

/** The caller's profile id. */
export function callerProfile({ db, session }: Pick<Call, 'db' | 'session'>): string {
  const profile = profileOf(db, session);
  if (!profile) throw new ErroNegocio('Você precisa estar logado para fazer isso!');
  return profile;
}

export function profileOf(db: Documents, session: Pick<Session, 'uid'> | null): string | null {
  return session && (db.get<{ usuario: string }>(`/contas/${session.uid}`)?.usuario ?? null);
}
