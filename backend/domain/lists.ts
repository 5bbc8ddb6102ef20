import type { Pace } from './pace';

export const present = <T>(list: (T | undefined)[]) => list.filter((one) => one !== undefined);

export function groupBy<T, K>(items: Iterable<T>, key: (item: T) => K): Map<K, T[]> {
  const groups = new Map<K, T[]>();
  for (const item of items) add(groups, key(item), item);
  return groups;
}

/** The same for very many. */
export async function groupMany<T>(
  items: Iterable<T>,
  key: (item: T) => string,
  pace: Pace,
): Promise<Map<string, T[]>> {
  const groups = new Map<string, T[]>();
  await pace.each(items, (item) => add(groups, key(item), item));
  return groups;
}

function add<T, K>(groups: Map<K, T[]>, key: K, item: T): void {
  const group = groups.get(key);
  if (group) group.push(item);
  else groups.set(key, [item]);
}

/** For lists of names: by the rules of the language. */
export const { compare: byName } = new Intl.Collator('pt-BR');

/** For so many at a time nobody waits. */
const RUN = 500;

/** Sorts very many, others get their answers in between. */
export async function sortMany<T>(
  items: readonly T[],
  compare: (a: T, b: T) => number,
  pace: Pace,
): Promise<T[]> {
  let runs: T[][] = [];
  const starts = Array.from({ length: Math.ceil(items.length / RUN) }, (_, i) => i * RUN);
  await pace.each(starts, (from) => runs.push(items.slice(from, from + RUN).sort(compare)));
  while (runs.length > 1) {
    const longer: T[][] = [];
    for (let i = 0; i < runs.length; i += 2) {
      const both: T[] = [];
      const merged = merge(runs[i], runs[i + 1] ?? [], compare);
      await pace.each(merged, (item) => both.push(item));
      longer.push(both);
    }
    runs = longer;
  }
  return runs[0] ?? [];
}

function* merge<T>(first: T[], second: T[], compare: (a: T, b: T) => number): Generator<T> {
  let next = 0;
  for (const item of first) {
    while (next < second.length && compare(second[next], item) < 0) yield second[next++];
    yield item;
  }
  yield* second.slice(next);
}

/** In the order of their moments "yyyy-MM-dd...": day by day, as sorting many at once takes long. */
export async function sortByMoment<T>(
  items: Iterable<T>,
  momentOf: (item: T) => string,
  pace: Pace,
): Promise<T[]> {
  const days = new Map<string, [moment: string, item: T][]>();
  await pace.each(items, (item) => {
    const moment = momentOf(item);
    add(days, moment.slice(0, 10), [moment, item]);
  });
  const found: T[] = [];
  await pace.each([...days.keys()].sort(), (day) => {
    const ofDay = days.get(day)!.sort(([a], [b]) => Number(a > b) - Number(a < b));
    for (const [, item] of ofDay) found.push(item);
  });
  return found;
}
