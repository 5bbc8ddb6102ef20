import type { Doc, Matcher } from './query';

export interface Changed {
  path: string;
  before: Doc | null;
  after: Doc | null;
}

export interface Difference {
  /** New in the result, or changed within it. */
  changed: Doc[];
  /** Those that left it: by a change, a deletion, or because others took their places. */
  removed: { path: string; deleted: boolean }[];
}

/** Without a limit each document speaks for itself, and nothing has to be remembered. */
export function difference(matcher: Matcher, changes: Changed[]): Difference | null {
  const changed: Doc[] = [];
  const removed: Difference['removed'] = [];
  for (const { path, before, after } of changes) {
    if (after && matcher.matches(after)) changed.push(after);
    else if (before && matcher.matches(before)) removed.push({ path, deleted: !after });
  }
  return changed.length || removed.length ? { changed, removed } : null;
}

/**
 * The result of a query with a limit, kept up to date. It is searched anew only when a place became free that
 * a document outside may take.
 */
export class LimitedResult {
  private docs: Doc[];
  private readonly limit: number;

  constructor(
    private readonly matcher: Matcher,
    private readonly search: () => Doc[],
  ) {
    this.docs = search();
    this.limit = matcher.query.limit!;
  }

  get current(): readonly Doc[] {
    return this.docs;
  }

  update(changes: Changed[]): Difference | null {
    const known = new Map(this.docs.map((doc) => [doc.path, doc]));
    const { offset } = this.matcher.query;
    const touched = changes.filter(
      ({ path, before, after }) =>
        known.has(path) ||
        (after && this.matcher.matches(after)) ||
        // One that leaves the skipped ones moves all others up.
        (offset && before && this.matcher.matches(before)),
    );
    if (!touched.length) return null;
    this.docs = this.next(touched) ?? this.search();
    const changed = this.docs.filter((doc) => known.get(doc.path) !== doc);
    for (const doc of this.docs) known.delete(doc.path);
    const deleted = new Set(changes.filter(({ after }) => !after).map(({ path }) => path));
    const removed = [...known.keys()].map((path) => ({ path, deleted: deleted.has(path) }));
    return changed.length || removed.length ? { changed, removed } : null;
  }

  /** The result by the changes alone, or null when documents outside may have come into it. */
  private next(touched: Changed[]): Doc[] | null {
    if (this.matcher.query.offset) return null;
    const full = this.docs.length === this.limit;
    const paths = new Set(touched.map(({ path }) => path));
    const docs = this.docs.filter((doc) => !paths.has(doc.path));
    const last = this.docs.at(-1);
    for (const { after } of touched) {
      if (!after || !this.matcher.matches(after)) continue;
      // Behind the old last place others may stand before it.
      if (full && last && this.matcher.compare(after, last) > 0) continue;
      docs.push(after);
    }
    if (full && docs.length < this.limit) return null;
    return docs.sort(this.matcher.compare).slice(0, this.limit);
  }
}
