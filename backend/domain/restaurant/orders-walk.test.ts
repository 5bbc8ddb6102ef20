/*
 * Walks one shared test server through twelve seeded runs of 30 steps and expects no fault from
 * any.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { randomSteps, walk } from '../../testing/orders/walk';
import { startTestServer, type TestServer } from '../../testing/server';

let back: TestServer;
beforeAll(async () => {
  back = await startTestServer();
});
afterAll(() => back.stop());

test.each(Array.from({ length: 12 }, (_, i) => i + 1))(
  'whatever is ordered, corrected, paid and taken back, orders, stock, cashback and reports agree: %i',
  async (seed) => {
    const steps: string[] = [];
    const fault = await walk(back, randomSteps(seed, 30), (line) => steps.push(line));
    // The logged steps form the failure message, so a failing seed shows the path that led to it.
    expect(fault, steps.join('\n')).toBeNull();
  },
);
