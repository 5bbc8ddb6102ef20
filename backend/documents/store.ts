import type { Change, Documents, Trigger } from '../types';
import { Derivation, byCollection } from './derive';
import { Effort } from './effort';
import { Indexes } from './field-index';
import { type Changed, LimitedResult, difference } from './live-query';
import type { Journal } from './journal';
import { checkDocumentPath, collectionOf, fieldAt, idOf } from './path';
import { PlainDocuments } from './plain-documents';
import { PlainValues } from './plain';
import { type Doc, Matcher, type Query } from './query';
import { type DocumentWrite, applyWrite } from './write';
import {
  DocumentsError,
  type Value,
  compareTexts,
  identicalFields,
  invalid,
  sizeOfFields,
} from './value';
import { type Listener, Watchers } from './watchers';

export interface WriteResult {
  /** When the document last changed: earlier than the commit when the write changed nothing. */
  updateTime: string | null;
  transformResults: Value[];
}

interface Applied {
  time: string;
  results: WriteResult[];
  changed: Changed[];
}

export interface Committed {
  time: string;
  results: WriteResult[];
  /** Resolves when the commit, and whatever was derived from it, is safe on disk. */
  saved: Promise<void>;
}

export interface Watch {
  docs: Doc[];
  stop: () => void;
}

/** Derived documents may lead to further ones, but not for ever. */
const MAX_ROUNDS = 20;

const MAX_SIZE = 2 ** 20;

/** Of a caller's commit: some 500 writes of large records, and a fifth of a second. */
const MAX_EFFORT = 250_000;

/** The documents of one project. */
export class Store {
  /** What stands before a path in a document's full name. */
  readonly root: string;
  readonly plain: PlainValues;
  /** The same documents as the domain's code sees them. */
  readonly documents: Documents;

  private readonly collections = new Map<string, Map<string, Doc>>();
  private readonly indexes = new Map<string, Indexes>();
  private readonly watchers = new Watchers();
  private readonly derivations: Derivation[];
  private lastTime = 0;

  constructor(
    readonly projectId: string,
    private readonly journal: Journal,
    triggers: readonly Trigger[] = [],
  ) {
    this.derivations = triggers.map((trigger) => new Derivation(trigger));
    this.root = `projects/${projectId}/databases/(default)/documents`;
    this.plain = new PlainValues(this.root);
    this.documents = new PlainDocuments(this);
    const all = () => [...this.collections.values()].flatMap((docs) => [...docs.values()]);
    let latest = '';
    for (const doc of journal.load(all)) {
      this.put(doc.path, doc);
      if (doc.updateTime > latest) latest = doc.updateTime;
    }
    if (latest) this.lastTime = microseconds(latest);
  }

  get(path: string): Doc | null {
    return this.collections.get(collectionOf(path))?.get(path) ?? null;
  }

  /** A part of what was once safe on disk could not be read again. */
  get damaged(): boolean {
    return this.journal.damaged;
  }

  count(collection: string): number {
    return this.collections.get(collection)?.size ?? 0;
  }

  /** The different texts that the documents have in this field. */
  texts(collection: string, field: string[]): string[] {
    const found = new Set<string>();
    for (const { fields } of this.collections.get(collection)?.values() ?? []) {
      const value = fieldAt(fields, field);
      if (value && 'stringValue' in value) found.add(value.stringValue);
    }
    return [...found];
  }

  /** In the order in which they were made. */
  paths(collection: string): string[] {
    return [...(this.collections.get(collection)?.keys() ?? [])];
  }

  find(query: Query): Doc[] {
    const matcher = new Matcher(query, this.root);
    const found: Doc[] = [];
    for (const doc of this.candidates(query)) if (matcher.matches(doc)) found.push(doc);
    found.sort(matcher.compare);
    const from = query.offset ?? 0;
    return from || query.limit !== undefined
      ? found.slice(from, query.limit === undefined ? undefined : from + query.limit)
      : found;
  }

  /** Now, for whoever is told what the documents are at this moment: every later commit has a later time. */
  get time(): string {
    this.lastTime = Math.max(Date.now() * 1000, this.lastTime);
    return timeText(this.lastTime);
  }

  /** Resolves when all that can be read now is safe on disk: nobody is shown what a crash could take back. */
  saved(): Promise<void> {
    return this.journal.saved();
  }

  /**
   * For answers to who only reads. While the disk is full he sees what a crash could take back: those who wrote it have no
   * answer yet, and send it again.
   */
  readable(): Promise<void> {
    return this.journal.readable();
  }

  /**
   * Applies all writes or none, in memory at once, together with everything that the triggers derive from them.
   * `allow` is asked for each document before anything changes.
   */
  write(writes: DocumentWrite[], allow?: (change: Change) => boolean): Committed {
    const changes = new Map<string, Changed>();
    let applied: Applied;
    let saved: Promise<void>;
    try {
      applied = this.apply(writes, changes, allow);
      for (const { after } of applied.changed) if (after) checkSize(after);
      this.derive(applied.changed, changes);
      const entries = [...changes.keys()].map((path) => this.get(path) ?? path);
      saved = entries.length ? this.journal.append(entries) : this.saved();
    } catch (error) {
      this.undo(changes);
      throw error;
    }
    this.watchers.follow([...changes.values()], saved, this.time);
    return { time: applied.time, results: applied.results, saved };
  }

  watchQuery(query: Query, listener: Listener): Watch {
    const matcher = new Matcher(query, this.root);
    const key = query.group ? `*${query.group.id}` : query.collection;
    if (query.limit === undefined && !query.offset) {
      const update = (changes: Changed[]) => difference(matcher, changes);
      return { docs: this.find(query), stop: this.watchers.add(key, update, listener) };
    }
    const result = new LimitedResult(matcher, () => this.find(query));
    const update = (changes: Changed[]) => result.update(changes);
    return { docs: [...result.current], stop: this.watchers.add(key, update, listener) };
  }

  watchDocument(path: string, listener: Listener): Watch {
    const update = ([{ after }]: Changed[]) =>
      after
        ? { changed: [after], removed: [] }
        : { changed: [], removed: [{ path, deleted: true }] };
    const doc = this.get(path);
    return { docs: doc ? [doc] : [], stop: this.watchers.add(path, update, listener) };
  }

  private apply(
    writes: DocumentWrite[],
    changes: Map<string, Changed>,
    allow?: (change: Change) => boolean,
  ): Applied {
    const now = Math.max(Date.now() * 1000, this.lastTime + 1);
    const time = timeText(now);
    const next = new Map<string, Doc | null>();
    const effort = new Effort(allow ? MAX_EFFORT : Infinity);
    const results = writes.map((write): WriteResult => {
      const { path } = write;
      const before = next.has(path) ? next.get(path)! : this.get(checkDocumentPath(path));
      if (next.get(path) === null && write.precondition?.exists)
        throw invalid(`An update follows the deletion of the same document: ${path}`);
      const { fields, transformResults } = applyWrite(before, write, time, effort);
      let after = before;
      if (!fields) after = null;
      else if (!before || !identicalFields(before.fields, fields))
        after = { path, fields, createTime: before?.createTime ?? time, updateTime: time };
      // A check alone is no write, and needs no right to write.
      if (write.kind !== 'verify') next.set(path, after);
      return { updateTime: after?.updateTime ?? null, transformResults };
    });

    const changed: Changed[] = [];
    for (const [path, after] of next) {
      const before = this.get(path);
      if (allow && !allow(this.toChange({ path, before, after })))
        throw new DocumentsError(
          'PERMISSION_DENIED',
          `Missing or insufficient permissions: ${path}`,
        );
      if (before !== after) changed.push({ path, before, after });
    }
    for (const change of changed) {
      this.put(change.path, change.after);
      merge(changes, change);
    }
    if (changed.length) this.lastTime = now;
    return { time: changed.length ? time : this.time, results, changed };
  }

  /** Runs the triggers until nothing changes any more. */
  private derive(changed: Changed[], changes: Map<string, Changed>): void {
    for (let round = 0; changed.length && this.derivations.length; round++) {
      const collections = byCollection(changed.map((one) => this.toChange(one)));
      if (round === MAX_ROUNDS) throw failed(collections, 'they answer each other without end');
      const next = new Map<string, Changed>();
      for (const derivation of this.derivations) {
        for (const { keys, changes: concerned } of derivation.calls(collections)) {
          try {
            const derived = derivation.trigger.derive(keys, concerned, this.documents) ?? [];
            const writes = derived.map((write) => PlainDocuments.toWrite(write, this.plain));
            for (const change of this.apply(writes, changes).changed) merge(next, change);
          } catch (error) {
            throw failed(collections, error);
          }
        }
      }
      changed = [...next.values()];
    }
  }

  /** Nobody saw the changes: all of it happens without a pause. */
  private undo(changes: Map<string, Changed>): void {
    const refilled = new Set<string>();
    for (const { path, before } of changes.values()) {
      if (before && !this.get(path)) refilled.add(collectionOf(path));
      this.put(path, before);
    }
    // What came back stands behind the others now.
    for (const collection of refilled) {
      const docs = [...this.collections.get(collection)!.values()];
      docs.sort((a, b) => compareTexts(a.createTime, b.createTime));
      this.collections.set(collection, new Map(docs.map((doc) => [doc.path, doc])));
    }
  }

  private toChange({ path, before, after }: Changed): Change {
    return {
      path,
      before: before && this.plain.toData(before.fields),
      after: after && this.plain.toData(after.fields),
    };
  }

  private candidates({ collection, group, filter }: Query): Iterable<Doc> {
    if (group)
      return [...this.collections]
        .filter(([path]) => idOf(path) === group.id)
        .flatMap(([, docs]) => [...docs.values()]);
    const docs = this.collections.get(collection);
    if (!docs) return [];
    const indexes = this.indexes.get(collection) ?? new Indexes();
    this.indexes.set(collection, indexes);
    return indexes.find(filter, docs);
  }

  private put(path: string, doc: Doc | null): void {
    const key = collectionOf(path);
    let docs = this.collections.get(key);
    this.indexes.get(key)?.replace(docs?.get(path), doc);
    if (doc) {
      if (!docs) this.collections.set(key, (docs = new Map()));
      docs.set(path, doc);
    } else if (docs?.delete(path) && !docs.size) {
      this.collections.delete(key);
      this.indexes.delete(key);
    }
  }
}

/** What the back end derives may be longer: a list of all clients grows with them. */
function checkSize({ path, fields }: Doc): void {
  const size = Buffer.byteLength(path) + sizeOfFields(fields) + 48;
  if (size > MAX_SIZE)
    throw invalid(`The document "${path}" has ${size} bytes; it may have ${MAX_SIZE}`);
}

/** Each document once, from what it was at first to what it is in the end. */
function merge(changes: Map<string, Changed>, change: Changed): void {
  const { path, after } = change;
  const before = changes.get(path)?.before;
  changes.set(path, before === undefined ? change : { path, before, after });
}

/** The cause is for the log alone. A client sends again what failed by any other status, for ever. */
function failed(collections: Map<string, Change[]>, cause: unknown): DocumentsError {
  const names = [...collections.keys()].join(', ');
  console.error(`A commit is refused. Deriving documents from ${names} failed:`, cause);
  return invalid(`What depends on these documents cannot be worked out: ${names}`);
}

function timeText(microseconds: number): string {
  const milliseconds = new Date(Math.floor(microseconds / 1000)).toISOString().slice(0, -1);
  return `${milliseconds}${String(microseconds % 1000).padStart(3, '0')}000Z`;
}

function microseconds(time: string): number {
  return Date.parse(`${time.slice(0, 23)}Z`) * 1000 + Number(time.slice(23, 26));
}
