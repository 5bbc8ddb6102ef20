/**
 * Times synchronous work only: of a promise, just the call that creates it counts.
 */
export function time<T>(work: () => T): { ms: number; result: T } {
  const start = performance.now();
  const result = work();
  return { ms: performance.now() - start, result };
}

/**
 * Sorts a copy; an even count gives the upper middle, index 100 of 200.
 */
export const median = (times: number[]): number =>
  [...times].sort((a, b) => a - b)[times.length >> 1];
