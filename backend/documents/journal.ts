import {
  closeSync,
  constants,
  copyFileSync,
  fdatasync,
  fsyncSync,
  openSync,
  readFileSync,
  renameSync,
  writeSync,
  write,
} from 'node:fs';
import { dirname } from 'node:path';
import { promisify } from 'node:util';
import { crc32 } from 'node:zlib';
import type { Doc } from './query';

/** A commit's outcome: each changed document as it is now, or the path of one that is gone. */
export type Entry = Doc | string;

export interface Journal {
  load(): Iterable<Doc>;
  /** Resolves when the entries, all or none, will be there after a crash. */
  append(entries: Entry[]): Promise<void>;
  /** Resolves when all that was appended so far is safe. */
  saved(): Promise<void>;
  close(): Promise<void>;
}

/** Keeps nothing: for tests and measurements. */
export class NoJournal implements Journal {
  load(): Iterable<Doc> {
    return [];
  }
  append(): Promise<void> {
    return Promise.resolve();
  }
  saved(): Promise<void> {
    return Promise.resolve();
  }
  close(): Promise<void> {
    return Promise.resolve();
  }
}

const writeTo = promisify(write);
const sync = promisify(fdatasync);
const RETRY_AFTER = 1000;

interface Batch {
  lines: string[];
  done: Promise<void>;
  resolve: () => void;
  reject: (error: Error) => void;
}

function newBatch(): Batch {
  let resolve!: () => void;
  let reject!: (error: Error) => void;
  const done = new Promise<void>((yes, no) => ([resolve, reject] = [yes, no]));
  // Whoever waits hears of it; a write that nobody waits for must not end the process.
  done.catch(() => undefined);
  return { lines: [], done, resolve, reject };
}

/**
 * One line a commit: checksum, blank, the entries as JSON. Commits that arrive while the disk is busy go out
 * together in the next flush. The file is rewritten without outdated entries when it is opened.
 */
export class FileJournal implements Journal {
  private file: number | null = null;
  private length = 0;
  private waiting: Batch | null = null;
  private writing: Batch | null = null;
  private flushing = false;
  private closed = false;

  constructor(private readonly path: string) {}

  load(): Doc[] {
    const { docs, entries, damaged, size } = this.read();
    this.length = size;
    if (damaged || entries > docs.length) this.compact(docs);
    return docs;
  }

  append(entries: Entry[]): Promise<void> {
    if (this.closed) return Promise.reject(new Error('The document store is closed'));
    this.waiting ??= newBatch();
    this.waiting.lines.push(toLine(entries));
    const { done } = this.waiting;
    if (!this.flushing) {
      this.flushing = true;
      // What arrives in the same turn goes into the same flush.
      setImmediate(() => void this.flush());
    }
    return done;
  }

  saved(): Promise<void> {
    return (this.waiting ?? this.writing)?.done ?? Promise.resolve();
  }

  async close(): Promise<void> {
    this.closed = true;
    await this.saved().catch(() => undefined);
    if (this.file !== null) closeSync(this.file);
    this.file = null;
  }

  private async flush(): Promise<void> {
    while (this.waiting) {
      const batch = (this.writing = this.waiting);
      this.waiting = null;
      const content = Buffer.from(batch.lines.join(''));
      for (let complained = false; ; complained = true) {
        try {
          await this.writeOut(content);
          batch.resolve();
          break;
        } catch (error) {
          // Memory is ahead of the disk now: nothing may be acknowledged before it caught up.
          if (!complained) console.error(`Cannot write ${this.path}, trying again:`, error);
          if (this.closed) {
            batch.reject(error as Error);
            break;
          }
          await new Promise((resolve) => setTimeout(resolve, RETRY_AFTER));
        }
      }
    }
    this.writing = null;
    this.flushing = false;
  }

  private async writeOut(content: Buffer): Promise<void> {
    if (this.file === null) {
      this.file = openSync(this.path, constants.O_RDWR | constants.O_CREAT);
      syncFolder(this.path);
    }
    // By position, so that a second try overwrites what a failed one left.
    for (let done = 0; done < content.length;) {
      const rest = content.length - done;
      done += (await writeTo(this.file, content, done, rest, this.length + done)).bytesWritten;
    }
    await sync(this.file);
    this.length += content.length;
  }

  private read(): { docs: Doc[]; entries: number; damaged: boolean; size: number } {
    const content = readIfThere(this.path);
    const docs = new Map<string, Doc>();
    const damagedLines: number[] = [];
    let entries = 0;
    let line = 0;
    for (let start = 0; start < content.length; line++) {
      const newline = content.indexOf(10, start);
      const end = newline < 0 ? content.length : newline;
      const read = newline < 0 ? null : fromLine(content.subarray(start, end));
      start = end + 1;
      if (!read) {
        damagedLines.push(line);
        continue;
      }
      entries += read.length;
      for (const entry of read) {
        if (typeof entry === 'string') docs.delete(entry);
        else docs.set(entry.path, entry);
      }
    }
    if (damagedLines.length) this.report(damagedLines, line);
    const damaged = damagedLines.length > 0;
    return { docs: [...docs.values()], entries, damaged, size: content.length };
  }

  private report(damagedLines: number[], lines: number): void {
    if (damagedLines.length === 1 && damagedLines[0] === lines - 1) {
      console.warn(
        `${this.path}: the last line was cut short and is dropped; it was never acknowledged.`,
      );
      return;
    }
    const copy = `${this.path}.damaged-${Date.now()}`;
    copyFileSync(this.path, copy);
    console.error(
      `${this.path}: ${damagedLines.length} of ${lines} lines are damaged and left out. ` +
        `The file as it was is kept in ${copy}`,
    );
  }

  private compact(docs: Doc[]): void {
    const temporary = `${this.path}.new`;
    const file = openSync(temporary, 'w');
    this.length = 0;
    for (let from = 0; from < docs.length; from += 1000) {
      const lines = docs.slice(from, from + 1000).map((doc) => toLine([doc]));
      const content = Buffer.from(lines.join(''));
      for (let done = 0; done < content.length;) done += writeSync(file, content, done);
      this.length += content.length;
    }
    fsyncSync(file);
    closeSync(file);
    renameSync(temporary, this.path);
    syncFolder(this.path);
  }
}

function toLine(entries: Entry[]): string {
  const text = JSON.stringify(entries);
  return `${crc32(text).toString(16).padStart(8, '0')} ${text}\n`;
}

function fromLine(line: Buffer): Entry[] | null {
  const text = line.subarray(9);
  if (line.length < 11 || crc32(text) !== parseInt(line.toString('latin1', 0, 8), 16)) return null;
  return JSON.parse(text.toString()) as Entry[];
}

function readIfThere(path: string): Buffer {
  try {
    return readFileSync(path);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return Buffer.alloc(0);
    throw error;
  }
}

/** A new or renamed file survives a crash only when its folder is flushed too. */
function syncFolder(path: string): void {
  if (process.platform === 'win32') return;
  const folder = openSync(dirname(path), 'r');
  fsyncSync(folder);
  closeSync(folder);
}
