import type { Question } from './access-conditions';
import { TABLE } from './access-table';
import { idOf, pathPattern } from './documents/path';
import { expectedOwner } from './domain/pictures';
import type { Access, Documents, Session } from './types';

/** The documents that the table calls by their own names. */
const NAMED = [
  ...new Set(TABLE.map(([path]) => idOf(path)).filter((name) => !name.startsWith('{'))),
];

const RULES = TABLE.map(([path, read, write]) => ({ pattern: pathPattern(path), read, write }));

/** The row that holds for a document, and what stands in the braces of its path. */
interface Row {
  rule: (typeof RULES)[number];
  keys: Record<string, string>;
}

function rowOf(path: string): Row | null {
  for (const rule of RULES) {
    const match = rule.pattern.exec(path);
    if (match) return { rule, keys: match.groups ?? {} };
  }
  return null;
}

/** Each live list asks again with every change, for the same few collections. */
const rowsOfCollections = new Map<string, (Row | null)[]>();
const MOST_REMEMBERED = 1000;

/** What may be read of most documents is not enough: a collection may hold one with a row of its own. */
function rowsOf(collection: string): (Row | null)[] {
  const known = rowsOfCollections.get(collection);
  if (known) return known;
  const rows = new Map(
    [...NAMED, '*'].map((id) => {
      const row = rowOf(`${collection}/${id}`);
      return [row?.rule, row];
    }),
  );
  if (rowsOfCollections.size >= MOST_REMEMBERED) rowsOfCollections.clear();
  rowsOfCollections.set(collection, [...rows.values()]);
  return [...rows.values()];
}

export const access: Access = {
  read(path, session, db) {
    const stored = db.get(path);
    return ask('read', rowOf(path), {
      session,
      db,
      conditions: null,
      change: null,
      documents: stored ? [stored] : [],
    });
  },
  list(collection, conditions, session, db) {
    const question = { session, db, conditions, documents: [], change: null };
    // A search through collections at any depth would cross rows of the table; the app never needs one.
    if (collection.includes('/**/')) return false;
    return rowsOf(collection).every((row) => ask('read', row, question));
  },
  write(change, session, db) {
    const documents = [change.before, change.after].filter((document) => document !== null);
    return ask('write', rowOf(change.path), { session, db, conditions: null, documents, change });
  },
};

/**
 * Whether the person may store a new file under this name. The names of pictures that are being sent stand in the
 * documents that show them; who came first with a file of that name would keep the right one out.
 */
export function maySend(name: string, session: Session, db: Documents): boolean {
  const [, id] = /(?:^|\/)([^/_.]+)[_.][^/]*$/.exec(name) ?? [];
  const doc = id ? expectedOwner(id, db) : null;
  const change = { path: `/imagens/${id}`, before: null, after: { doc } };
  return !doc || access.write(change, session, db);
}

/** Pictures that visitors see as well: of houses, their agendas, pages and menus, and of the public site. */
const SHOWN_TO_ALL =
  /^\/?(site\/.+|estabelecimentos\/[^/]+(\/(agenda|sobre|restaurante\/cardapio)\/.+)?)\/[^/]+$/;

export const isPublicFile = (name: string): boolean => SHOWN_TO_ALL.test(name);

function ask(
  what: 'read' | 'write',
  row: Row | null,
  question: Omit<Question, 'keys' | 'mayRead' | 'mayWrite'>,
): boolean {
  if (!row) return false;
  return row.rule[what]({ ...question, keys: row.keys, mayRead: access.read, mayWrite });
}

function mayWrite(path: string, session: Session | null, db: Documents): boolean {
  const before = db.get(path);
  return access.write({ path, before, after: before ?? {} }, session, db);
}
