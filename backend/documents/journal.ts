import type { Doc } from './query';

/** A commit's outcome: each changed document as it is now, or the path of one that is gone. */
export type Entry = Doc | string;

export interface Journal {
  load(): Iterable<Doc>;
  append(entries: Entry[]): Promise<void>;
  saved(): Promise<void>;
  close(): Promise<void>;
}

/** Keeps nothing: for tests and for trying things out. */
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
