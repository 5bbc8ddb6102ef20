import type { Documents, Write } from '../types';
import { on } from './on';

/** What the apps report of themselves never ends, and only the latest is of use. */
const KEPT = 2000;
/** Removed together, so that not every report costs a clearing. */
const AT_ONCE = 100;

export const triggers = [
  on('/logsBrowser', (_, __, db) => dropOldest('/logsBrowser', db)),
  on('/erros/{version}/ocorrencias', ({ version }, _, db) =>
    dropOldest(`/erros/${version}/ocorrencias`, db),
  ),
];

function dropOldest(collection: string, db: Documents): Write[] {
  const tooMany = db.count(collection) - KEPT;
  if (tooMany < AT_ONCE) return [];
  return db
    .ids(collection)
    .slice(0, tooMany)
    .map((id) => ({ delete: `${collection}/${id}` }));
}
