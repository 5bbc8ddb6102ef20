import type { Changed, Difference } from './live-query';
import { collectionOf, idOf } from './path';

/** Called when a difference is safe on disk, in the order of the commits. */
export type Listener = (difference: Difference, time: string) => void;

interface Watcher {
  update: (changes: Changed[]) => Difference | null;
  listener: Listener;
  active: boolean;
}

/** Whoever wants to hear of changes. */
export class Watchers {
  /** By the path of a collection or document, or "*" and the name of a collection group. */
  private readonly byKey = new Map<string, Set<Watcher>>();

  /** `update` finds out what the changes below the key mean to the listener. Returns what ends it. */
  add(key: string, update: Watcher['update'], listener: Listener): () => void {
    const watcher = { update, listener, active: true };
    const watchers = this.byKey.get(key) ?? new Set();
    this.byKey.set(key, watchers.add(watcher));
    return () => {
      watcher.active = false;
      watchers.delete(watcher);
      if (!watchers.size && this.byKey.get(key) === watchers) this.byKey.delete(key);
    };
  }

  /** Tells of changes as soon as they are `saved`; at `time` the documents were so. */
  follow(changes: Changed[], saved: Promise<void>, time: string): void {
    const news = this.differences(changes);
    if (!news.length) return;
    const tell = () => {
      for (const [{ active, listener }, difference] of news) {
        try {
          if (active) listener(difference, time);
        } catch (error) {
          console.error('A listener failed:', error);
        }
      }
    };
    // When the store closed before the disk took it, nobody is told.
    saved.then(tell, () => undefined);
  }

  private differences(changes: Changed[]): [Watcher, Difference][] {
    const concerned = new Map<Watcher, Changed[]>();
    for (const change of changes) {
      const collection = collectionOf(change.path);
      for (const key of [change.path, collection, `*${idOf(collection)}`])
        for (const watcher of this.byKey.get(key) ?? []) {
          const own = concerned.get(watcher);
          if (own) own.push(change);
          else concerned.set(watcher, [change]);
        }
    }
    const news: [Watcher, Difference][] = [];
    for (const [watcher, own] of concerned) {
      const change = watcher.update(own);
      if (change) news.push([watcher, change]);
    }
    return news;
  }
}
