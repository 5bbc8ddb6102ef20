/*
 * Works out what a single write makes of a document, without storing anything. `applyWrite` checks
 * the precondition first, then builds the new fields from the write and its mask, and last runs
 * the transforms over them. The caller gets the resulting fields together with the transform
 * results, or a `DocumentsError` when the precondition does not hold.
 */
import type { Effort } from './effort';
import { fieldAt, withFields } from './path';
import type { Doc } from './query';
import {
  DocumentsError,
  type Fields,
  NULL,
  type Value,
  compareValues,
  double,
  keyOf,
  toNumber,
} from './value';

export interface Precondition {
  exists?: boolean;
  updateTime?: string;
}

export interface Transform {
  field: string[];
  kind: 'serverTime' | 'increment' | 'maximum' | 'minimum' | 'union' | 'remove';
  /** The operand; a list for `union` and `remove`, nothing for `serverTime`. */
  value?: Value;
}

/** One write as the protocol has it. With a `mask` only the fields named there change. */
export interface DocumentWrite {
  path: string;
  kind: 'set' | 'delete' | 'verify';
  fields?: Fields;
  mask?: string[][];
  transforms?: Transform[];
  precondition?: Precondition;
}

export interface Applied {
  /** Null when the document does not exist afterwards. */
  fields: Fields | null;
  /** What each transform made of its field; null for lists, as the protocol wants it. */
  transformResults: Value[];
}

export function applyWrite(
  before: Doc | null,
  write: DocumentWrite,
  now: string,
  effort: Effort,
): Applied {
  checkPrecondition(before, write);
  if (write.kind === 'verify') return { fields: before?.fields ?? null, transformResults: [] };
  if (write.kind === 'delete') return { fields: null, transformResults: [] };
  // Without a mask these fields replace the whole document; with one they are only the source for
  // the named paths, and the rest comes from `before`.
  let fields = write.fields ?? {};
  if (write.mask) {
    const given = fields;
    const settings = write.mask.map((path) => ({ path, value: fieldAt(given, path) }));
    fields = withFields(before?.fields ?? {}, settings, effort);
  }
  const transformResults: Value[] = [];
  // Each transform sees the result of the one before it: two increments by 1 on a field holding 5
  // give 6 and then 7.
  for (const transform of write.transforms ?? []) {
    const value = transformed(fieldAt(fields, transform.field), transform, now, effort);
    fields = withFields(fields, [{ path: transform.field, value }], effort);
    transformResults.push('arrayValue' in value ? NULL : value);
  }
  return { fields, transformResults };
}

function checkPrecondition(before: Doc | null, { path, precondition }: DocumentWrite): void {
  if (!precondition) return;
  if (precondition.exists === true && !before)
    throw new DocumentsError('NOT_FOUND', `No document to update: ${path}`);
  if (precondition.exists === false && before)
    throw new DocumentsError('ALREADY_EXISTS', `Document already exists: ${path}`);
  // A missing document has no `updateTime`, so it fails this check too.
  if (precondition.updateTime !== undefined && before?.updateTime !== precondition.updateTime)
    throw new DocumentsError('FAILED_PRECONDITION', `The document has changed meanwhile: ${path}`);
}

function transformed(
  current: Value | undefined,
  { kind, value }: Transform,
  now: string,
  effort: Effort,
): Value {
  switch (kind) {
    // The first 23 characters end after the third decimal: 10:20:30.123456789 becomes
    // 10:20:30.123000000, still with nine decimals.
    case 'serverTime':
      // Whole milliseconds, so that a `Date` made from it finds it again.
      return { timestampValue: `${now.slice(0, 23)}000000Z` };
    case 'increment':
      return sum(current, value!);
    case 'maximum':
    case 'minimum': {
      // A missing field, or one that holds no number, simply takes the operand.
      if (!current || toNumber(current) === null) return value!;
      const order = compareValues(value!, current);
      // On a tie the current value stays, and with it its type: integer 3 is not replaced by
      // double 3.
      return (kind === 'maximum' ? order > 0 : order < 0) ? value! : current;
    }
    case 'union':
    case 'remove': {
      const list = current && 'arrayValue' in current ? current.arrayValue.values : [];
      const operands = value && 'arrayValue' in value ? value.arrayValue.values : [];
      effort.spend(list.length + operands.length);
      // Keys make each lookup cheap and treat integer 1 and double 1 as the same element.
      const known = new Set((kind === 'remove' ? operands : list).map(keyOf));
      if (kind === 'remove')
        return { arrayValue: { values: list.filter((one) => !known.has(keyOf(one))) } };
      // `add` returns the set, which is truthy, so a new operand is kept and remembered at once:
      // [1, 2] united with [2, 3, 3] gives [1, 2, 3]. Duplicates already in the stored list stay.
      const added = operands.filter((one) => {
        const key = keyOf(one);
        return !known.has(key) && known.add(key);
      });
      return { arrayValue: { values: [...list, ...added] } };
    }
  }
}

/**
 * The largest signed integer of 64 bits; the smallest is one further from zero.
 */
const LARGEST = 2n ** 63n - 1n;

function sum(current: Value | undefined, operand: Value): Value {
  if (!current || toNumber(current) === null) return operand;
  if ('integerValue' in current && 'integerValue' in operand) {
    const total = BigInt(current.integerValue) + BigInt(operand.integerValue);
    // Integer sums stop at the limits instead of wrapping round: `LARGEST` plus 1 stays `LARGEST`.
    const kept = total > LARGEST ? LARGEST : total < -LARGEST - 1n ? -LARGEST - 1n : total;
    return { integerValue: String(kept) };
  }
  // One double is enough to make the sum a double: integer 1 plus double 0.5 gives double 1.5.
  return double(toNumber(current)! + toNumber(operand)!);
}
