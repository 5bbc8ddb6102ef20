import { defineConfig } from 'vitest/config';

// The back end's tests; while working, also a pure rule's tests by their path.
export default defineConfig({
  test: {
    include: ['backend/**/*.test.ts', 'src/**/*.spec.ts'],
    environment: 'node',
    globals: true,
    testTimeout: 30_000,
    env: { TZ: 'UTC' },
  },
});
