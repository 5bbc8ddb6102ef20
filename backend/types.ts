/**
 * The shapes on which the parts of the back end meet: the domain's code reads and writes plain records,
 * whatever the wire or the disk looks like.
 */

/** A record as the domain sees it: dates are `Date`, maps are objects, lists are arrays. */
export type Data = Record<string, unknown>;

export type Operator =
  '==' | '!=' | '<' | '<=' | '>' | '>=' | 'in' | 'not-in' | 'array-contains' | 'array-contains-any';

/** A condition on a field; the name may be a dotted path into maps. */
export type Condition = [field: string, operator: Operator, value: unknown];

/** `set` replaces the document; `update` replaces top-level fields of an existing one (`undefined` deletes a field). */
export type Write =
  { set: string; value: Data } | { update: string; value: Data } | { delete: string };

/** The documents of one project. Paths begin with "/". */
export interface Documents {
  get<T = Data>(path: string): T | null;
  list<T = Data>(collection: string, ...conditions: Condition[]): T[];
  /** The same with each document's own id, which a field `id` only repeats: whoever writes the record may put any there. */
  entries<T = Data>(collection: string, ...conditions: Condition[]): [id: string, data: T][];
  /**
   * What `describe` makes of each. It is asked once for every state of a document, so the results are shared: nobody
   * changes them, and `describe` looks at nothing else.
   */
  described<T>(
    collection: string,
    describe: (stored: Data, id: string) => T,
    ...conditions: Condition[]
  ): T[];
  /** How many documents a collection has, without reading them. */
  count(collection: string): number;
  /** The different texts that a collection's documents have in a field, without reading the rest. */
  texts(collection: string, field: string): string[];
  /** The ids of a collection's documents, the oldest first, without reading them. */
  ids(collection: string): string[];
  /**
   * Applies all writes together, in memory at once (so that reading, checking and committing without an
   * `await` between them cannot be interrupted), and resolves when they are safe on disk.
   */
  commit(writes: Write[]): Promise<void>;
  newId(): string;
}

/** One changed document of a commit; `before` is null for a new one, `after` for a deleted one. */
export interface Change {
  path: string;
  before: Data | null;
  after: Data | null;
}

/**
 * Derives documents from changed ones, within the same commit. What it writes is handed to the triggers again, so the
 * same documents must give the same result. One that throws refuses the whole commit.
 */
export interface Trigger {
  /** Paths like "/estabelecimentos/{e}/servicos"; `{...}` stands for whatever lies there. */
  collections: string[];
  /**
   * Called once a commit, with all changes in its collections together, each document once. Where the paths name keys,
   * once for each of them: `{e}` makes it one call for each establishment concerned.
   */
  derive(keys: Record<string, string>, changes: Change[], db: Documents): Write[] | void;
}

/** Who is calling, or null without a sign-in. */
export interface Session {
  /** The identity's id, the key of "/contas/". */
  uid: string;
  phone: string | null;
}

/** Sends codes for signing in; here they are printed in the terminal. */
export interface Sms {
  /** What is asked for, whoever signs in. */
  code: string;
  send(phone: string): void;
  /** Whether somebody at this network address has typed the code, or has typed too many others lately. */
  check(typed: unknown, address: string): 'right' | 'wrong' | 'too many';
}

/** Who may read and write which path. */
export interface Access {
  read(path: string, session: Session | null, db: Documents): boolean;
  list(
    collection: string,
    conditions: Condition[],
    session: Session | null,
    db: Documents,
  ): boolean;
  write(change: Change, session: Session | null, db: Documents): boolean;
}
