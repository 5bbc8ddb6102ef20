import type { Condition, Data, Documents } from '../types';

/**
 * Whoever may write a document can store anything in it. What is made from other people's documents is therefore
 * read through a description of the fields that it needs:
 *
 *     const member = read.record({ nome: read.text, agendas: read.listOf(read.id) });
 *     const { nome = '', agendas = [] } = member(stored);
 *
 * A value of another kind counts as missing, and a number beyond its bounds as the bound.
 */
export type Read<T> = (value: unknown) => T | undefined;

/** Longer ones are cut: lists of names must fit into one document. */
export const text: Read<string> = (value) =>
  typeof value === 'string' ? value.slice(0, 2000) : undefined;
/** What a person wrote, which no list repeats: longer than anybody writes, and short enough for the record to grow. */
export const wholeText: Read<string> = (value) =>
  typeof value === 'string' ? value.slice(0, 20_000) : undefined;
export const flag: Read<boolean> = (value) => (typeof value === 'boolean' ? value : undefined);
export const date: Read<Date> = (value) => (value instanceof Date ? value : undefined);
export const anything: Read<unknown> = (value) => value ?? undefined;

/** For what somebody may empty. */
export const orNull =
  <T>(read: Read<T>): Read<T | null> =>
  (value) =>
    value === null ? null : read(value);

export const number =
  (least = -Infinity, most = Infinity): Read<number> =>
  (value) =>
    typeof value === 'number' && !Number.isNaN(value)
      ? Math.min(Math.max(value, least), most)
      : undefined;
/** Of whole things, at least one. */
export const count =
  (most: number): Read<number> =>
  (value) =>
    Math.trunc(number(1, most)(value) ?? NaN) || undefined;

const like =
  (pattern: RegExp): Read<string> =>
  (value) =>
    typeof value === 'string' && pattern.test(value) ? value : undefined;
/** What can be part of a path. */
export const id = like(/^(?!\.\.?$)[^/]{1,500}$/);
/** "HH:mm" */
export const time = like(/^([01]\d|2[0-3]):[0-5]\d$/);
/** "yyyy-MM-dd" */
export const day = like(/^\d{4}-(0[1-9]|1[0-2])-(0[1-9]|[12]\d|3[01])$/);

/** Without the entries that are of another kind. */
export const listOf =
  <T>(read: Read<T>, most = 500): Read<T[]> =>
  (value) =>
    Array.isArray(value)
      ? value
          .slice(0, most)
          .map(read)
          .filter((entry) => entry !== undefined)
      : undefined;

/** Without the values that are of another kind. */
export const mapOf =
  <T>(read: Read<T>, most = 500): Read<Record<string, T>> =>
  (value) => {
    if (value?.constructor !== Object) return undefined;
    const entries = Object.entries(value).slice(0, most);
    const found = entries.map(([name, inner]): [string, T | undefined] => [name, read(inner)]);
    return Object.fromEntries(found.filter((one): one is [string, T] => one[1] !== undefined));
  };

type Fields = Record<string, Read<unknown>>;
type Found<F extends Fields, K extends keyof F> = NonNullable<ReturnType<F[K]>>;

/** Only these fields; what is no record has none of them. */
export const record = <F extends Fields>(fields: F) => {
  const names = Object.keys(fields);
  return (value: unknown): { [K in keyof F]?: Found<F, K> } => {
    const data = (value?.constructor === Object ? value : {}) as Data;
    const found: Data = {};
    for (const name of names) {
      const read = fields[name](data[name]);
      if (read !== undefined) found[name] = read;
    }
    return found as { [K in keyof F]?: Found<F, K> };
  };
};

/** A record that is of use only with all of the first fields. */
export const whole = <F extends Fields, O extends Fields>(needed: F, others: O) => {
  const names = Object.keys(needed);
  const describe = record({ ...others, ...needed });
  return (
    value: unknown,
  ): ({ [K in keyof F]: Found<F, K> } & { [K in keyof O]?: Found<O, K> }) | undefined => {
    const found = describe(value);
    return names.every((name) => found[name] !== undefined)
      ? (found as { [K in keyof F]: Found<F, K> } & { [K in keyof O]?: Found<O, K> })
      : undefined;
  };
};

/** A choice as the app stores it. */
export const option = whole({ valor: text }, { label: text });

/** What most records have. */
export const named = record({ nome: text });

/** Of the staff of an establishment. */
export const member = record({ agendas: listOf(id), permissoes: listOf(text) });

/** Documents of a collection, each with its own id. */
export const all = <T>(
  db: Documents,
  collection: string,
  describe: (value: unknown) => T,
  ...conditions: Condition[]
) => db.entries(collection, ...conditions).map(([id, stored]) => ({ ...describe(stored), id }));
