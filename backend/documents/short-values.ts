import { type Fields, NULL, type Value } from './value';

/**
 * A value as the disk has it. What JSON can say by itself is said that way, and a moment as the text that it is: this
 * takes half the room, and less time to read. Everything else, also a text that would be taken for another value, is
 * its whole form behind a mark.
 */
export type Short = null | boolean | number | string | Short[] | ShortFields;
export type ShortFields = { [name: string]: Short };

const MARK = '@';
const MOMENT = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{9}Z$/;

export function shorten(fields: Fields): ShortFields {
  const short: ShortFields = {};
  for (const name of Object.keys(fields)) short[name] = toShort(fields[name]);
  return short;
}

function toShort(value: Value): Short {
  if ('stringValue' in value) {
    const text = value.stringValue;
    if (!text.startsWith(MARK) && !MOMENT.test(text)) return text;
  } else if ('integerValue' in value) {
    const number = Number(value.integerValue);
    if (Number.isSafeInteger(number)) return number;
  } else if ('timestampValue' in value) {
    if (MOMENT.test(value.timestampValue)) return value.timestampValue;
  } else if ('nullValue' in value) return null;
  else if ('booleanValue' in value) return value.booleanValue;
  else if ('arrayValue' in value) return value.arrayValue.values.map(toShort);
  else if ('mapValue' in value) return shorten(value.mapValue.fields);
  return MARK + JSON.stringify(value);
}

function fromText(text: string): Value {
  if (text.startsWith(MARK)) return JSON.parse(text.slice(MARK.length)) as Value;
  return MOMENT.test(text) ? { timestampValue: text } : { stringValue: text };
}

const fromNumber = (number: number): Value => ({ integerValue: String(number) });

/** So many of each kind are remembered: most repeat within a document, or from one to the next. */
const KNOWN = 40_000;
const LONGEST = 40;

const TRUE: Value = { booleanValue: true };
const FALSE: Value = { booleanValue: false };

/**
 * Reads short values, and keeps those that are alike in one place of the memory. More than half of what documents
 * consist of are the same few names, numbers and moments; and stored values never change.
 */
export class ShortValues {
  private readonly texts = new Map<string, Value>();
  private readonly numbers = new Map<number, Value>();

  /** Within the given object, which nobody else has yet: one that grows field by field takes more memory. */
  read(short: ShortFields): Fields {
    const fields = short as Fields;
    for (const name of Object.keys(short)) fields[name] = this.one(short[name]);
    return fields;
  }

  private one(short: Short): Value {
    if (typeof short === 'string')
      return short.length > LONGEST ? fromText(short) : known(this.texts, short, fromText);
    if (typeof short === 'number') return known(this.numbers, short, fromNumber);
    if (short === null) return NULL;
    if (typeof short === 'boolean') return short ? TRUE : FALSE;
    if (Array.isArray(short))
      return { arrayValue: { values: short.map((item) => this.one(item)) } };
    return { mapValue: { fields: this.read(short) } };
  }
}

function known<T>(values: Map<T, Value>, short: T, make: (short: T) => Value): Value {
  let value = values.get(short);
  if (value) return value;
  if (values.size === KNOWN) values.clear();
  values.set(short, (value = make(short)));
  return value;
}
