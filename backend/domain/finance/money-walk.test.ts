import { afterAll, beforeAll, expect, test } from 'vitest';
import { randomSteps, walk } from '../../testing/money/walk';
import { startTestServer, type TestServer } from '../../testing/server';

let back: TestServer;
beforeAll(async () => {
  back = await startTestServer();
});
afterAll(() => back.stop());

test.each(Array.from({ length: 12 }, (_, i) => i + 1))(
  'whatever is pressed, what is owed, received and knowingly waived is what was charged: %i',
  async (seed) => {
    const steps: string[] = [];
    const fault = await walk(back, randomSteps(seed, 25), (line) => steps.push(line));
    expect(fault, steps.join('\n')).toBeNull();
  },
);
