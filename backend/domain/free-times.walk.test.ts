/*
 * Walks random steps from twelve seeds; the test's name tells which seed failed.
 */
import { expect, test } from 'vitest';
import { randomSteps, walk } from '../testing/times/walk';

test.each(Array.from({ length: 12 }, (_, i) => i + 1))(
  'whatever changes, free times are right and can be booked: %i',
  async (seed) => {
    expect(await walk(randomSteps(seed, 30))).toBeNull();
  },
);
