/*
 * Sorts the changes of a commit by collection and works out with which keys and changes a trigger
 * is to be called. The grouping is done once and its map can serve many triggers, as it is only
 * read here. Collections that match no pattern of the trigger are ignored.
 */
import type { Change, Trigger } from '../types';
import { collectionOf, pathPattern } from './path';

interface Call {
  keys: Record<string, string>;
  changes: Change[];
}

export function byCollection(changes: Change[]): Map<string, Change[]> {
  const collections = new Map<string, Change[]>();
  for (const change of changes) {
    const collection = collectionOf(change.path);
    const known = collections.get(collection);
    if (known) known.push(change);
    else collections.set(collection, [change]);
  }
  return collections;
}

/** Hands a trigger all changes of a commit together, or apart by the keys that its paths name. */
export class Derivation {
  private readonly patterns: RegExp[];

  constructor(readonly trigger: Trigger) {
    this.patterns = trigger.collections.map(pathPattern);
  }

  calls(collections: Map<string, Change[]>): Call[] {
    const calls = new Map<string, Call>();
    for (const [collection, changes] of collections) {
      const match = this.match(collection);
      if (!match) continue;
      const keys = { ...match.groups };
      // Collections whose paths give equal keys share one call, and a pattern without keys gathers
      // everything under "{}". The order of the keys counts too.
      const id = JSON.stringify(keys);
      // A list of its own, so that adding to it leaves the grouped lists as they are.
      const call = calls.get(id) ?? { keys, changes: [] };
      for (const change of changes) call.changes.push(change);
      calls.set(id, call);
    }
    return [...calls.values()];
  }

  /**
   * The first pattern that fits decides the keys.
   */
  private match(collection: string): RegExpExecArray | null {
    for (const pattern of this.patterns) {
      const match = pattern.exec(collection);
      if (match) return match;
    }
    return null;
  }
}
