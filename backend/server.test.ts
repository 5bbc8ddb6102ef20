/*
 * Tests the back end from outside: how the start script ends with settings that cannot work, how
 * the HTTP server answers good and bad requests, and what becomes of changed demo data when its
 * journal is damaged. The first two use one shared server; the last has its own, as it restarts it
 * and edits its files.
 */
import { execFile } from 'node:child_process';
import { appendFileSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { DEFAULT_PROJECT } from './server';
import { startTestServer, type TestServer } from './testing/server';

const PHONE = { phoneNumber: '+5551900000001' };

let back: TestServer;
beforeAll(async () => void (back = await startTestServer()));
afterAll(() => back.stop());

/** How `main.ts` ends with these settings. */
const run = (env: Record<string, string>) =>
  new Promise<{ code: unknown; output: string }>((done) => {
    // The child gets a folder apart from that of the running server. A case's own settings come
    // last and so replace these.
    const options = { env: { ...process.env, DADOS: `${back.dataFolder}/other`, ...env } };
    // Resolves also when the process fails, since its exit code is what the tests look at. The
    // script's path is relative, so the tests have to run from the project's root.
    execFile(process.execPath, ['--import', 'tsx', 'backend/main.ts'], options, (error, out, err) =>
      done({ code: error?.code ?? 0, output: out + err }),
    );
  });

// The settings are functions because this table is built before beforeAll has run, when the shared
// server has no port yet.
test.each([
  ['a port that is taken', () => ({ PORT: new URL(back.url).port }), /is taken.*PORT=/],
  ['production', () => ({ NODE_ENV: 'production' }), /NODE_ENV/],
  ['a port that is none', () => ({ PORT: 'abc' }), /PORT must/],
  ['a code that nobody can type in', () => ({ CODIGO_SMS: '12' }), /CODIGO_SMS must/],
  ['a folder that cannot be made', () => ({ DADOS: '/dev/null/x', PORT: '0' }), /setting DADOS/],
])('a setting that cannot work ends the start with its name: %s', async (_, env, message) => {
  const ended = await run({ NODE_ENV: 'test', ...env() });
  expect(ended).toEqual({ code: 1, output: expect.stringMatching(message) });
});

test('the clock answers, and whatever else is asked gets a 4xx', async () => {
  // Plays a device whose clock is a minute behind. The difference is compared with the time in the
  // answer, so it doesn't matter how long the request takes.
  const sent = Date.now() - 60_000;
  const { body } = await back.post('/api/horario', { time: sent });
  expect(body['time']).toBeTypeOf('number');
  expect(body['diff']).toBe(Number(body['time']) - sent);

  // Wrong bodies, broken escapes, and paths, keys and projects that don't exist. None may end as
  // the 500 that an unexpected exception gets.
  const faults: [string, unknown][] = [
    ['/api/horario', {}],
    ['/api/horario', '[]'],
    ['/api/unknown/TOKEN', {}],
    ['/api/%zz', {}],
    ['/nothing/here', {}],
    ['/executarFuncao', `${'{"data":'.repeat(1400)}1${'}'.repeat(1400)}`],
    ['/v0/b/x/o/%zz', {}],
    ['/v0/b/x/o?name=x', 'no parts'],
    ['/identitytoolkit.googleapis.com/v1/accounts:lookup?key=x', {}],
    ['/identitytoolkit.googleapis.com/v1/accounts:lookup?key=../x', {}],
    // A project that nobody has made.
    ['/identitytoolkit.googleapis.com/v1/accounts:sendVerificationCode?key=other', PHONE],
    ['/v1/projects/other/databases/(default)/documents:commit', { writes: [] }],
    ['/other/executarFuncao', {}],
    ['/securetoken.googleapis.com/v1/token?key=x', {}],
    ['/testing/tarvo-local', { documents: {} }],
  ];
  for (const [path, sent] of faults) {
    // The path goes along as the message, to tell which case failed.
    const { status, body } = await back.post(path, sent);
    expect(status, path).toBeGreaterThanOrEqual(400);
    expect(status, path).toBeLessThan(500);
    expect(body, path).toHaveProperty('error');
  }
  // If fetch followed the redirect, the answer would no longer have the location header.
  expect(
    (await fetch(`${back.url}/api/lojas/navalha`, { redirect: 'manual' })).headers.get('location'),
  ).toBe('/navalha');
});

test('a demo that people changed is never made again, also when its file is damaged or cut', async () => {
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const warning = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const demo = await startTestServer({ demo: true });
  // A function, so that after a restart the documents are those of the server then running.
  const stored = () => demo.server.stores.get(DEFAULT_PROJECT).documents;
  const [{ id }] = stored().list<{ id: string }>('/estabelecimentos');
  const path = `/estabelecimentos/${id}`;
  await stored().commit([{ update: path, value: { nome: 'Nosso nome' } }]);
  const file = join(demo.dataFolder, 'documents', `${DEFAULT_PROJECT}.journal`);

  // An unfinished line has the file rewritten, which puts the changes among the rest.
  await demo.restart(() => appendFileSync(file, 'x'));
  // Cuts the journal just before the end of the first line that holds the establishment: what came
  // after is gone, and the last line lacks its line break.
  await demo.restart(() => {
    const whole = readFileSync(file, 'utf8');
    writeFileSync(file, whole.slice(0, whole.indexOf('\n', whole.indexOf(`["${path}",`))));
  });
  expect(stored().get(path)).toMatchObject({ nome: 'Nosso nome' });

  // Changes one letter in the first match only, so a single entry is damaged.
  const damage = () =>
    writeFileSync(file, readFileSync(file, 'utf8').replace('/feita"', '/feit_"'));
  // The second restart leaves the file alone, to show that the damage is dealt with once.
  for (const meanwhile of [damage, undefined]) {
    await demo.restart(meanwhile);
    expect(stored().get(path)).toMatchObject({ nome: 'Nosso nome' });
  }
  // One complaint over all restarts: neither the cut file nor the last start may add another.
  expect(complaint.mock.calls).toEqual([[expect.stringContaining('1 of')]]);
  await demo.stop();
  complaint.mockRestore();
  warning.mockRestore();
});
