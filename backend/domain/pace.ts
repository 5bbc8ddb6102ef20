import { setImmediate } from 'node:timers/promises';

/** In milliseconds. A request waits for some of them, and for the engine to clear its memory. */
const SLICE = 4;

/**
 * For work that takes long: others get their answers in between.
 *
 *     const pace = new Pace();
 *     await pace.each(records, (record) => ...);
 */
export class Pace {
  private since = performance.now();

  async each<T>(items: Iterable<T>, work: (item: T) => unknown): Promise<void> {
    for (const item of items) {
      work(item);
      if (performance.now() - this.since > SLICE) {
        await setImmediate();
        this.since = performance.now();
      }
    }
  }

  /** Works out one part of an answer after the other. */
  async parts<T extends object>(parts: { [K in keyof T]: () => T[K] }): Promise<T> {
    const found: Partial<T> = {};
    await this.each(Object.keys(parts) as (keyof T)[], (name) => (found[name] = parts[name]()));
    return found as T;
  }
}
