import { randomUUID } from 'node:crypto';
import type { Difference } from '../documents/live-query';
import type { Session } from '../types';
import type { Doc } from '../documents/query';
import type { Store, Watch } from '../documents/store';
import { DocumentsError, invalid } from '../documents/value';
import { type Json, encodeDocument, parseName, parseQuery, record } from './documents-protocol';
import { type Guard, errorBody } from './documents-guard';
import type { Channel, StreamHandler } from './channel';
import { LIVE_QUERIES, LIVE_QUERIES_OF_VISITOR } from './limits';

/** The client asks for one at a time. */
const MOST_DOCUMENTS = 100;
/** So long after it was sent, a client that still listens has stored it. */
const STORED_AFTER = 1500;

/** Live queries and documents. One that is refused ends alone; the others go on. */
export class ListenStream implements StreamHandler {
  private readonly targets = new Map<number, Watch[]>();
  /** Documents were sent that the client holds back until it hears for which time they are complete. */
  private unconfirmed: string | null = null;
  private vouching: NodeJS.Timeout | undefined;

  constructor(
    private readonly store: Store,
    private readonly guard: Guard,
    private readonly channel: Channel,
  ) {}

  message(raw: unknown): void {
    try {
      const { addTarget, removeTarget } = record(raw, 'message');
      if (removeTarget !== undefined) {
        this.remove(Number(removeTarget));
        this.change('REMOVE', [Number(removeTarget)]);
      } else if (addTarget !== undefined) this.add(record(addTarget, 'addTarget'));
    } catch (error) {
      this.fail(error);
    }
  }

  tooLarge(): void {
    this.fail(invalid('The request is too large'));
  }

  closed(): void {
    clearTimeout(this.vouching);
    for (const id of [...this.targets.keys()]) this.remove(id);
  }

  private fail(error: unknown): void {
    this.channel.send([errorBody(error)]);
  }

  private add(target: Json): void {
    const id = Number(target['targetId']);
    if (!Number.isInteger(id)) throw invalid('targetId must be a whole number');
    this.remove(id);
    const session = this.guard.checkSession();
    const missing: string[] = [];
    let watches: Watch[];
    try {
      if (this.targets.size >= (session ? LIVE_QUERIES : LIVE_QUERIES_OF_VISITOR))
        throw new DocumentsError('RESOURCE_EXHAUSTED', 'Too many live queries');
      watches = target['query']
        ? [this.watchQuery(id, record(target['query'], 'query'), session)]
        : this.watchDocuments(id, record(target['documents'], 'documents'), session, missing);
    } catch (error) {
      this.refuse(id, error);
      return;
    }
    this.targets.set(id, watches);
    const readTime = this.store.time;
    const again = target['resumeToken'] !== undefined || target['readTime'] !== undefined;
    const known = again && isKnown(target, watches);
    // What the client is shown must not be lost by a crash afterwards.
    this.store.readable().then(
      () => {
        if (this.targets.get(id) !== watches) return;
        this.change('ADD', [id]);
        if (again && !known) this.change('RESET', [id]);
        const docs = watches.flatMap((watch) => watch.docs.splice(0));
        if (!known) this.channel.send(this.documents(id, docs));
        for (const path of missing) this.sendRemoval(id, path, true, readTime);
        this.change('CURRENT', [id], { resumeToken: token(readTime), readTime });
        this.confirm(readTime);
      },
      () => undefined,
    );
  }

  private watchQuery(id: number, target: Json, session: Session | null): Watch {
    const query = parseQuery(target['parent'], target['structuredQuery'], this.store.root);
    const check = this.guard.liveCheck(query, session);
    check();
    return this.store.watchQuery(query, (difference, time) =>
      this.update(id, check, difference, time),
    );
  }

  private watchDocuments(
    id: number,
    target: Json,
    session: Session | null,
    missing: string[],
  ): Watch[] {
    const { documents } = target;
    if (!Array.isArray(documents)) throw invalid('documents must be a list');
    if (documents.length > MOST_DOCUMENTS)
      throw invalid(`a target has at most ${MOST_DOCUMENTS} documents`);
    const paths = documents.map((name) => parseName(name, this.store.root));
    for (const path of paths) this.guard.checkRead(path, session);
    return paths.map((path) => {
      const check = () => this.guard.checkRead(path, session);
      const watch = this.store.watchDocument(path, (difference, time) =>
        this.update(id, check, difference, time),
      );
      if (!watch.docs.length) missing.push(path);
      return watch;
    });
  }

  private remove(id: number): void {
    for (const watch of this.targets.get(id) ?? []) watch.stop();
    this.targets.delete(id);
  }

  private refuse(id: number, error: unknown): void {
    const { error: cause } = errorBody(error);
    this.change('REMOVE', [id], { cause });
  }

  private update(
    id: number,
    check: () => void,
    { changed, removed }: Difference,
    time: string,
  ): void {
    // Roles end, and what did not exist when it was asked for may turn out to be somebody else's.
    try {
      if (changed.length) check();
    } catch (error) {
      this.remove(id);
      this.refuse(id, error);
      return;
    }
    this.channel.send(this.documents(id, changed));
    for (const { path, deleted } of removed) this.sendRemoval(id, path, deleted, time);
    this.confirm(time);
  }

  /** One after the other, as the client takes them, and as long as it wants them. */
  private *documents(id: number, docs: readonly Doc[]): Iterable<string> {
    for (const doc of docs) {
      if (!this.targets.has(id)) return;
      const document = latest.textOf(doc, this.store.root);
      yield `{"documentChange":{"document":${document},"targetIds":[${id}]}}`;
    }
  }

  private sendRemoval(id: number, path: string, deleted: boolean, readTime: string): void {
    const removal = { document: this.store.root + path, readTime, removedTargetIds: [id] };
    this.channel.send([deleted ? { documentDelete: removal } : { documentRemove: removal }]);
  }

  /** Once for everything that became safe on disk together, so that the client redraws once. */
  private confirm(time: string): void {
    if (this.unconfirmed === null) {
      queueMicrotask(() => {
        const readTime = this.unconfirmed!;
        this.unconfirmed = null;
        this.channel.send(this.confirmation(readTime));
      });
    }
    this.unconfirmed = time;
  }

  private *confirmation(readTime: string): Iterable<Json> {
    clearTimeout(this.vouching);
    this.vouching = setTimeout(() => this.vouch(readTime), STORED_AFTER).unref();
    yield { targetChange: { targetChangeType: 'NO_CHANGE', targetIds: [], readTime } };
  }

  /**
   * Gives out the token by which a client that connects anew need not be sent again what it has. One that came along with
   * documents would prove nothing: a client whose disk is full keeps it and loses the documents.
   */
  private vouch(readTime: string): void {
    this.change('NO_CHANGE', [], { resumeToken: token(`${readTime} ${RUN}`), readTime });
  }

  private change(targetChangeType: string, targetIds: number[], more: Json = {}): void {
    this.channel.send([{ targetChange: { targetChangeType, targetIds, ...more } }]);
  }
}

/** What has just changed is shown by many devices, and put into words once for all of them. */
class Latest {
  private readonly texts = new Map<Doc, string>();

  textOf(doc: Doc, root: string): string {
    const known = this.texts.get(doc);
    if (known) return known;
    const text = JSON.stringify(encodeDocument(doc, root));
    this.texts.set(doc, text);
    for (const oldest of this.texts.keys()) {
      if (this.texts.size <= KEPT_TEXTS) break;
      this.texts.delete(oldest);
    }
    return text;
  }
}
const KEPT_TEXTS = 20;
const latest = new Latest();

/** Another run may serve other documents under the same times. */
const RUN = randomUUID();

function token(text: string): string {
  return Buffer.from(text).toString('base64');
}

/**
 * Whether the client, which tells when it saw how many documents, still has all of them as they are. Devices sign in
 * anew every few minutes and ask for all their lists again. Behind a limit, others may have moved up unchanged.
 */
function isKnown({ resumeToken, expectedCount, query }: Json, watches: Watch[]): boolean {
  const [since, run] = Buffer.from(String(resumeToken), 'base64').toString().split(' ');
  const { limit, offset } = ((query as Json | undefined)?.['structuredQuery'] ?? {}) as Json;
  const docs = watches.flatMap((watch) => watch.docs);
  return (
    run === RUN &&
    limit === undefined &&
    offset === undefined &&
    docs.length === expectedCount &&
    docs.every(({ updateTime }) => updateTime <= since)
  );
}

/** Writes, answered in their order, each when it is safe on disk. */
export class WriteStream implements StreamHandler {
  private greeted = false;
  private failed = false;

  constructor(
    private readonly store: Store,
    private readonly guard: Guard,
    private readonly channel: Channel,
  ) {}

  message(raw: unknown): void {
    // After a refusal the client opens a new stream and sends there what it had sent here behind it.
    if (this.failed) return;
    try {
      this.guard.checkSession();
      const { writes } = record(raw, 'message');
      if (!this.greeted) {
        this.greeted = true;
        this.channel.send([{ streamId: this.channel.id, streamToken: token(this.channel.id) }]);
        return;
      }
      // A client whose connection comes and goes may greet twice. It would take the answer for that to its first write, and
      // never work again.
      if (writes === undefined) return;
      const { saved, answer } = this.guard.commit(writes);
      saved.then(
        () => this.channel.send([{ streamToken: token(this.channel.id), ...answer }]),
        () => this.channel.close(),
      );
    } catch (error) {
      this.fail(error);
    }
  }

  tooLarge(): void {
    this.fail(invalid('The request is too large'));
  }

  closed(): void {
    this.failed = true;
  }

  private fail(error: unknown): void {
    this.failed = true;
    const body = errorBody(error);
    this.store.readable().then(
      () => this.channel.send([body]),
      () => this.channel.close(),
    );
  }
}
