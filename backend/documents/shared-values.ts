import { type Fields, NULL, type Value } from './value';

/** So many of each kind are remembered: most repeat within a document, or from one to the next. */
const KNOWN = 20_000;
const LONGEST = 40;

const TRUE: Value = { booleanValue: true };
const FALSE: Value = { booleanValue: false };

/**
 * Keeps values that are alike in one place of the memory. More than half of what documents consist of are the same few
 * names, numbers and moments; and stored values never change.
 */
export class SharedValues {
  private readonly texts = new Map<string, Value>();
  private readonly numbers = new Map<string, Value>();
  private readonly moments = new Map<string, Value>();

  /** Within the given object, which nobody else has yet. */
  share(fields: Fields): void {
    for (const name of Object.keys(fields)) fields[name] = this.one(fields[name]);
  }

  private one(value: Value): Value {
    if ('stringValue' in value) return known(this.texts, value.stringValue, value);
    if ('timestampValue' in value) return known(this.moments, value.timestampValue, value);
    if ('integerValue' in value) return known(this.numbers, value.integerValue, value);
    if ('nullValue' in value) return NULL;
    if ('booleanValue' in value) return value.booleanValue ? TRUE : FALSE;
    if ('mapValue' in value) this.share(value.mapValue.fields);
    else if ('arrayValue' in value)
      value.arrayValue.values = value.arrayValue.values.map((item) => this.one(item));
    return value;
  }
}

function known(values: Map<string, Value>, key: string, value: Value): Value {
  if (key.length > LONGEST) return value;
  const same = values.get(key);
  if (same) return same;
  if (values.size === KNOWN) values.clear();
  values.set(key, value);
  return value;
}
