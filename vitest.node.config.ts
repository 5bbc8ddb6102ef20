import { defineConfig } from 'vitest/config';

// The back end's tests; while working, also a pure rule's tests by their path.
export default defineConfig({
  test: {
    include: ['backend/**/*.test.ts', 'src/**/*.spec.ts'],
    environment: 'node',
    globals: true,
    // Only a test that hangs may end by the clock, also on a busy machine.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 40_000 } },
    setupFiles: ['src/testing/patience.ts'],
    env: { TZ: 'UTC' },
  },
});
