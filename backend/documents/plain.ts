/*
 * Converts plain records to stored values, which are objects whose key tells their kind, and back.
 * In both directions the method for records and the one for single values call each other to go
 * down into maps, and arrays are converted item by item. On the way in the depth is counted and
 * checked. References get the root put before their path when stored and cut off when read.
 */
import type { Data } from '../types';
import { type Fields, NULL, type Value, checkDepth, checkFieldName, double } from './value';

/** A link to another document, as the domain sees it. */
export class Reference {
  constructor(readonly path: string) {}
}

export class GeoPoint {
  constructor(
    readonly latitude: number,
    readonly longitude: number,
  ) {}
}

/**
 * Plain records to stored values and back. `Date` has milliseconds: the rest of a stored time is lost to whoever
 * writes it back. Bytes are `Uint8Array`.
 */
export class PlainValues {
  /** `root` is the beginning of every document's full name: projects/…/documents */
  constructor(private readonly root: string) {}

  toData(fields: Fields): Data {
    const data: Data = {};
    for (const name of Object.keys(fields)) data[name] = this.toPlain(fields[name]);
    return data;
  }

  toFields(data: Data, depth = 0): Fields {
    checkDepth(depth);
    const fields: Fields = {};
    for (const [name, value] of Object.entries(data))
      if (value !== undefined) fields[checkFieldName(name)] = this.toValue(value, depth + 1);
    return fields;
  }

  toPlain(value: Value): unknown {
    if ('stringValue' in value) return value.stringValue;
    // Stored integers are text and may exceed what a number holds exactly: "9007199254740993" is
    // read as 9007199254740992.
    if ('integerValue' in value) return Number(value.integerValue);
    if ('doubleValue' in value) return Number(value.doubleValue);
    if ('booleanValue' in value) return value.booleanValue;
    if ('nullValue' in value) return null;
    // The first 23 characters reach to the milliseconds: "10:20:30.123456789Z" ends as
    // "10:20:30.123Z". This needs a time in UTC with at least three decimals.
    if ('timestampValue' in value) return new Date(`${value.timestampValue.slice(0, 23)}Z`);
    if ('mapValue' in value) return this.toData(value.mapValue.fields);
    if ('arrayValue' in value) return value.arrayValue.values.map((item) => this.toPlain(item));
    if ('bytesValue' in value) return new Uint8Array(Buffer.from(value.bytesValue, 'base64'));
    if ('referenceValue' in value)
      return new Reference(value.referenceValue.slice(this.root.length));
    return new GeoPoint(value.geoPointValue.latitude, value.geoPointValue.longitude);
  }

  toValue(plain: unknown, depth = 0): Value {
    if (plain === null || plain === undefined) return NULL;
    switch (typeof plain) {
      case 'string':
        return { stringValue: plain };
      case 'boolean':
        return { booleanValue: plain };
      case 'number':
        // 3 becomes an integer; 1.5, NaN and 2 ** 53 become doubles. So does -0, since
        // `String(-0)` is "0" and would lose the sign.
        if (Number.isSafeInteger(plain) && !Object.is(plain, -0))
          return { integerValue: String(plain) };
        return double(plain);
      case 'object':
        break;
      default:
        throw new TypeError(`a ${typeof plain} cannot be stored`);
    }
    // The special objects must be recognised before the last line, which takes any other object
    // for a record of its own entries. An invalid `Date` throws in `toISOString`.
    if (plain instanceof Date)
      return { timestampValue: `${plain.toISOString().slice(0, -1)}000000Z` };
    if (Array.isArray(plain)) {
      checkDepth(depth);
      return { arrayValue: { values: plain.map((item) => this.toValue(item, depth + 1)) } };
    }
    if (plain instanceof Uint8Array) return { bytesValue: Buffer.from(plain).toString('base64') };
    if (plain instanceof Reference) return { referenceValue: this.root + plain.path };
    if (plain instanceof GeoPoint)
      return { geoPointValue: { latitude: plain.latitude, longitude: plain.longitude } };
    return { mapValue: { fields: this.toFields(plain as Data, depth) } };
  }
}
