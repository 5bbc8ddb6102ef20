/*
 * Decides which documents a query finds, in what order they stand, and what their counts, sums and
 * averages are. `completeOrder` first extends the order so that it ends with the name, and a
 * `Matcher` then answers for single documents. `matches` tests the filter, the presence of ordered
 * fields and the cursors; `compare` relies on documents that passed it. Offset and limit are left
 * to the caller. Comparisons rest on `compareValues`, so filters, cursors and order agree on what
 * is equal.
 */
import { fieldAt, isReserved } from './path';
import {
  type Fields,
  type Value,
  comparePaths,
  compareValues,
  double,
  isNaNValue,
  sameKind,
  toNumber,
} from './value';

export interface Doc {
  readonly path: string;
  readonly fields: Fields;
  readonly createTime: string;
  readonly updateTime: string;
}

export type FieldOperator =
  | 'EQUAL'
  | 'NOT_EQUAL'
  | 'LESS_THAN'
  | 'LESS_THAN_OR_EQUAL'
  | 'GREATER_THAN'
  | 'GREATER_THAN_OR_EQUAL'
  | 'IN'
  | 'NOT_IN'
  | 'ARRAY_CONTAINS'
  | 'ARRAY_CONTAINS_ANY';

export type UnaryOperator = 'IS_NULL' | 'IS_NOT_NULL' | 'IS_NAN' | 'IS_NOT_NAN';

/** `field` is a path into maps; NAME stands for the document itself. */
export type Filter =
  | { field: string[]; operator: FieldOperator; value: Value }
  | { field: string[]; operator: UnaryOperator }
  | { all: Filter[] }
  | { any: Filter[] };

export interface Order {
  field: string[];
  descending: boolean;
}

/** A position among the ordered documents, just before or just after all that have these values. */
export interface Cursor {
  /**
   * The first value belongs to the first order, and so on. There may be fewer values than orders,
   * never more.
   */
  values: Value[];
  before: boolean;
}

export interface Query {
  /** The collection's path; with `group` every collection of that name below `parent`. */
  collection: string;
  group?: { parent: string; id: string };
  filter?: Filter;
  /** Complete: ends with NAME. See `completeOrder`. */
  order: Order[];
  start?: Cursor;
  end?: Cursor;
  offset?: number;
  limit?: number;
}

export const NAME: string[] = ['__name__'];

export function isName(field: string[]): boolean {
  return field.length === 1 && field[0] === '__name__';
}

/**
 * Operators whose field joins the order. `IS_NOT_NULL` and `IS_NOT_NAN` are not among them.
 */
const INEQUALITIES = new Set<string>([
  'NOT_EQUAL',
  'LESS_THAN',
  'LESS_THAN_OR_EQUAL',
  'GREATER_THAN',
  'GREATER_THAN_OR_EQUAL',
  'NOT_IN',
]);

function inequalityFields(filter: Filter | undefined): string[][] {
  if (!filter) return [];
  if ('all' in filter) return filter.all.flatMap(inequalityFields);
  if ('any' in filter) return filter.any.flatMap(inequalityFields);
  return INEQUALITIES.has(filter.operator) ? [filter.field] : [];
}

/** Adds the orders that a query has without saying so: the fields that it compares, then the name. */
export function completeOrder(order: Order[], filter: Filter | undefined): Order[] {
  const complete = [...order];
  // Added orders take the direction of the last one given: "a" descending with a filter b > 1
  // becomes a, b and name, all descending. Without any order they ascend.
  const descending = order.at(-1)?.descending ?? false;
  // Looks at the growing list, so a field compared twice, as in b > 1 and b < 5, is added once.
  // The separator '\0' keeps the field "a.b" apart from "b" within "a".
  const has = (field: string[]) =>
    complete.some((one) => one.field.join('\0') === field.join('\0'));
  const compared = inequalityFields(filter).sort((a, b) => (a.join('.') < b.join('.') ? -1 : 1));
  for (const field of compared)
    if (!has(field) && !isName(field)) complete.push({ field, descending });
  if (!has(NAME)) complete.push({ field: NAME, descending });
  return complete;
}

/** Answers one query for any number of documents of one project. */
export class Matcher {
  constructor(
    readonly query: Query,
    /** What stands before a path in a reference: projects/…/documents */
    private readonly root: string,
  ) {}

  /**
   * An arrow function, so that it can be handed to `sort` without its object. Both documents must
   * have all ordered fields, which `matches` ensures.
   */
  readonly compare = (a: Doc, b: Doc): number => {
    const { group, collection } = this.query;
    for (const { field, descending } of this.query.order) {
      // Documents of one collection share its path, so the comparison gets that length as its
      // start. In a group the paths may differ from the first character on.
      const order = isName(field)
        ? comparePaths(a.path, b.path, group ? 0 : collection.length)
        : compareValues(fieldAt(a.fields, field)!, fieldAt(b.fields, field)!);
      if (order) return descending ? -order : order;
    }
    return 0;
  };

  /** Whether a document of the collection (or of any of the group's name) is in the result, limit aside. */
  matches(doc: Doc): boolean {
    const { group, filter, order, start, end } = this.query;
    // The slash keeps the parent "/a/1" from taking in what lies below "/a/10". The group's `id`
    // is not tested here: the caller must pass only documents of collections with that name.
    if (group && (!doc.path.startsWith(`${group.parent}/`) || isReserved(doc.path))) return false;
    if (filter && !this.passes(doc, filter)) return false;
    // A document without an ordered field is not in the result. This must come before the cursors,
    // since `position` takes these fields for granted.
    for (const { field } of order) if (!isName(field) && !fieldAt(doc.fields, field)) return false;
    // With a start at a = 5, a document with 5 has position 0: it stays when the cursor is
    // `before` and drops out otherwise. For `end` it is the other way round.
    if (start) {
      const position = this.position(doc, start);
      if (position < 0 || (position === 0 && !start.before)) return false;
    }
    if (end) {
      const position = this.position(doc, end);
      if (position > 0 || (position === 0 && end.before)) return false;
    }
    return true;
  }

  private valueOf(doc: Doc, field: string[]): Value | undefined {
    // The name is given as a full reference, so filters and cursors can compare it like any other
    // value.
    return isName(field) ? { referenceValue: this.root + doc.path } : fieldAt(doc.fields, field);
  }

  private position(doc: Doc, cursor: Cursor): number {
    for (let i = 0; i < cursor.values.length; i++) {
      const { field, descending } = this.query.order[i];
      const order = compareValues(this.valueOf(doc, field)!, cursor.values[i]);
      if (order) return descending ? -order : order;
    }
    // Equal in all values the cursor has. When it has fewer than there are orders, many documents
    // can share this position.
    return 0;
  }

  private passes(doc: Doc, filter: Filter): boolean {
    // An empty `all` lets every document pass, an empty `any` none.
    if ('all' in filter) return filter.all.every((one) => this.passes(doc, one));
    if ('any' in filter) return filter.any.some((one) => this.passes(doc, one));
    const value = this.valueOf(doc, filter.field);
    // A missing field fails every operator, even `NOT_EQUAL` and `IS_NOT_NULL`.
    if (!value) return false;
    switch (filter.operator) {
      case 'IS_NULL':
        return 'nullValue' in value;
      case 'IS_NOT_NULL':
        return !('nullValue' in value);
      case 'IS_NAN':
        return isNaNValue(value);
      case 'IS_NOT_NAN':
        return !isNaNValue(value) && !('nullValue' in value);
      default:
        return compares(value, filter.operator, filter.value);
    }
  }
}

function compares(value: Value, operator: FieldOperator, operand: Value): boolean {
  switch (operator) {
    case 'EQUAL':
      return equal(value, operand);
    case 'NOT_EQUAL':
      return !('nullValue' in value) && !equal(value, operand);
    case 'IN':
      return alternatives(operand).some((one) => equal(value, one));
    case 'NOT_IN':
      // Uses the whole list, since a null in it must count: `NOT_IN` [1, null] finds nothing,
      // while 3 passes `NOT_IN` [1, 2].
      return (
        !('nullValue' in value) &&
        !listed(operand).some((one) => 'nullValue' in one || equal(value, one))
      );
    case 'ARRAY_CONTAINS':
      return contains(value, operand);
    case 'ARRAY_CONTAINS_ANY':
      return alternatives(operand).some((one) => contains(value, one));
  }
  // Only values of one kind compare, and nothing is less or greater than "not a number".
  if (!sameKind(value, operand) || isNaNValue(value) !== isNaNValue(operand)) return false;
  const order = compareValues(value, operand);
  switch (operator) {
    case 'LESS_THAN':
      return order < 0;
    case 'LESS_THAN_OR_EQUAL':
      return order <= 0;
    case 'GREATER_THAN':
      return order > 0;
    case 'GREATER_THAN_OR_EQUAL':
      return order >= 0;
  }
}

function equal(a: Value, b: Value): boolean {
  return compareValues(a, b) === 0;
}

function listed(operand: Value): Value[] {
  // An operand that is no list counts as empty: `IN` then finds nothing, `NOT_IN` everything but
  // null.
  return 'arrayValue' in operand ? operand.arrayValue.values : [];
}

/** A list of alternatives finds neither null nor "not a number", even when it names them. */
function alternatives(operand: Value): Value[] {
  return listed(operand).filter((one) => !('nullValue' in one || isNaNValue(one)));
}

function contains(list: Value, item: Value): boolean {
  return 'arrayValue' in list && list.arrayValue.values.some((one) => equal(one, item));
}

export interface Aggregation {
  alias: string;
  kind: 'count' | 'sum' | 'avg';
  field?: string[];
}

/**
 * `count` takes every document given; the others skip those whose field is missing or no number.
 * The values 1, "x" and 4 have the sum 5 and the average 2.5.
 */
export function aggregate(docs: Doc[], { kind, field }: Aggregation): Value {
  if (kind === 'count') return { integerValue: String(docs.length) };
  const numbers = docs
    .map((doc) => fieldAt(doc.fields, field!))
    .filter((value): value is Value => !!value && toNumber(value) !== null);
  const sum = numbers.reduce((total, value) => total + toNumber(value)!, 0);
  // Without any number the average is null, but the sum is the integer 0.
  if (kind === 'avg') return numbers.length ? double(sum / numbers.length) : { nullValue: null };
  // The sum is an integer only when all its parts are: 1.5 + 1.5 gives the double 3. One beyond
  // the safe range becomes a double too.
  return Number.isSafeInteger(sum) && numbers.every((value) => 'integerValue' in value)
    ? { integerValue: String(sum) }
    : double(sum);
}
