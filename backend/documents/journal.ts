import {
  close,
  closeSync,
  constants,
  existsSync,
  fdatasync,
  fsyncSync,
  openSync,
  read,
  renameSync,
  rmSync,
  write,
  writeFileSync,
  writeSync,
} from 'node:fs';
import { dirname } from 'node:path';
import { promisify } from 'node:util';
import { type Entry, fromLine, isOld, readLines, toLine, toPieces } from './journal-lines';
import type { Doc } from './query';
import { ShortValues } from './short-values';

export interface Journal {
  /** `current` gives all documents as they are at any later moment. */
  load(current: () => Doc[]): Iterable<Doc>;
  /** Something that was once safe is missing: a part of the file was damaged. */
  readonly damaged: boolean;
  /** Resolves when the entries, all or none, will be there after a crash. */
  append(entries: Entry[]): Promise<void>;
  /** Resolves when all that was appended so far is safe. */
  saved(): Promise<void>;
  /** The same for who only reads: while the disk takes nothing, he is not kept waiting. */
  readable(): Promise<void>;
  close(): Promise<void>;
}

/** Keeps nothing: for tests and measurements. */
export class NoJournal implements Journal {
  readonly damaged = false;
  load(): Iterable<Doc> {
    return [];
  }
  append(): Promise<void> {
    return Promise.resolve();
  }
  saved(): Promise<void> {
    return Promise.resolve();
  }
  readable(): Promise<void> {
    return Promise.resolve();
  }
  close(): Promise<void> {
    return Promise.resolve();
  }
}

const readFrom = promisify(read);
const writeTo = promisify(write);
const sync = promisify(fdatasync);
const RETRY_AFTER = 1000;
const COPIED_AT_ONCE = 2 ** 20;
/** Opening a large file is not worth a rewrite for this part of it. */
const FEW = 0.2;

interface Batch {
  lines: string[];
  done: Promise<void>;
  resolve: () => void;
  reject: (error: Error) => void;
  /** Resolves with the first attempt, whether it worked or not. */
  tried: Promise<void>;
  letRead: () => void;
}

function newBatch(): Batch {
  let resolve!: () => void;
  let reject!: (error: Error) => void;
  let letRead!: () => void;
  const tried = new Promise<void>((yes) => (letRead = yes));
  const done = new Promise<void>((yes, no) => ([resolve, reject] = [yes, no]));
  // Whoever waits hears of it; a write that nobody waits for must not end the process.
  done.catch(() => undefined);
  return { lines: [], done, resolve, reject, tried, letRead };
}

/** For work that follows a commit later: it may come when the server has been stopped. */
export class StoreClosed extends Error {
  constructor() {
    super('The document store is closed');
  }
}

/**
 * One line a commit. Commits that arrive while the disk is busy go out together in the next flush. The file is
 * rewritten without outdated entries when it is opened and these are more than a few, and whenever they have grown to
 * more than the rest.
 */
export class FileJournal implements Journal {
  damaged = false;

  private file: number | null = null;
  private length = 0;
  private current: () => Doc[] = () => [];
  private waiting: Batch | null = null;
  private writing: Batch | null = null;
  private flushing = false;
  /** The last attempt to write went wrong. */
  private failing = false;
  private closed = false;

  /** The length at which the file is rewritten. */
  private limit = 0;
  private rewriting: Promise<void> | null = null;
  /** The end of a rewrite, which needs the file for itself. */
  private finish: (() => Promise<void>) | null = null;

  constructor(
    private readonly path: string,
    /** So many bytes of outdated entries are always allowed. */
    private readonly spare = 64 * 2 ** 20,
  ) {}

  load(current: () => Doc[]): Doc[] {
    this.current = current;
    const docs = new Map<string, Doc>();
    const dropped: Buffer[] = [];
    const sizes = new Map<string, number>();
    const values = new ShortValues();
    let [lines, length, outdated, unended] = [0, 0, 0, false];
    for (const { line, ended } of existsSync(this.path) ? readLines(this.path) : []) {
      lines++;
      length += line.length + 1;
      unended = !ended;
      if (isOld(line)) outdated += line.length;
      // A last line may lack only its end, or have another character there.
      const found =
        fromLine(line, values) ?? (ended ? null : fromLine(line.subarray(0, -1), values));
      if (!found && ended) dropped.push(line);
      if (!found && !ended)
        console.warn(
          `${this.path}: the last line was cut short and is dropped; it was never acknowledged.`,
        );
      for (const entry of found ?? []) {
        const path = typeof entry === 'string' ? entry : entry.path;
        const size = line.length / found!.length;
        outdated += sizes.get(path) ?? 0;
        sizes.set(path, size);
        if (typeof entry === 'string') {
          if (docs.delete(path)) outdated += size;
          continue;
        }
        docs.set(path, entry);
      }
    }
    if (dropped.length) this.keepDropped(dropped, lines);
    if (dropped.length || unended || outdated > length * FEW) length = this.compact(docs.values());
    this.begin(length);
    return [...docs.values()];
  }

  append(entries: Entry[]): Promise<void> {
    if (this.closed) return Promise.reject(new StoreClosed());
    const line = toLine(entries);
    this.waiting ??= newBatch();
    this.waiting.lines.push(line);
    const { done } = this.waiting;
    this.start();
    return done;
  }

  saved(): Promise<void> {
    return (this.waiting ?? this.writing)?.done ?? Promise.resolve();
  }

  readable(): Promise<void> {
    const batch = this.failing ? null : (this.waiting ?? this.writing);
    return batch?.tried ?? Promise.resolve();
  }

  async close(): Promise<void> {
    this.closed = true;
    await this.rewriting;
    await this.saved().catch(() => undefined);
    if (this.file !== null) closeSync(this.file);
    this.file = null;
  }

  private start(): void {
    if (this.flushing) return;
    this.flushing = true;
    // What arrives in the same turn goes into the same flush.
    setImmediate(() => void this.flush());
  }

  private async flush(): Promise<void> {
    while (this.waiting || this.finish) {
      const { finish } = this;
      this.finish = null;
      await finish?.();
      if (this.waiting) await this.writeBatch(this.waiting);
      if (this.length > this.limit && !this.rewriting && !this.closed)
        this.rewriting = this.rewrite().finally(() => (this.rewriting = null));
    }
    this.flushing = false;
  }

  private async writeBatch(batch: Batch): Promise<void> {
    this.writing = batch;
    this.waiting = null;
    // Together they may be longer than a text can be.
    const content = Buffer.concat(batch.lines.map((line) => Buffer.from(line)));
    for (let complained = false; ; complained = true) {
      try {
        this.file ??= this.open();
        // By position, so that a second try overwrites what a failed one left.
        await writeAll(this.file, content, this.length);
        await sync(this.file);
        this.length += content.length;
        this.failing = false;
        batch.resolve();
        batch.letRead();
        break;
      } catch (error) {
        // Memory is ahead of the disk now: nothing may be acknowledged before it caught up.
        if (!complained) console.error(`Cannot write ${this.path}, trying again:`, error);
        this.failing = true;
        for (const one of [batch, this.waiting]) one?.letRead();
        if (this.closed) {
          batch.reject(error as Error);
          break;
        }
        await new Promise((resolve) => setTimeout(resolve, RETRY_AFTER));
      }
    }
    this.writing = null;
  }

  private open(): number {
    const file = openSync(this.path, constants.O_RDWR | constants.O_CREAT);
    syncFolder(this.path);
    return file;
  }

  /** A file of this length has few outdated entries, if any. */
  private begin(length: number): void {
    this.length = length;
    this.limit = 2 * length + this.spare;
  }

  private keepDropped(dropped: Buffer[], lines: number): void {
    this.damaged = true;
    const copy = `${this.path}.damaged-${Date.now()}`;
    writeFileSync(copy, Buffer.concat(dropped.flatMap((line) => [line, Buffer.from('\n')])), {
      flush: true,
    });
    console.error(
      `${this.path}: ${dropped.length} of ${lines} lines are damaged and left out. ` +
        `They are kept in ${copy}`,
    );
  }

  private compact(docs: Iterable<Doc>): number {
    const file = openSync(this.draft, 'w');
    let length = 0;
    for (const piece of toPieces(docs)) {
      for (let done = 0; done < piece.length;) done += writeSync(file, piece, done);
      length += piece.length;
    }
    fsyncSync(file);
    closeSync(file);
    renameSync(this.draft, this.path);
    syncFolder(this.path);
    return length;
  }

  private get draft(): string {
    return `${this.path}.new`;
  }

  /** As `compact`, but while writes go on; theirs are copied behind the documents. */
  private async rewrite(): Promise<void> {
    let copied = this.length;
    const docs = this.current();
    let draft: number | null = null;
    let length = 0;
    const put = async (content: Buffer) => {
      await writeAll(draft!, content, length);
      length += content.length;
    };
    const copyNew = async () => {
      while (copied < this.length) {
        const buffer = Buffer.allocUnsafe(Math.min(COPIED_AT_ONCE, this.length - copied));
        const { bytesRead } = await readFrom(this.file!, buffer, 0, buffer.length, copied);
        if (!bytesRead) throw new Error('The file is shorter than what was written');
        await put(buffer.subarray(0, bytesRead));
        copied += bytesRead;
      }
      await sync(draft!);
    };
    const takeOver = async () => {
      await copyNew();
      renameSync(this.draft, this.path);
      // Here the disk frees the old file, which takes its time.
      close(this.file!, () => undefined);
      // The next write opens the new one.
      this.file = null;
      this.begin(length);
    };
    try {
      draft = openSync(this.draft, 'w');
      for (const piece of toPieces(docs)) {
        if (this.closed) throw new StoreClosed();
        await put(piece);
      }
      await copyNew();
      await new Promise<void>((resolve, reject) => {
        this.finish = () => takeOver().then(resolve, reject);
        this.start();
      });
    } catch (error) {
      // The old file is whole and goes on.
      if (!this.closed) console.error(`Cannot rewrite ${this.path}:`, error);
      this.limit = 2 * this.length;
      rmSync(this.draft, { force: true });
    } finally {
      if (draft !== null) closeSync(draft);
    }
  }
}

async function writeAll(file: number, content: Buffer, position: number): Promise<void> {
  for (let done = 0; done < content.length;) {
    const rest = content.length - done;
    done += (await writeTo(file, content, done, rest, position + done)).bytesWritten;
  }
}

/** A new or renamed file survives a crash only when its folder is flushed too. */
function syncFolder(path: string): void {
  if (process.platform === 'win32') return;
  const folder = openSync(dirname(path), 'r');
  fsyncSync(folder);
  closeSync(folder);
}
