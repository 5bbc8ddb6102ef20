import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer, type AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { TestProject } from 'vitest/node';
import type {} from '../src/testing/backend';

/** Starts a local back end of its own for each run of tests in the browser, so that runs never disturb each other. */
export default async function setup(project: TestProject) {
  const port = await freePort();
  const address = `http://127.0.0.1:${port}`;
  project.provide('backend', address);

  const data = mkdtempSync(join(tmpdir(), 'tarvo-test-'));
  const server = spawn(process.execPath, ['--import', 'tsx', 'backend/main.ts'], {
    env: { ...process.env, PORT: String(port), DADOS: data, NODE_ENV: 'test' },
    stdio: ['ignore', 'ignore', 'inherit'],
  });
  for (let tries = 0; !(await answers(address)); tries++) {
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

const answers = (address: string) =>
  fetch(`${address}/api/horario`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: '{"time":0}',
  }).then(
    (answer) => answer.ok,
    () => false,
  );

const freePort = () =>
  new Promise<number>((done, failed) => {
    const probe = createServer();
    probe.once('error', failed).listen(0, '127.0.0.1', () => {
      const { port } = probe.address() as AddressInfo;
      probe.close(() => done(port));
    });
  });
