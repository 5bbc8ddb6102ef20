import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Trigger } from '../types';
import { lockFolder } from './folder-lock';
import { FileJournal, type Journal, NoJournal } from './journal';
import { Store } from './store';
import { invalid } from './value';

/**
 * All projects of one data folder; each store opens on first use.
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
    private readonly unlock: () => Promise<void>,
  ) {}

  readonly get = (projectId: string): Store => {
    const known = this.stores.get(projectId);
    if (known) return known;
    // The id becomes the name of a file, and some disks don't tell "A" from "a".
    if (!/^[a-z0-9][a-z0-9-]{0,62}$/.test(projectId))
      throw invalid(`not the id of a project (a-z, 0-9, "-"): "${projectId.slice(0, 70)}"`);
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
): Promise<Stores> {
  if (!folder) return new Stores(null, triggers, () => Promise.resolve());
  mkdirSync(folder, { recursive: true });
  return new Stores(folder, triggers, await lockFolder(folder));
}
