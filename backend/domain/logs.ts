import type { Change, Documents, Write } from '../types';
import { on } from './on';

/** What the apps report of themselves never ends, and only the latest is of use. */
const KEPT = 2000;
/** Removed together, so that not every report costs a clearing. */
const AT_ONCE = 100;

/** Anybody may report, also without having signed in. */
const LONGEST = 20_000;
/** Of the app, with reports; what is said of an older one is of no use any more. */
const VERSIONS = 10;
const REPORTED_VERSIONS = '/erros/versoes';

export const triggers = [
  on('/logsBrowser', (_, changes, db) => [...shorten(changes), ...dropOldest('/logsBrowser', db)]),
  on('/erros/{version}/ocorrencias', ({ version }, changes, db) => {
    if (!changes.some(({ after }) => after)) return [];
    return [
      ...shorten(changes),
      ...dropOldest(`/erros/${version}/ocorrencias`, db),
      ...dropOldVersions(version, db),
    ];
  }),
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

/** Whoever reports names the version, and could name ever new ones. */
function dropOldVersions(version: string, db: Documents): Write[] {
  const { versoes: known = [] } = db.get<{ versoes?: string[] }>(REPORTED_VERSIONS) ?? {};
  if (known.includes(version)) return [];
  const versoes = [...known, version];
  const dropped = versoes.splice(0, versoes.length - VERSIONS);
  return [
    { set: REPORTED_VERSIONS, value: { versoes } },
    ...dropped.flatMap((old) =>
      db
        .ids(`/erros/${old}/ocorrencias`)
        .map((id) => ({ delete: `/erros/${old}/ocorrencias/${id}` })),
    ),
  ];
}

function dropOldest(collection: string, db: Documents): Write[] {
  const tooMany = db.count(collection) - KEPT;
  if (tooMany < AT_ONCE) return [];
  return db
    .ids(collection)
    .slice(0, tooMany)
    .map((id) => ({ delete: `${collection}/${id}` }));
}
