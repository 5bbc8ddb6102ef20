/*
 * Lets code read and write a store in plain records. Reads check the path, turn conditions into a
 * filter on stored values and convert what the store finds; they answer at once. Writes are
 * converted first and then handed over together, and `commit` waits until the store reports them
 * saved.
 */
import { randomBytes } from 'node:crypto';
import type { Condition, Data, Documents, Operator, Write } from '../types';
import { checkCollectionPath, checkDocumentPath, idOf, parseFieldPath } from './path';
import type { PlainValues } from './plain';
import { type Doc, type Filter, type FieldOperator, NAME } from './query';
import type { Store } from './store';
import type { DocumentWrite } from './write';

export const OPERATORS: Record<Operator, FieldOperator> = {
  '==': 'EQUAL',
  '!=': 'NOT_EQUAL',
  '<': 'LESS_THAN',
  '<=': 'LESS_THAN_OR_EQUAL',
  '>': 'GREATER_THAN',
  '>=': 'GREATER_THAN_OR_EQUAL',
  in: 'IN',
  'not-in': 'NOT_IN',
  'array-contains': 'ARRAY_CONTAINS',
  'array-contains-any': 'ARRAY_CONTAINS_ANY',
};

const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/** The documents of a store as plain records, for the domain's code. */
export class PlainDocuments implements Documents {
  /**
   * First by the describing function, then by document, both held weakly. It helps only callers
   * that pass the same function object again, and it needs a changed document to be a new `Doc`.
   */
  private readonly descriptions = new WeakMap<object, WeakMap<Doc, unknown>>();

  constructor(private readonly store: Store) {}

  get<T = Data>(path: string): T | null {
    const doc = this.store.get(checkDocumentPath(path));
    return doc && (this.store.plain.toData(doc.fields) as T);
  }

  list<T = Data>(collection: string, ...conditions: Condition[]): T[] {
    return this.entries<T>(collection, ...conditions).map(([, data]) => data);
  }

  entries<T = Data>(collection: string, ...conditions: Condition[]): [id: string, data: T][] {
    return this.find(collection, conditions).map(({ path, fields }) => [
      idOf(path),
      this.store.plain.toData(fields) as T,
    ]);
  }

  described<T>(
    collection: string,
    describe: (stored: Data, id: string) => T,
    ...conditions: Condition[]
  ): T[] {
    const known = this.descriptions.get(describe) ?? new WeakMap<Doc, unknown>();
    this.descriptions.set(describe, known);
    return this.find(collection, conditions).map((doc) => {
      // `has` and not the value decides, so a description that is undefined is remembered too.
      // Later calls get the same object, which callers must therefore leave unchanged.
      if (!known.has(doc)) {
        known.set(doc, describe(this.store.plain.toData(doc.fields), idOf(doc.path)));
      }
      return known.get(doc) as T;
    });
  }

  count(collection: string): number {
    return this.store.count(collection);
  }

  texts(collection: string, field: string): string[] {
    return this.store.texts(checkCollectionPath(collection), parseFieldPath(field));
  }

  ids(collection: string): string[] {
    return this.store.paths(collection).map(idOf);
  }

  async commit(writes: Write[]): Promise<void> {
    // All writes are converted before the store sees one: a value that cannot be stored throws
    // here and nothing is written.
    await this.store.write(writes.map((write) => PlainDocuments.toWrite(write, this.store.plain)))
      .saved;
  }

  newId(): string {
    // The remainder keeps the index within the 62 letters: byte 255 gives 7, an "H".
    return Array.from(randomBytes(20), (byte) => LETTERS[byte % LETTERS.length]).join('');
  }

  private find(collection: string, conditions: Condition[]): Doc[] {
    const filter: Filter = {
      all: conditions.map(([field, operator, value]) => ({
        field: parseFieldPath(field),
        operator: OPERATORS[operator],
        value: this.store.plain.toValue(value),
      })),
    };
    // Already complete, since it ends with NAME. A condition such as '<' adds no order here, as
    // `completeOrder` would.
    const order = [{ field: NAME, descending: false }];
    return this.store.find({ collection: checkCollectionPath(collection), filter, order });
  }

  static toWrite(write: Write, plain: PlainValues): DocumentWrite {
    if ('delete' in write) return { path: write.delete, kind: 'delete' };
    const fields = plain.toFields(write.value);
    if ('set' in write) return { path: write.set, kind: 'set', fields };
    // Each name is a path of one part, so a key "a.b" means a field of that name and not "b"
    // within "a". A key whose value is undefined stays in the mask although `toFields` leaves it
    // out.
    const mask = Object.keys(write.value).map((name) => [name]);
    return { path: write.update, kind: 'set', fields, mask, precondition: { exists: true } };
  }
}
