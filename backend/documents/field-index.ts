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
      return index ? [look(index)] : [];
    });
    if (!offers.length) return docs.values();
    const { paths } = offers.reduce((a, b) => (b.count < a.count ? b : a));
    return Array.from(new Set(paths()), (path) => docs.get(path)!);
  }

  replace(path: string, before: Doc | undefined, after: Doc | null): void {
    for (const index of this.fields.values()) index.replace(path, before, after);
  }

  private open(name: string, index: FieldIndex, docs: ReadonlyMap<string, Doc>): FieldIndex | null {
    if (this.fields.size === MOST) return null;
    for (const doc of docs.values()) index.replace(doc.path, undefined, doc);
    this.fields.set(name, index);
    return index;
  }
}

/** The documents with some values, and about how many these are. */
interface Found {
  count: number;
  paths: () => Iterable<string>;
}

interface Offer {
  name: string;
  field: string[];
  inLists: boolean;
  look: (index: FieldIndex) => Found;
}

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
  private readonly places = new Map<string, string | Set<string>>();
  private sorted: string[] | null = null;
  private size = 0;

  constructor(
    private readonly field: string[],
    private readonly inLists: boolean,
  ) {}

  replace(path: string, before: Doc | undefined, after: Doc | null): void {
    const [old, now] = [this.keysOf(before), this.keysOf(after)];
    if (old.length === now.length && old.every((key, i) => key === now[i])) return;
    for (const key of old) this.remove(key, path);
    for (const key of now) this.add(key, path);
  }

  having(values: Value[]): Found {
    const keys = values.map(keyFor);
    const count = keys.reduce((sum, key) => {
      const paths = this.places.get(key);
      return sum + (typeof paths === 'string' ? 1 : (paths?.size ?? 0));
    }, 0);
    return { count, paths: () => keys.flatMap((key) => this.at(key)) };
  }

  between(from: string | undefined, to: string | undefined): Found {
    this.sorted ??= [...this.places.keys()].sort((a, b) => compareTexts(a, b));
    const keys = this.sorted;
    const start = from === undefined ? 0 : position(keys, (key) => compareTexts(key, from) >= 0);
    const end = to === undefined ? keys.length : position(keys, (key) => compareTexts(key, to) > 0);
    return {
      count: (Math.max(0, end - start) * this.size) / (keys.length || 1),
      paths: () => keys.slice(start, end).flatMap((key) => this.at(key)),
    };
  }

  private at(key: string): string[] {
    const paths = this.places.get(key) ?? [];
    return typeof paths === 'string' ? [paths] : [...paths];
  }

  private keysOf(doc: Doc | null | undefined): string[] {
    const value = doc && fieldAt(doc.fields, this.field);
    if (!value) return [];
    if (!this.inLists) return [keyFor(value)];
    return 'arrayValue' in value ? [...new Set(value.arrayValue.values.map(keyFor))] : [];
  }

  private add(key: string, path: string): void {
    const paths = this.places.get(key);
    if (paths === undefined) {
      this.places.set(key, path);
      this.sorted = null;
    } else if (typeof paths !== 'string') paths.add(path);
    else if (paths !== path) this.places.set(key, new Set([paths, path]));
    this.size++;
  }

  private remove(key: string, path: string): void {
    const paths = this.places.get(key);
    if (paths === undefined) return;
    this.size--;
    if (typeof paths !== 'string') paths.delete(path);
    if (paths !== path && (typeof paths === 'string' || paths.size)) return;
    this.places.delete(key);
    this.sorted = null;
  }
}

/** Of the first one for which it holds. */
function position(sorted: string[], holds: (key: string) => boolean): number {
  let [first, last] = [0, sorted.length];
  while (first < last) {
    const middle = (first + last) >> 1;
    if (holds(sorted[middle])) last = middle;
    else first = middle + 1;
  }
  return first;
}
