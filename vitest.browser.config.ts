import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

// The unit-test builder adds files and browser; here is only what the real database client needs.
export default defineConfig({
  resolve: {
    alias: {
      // Without this the client's Node build is picked, which cannot run in a browser.
      '@firebase/firestore': fileURLToPath(
        new URL('node_modules/@firebase/firestore/dist/index.esm.js', import.meta.url),
      ),
    },
  },
  test: {
    // One page a file: a page has six connections to the back end, and every client holds two.
    isolate: true,
    testTimeout: 15_000,
    globalSetup: ['./scripts/test-backend.ts'],
  },
});
