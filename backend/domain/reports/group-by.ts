import type { Pace } from '../pace';

export function groupBy<T>(items: Iterable<T>, key: (item: T) => string): Map<string, T[]> {
  const groups = new Map<string, T[]>();
  for (const item of items) {
    const name = key(item);
    const group = groups.get(name);
    if (group) group.push(item);
    else groups.set(name, [item]);
  }
  return groups;
}

/** For lists of names: by the rules of the language. */
export const { compare: byName } = new Intl.Collator('pt-BR');

/** In the order of their moments "yyyy-MM-dd...": day by day, as sorting many at once takes long. */
export async function sortByMoment<T>(
  items: Iterable<T>,
  momentOf: (item: T) => string,
  pace: Pace,
): Promise<T[]> {
  const days = new Map<string, [moment: string, item: T][]>();
  await pace.each(items, (item) => {
    const moment = momentOf(item);
    const day = moment.slice(0, 10);
    const ofDay = days.get(day);
    if (ofDay) ofDay.push([moment, item]);
    else days.set(day, [[moment, item]]);
  });
  const found: T[] = [];
  await pace.each([...days.keys()].sort(), (day) => {
    const ofDay = days.get(day)!.sort(([a], [b]) => Number(a > b) - Number(a < b));
    for (const [, item] of ofDay) found.push(item);
  });
  return found;
}
