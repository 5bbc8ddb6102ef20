import { execFile } from 'node:child_process';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestServer, type TestServer } from './testing/server';

let back: TestServer;
beforeAll(async () => void (back = await startTestServer()));
afterAll(() => back.stop());

/** How `main.ts` ends with these settings. */
const run = (env: Record<string, string>) =>
  new Promise<{ code: unknown; output: string }>((done) => {
    const options = { env: { ...process.env, DADOS: `${back.dataFolder}/other`, ...env } };
    execFile(process.execPath, ['--import', 'tsx', 'backend/main.ts'], options, (error, out, err) =>
      done({ code: error?.code ?? 0, output: out + err }),
    );
  });

test('a setting that cannot work ends the start with its name', async () => {
  const taken = await run({ NODE_ENV: 'test', PORT: new URL(back.url).port });
  expect(taken).toMatchObject({ code: 1, output: expect.stringMatching(/is taken.*PORT=/) });
  const production = await run({ NODE_ENV: 'production' });
  expect(production).toMatchObject({ code: 1, output: expect.stringContaining('NODE_ENV') });
  expect(await run({ PORT: 'abc' })).toMatchObject({ code: 1 });
});

test('the clock answers, and whatever else is asked gets a 4xx', async () => {
  const sent = Date.now() - 60_000;
  const { body } = await back.post('/api/horario', { time: sent });
  expect(body['time']).toBeTypeOf('number');
  expect(body['diff']).toBe(Number(body['time']) - sent);

  const faults: [string, unknown][] = [
    ['/api/horario', {}],
    ['/api/horario', '[]'],
    ['/api/unknown/TOKEN', {}],
    ['/api/%zz', {}],
    ['/nothing/here', {}],
    ['/v0/b/x/o/%zz', {}],
    ['/v0/b/x/o?name=x', 'no parts'],
    ['/identitytoolkit.googleapis.com/v1/accounts:lookup?key=x', {}],
    ['/identitytoolkit.googleapis.com/v1/accounts:lookup?key=../x', {}],
    ['/securetoken.googleapis.com/v1/token?key=x', {}],
    ['/testing/tarvo-local', { documents: {} }],
  ];
  for (const [path, sent] of faults) {
    const { status, body } = await back.post(path, sent);
    expect(status, path).toBeGreaterThanOrEqual(400);
    expect(status, path).toBeLessThan(500);
    expect(body, path).toHaveProperty('error');
  }
  expect(
    (await fetch(`${back.url}/api/lojas/navalha`, { redirect: 'manual' })).headers.get('location'),
  ).toBe('/navalha');
});
