/** The JSON of the `google.firestore.v1` API to and from what the document store works with. */
import type { Condition } from '../types';
import { checkCollectionPath, checkDocumentPath, parseFieldPath } from '../documents/path';
import type { PlainValues } from '../documents/plain';
import { OPERATORS } from '../documents/plain-documents';
import {
  type Aggregation,
  type Cursor,
  type Doc,
  type FieldOperator,
  type Filter,
  type Order,
  type Query,
  type UnaryOperator,
  completeOrder,
} from '../documents/query';
import {
  DocumentsError,
  type Value,
  invalid,
  parseFields,
  parseTimestamp,
  parseValue,
} from '../documents/value';
import type { DocumentWrite, Precondition, Transform } from '../documents/write';

/** Whatever arrives: every member has to be checked before it is used. */
export type Json = Record<string, unknown>;

export function record(value: unknown, what: string): Json {
  // `typeof` gives 'object' for null and for lists too, so both are ruled out by hand. Only the
  // outer shape is settled here; the members stay unknown.
  if (typeof value !== 'object' || value === null || Array.isArray(value))
    throw invalid(`${what} must be an object`);
  return value as Json;
}

export function list(value: unknown, what: string, most = Infinity): unknown[] {
  // A member left out counts as an empty list, while null is refused. `most` itself is still
  // allowed: with 100, a list of 100 passes and one of 101 does not.
  if (value === undefined) return [];
  if (!Array.isArray(value)) throw invalid(`${what} must be a list`);
  if (value.length > most) throw invalid(`${what} has at most ${most} entries`);
  return value;
}

function text(value: unknown, what: string): string {
  if (typeof value !== 'string') throw invalid(`${what} must be a text`);
  return value;
}

/** Paths and ids with two underscores at both ends are the back end's own. */
function checkOpen(path: string): string {
  // The pattern stays within one segment: `/a/__x__` and `/__x__/b` are refused, `/a/__x` and
  // `/__a/b__` pass.
  if (/(^|\/)__[^/]*__(\/|$)/.test(path))
    throw new DocumentsError('PERMISSION_DENIED', `Reserved: ${path.slice(0, 200)}`);
  return path;
}

/** A document's full name to its path below the project's root. */
export function parseName(name: unknown, root: string): string {
  const full = text(name, 'name');
  // The slash belongs to the test: without it, a name that merely begins with the same letters as
  // the root would pass. The cut below keeps that slash, so `<root>/a/b` becomes `/a/b`.
  if (!full.startsWith(`${root}/`))
    throw invalid(`not a document of this project: ${full.slice(0, 200)}`);
  return checkOpen(checkDocumentPath(full.slice(root.length)));
}

/**
 * The reverse of `parseName`: the path brings its own leading slash, so the two are simply joined.
 */
export function encodeDocument({ path, fields, createTime, updateTime }: Doc, root: string): Json {
  return { name: root + path, fields, createTime, updateTime };
}

export function parseQuery(parent: unknown, raw: unknown, root: string): Query {
  const above = text(parent, 'parent');
  // The root itself is a valid parent, unlike in `parseName`. The path is then empty, and a query
  // for `fila` reads the collection `/fila`.
  if (above !== root && !above.startsWith(`${root}/`))
    throw invalid('parent is not in this project');
  const query = record(raw, 'structuredQuery');
  const [from, ...more] = list(query['from'], 'from');
  const { collectionId, allDescendants } = record(from, 'from');
  if (more.length) throw invalid('a query reads one collection');
  const id = checkOpen(text(collectionId, 'collectionId'));
  const path = checkOpen(above.slice(root.length));

  const filter = query['where'] === undefined ? undefined : parseFilter(query['where']);
  if (filter && countConditions(filter) > MOST_CONDITIONS)
    throw invalid(`a query has at most ${MOST_CONDITIONS} conditions`);
  const orders = list(query['orderBy'], 'orderBy', MOST_CONDITIONS).map(parseOrder);
  // The order has to be complete before the cursors are parsed, because their values are counted
  // against this list and not against the orders the client wrote.
  const order = completeOrder(orders, filter);
  const parsed: Query = { collection: checkCollectionPath(`${path}/${id}`), filter, order };
  if (allDescendants) parsed.group = { parent: path, id };
  if (query['startAt']) parsed.start = parseCursor(query['startAt'], order);
  if (query['endAt']) parsed.end = parseCursor(query['endAt'], order);
  // An offset of 0 or null is the same as none and is left out. The limit is compared with
  // undefined instead, so that 0 is kept as a limit and null is refused.
  if (query['offset']) parsed.offset = parseCount(query['offset']);
  if (query['limit'] !== undefined) parsed.limit = parseCount(query['limit']);
  return parsed;
}

function parseCount(raw: unknown): number {
  // The count comes bare or wrapped: 5 and `{ value: 5 }` both give 5. Nothing is converted, so
  // the text "5" is refused like -1 and 1.5.
  const count = typeof raw === 'object' && raw ? (raw as Json)['value'] : raw;
  if (!Number.isInteger(count) || (count as number) < 0)
    throw invalid('limit and offset are whole numbers');
  return count as number;
}

function parseField(raw: unknown): string[] {
  return parseFieldPath(text(record(raw, 'field')['fieldPath'], 'fieldPath'));
}

function parseOrder(raw: unknown): Order {
  const order = record(raw, 'orderBy');
  // Any direction other than 'DESCENDING', a missing one included, sorts upwards.
  return { field: parseField(order['field']), descending: order['direction'] === 'DESCENDING' };
}

function parseCursor(raw: unknown, order: Order[]): Cursor {
  const cursor = record(raw, 'cursor');
  const values = list(cursor['values'], 'values').map((value) => parseValue(value));
  // Fewer values than orders are fine; the cursor then fixes only the leading ones. A value beyond
  // the last order would have no field to be compared with.
  if (values.length > order.length)
    throw invalid('a cursor has more values than the query has orders');
  return { values, before: cursor['before'] === true };
}

const FIELD_OPERATORS = new Set<unknown>(Object.values(OPERATORS));
const UNARY_OPERATORS = new Set<unknown>(['IS_NULL', 'IS_NOT_NULL', 'IS_NAN', 'IS_NOT_NAN']);

const LISTS = new Set<unknown>(['IN', 'NOT_IN', 'ARRAY_CONTAINS_ANY']);
/** As in the service. Each document of a collection is held against all of them. */
const MOST_LISTED = 30;
/**
 * Limits the conditions of a query and, separately, its orders.
 */
const MOST_CONDITIONS = 100;

function parseFilter(raw: unknown, depth = 0): Filter {
  // Checked before going a level down, so that nested input cannot use up the stack. The outermost
  // filter has depth 0; depth 20 still passes and 21 is refused.
  if (depth > 20) throw invalid('conditions are nested too deeply');
  const { compositeFilter, fieldFilter, unaryFilter } = record(raw, 'filter');
  if (compositeFilter) {
    const { op, filters } = record(compositeFilter, 'compositeFilter');
    const parts = list(filters, 'filters').map((filter) => parseFilter(filter, depth + 1));
    if (op === 'AND') return { all: parts };
    if (op === 'OR') return { any: parts };
    throw invalid('unknown operator');
  }
  // When both kinds are missing, `record` refuses the undefined value here. When both are given,
  // the field filter wins and the unary one is ignored.
  const { field, op, value } = record(fieldFilter ?? unaryFilter, 'filter');
  const path = parseField(field);
  if (!fieldFilter && UNARY_OPERATORS.has(op))
    return { field: path, operator: op as UnaryOperator };
  if (!fieldFilter || !FIELD_OPERATORS.has(op)) throw invalid('unknown operator');
  const operand = parseValue(value);
  // The length is taken from the parsed operand, and only for operators that compare with a list;
  // an array given to another operator is not limited here.
  if (LISTS.has(op) && 'arrayValue' in operand && operand.arrayValue.values.length > MOST_LISTED)
    throw invalid(`"${String(op)}" compares with at most ${MOST_LISTED} values`);
  return { field: path, operator: op as FieldOperator, value: operand };
}

/**
 * Only the leaves count: an AND of one condition and an OR of two others makes 3, and the AND and
 * OR themselves add nothing.
 */
function countConditions(filter: Filter): number {
  const parts = 'all' in filter ? filter.all : 'any' in filter ? filter.any : null;
  return parts ? parts.reduce((count, part) => count + countConditions(part), 0) : 1;
}

/**
 * `OPERATORS` turned round, from the protocol's name to the plain one, since access rules are
 * handed their conditions in plain form.
 */
const CONDITIONS = Object.fromEntries(
  Object.entries(OPERATORS).map(([plain, operator]) => [operator, plain]),
) as Record<FieldOperator, Condition[1]>;

/** What is certain of every document that the query finds; alternatives promise nothing. */
export function certainConditions(filter: Filter | undefined, plain: PlainValues): Condition[] {
  if (!filter || 'any' in filter) return [];
  // Every part of an AND holds, so their conditions are joined. An OR inside it adds nothing: from
  // "a and (b or c)" only a remains.
  if ('all' in filter) return filter.all.flatMap((one) => certainConditions(one, plain));
  const field = filter.field.join('.');
  if ('value' in filter) return [[field, CONDITIONS[filter.operator], plain.toPlain(filter.value)]];
  // A unary filter becomes a comparison: IS_NULL on `f` gives `['f', '==', null]`, and IS_NOT_NAN
  // gives `['f', '!=', NaN]`.
  const operator = filter.operator.startsWith('IS_NOT') ? '!=' : '==';
  return [[field, operator, filter.operator.endsWith('NULL') ? null : NaN]];
}

const MOST_TRANSFORMS = 500;

export function parseWrite(raw: unknown, root: string): DocumentWrite {
  const write = record(raw, 'write');
  const precondition = parsePrecondition(write['currentDocument']);
  // The kinds are tried in the order delete, verify, update, and the first one present decides;
  // the others are not looked at.
  if (write['delete'] !== undefined)
    return { path: parseName(write['delete'], root), kind: 'delete', precondition };
  if (write['verify'] !== undefined)
    return { path: parseName(write['verify'], root), kind: 'verify', precondition };
  const { name, fields } = record(write['update'], 'update');
  const parsed: DocumentWrite = {
    path: parseName(name, root),
    kind: 'set',
    fields: parseFields(fields),
    transforms: list(write['updateTransforms'], 'updateTransforms').map(parseTransform),
    precondition,
  };
  if (parsed.transforms!.length > MOST_TRANSFORMS)
    throw invalid(`a write has at most ${MOST_TRANSFORMS} transforms`);
  // A missing mask and an empty one stay apart: without `updateMask` the member `mask` is not set,
  // while `updateMask: {}` gives an empty list.
  if (write['updateMask'] !== undefined) {
    const { fieldPaths } = record(write['updateMask'], 'updateMask');
    parsed.mask = list(fieldPaths, 'fieldPaths').map((path) =>
      parseFieldPath(text(path, 'fieldPath')),
    );
  }
  return parsed;
}

function parsePrecondition(raw: unknown): Precondition | undefined {
  if (raw === undefined) return undefined;
  const { exists, updateTime } = record(raw, 'currentDocument');
  // A boolean `exists` decides alone, even if a time is given as well. Without it the time is
  // required, so an empty object is refused and not taken for no condition.
  if (typeof exists === 'boolean') return { exists };
  return { updateTime: parseTimestamp(text(updateTime, 'updateTime')) };
}

function parseTransform(raw: unknown): Transform {
  const transform = record(raw, 'transform');
  const field = parseFieldPath(text(transform['fieldPath'], 'fieldPath'));
  if (transform['setToServerValue'] === 'REQUEST_TIME') return { field, kind: 'serverTime' };
  // The operand is a wrapped value such as `{ integerValue: 0 }`, an object, so an operand of zero
  // is not mistaken for a missing one.
  for (const kind of ['increment', 'maximum', 'minimum'] as const)
    if (transform[kind]) return { field, kind, value: parseNumber(transform[kind]) };
  const union = transform['appendMissingElements'];
  const operands = union ?? transform['removeAllFromArray'];
  if (!operands) throw invalid('unknown transform');
  // The operands arrive without their type. Wrapped as `arrayValue` they go through `parseValue`
  // like any other array.
  return { field, kind: union ? 'union' : 'remove', value: parseValue({ arrayValue: operands }) };
}

function parseNumber(raw: unknown): Value {
  const value = parseValue(raw);
  if (!('integerValue' in value || 'doubleValue' in value))
    throw invalid('the operand is no number');
  return value;
}

export function parseAggregation(raw: unknown): Aggregation {
  const aggregation = record(raw, 'aggregation');
  const alias = text(aggregation['alias'], 'alias');
  if (aggregation['count']) return { alias, kind: 'count' };
  // Whatever is neither a count nor a sum is read as an average; if that is missing too, `record`
  // refuses it below.
  const kind = aggregation['sum'] ? 'sum' : 'avg';
  return { alias, kind, field: parseField(record(aggregation[kind], 'aggregation')['field']) };
}
