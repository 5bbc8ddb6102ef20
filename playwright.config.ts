import { defineConfig, devices } from '@playwright/test';

/** Journeys through the built app, served by a back end with demo data of its own. */
export default defineConfig({
  testDir: 'e2e',
  testIgnore: 'browsers/**',
  // Only a journey that is stuck may end by the clock, also on a busy machine.
  timeout: 400_000,
  // The app itself gives up on some answers after 15 seconds.
  expect: { timeout: 40_000 },
  workers: 4,
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  reporter: 'list',
  use: {
    ...devices['Pixel 7'],
    viewport: { width: 390, height: 844 },
    baseURL: `http://localhost:${process.env.JOURNEYS_PORT}`,
    locale: 'pt-BR',
    timezoneId: 'America/Sao_Paulo',
    launchOptions: { executablePath: process.env.CHROME_BIN ?? '/usr/bin/chromium' },
    trace: 'retain-on-failure',
  },
  webServer: {
    command: 'node --import tsx scripts/test-server.mjs',
    env: { NODE_ENV: 'test' },
    // Its free port reaches the journeys by the name of this group.
    wait: { stdout: /http:\/\/127\.0\.0\.1:(?<journeys_port>\d+)/ },
    gracefulShutdown: { signal: 'SIGTERM', timeout: 5_000 },
  },
});
