import { idOf, isReserved, reserved } from '../documents/path';
import type { Data, Documents, Write } from '../types';
import { on } from './on';

/**
 * The app stores the address of an uploaded file in the file's own record ("/imagens/", "/anexos/") only, but
 * lists show pictures by the `url` inside the owner's reference. So the address is copied there, whichever of
 * the two documents is written last.
 */
export const triggers = [
  on(['/imagens', '/anexos'], (_, changes, db) =>
    changes.flatMap(({ path, after }) => {
      const url = after?.['url'];
      const here = typeof url === 'string' && LOCAL.exec(url)?.[1];
      if (here) return [{ update: path, value: { url: here } }];
      return after ? [...fillOwner(after, db), { delete: `${PLACES}/${idOf(path)}` }] : [];
    }),
  ),
  on(
    ['estabelecimentos', 'usuarios', 'site', 'notificacoes'].flatMap((area) => [
      `/${area}`,
      `/${area}/{...}`,
    ]),
    (_, changes, db) => changes.flatMap(({ path, after }) => (after ? fill(path, after, db) : [])),
  ),
];

/** A file of this back end is found at whatever address the page has: the port may be another one tomorrow. */
const LOCAL = /^http:\/\/[^/]+(\/v0\/b\/.+)$/;

/**
 * Everybody can read the id of a picture that is still being sent. Until its record is there, its place is kept for
 * the document that shows it.
 */
const PLACES = reserved('arquivos');

/** The owner that a file which has not arrived yet must have; null where any may be named. */
export const expectedOwner = (id: string, db: Documents): string | null =>
  db.get<{ doc: string }>(`${PLACES}/${id}`)?.doc ?? null;

/** The path of the document that a file belongs to; null for what can be none. */
export function ownerOf(file: Data | null | undefined): string | null {
  const path = file?.['doc'];
  // An even number of names.
  return typeof path === 'string' && /^(\/[^/]+\/[^/]+)+$/.test(path) && !isReserved(path)
    ? path
    : null;
}

function fillOwner(file: Data, db: Documents): Write[] {
  const path = ownerOf(file);
  const owner = path && db.get(path);
  return owner ? fill(path, owner, db) : [];
}

function fill(path: string, owner: Data, db: Documents): Write[] {
  const changed: Data = {};
  const awaited: Data[] = [];
  for (const [name, value] of Object.entries(owner)) {
    const filled = withAddresses(value, db, awaited);
    if (filled !== value) changed[name] = filled;
  }
  return [
    ...(Object.keys(changed).length ? [{ update: path, value: changed }] : []),
    ...awaited
      .filter(({ id }) => !expectedOwner(String(id), db))
      .map((file) => ({ set: `${PLACES}/${file['id']}`, value: { doc: ownerOf(file) ?? path } })),
  ];
}

/** The same value when nothing in it had to change; references to files that have no record yet go to `awaited`. */
function withAddresses(value: unknown, db: Documents, awaited: Data[]): unknown {
  if (Array.isArray(value)) {
    const filled = value.map((inner) => withAddresses(inner, db, awaited));
    return filled.some((inner, i) => inner !== value[i]) ? filled : value;
  }
  if (!isRecord(value)) return value;
  if (value['caminho'] && typeof value['id'] === 'string' && /^[\w-]+$/.test(value['id'])) {
    const file = db.get(`/imagens/${value['id']}`) ?? db.get(`/anexos/${value['id']}`);
    if (!file && !value['url']) awaited.push(value);
    return file?.['url'] && file['url'] !== value['url'] ? { ...value, url: file['url'] } : value;
  }
  const filled = Object.entries(value).map(([name, inner]) => [
    name,
    withAddresses(inner, db, awaited),
  ]);
  return filled.some(([name, inner]) => inner !== value[name as string])
    ? Object.fromEntries(filled)
    : value;
}

/** Dates, places and links hold no references. */
function isRecord(value: unknown): value is Data {
  return typeof value === 'object' && value?.constructor === Object;
}
