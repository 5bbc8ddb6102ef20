import type { Change, Documents, Write } from '../types';
import { on } from './on';

/** What the apps report of themselves never ends, and only the latest is of use. */
const KEPT = 2000;
/** Removed together, so that not every report costs a clearing. */
const AT_ONCE = 100;

/** Anybody may report, also without having signed in. */
const LONGEST = 20_000;

export const triggers = [
  on('/logsBrowser', (_, changes, db) => [...shorten(changes), ...dropOldest('/logsBrowser', db)]),
  on('/erros/{version}/ocorrencias', ({ version }, changes, db) => [
    ...shorten(changes),
    ...dropOldest(`/erros/${version}/ocorrencias`, db),
  ]),
];

/** What is too long loses its longest fields, all it has if need be. */
function shorten(changes: Change[]): Write[] {
  return changes.flatMap(({ path, after }) => {
    if (!after || JSON.stringify(after).length <= LONGEST) return [];
    let room = LONGEST;
    const fields = Object.entries(after)
      .map(([name, value]) => ({ name, value, size: JSON.stringify([name, value]).length }))
      .sort((a, b) => a.size - b.size)
      .filter(({ size }) => (room -= size) >= 0);
    return [
      { set: path, value: Object.fromEntries(fields.map(({ name, value }) => [name, value])) },
    ];
  });
}

function dropOldest(collection: string, db: Documents): Write[] {
  const tooMany = db.count(collection) - KEPT;
  if (tooMany < AT_ONCE) return [];
  return db
    .ids(collection)
    .slice(0, tooMany)
    .map((id) => ({ delete: `${collection}/${id}` }));
}
