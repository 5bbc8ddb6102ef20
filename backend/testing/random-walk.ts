/** A step of a random walk: its name, and numbers that say what exactly it does. */
export type Named = [name: string, ...dice: number[]];

/** The same numbers for the same seed, from 0 to 2^24. */
export function diceOf(seed: number): () => number {
  let state = seed * 7919;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state >>> 8;
  };
}

/** @param each how many numbers a step gets */
export function randomSteps(names: string[], each: number, seed: number, length: number): Named[] {
  const dice = diceOf(seed);
  return Array.from({ length }, () => [
    names[dice() % names.length],
    ...Array.from({ length: each }, dice),
  ]);
}

/** The fewest of these steps that go wrong in the same way. */
export async function shorten(
  steps: Named[],
  goesWrong: (fewer: Named[]) => Promise<boolean>,
): Promise<Named[]> {
  let left = steps;
  for (let size = Math.ceil(left.length / 2); size; size = size === 1 ? 0 : Math.ceil(size / 2)) {
    for (let from = 0; from < left.length;) {
      const fewer = [...left.slice(0, from), ...left.slice(from + size)];
      if (await goesWrong(fewer)) left = fewer;
      else from += size;
    }
  }
  return left;
}
