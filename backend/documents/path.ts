/*
 * Checks and splits the paths of documents and collections, and reads and sets fields by dotted
 * names. The two path checks throw on a bad path and return a good one unchanged, so they can wrap
 * an argument. `parseFieldPath` makes the arrays that `fieldAt` and `withFields` follow into
 * nested maps. It caches them for all callers, so nobody may change one.
 */
import type { Effort } from './effort';
import { type Fields, type Value, checkDepth, checkFieldName, invalid } from './value';

/** Documents are kept by their path below the project's root: "/agendas/1/itens/2". */
export function collectionOf(path: string): string {
  return path.slice(0, path.lastIndexOf('/'));
}

export function idOf(path: string): string {
  return path.slice(path.lastIndexOf('/') + 1);
}

/** Where the back end keeps what is its own: never reachable through the documents' protocol. */
export function reserved(name: string): string {
  return `/__${name}__`;
}

export function isReserved(path: string): boolean {
  return path.startsWith('/__');
}

/** Matches what a path like "/estabelecimentos/{e}/pets/{...}" stands for; `{...}` takes whatever lies there. */
export function pathPattern(path: string): RegExp {
  // "/a/{e}" becomes `^/a/(?<e>[^/]+)$`: "/a/1" matches with the group e = "1", "/a/1/b" does not.
  const text = path.replace('{...}', '.+').replace(/\{(\w+)\}/g, '(?<$1>[^/]+)');
  return new RegExp(`^${text}$`);
}

const MAX_PATH = 6 * 1024;

export function checkDocumentPath(path: string): string {
  if (path.length > MAX_PATH) throw invalid('the path of a document is too long');
  // "/agendas/1" splits into '', 'agendas' and '1': a document has an odd number of parts, a
  // collection an even one. An empty part after the first means a doubled or trailing slash.
  const parts = path.split('/');
  if (parts[0] !== '' || parts.length < 3 || parts.length % 2 === 0 || parts.includes('', 1))
    throw invalid(`not the path of a document: "${path.slice(0, 200)}"`);
  return path;
}

export function checkCollectionPath(path: string): string {
  const parts = path.split('/');
  if (parts[0] !== '' || parts.length % 2 !== 0 || parts.includes('', 1))
    throw invalid(`not the path of a collection: "${path.slice(0, 200)}"`);
  return path;
}

const parsed = new Map<string, string[]>();

/** "a.`b.c`" is the field "b.c" within "a". */
export function parseFieldPath(text: string): string[] {
  const known = parsed.get(text);
  if (known) return known;
  if (text.length > MAX_PATH) throw invalid('the name of a field is too long');
  const parts: string[] = [];
  // Sticky: each match must begin where the last one ended, so no character is skipped. After "a."
  // one more part is due, and its absence is an error.
  const part = /(?:`((?:[^`\\]|\\.)+)`|([^`.]+))(\.|$)/y;
  let open = true;
  while (open) {
    const match = part.exec(text);
    if (!match) throw invalid(`not the name of a field: "${text.slice(0, 100)}"`);
    parts.push(checkFieldName(match[1]?.replace(/\\(.)/g, '$1') ?? match[2]));
    open = match[3] === '.';
    checkDepth(parts.length);
  }
  if (parsed.size > 10_000) parsed.clear();
  parsed.set(text, parts);
  return parts;
}

/**
 * Without the check a field called "constructor" would be found on every object's prototype.
 */
function own(fields: Fields, name: string): Value | undefined {
  return Object.hasOwn(fields, name) ? fields[name] : undefined;
}

export function fieldAt(fields: Fields, path: string[]): Value | undefined {
  let value = own(fields, path[0]);
  for (let i = 1; i < path.length && value; i++)
    value = 'mapValue' in value ? own(value.mapValue.fields, path[i]) : undefined;
  return value;
}

export interface Setting {
  path: string[];
  /** Nothing takes the field away. */
  value: Value | undefined;
}

/** A copy of `fields` with these set; what is not on the way there is shared. */
export function withFields(fields: Fields, settings: Setting[], effort: Effort, depth = 0): Fields {
  effort.spend(Object.keys(fields).length);
  const copy = { ...fields };
  // Settings below the same field are gathered, so its map is copied once. They are applied after
  // the loop, so with "a" and "a.b" both set, "a.b" goes into the new "a" whatever their order.
  const within = new Map<string, Setting[]>();
  for (const setting of settings) {
    const name = setting.path[depth];
    if (setting.path.length > depth + 1) {
      const known = within.get(name);
      if (known) known.push(setting);
      else within.set(name, [setting]);
    } else if (setting.value === undefined) delete copy[name];
    else copy[name] = setting.value;
  }
  for (const [name, inner] of within) {
    const outer = own(copy, name);
    const isMap = outer && 'mapValue' in outer;
    // Removing "a.b" where "a" is the number 5 leaves the 5; setting "a.b" replaces it with a map.
    if (!isMap && inner.every(({ value }) => value === undefined)) continue;
    const known = isMap ? outer.mapValue.fields : {};
    copy[name] = { mapValue: { fields: withFields(known, inner, effort, depth + 1) } };
  }
  return copy;
}
