/*
 * Keeps one book of accounts in memory for each establishment of a database and lends it to
 * callers. The first call starts reading all records; triggers then only note the ids of what was
 * written, and the next caller has those read again before its work starts. While work is under
 * way, changes go into a copy, so what it was given stays as it was.
 */
import { idOf } from '../../documents/path';
import type { Data, Documents } from '../../types';
import { on } from '../on';
import { Pace } from '../pace';
import { paymentsOf } from '../restaurant/settings';
import { Accounts } from './accounts';
import { booking, collectionOf, entry, order, orderPayment } from './records';

/**
 * The accounts of an establishment as they are now: they stay so until `work` has ended, however long it takes and
 * whatever is written meanwhile.
 *
 * All records are read once, in slices; later only those that changed.
 */
export async function withAccounts<T>(
  e: string,
  db: Documents,
  work: (accounts: Accounts) => T | Promise<T>,
): Promise<T> {
  const book = bookOf(e, db);
  await book.opened;
  const accounts = book.upToDate();
  book.readers.add(work);
  try {
    // Without the await, the reader would be struck off while its work still runs, and the next
    // change would alter the accounts under it.
    return await work(accounts);
  } finally {
    book.readers.delete(work);
  }
}

const COLLECTIONS = {
  bookings: { path: (e: string) => collectionOf(e, 'agendamento'), describe: booking },
  entries: { path: (e: string) => collectionOf(e, 'lancamento'), describe: entry },
  orders: { path: (e: string) => collectionOf(e, 'pedido'), describe: order },
  orderPayments: { path: paymentsOf, describe: orderPayment },
};
type Kind = keyof typeof COLLECTIONS;
const KINDS = Object.keys(COLLECTIONS) as Kind[];

export const triggers = KINDS.map((kind) =>
  on(COLLECTIONS[kind].path('{e}'), ({ e }, changes, db) => {
    // With no book yet there is nothing to note, as opening one reads everything. A book still
    // being opened is already listed, so writes during that time are caught, too.
    const changed = books.get(db)?.get(e)?.changed[kind];
    for (const { path } of changes) changed?.add(idOf(path));
  }),
);

const books = new WeakMap<Documents, Map<string, Book>>();

function bookOf(e: string, db: Documents): Book {
  const ofProject = books.get(db) ?? new Map<string, Book>();
  books.set(db, ofProject);
  const book = ofProject.get(e) ?? new Book(e, db);
  ofProject.set(e, book);
  return book;
}

class Book {
  /** Ids of records that were written since they were read. */
  readonly changed = Object.fromEntries(KINDS.map((kind) => [kind, new Set<string>()])) as Record<
    Kind,
    Set<string>
  >;
  readonly readers = new Set<unknown>();
  readonly opened: Promise<void>;
  private accounts = new Accounts();

  constructor(
    private readonly e: string,
    private readonly db: Documents,
  ) {
    this.opened = this.open();
  }

  /**
   * Copies before reading, since put changes accounts in place: if b1 is written while one caller
   * works, the next gets a copy with the new b1. With no change, both share the same accounts and
   * all that was worked out in them.
   */
  upToDate(): Accounts {
    const anything = KINDS.some((kind) => this.changed[kind].size);
    if (anything && this.readers.size) this.accounts = this.accounts.copy();
    for (const kind of KINDS) {
      for (const id of this.changed[kind]) this.read(kind, id);
      this.changed[kind].clear();
    }
    return this.accounts;
  }

  private async open(): Promise<void> {
    const pace = new Pace();
    for (const kind of KINDS) {
      const ids = this.db.ids(COLLECTIONS[kind].path(this.e));
      await pace.each(ids, (id) => this.read(kind, id));
    }
  }

  private read(kind: Kind, id: string): void {
    const { path, describe } = COLLECTIONS[kind];
    const stored = this.db.get<Data>(`${path(this.e)}/${id}`);
    // A record that is gone is put as null, which removes it. The id comes last, so that of the
    // path wins.
    this.accounts.put(kind, id, stored && { ...describe(stored), id });
  }
}
