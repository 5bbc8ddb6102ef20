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
      return here ? [{ update: path, value: { url: here } }] : fillOwner(after, db);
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

function fillOwner(file: Data | null, db: Documents): Write[] {
  const path = typeof file?.['doc'] === 'string' ? file['doc'] : '';
  // Only a document's path can be an owner: an even number of names.
  if (!/^(\/[^/]+\/[^/]+)+$/.test(path) || path.startsWith('/__')) return [];
  const owner = db.get(path);
  return owner ? fill(path, owner, db) : [];
}

function fill(path: string, owner: Data, db: Documents): Write[] {
  const changed: Data = {};
  for (const [name, value] of Object.entries(owner)) {
    const filled = withAddresses(value, db);
    if (filled !== value) changed[name] = filled;
  }
  return Object.keys(changed).length ? [{ update: path, value: changed }] : [];
}

/** The same value when nothing in it had to change. */
function withAddresses(value: unknown, db: Documents): unknown {
  if (Array.isArray(value)) {
    const filled = value.map((inner) => withAddresses(inner, db));
    return filled.some((inner, i) => inner !== value[i]) ? filled : value;
  }
  if (!isRecord(value)) return value;
  if (value['caminho'] && typeof value['id'] === 'string' && /^[\w-]+$/.test(value['id'])) {
    const file = db.get(`/imagens/${value['id']}`) ?? db.get(`/anexos/${value['id']}`);
    return file?.['url'] && file['url'] !== value['url'] ? { ...value, url: file['url'] } : value;
  }
  const filled = Object.entries(value).map(([name, inner]) => [name, withAddresses(inner, db)]);
  return filled.some(([name, inner]) => inner !== value[name as string])
    ? Object.fromEntries(filled)
    : value;
}

/** Dates, places and links hold no references. */
function isRecord(value: unknown): value is Data {
  return typeof value === 'object' && value?.constructor === Object;
}
