import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import type { TestProject } from 'vitest/node';
import type {} from '../src/testing/backend';

/** Starts a local back end of its own for each run of tests in the browser, so that runs never disturb each other. */
export default async function setup(project: TestProject) {
  // The runner asks for itself too, which has no tests of its own.
  if (project.isRootProject()) return;

  const server = spawn(process.execPath, ['--import', 'tsx', 'scripts/test-server.mjs'], {
    env: { ...process.env, NODE_ENV: 'test' },
    stdio: ['pipe', 'pipe', 'inherit'],
  });
  const ended = once(server, 'exit');
  const address = new Promise<string>((found) => {
    createInterface(server.stdout).on('line', (line) => {
      const [url] = /http:\S+/.exec(line) ?? [];
      if (url) found(url);
    });
  });
  const failed = ended.then(() => Promise.reject(new Error('The back end did not start.')));
  project.provide('backend', await Promise.race([address, failed]));

  return async () => {
    server.stdin.end();
    await ended;
  };
}
