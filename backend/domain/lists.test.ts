/*
 * Compares sortMany with the language's own stable sort.
 */
import { expect, test } from 'vitest';
import { Pace } from './pace';
import { sortMany } from './lists';

test.each([0, 1, 499, 1501, 4000])(
  '%i items are sorted, equal ones as they came',
  async (count) => {
    // With only 97 keys many items are equal, and `i` shows whether they kept their order.
    const items = Array.from({ length: count }, (_, i) => ({ i, key: (i * 7919) % 97 }));
    const byKey = (a: { key: number }, b: { key: number }) => a.key - b.key;
    expect(await sortMany(items, byKey, new Pace())).toEqual([...items].sort(byKey));
  },
);
