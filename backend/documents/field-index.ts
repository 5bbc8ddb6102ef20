/*
 * Narrows down which documents a query has to look at. The filter is broken into conditions, these
 * become offers, and each offer asks an index that is built on first use how many documents it
 * would yield; the smallest offer wins. From then on the index lives on being told of every change
 * to the collection, with the very objects it was given before, because documents are compared by
 * identity.
 */
import { fieldAt } from './path';
import { type Doc, type Filter, isName } from './query';
import { compareTexts, keyOf, type Value } from './value';

/** Fewer documents are looked at one by one. */
const WORTH_IT = 500;
/** Of one collection: each takes memory, and who asks chooses the fields. */
const MOST = 16;

type Condition = Extract<Filter, { value: Value }>;

/**
 * Where the documents of one collection stand by the values of those fields that were asked for. What it finds includes
 * all that a query matches, and may include more.
 */
export class Indexes {
  private readonly fields = new Map<string, FieldIndex>();

  /** Those of the collection's documents that may match. */
  find(filter: Filter | undefined, docs: ReadonlyMap<string, Doc>): Iterable<Doc> {
    if (docs.size < WORTH_IT) return docs.values();
    const offers = offersOf(conditionsOf(filter)).flatMap(({ name, field, inLists, look }) => {
      const index = this.fields.get(name) ?? this.open(name, new FieldIndex(field, inLists), docs);
      // With no room for another index the condition makes no offer; the others still can.
      return index ? [look(index)] : [];
    });
    if (!offers.length) return docs.values();
    // Only the winner collects its documents. The set drops repeats, as when a list holds two of
    // the values asked for.
    return new Set(offers.reduce((a, b) => (b.count < a.count ? b : a)).docs());
  }

  replace(before: Doc | undefined, after: Doc | null): void {
    for (const index of this.fields.values()) index.replace(before, after);
  }

  private open(name: string, index: FieldIndex, docs: ReadonlyMap<string, Doc>): FieldIndex | null {
    // Indexes are not given up once opened, so the first 16 stay.
    if (this.fields.size === MOST) return null;
    for (const doc of docs.values()) index.replace(undefined, doc);
    this.fields.set(name, index);
    return index;
  }
}

/** The documents with some values, and about how many these are. */
interface Found {
  count: number;
  docs: () => Iterable<Doc>;
}

interface Offer {
  name: string;
  field: string[];
  inLists: boolean;
  look: (index: FieldIndex) => Found;
}

/**
 * Conditions joined by "all" can each narrow the search alone. Under "any" a document may match
 * through another branch, so nothing is drawn from it.
 */
const conditionsOf = (filter: Filter | undefined): Condition[] => {
  if (!filter || 'any' in filter) return [];
  if ('all' in filter) return filter.all.flatMap(conditionsOf);
  return 'value' in filter && !isName(filter.field) ? [filter] : [];
};

/** What the conditions say, a range's two ends together. */
function offersOf(conditions: Condition[]): Offer[] {
  const offers: Offer[] = [];
  const ranges = new Map<string, { field: string[]; from?: string; to?: string }>();
  for (const { field, operator, value } of conditions) {
    const list = 'arrayValue' in value ? value.arrayValue.values : [];
    const has = (values: Value[], inLists = false) =>
      offers.push({
        name: JSON.stringify([field, inLists]),
        field,
        inLists,
        look: (index) => index.having(values),
      });
    if (operator === 'EQUAL') has([value]);
    else if (operator === 'IN') has(list);
    else if (operator === 'ARRAY_CONTAINS') has([value], true);
    else if (operator === 'ARRAY_CONTAINS_ANY') has(list, true);
    else if (/^(LESS|GREATER)/.test(operator) && textOf(value) !== null) {
      // The same name as for equality, so both share one index. Of two upper ends the later one
      // stays: either still covers every match.
      const name = JSON.stringify([field, false]);
      const range = ranges.get(name) ?? { field };
      range[operator.startsWith('LESS') ? 'to' : 'from'] = textOf(value)!;
      ranges.set(name, range);
    }
  }
  for (const [name, { field, from, to }] of ranges)
    offers.push({ name, field, inLists: false, look: (index) => index.between(from, to) });
  return offers;
}

/** Texts and moments sort as their own characters do. */
function textOf(value: Value): string | null {
  if ('stringValue' in value) return value.stringValue;
  return 'timestampValue' in value ? value.timestampValue : null;
}

const keyFor = (value: Value): string => textOf(value) ?? keyOf(value);

class FieldIndex {
  /** Most values of some fields have a single document. */
  private readonly places = new Map<string, Doc | Set<Doc>>();
  /**
   * Null when a key came or went since the last sorting.
   */
  private sorted: string[] | null = null;
  /**
   * Counts pairs of key and document, so one document with a list of three different entries
   * counts three times.
   */
  private size = 0;

  constructor(
    private readonly field: string[],
    private readonly inLists: boolean,
  ) {}

  replace(before: Doc | undefined, after: Doc | null): void {
    // Adding and then removing the same object would take it out of the index.
    if (before === after) return;
    // In this order a value that stays keeps its place.
    if (after) for (const key of this.keysOf(after)) this.add(key, after);
    if (before) for (const key of this.keysOf(before)) this.remove(key, before);
  }

  having(values: Value[]): Found {
    const keys = values.map(keyFor);
    const count = keys.reduce((sum, key) => {
      const docs = this.places.get(key);
      return sum + (docs instanceof Set ? docs.size : Number(!!docs));
    }, 0);
    return { count, docs: () => keys.flatMap((key) => this.at(key)) };
  }

  between(from: string | undefined, to: string | undefined): Found {
    this.sorted ??= [...this.places.keys()].sort((a, b) => compareTexts(a, b));
    const keys = this.sorted;
    // Both ends are included, even for a strict comparison. With the keys a, c, e, g, from b to e
    // gives start 1 and end 3: c and e.
    const start = from === undefined ? 0 : position(keys, (key) => compareTexts(key, from) >= 0);
    const end = to === undefined ? keys.length : position(keys, (key) => compareTexts(key, to) > 0);
    // An estimate that supposes equally full keys: 2 of 4 keys with 8 places give 4. Ends that are
    // crossed give 0.
    return {
      count: (Math.max(0, end - start) * this.size) / (keys.length || 1),
      docs: () => keys.slice(start, end).flatMap((key) => this.at(key)),
    };
  }

  private at(key: string): Doc[] {
    const docs = this.places.get(key);
    return docs instanceof Set ? [...docs] : docs ? [docs] : [];
  }

  private keysOf(doc: Doc): string[] {
    const value = fieldAt(doc.fields, this.field);
    if (!value) return [];
    if (!this.inLists) return [keyFor(value)];
    // Without repeats, or adding would raise the size twice for a document that removing can lower
    // only once.
    return 'arrayValue' in value ? [...new Set(value.arrayValue.values.map(keyFor))] : [];
  }

  private add(key: string, doc: Doc): void {
    const docs = this.places.get(key);
    if (!docs) {
      this.places.set(key, doc);
      this.sorted = null;
    } else if (docs instanceof Set) docs.add(doc);
    else this.places.set(key, new Set([docs, doc]));
    this.size++;
  }

  private remove(key: string, doc: Doc): void {
    const docs = this.places.get(key);
    // A document that is not there must not lower the size.
    if (docs instanceof Set ? !docs.delete(doc) : docs !== doc) return;
    this.size--;
    if (docs instanceof Set && docs.size > 1) return;
    // A set that shrank to one document is replaced by that document, and the key stays, so the
    // sorted keys remain valid. For a single document nothing is left and the key goes.
    const [left] = docs instanceof Set ? docs : [];
    if (left) this.places.set(key, left);
    else {
      this.places.delete(key);
      this.sorted = null;
    }
  }
}

/** Of the first one for which it holds. */
function position(sorted: string[], holds: (key: string) => boolean): number {
  // Halves the range, so the condition must be false up to some place and true from there on. If
  // it holds nowhere, the result is the length.
  let [first, last] = [0, sorted.length];
  while (first < last) {
    const middle = (first + last) >> 1;
    if (holds(sorted[middle])) last = middle;
    else first = middle + 1;
  }
  return first;
}
