import type { Change, Documents, Trigger, Write } from '../types';

/** A trigger for the documents of one path; each `*` of the path is handed over as a key. */
export function on(
  path: string,
  derive: (keys: string[], change: Change, db: Documents) => Write[] | void,
): Trigger {
  const pattern = new RegExp(`^${path.replaceAll('*', '([^/]+)')}$`);
  return (change, db) => {
    const match = pattern.exec(change.path);
    return match ? derive(match.slice(1), change, db) : undefined;
  };
}
