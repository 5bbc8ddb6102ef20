import { type Fields, type Value, checkFieldName, invalid } from './value';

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

const MAX_PATH = 6 * 1024;

export function checkDocumentPath(path: string): string {
  if (path.length > MAX_PATH) throw invalid('the path of a document is too long');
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
  const parts: string[] = [];
  const part = /(?:`((?:[^`\\]|\\.)+)`|([^`.]+))(\.|$)/y;
  let open = true;
  while (open) {
    const match = part.exec(text);
    if (!match) throw invalid(`not the name of a field: "${text.slice(0, 100)}"`);
    parts.push(checkFieldName(match[1]?.replace(/\\(.)/g, '$1') ?? match[2]));
    open = match[3] === '.';
  }
  if (parsed.size > 10_000) parsed.clear();
  parsed.set(text, parts);
  return parts;
}

function own(fields: Fields, name: string): Value | undefined {
  return Object.hasOwn(fields, name) ? fields[name] : undefined;
}

export function fieldAt(fields: Fields, path: string[]): Value | undefined {
  let value = own(fields, path[0]);
  for (let i = 1; i < path.length && value; i++)
    value = 'mapValue' in value ? own(value.mapValue.fields, path[i]) : undefined;
  return value;
}

/** A copy of `fields` with the one field set, or without it; what is not on the way there is shared. */
export function withField(fields: Fields, path: string[], value: Value | undefined): Fields {
  const [name, ...rest] = path;
  const copy = { ...fields };
  if (rest.length) {
    const inner = own(copy, name);
    const isMap = inner && 'mapValue' in inner;
    if (value === undefined && !isMap) return fields;
    copy[name] = {
      mapValue: { fields: withField(isMap ? inner.mapValue.fields : {}, rest, value) },
    };
  } else if (value === undefined) delete copy[name];
  else copy[name] = value;
  return copy;
}
