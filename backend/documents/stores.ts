import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Trigger } from '../types';
import { lockFolder } from './folder-lock';
import { FileJournal, type Journal, NoJournal } from './journal';
import { Store } from './store';
import { invalid } from './value';

/**
 * The projects of one data folder; each store opens on first use, with a file of its own.
 *
 *     const stores = await openStores(folder, [trigger, ...]);   // without a folder nothing is kept on disk
 *     const db = stores.get('my-project').documents;             // the interface `Documents`
 *     await db.commit([{ set: `${reserved('sessoes')}/1`, value: {...} }]);
 *
 * What begins with `reserved(...)` (see path.ts) is the back end's own and never goes over the wire.
 */
export class Stores {
  private readonly stores = new Map<string, Store>();
  private readonly journals: Journal[] = [];

  constructor(
    private readonly folder: string | null,
    private readonly triggers: readonly Trigger[],
    private readonly isOurs: (projectId: string) => boolean,
    private readonly unlock: () => Promise<void>,
  ) {}

  /** Callers name projects as they like: only some are there. */
  readonly has = (projectId: string): boolean =>
    // The id becomes the name of a file, and some disks don't tell "A" from "a".
    /^[a-z0-9][a-z0-9-]{0,62}$/.test(projectId) && this.isOurs(projectId);

  readonly get = (projectId: string): Store => {
    const known = this.stores.get(projectId);
    if (known) return known;
    if (!this.has(projectId)) throw invalid(`There is no project "${projectId.slice(0, 70)}"`);
    const journal = this.folder
      ? new FileJournal(join(this.folder, `${projectId}.journal`))
      : new NoJournal();
    const store = new Store(projectId, journal, this.triggers);
    this.journals.push(journal);
    this.stores.set(projectId, store);
    return store;
  };

  /** Resolves when everything is on disk; the stores take no more writes. */
  async close(): Promise<void> {
    await Promise.all(this.journals.map((journal) => journal.close()));
    await this.unlock();
  }
}

export async function openStores(
  folder: string | null,
  triggers: readonly Trigger[] = [],
  isOurs: (projectId: string) => boolean = () => true,
): Promise<Stores> {
  if (!folder) return new Stores(null, triggers, isOurs, () => Promise.resolve());
  mkdirSync(folder, { recursive: true });
  return new Stores(folder, triggers, isOurs, await lockFolder(folder));
}
