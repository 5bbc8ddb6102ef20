import { basename } from 'node:path';
import { fileURLToPath } from 'node:url';
import { defineConfig, type Plugin } from 'vitest/config';

// Without this the clients' Node builds are picked, which cannot run in a browser or keep nothing there.
const browserBuild = (name: string, file: string) => ({
  [`@firebase/${name}`]: fileURLToPath(
    new URL(`node_modules/@firebase/${name}/dist/${file}`, import.meta.url),
  ),
});

// The runner looks for a worker beside the test and under a longer name; the builder keeps it with its other output.
const workers: Plugin = {
  name: 'workers',
  resolveId: (id) =>
    id.includes('?worker_file')
      ? fileURLToPath(new URL(basename(id.split('?')[0]), import.meta.url))
      : null,
};

// The unit-test builder adds files and browser; here is only what the real clients need.
export default defineConfig({
  plugins: [workers],
  resolve: {
    alias: {
      ...browserBuild('auth', 'esm/index.js'),
      ...browserBuild('firestore', 'index.esm.js'),
      ...browserBuild('storage', 'index.esm.js'),
    },
  },
  test: {
    // Runs side by side must not share it.
    cache: { dir: process.env.TEST_CACHE ?? '.angular/vitest' },
    // One page a file: a page has six connections to the back end, and every client holds two.
    isolate: true,
    // Only a test that hangs may end by the clock, also on a busy machine.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 40_000 } },
    browser: { connectTimeout: 300_000 },
    // The console of what went well would bury the rest.
    silent: 'passed-only',
    globalSetup: ['./scripts/test-backend.ts'],
  },
});
