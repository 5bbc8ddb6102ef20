/**
 * Field values in the JSON form of the `google.firestore.v1` API. The store keeps them as they arrive, so
 * that a whole number stays a whole number and a point in time keeps its nanoseconds.
 */
export type Value =
  | { nullValue: null }
  | { booleanValue: boolean }
  /** 64 bits, as text. */
  | { integerValue: string }
  /** Text only for what JSON has no number for: NaN, Infinity, -Infinity, -0. */
  | { doubleValue: number | string }
  /** Always in UTC and with nine decimals, so that texts compare as times do. */
  | { timestampValue: string }
  | { stringValue: string }
  | { bytesValue: string }
  /** The full name of a document: projects/…/documents/… */
  | { referenceValue: string }
  | { geoPointValue: { latitude: number; longitude: number } }
  | { arrayValue: { values: Value[] } }
  | { mapValue: { fields: Fields } };

export type Fields = Record<string, Value>;

export const NULL: Value = { nullValue: null };

/** Thrown for whatever a caller did wrong; `status` is the API's name for it. */
export class DocumentsError extends Error {
  constructor(
    readonly status:
      | 'INVALID_ARGUMENT'
      | 'NOT_FOUND'
      | 'ALREADY_EXISTS'
      | 'FAILED_PRECONDITION'
      | 'PERMISSION_DENIED'
      | 'UNAUTHENTICATED'
      | 'UNIMPLEMENTED'
      | 'RESOURCE_EXHAUSTED'
      | 'INTERNAL',
    message: string,
  ) {
    super(message);
  }
}

export function invalid(message: string): DocumentsError {
  return new DocumentsError('INVALID_ARGUMENT', message);
}

export function isInvalid(error: unknown): boolean {
  return error instanceof DocumentsError && error.status === 'INVALID_ARGUMENT';
}

/** Kinds in the order in which values of different kinds sort. */
const enum Kind {
  Null,
  Boolean,
  Number,
  Timestamp,
  String,
  Bytes,
  Reference,
  GeoPoint,
  Array,
  Map,
}

function kindOf(value: Value): Kind {
  if ('stringValue' in value) return Kind.String;
  if ('integerValue' in value || 'doubleValue' in value) return Kind.Number;
  if ('booleanValue' in value) return Kind.Boolean;
  if ('nullValue' in value) return Kind.Null;
  if ('timestampValue' in value) return Kind.Timestamp;
  if ('mapValue' in value) return Kind.Map;
  if ('arrayValue' in value) return Kind.Array;
  if ('referenceValue' in value) return Kind.Reference;
  if ('bytesValue' in value) return Kind.Bytes;
  return Kind.GeoPoint;
}

export function sameKind(a: Value, b: Value): boolean {
  return kindOf(a) === kindOf(b);
}

export function toNumber(value: Value): number | null {
  if ('integerValue' in value) return Number(value.integerValue);
  if ('doubleValue' in value) return Number(value.doubleValue);
  return null;
}

export function isNaNValue(value: Value): boolean {
  return 'doubleValue' in value && Number.isNaN(Number(value.doubleValue));
}

function compareNumbers(a: Value, b: Value): number {
  const x = toNumber(a)!;
  const y = toNumber(b)!;
  if (x < y) return -1;
  if (x > y) return 1;
  if (x === y) {
    if (Number.isSafeInteger(x) || !('integerValue' in a) || !('integerValue' in b)) return 0;
    const difference = BigInt(a.integerValue) - BigInt(b.integerValue);
    return difference < 0n ? -1 : difference > 0n ? 1 : 0;
  }
  // NaN sorts before every number and equals itself.
  return Number(Number.isNaN(y)) - Number(Number.isNaN(x));
}

/**
 * By code point, as UTF-8 bytes sort; plain `<` puts emoji before the last characters of the basic plane. A separator
 * sorts before everything else. Both are known to be the same up to `from`.
 */
export function compareTexts(a: string, b: string, separator = NaN, from = 0): number {
  if (a === b) return 0;
  const length = Math.min(a.length, b.length);
  for (let i = from; i < length; i++) {
    const x = a.charCodeAt(i);
    const y = b.charCodeAt(i);
    if (x !== y) {
      if (x === separator) return -1;
      if (y === separator) return 1;
      const surrogateX = (x & 0xf800) === 0xd800;
      const surrogateY = (y & 0xf800) === 0xd800;
      return surrogateX === surrogateY ? x - y : surrogateX ? 1 : -1;
    }
  }
  return a.length - b.length;
}

const SLASH = '/'.charCodeAt(0);

/** Part by part: "a/b" comes before "a-b/c", whatever the characters say. */
export function comparePaths(a: string, b: string, from = 0): number {
  return compareTexts(a, b, SLASH, from);
}

function compareLists(a: Value[], b: Value[]): number {
  for (let i = 0; i < a.length && i < b.length; i++) {
    const order = compareValues(a[i], b[i]);
    if (order) return order;
  }
  return a.length - b.length;
}

function compareMaps(a: Fields, b: Fields): number {
  const x = Object.keys(a).sort(compareTexts);
  const y = Object.keys(b).sort(compareTexts);
  for (let i = 0; i < x.length && i < y.length; i++) {
    const order = compareTexts(x[i], y[i]) || compareValues(a[x[i]], b[y[i]]);
    if (order) return order;
  }
  return x.length - y.length;
}

export function compareValues(a: Value, b: Value): number {
  if ('stringValue' in a && 'stringValue' in b) return compareTexts(a.stringValue, b.stringValue);
  const difference = kindOf(a) - kindOf(b);
  if (difference) return difference;
  if ('booleanValue' in a && 'booleanValue' in b)
    return Number(a.booleanValue) - Number(b.booleanValue);
  if ('timestampValue' in a && 'timestampValue' in b)
    return compareTexts(a.timestampValue, b.timestampValue);
  if ('bytesValue' in a && 'bytesValue' in b)
    return Buffer.compare(Buffer.from(a.bytesValue, 'base64'), Buffer.from(b.bytesValue, 'base64'));
  if ('referenceValue' in a && 'referenceValue' in b)
    return comparePaths(a.referenceValue, b.referenceValue);
  if ('geoPointValue' in a && 'geoPointValue' in b)
    return (
      a.geoPointValue.latitude - b.geoPointValue.latitude ||
      a.geoPointValue.longitude - b.geoPointValue.longitude
    );
  if ('arrayValue' in a && 'arrayValue' in b)
    return compareLists(a.arrayValue.values, b.arrayValue.values);
  if ('mapValue' in a && 'mapValue' in b) return compareMaps(a.mapValue.fields, b.mapValue.fields);
  return 'nullValue' in a ? 0 : compareNumbers(a, b);
}

/** JSON would turn "not a number" and the infinities into null, and forget the sign of -0. */
export function double(value: number): Value {
  if (Object.is(value, -0)) return { doubleValue: '-0' };
  return { doubleValue: Number.isFinite(value) ? value : String(value) };
}

/** Equal down to the type of every number: tells whether a write changes anything. */
function identical(a: Value, b: Value): boolean {
  if (a === b) return true;
  if ('mapValue' in a && 'mapValue' in b)
    return identicalFields(a.mapValue.fields, b.mapValue.fields);
  if ('arrayValue' in a && 'arrayValue' in b) {
    const x = a.arrayValue.values;
    const y = b.arrayValue.values;
    return x.length === y.length && x.every((value, i) => identical(value, y[i]));
  }
  return 'integerValue' in a === 'integerValue' in b && compareValues(a, b) === 0;
}

/** The same text for values that compare as equal, to find one among very many. */
export function keyOf(value: Value): string {
  if ('integerValue' in value) return value.integerValue;
  if ('doubleValue' in value) {
    const number = Number(value.doubleValue);
    return Number.isInteger(number) ? String(BigInt(number)) : String(number);
  }
  if ('arrayValue' in value) return `[${value.arrayValue.values.map(keyOf).join()}]`;
  if ('mapValue' in value) {
    const { fields } = value.mapValue;
    const names = Object.keys(fields).sort();
    return `{${names.map((name) => JSON.stringify(name) + keyOf(fields[name])).join()}}`;
  }
  return JSON.stringify(value);
}

export function identicalFields(a: Fields, b: Fields): boolean {
  const names = Object.keys(a);
  return (
    names.length === Object.keys(b).length &&
    names.every((name) => Object.hasOwn(b, name) && identical(a[name], b[name]))
  );
}

/** Every other name is safe as the key of a plain object. */
export function checkFieldName(name: string): string {
  if (!name || name === '__proto__') throw invalid(`"${name}" cannot be the name of a field`);
  return name;
}

const MAX_DEPTH = 20;

/** Whatever walks through a value calls itself for each level: none may be so deep that this fails. */
export function checkDepth(depth: number): void {
  if (depth > MAX_DEPTH) throw invalid(`a document has at most ${MAX_DEPTH} levels`);
}

/** Checks what came over the wire and brings it into the one form that the store keeps. */
export function parseFields(raw: unknown, depth = 0): Fields {
  const fields: Fields = {};
  if (raw === undefined || raw === null) return fields;
  if (typeof raw !== 'object' || Array.isArray(raw)) throw invalid('fields must be an object');
  checkDepth(depth);
  for (const [name, value] of Object.entries(raw)) {
    fields[checkFieldName(name)] = parseValue(value, depth + 1);
  }
  return fields;
}

export function parseValue(raw: unknown, depth = 0): Value {
  if (typeof raw !== 'object' || raw === null) throw invalid('a value must be an object');
  const [type] = Object.keys(raw);
  const content = (raw as Record<string, unknown>)[type];
  switch (type) {
    case 'nullValue':
      return NULL;
    case 'booleanValue':
      if (typeof content === 'boolean') return { booleanValue: content };
      break;
    case 'integerValue':
      if (typeof content !== 'object' && /^-?\d{1,19}$/.test(String(content)))
        return { integerValue: String(BigInt(String(content))) };
      break;
    case 'doubleValue':
      if (typeof content === 'number') return double(content);
      if (['NaN', 'Infinity', '-Infinity', '-0'].includes(content as string))
        return { doubleValue: content as string };
      break;
    case 'timestampValue':
      if (typeof content === 'string') return { timestampValue: parseTimestamp(content) };
      break;
    case 'stringValue':
    case 'referenceValue':
      if (typeof content === 'string') return { [type]: content } as Value;
      break;
    case 'bytesValue':
      if (typeof content === 'string')
        return { bytesValue: Buffer.from(content, 'base64').toString('base64') };
      break;
    case 'geoPointValue': {
      const point = (content ?? {}) as { latitude?: unknown; longitude?: unknown };
      const latitude = Number(point.latitude ?? 0);
      const longitude = Number(point.longitude ?? 0);
      if (Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180)
        return { geoPointValue: { latitude, longitude } };
      break;
    }
    case 'arrayValue': {
      checkDepth(depth);
      const values = (content as { values?: unknown } | null)?.values ?? [];
      if (Array.isArray(values))
        return { arrayValue: { values: values.map((value) => parseValue(value, depth + 1)) } };
      break;
    }
    case 'mapValue':
      return {
        mapValue: { fields: parseFields((content as { fields?: unknown } | null)?.fields, depth) },
      };
  }
  throw invalid(`not a value of the type "${String(type).slice(0, 100)}"`);
}

/** In bytes, as the service counts them. */
function sizeOf(value: Value): number {
  if ('stringValue' in value) return Buffer.byteLength(value.stringValue) + 1;
  if ('mapValue' in value) return sizeOfFields(value.mapValue.fields);
  if ('arrayValue' in value)
    return value.arrayValue.values.reduce((size, one) => size + sizeOf(one), 0);
  if ('bytesValue' in value) return Buffer.byteLength(value.bytesValue, 'base64');
  if ('referenceValue' in value) return Buffer.byteLength(value.referenceValue) + 16;
  if ('geoPointValue' in value) return 16;
  return 'nullValue' in value || 'booleanValue' in value ? 1 : 8;
}

export function sizeOfFields(fields: Fields): number {
  let size = 0;
  for (const name of Object.keys(fields))
    size += Buffer.byteLength(name) + 1 + sizeOf(fields[name]);
  return size;
}

export function parseTimestamp(text: string): string {
  const parts = /^(\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d)(?:\.(\d{1,9}))?Z$/.exec(text);
  if (!parts || Number.isNaN(Date.parse(`${parts[1]}Z`)))
    throw invalid(`not a time: ${text.slice(0, 40)}`);
  return `${parts[1]}.${(parts[2] ?? '').padEnd(9, '0')}Z`;
}
