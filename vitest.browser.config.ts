import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

// Without this the clients' Node builds are picked, which cannot run in a browser or keep nothing there.
const browserBuild = (name: string, file: string) => ({
  [`@firebase/${name}`]: fileURLToPath(
    new URL(`node_modules/@firebase/${name}/dist/${file}`, import.meta.url),
  ),
});

// The unit-test builder adds files and browser; here is only what the real clients need.
export default defineConfig({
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
    testTimeout: 15_000,
    globalSetup: ['./scripts/test-backend.ts'],
  },
});
