import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** The address that src/testing/backend.ts expects. */
const PORT = 4499;

const answers = () =>
  fetch(`http://127.0.0.1:${PORT}/api/horario`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: '{"time":0}',
  }).then(
    (answer) => answer.ok,
    () => false,
  );

/** Starts the local back end for tests in the browser, unless one is already there. */
export default async function setup() {
  if (await answers()) return;
  const data = mkdtempSync(join(tmpdir(), 'tarvo-test-'));
  const server = spawn(process.execPath, ['--import', 'tsx', 'backend/main.ts'], {
    env: { ...process.env, PORT: String(PORT), DADOS: data, NODE_ENV: 'test' },
    stdio: ['ignore', 'ignore', 'inherit'],
  });
  for (let tries = 0; !(await answers()); tries++) {
    if (tries > 100 || server.exitCode !== null) {
      console.error('The back end did not start: the tests that need it will fail.');
      break;
    }
    await new Promise((done) => setTimeout(done, 200));
  }
  return () => {
    server.kill();
    rmSync(data, { recursive: true, force: true });
  };
}
