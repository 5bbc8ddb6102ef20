import type { Access, Documents, Session } from '../types';
import type { Doc, Query } from '../documents/query';
import type { Store } from '../documents/store';
import type { DocumentWrite } from '../documents/write';
import { DocumentsError, invalid } from '../documents/value';
import { type Json, certainConditions, parseWrite } from './documents-protocol';
import { WRITES } from './limits';

export type SessionOf = (projectId: string, token: string | null) => Session | null | 'expired';

/** What one caller may do with one project's documents; every refusal is a thrown `DocumentsError`. */
export class Guard {
  constructor(
    private readonly store: Store,
    private readonly access: Access,
    private readonly sessionOf: SessionOf,
    private readonly token: string | null,
  ) {}

  /** Asked anew each time: a session may end while a stream stays open. */
  checkSession(): Session | null {
    const session = this.sessionOf(this.store.projectId, this.token);
    if (session === 'expired') throw new DocumentsError('UNAUTHENTICATED', 'The token has expired');
    return session;
  }

  /** A stream asks again for whom it was opened: its token may have run out meanwhile. */
  checkRead(path: string, session = this.checkSession()): void {
    if (!allows(() => this.access.read(path, session, this.store.documents))) throw denied(path);
  }

  checkQuery(query: Query, session = this.checkSession(), db = this.store.documents): void {
    const { collection, group, filter } = query;
    const conditions = certainConditions(filter, this.store.plain);
    const path = group ? `${group.parent}/**/${group.id}` : collection;
    if (!allows(() => this.access.list(path, conditions, session, db))) throw denied(path);
  }

  /**
   * The same for a live query, whose right is looked at with every change: the rules are asked again only once a document
   * has changed that they had read. Rules for reading look at single documents, never through a list.
   */
  liveCheck(query: Query, session: Session | null): () => void {
    const read = new Map<string, Doc | null>();
    const db: Documents = Object.create(this.store.documents, {
      get: {
        value: (path: string) => {
          read.set(path, this.store.get(path));
          return this.store.documents.get(path);
        },
      },
    });
    let allowed = false;
    return () => {
      const same = [...read].every(([path, doc]) => this.store.get(path) === doc);
      if (allowed && read.size && same) return;
      allowed = false;
      read.clear();
      this.checkQuery(query, session, db);
      allowed = true;
    };
  }

  /** Applies the writes of one message together. */
  commit(writes: unknown): { saved: Promise<void>; answer: Json } {
    if (writes !== undefined && !Array.isArray(writes)) throw invalid('writes must be a list');
    if (writes && writes.length > WRITES) throw invalid(`a commit has at most ${WRITES} writes`);
    const session = this.checkSession();
    const parsed = (writes ?? []).map((write: unknown) => parseWrite(write, this.store.root));
    const { time, results, saved } = this.write(parsed, session);
    const writeResults = results.map(({ updateTime, transformResults }) => ({
      ...(updateTime && { updateTime }),
      ...(transformResults.length && { transformResults }),
    }));
    return { saved, answer: { writeResults, commitTime: time } };
  }

  private write(writes: DocumentWrite[], session: Session | null) {
    const checks = writes.filter(({ kind }) => kind === 'verify');
    for (const { path } of checks) this.checkRead(path, session);
    try {
      return this.store.write(writes, (change) =>
        allows(() => this.access.write(change, session, this.store.documents)),
      );
    } catch (error) {
      // A condition that failed tells whether a document exists, and clients' files stand under their phone numbers.
      for (const { path, precondition } of writes) if (precondition) this.checkRead(path, session);
      throw error;
    }
  }
}

/** A rule that fails allows nothing. Any other answer would make the client send the same again for ever. */
function allows(rule: () => boolean): boolean {
  try {
    return rule();
  } catch (error) {
    console.error('An access rule failed:', error);
    return false;
  }
}

function denied(path: string): DocumentsError {
  return new DocumentsError('PERMISSION_DENIED', `Missing or insufficient permissions: ${path}`);
}

/** Each status with its number in the protocol's streams and in plain HTTP. */
const STATUS: Record<DocumentsError['status'], [code: number, http: number]> = {
  INVALID_ARGUMENT: [3, 400],
  NOT_FOUND: [5, 404],
  ALREADY_EXISTS: [6, 409],
  PERMISSION_DENIED: [7, 403],
  RESOURCE_EXHAUSTED: [8, 429],
  FAILED_PRECONDITION: [9, 400],
  UNIMPLEMENTED: [12, 501],
  INTERNAL: [13, 500],
  UNAUTHENTICATED: [16, 401],
};

export interface ErrorBody {
  error: { code: number; status: string; message: string };
}

export function errorBody(error: unknown, over: 'stream' | 'http' = 'stream'): ErrorBody {
  const known = error instanceof DocumentsError;
  if (!known) console.error('A request for documents failed:', error);
  const status = known ? error.status : 'INTERNAL';
  const message = known ? error.message : 'Internal error';
  return { error: { code: STATUS[status][over === 'http' ? 1 : 0], status, message } };
}
