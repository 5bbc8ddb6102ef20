import { afterAll, beforeAll, expect, test } from 'vitest';
import { randomSteps, walk } from '../../testing/money/walk';
import { startTestServer, type TestServer } from '../../testing/server';

let back: TestServer;
beforeAll(async () => {
  back = await startTestServer();
});
afterAll(() => back.stop());

/** Of many, those that notice the most when one of the rules is broken. */
const SEEDS = [4, 5, 11, 14, 23, 30, 31, 35, 40, 45, 71, 105];

test.each(SEEDS)(
  'whatever is pressed, what is owed, received and knowingly waived is what was charged: %i',
  async (seed) => {
    const steps: string[] = [];
    const fault = await walk(back, randomSteps(seed, 30), (line) => steps.push(line));
    expect(fault, steps.join('\n')).toBeNull();
  },
);
