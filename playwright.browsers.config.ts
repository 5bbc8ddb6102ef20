import { defineConfig } from '@playwright/test';
import journeys from './playwright.config';

/** npm run test:browsers: a few short roads through the app in the browsers that the journeys do not use. */
export default defineConfig({
  ...journeys,
  testDir: 'e2e/browsers',
  testIgnore: [],
  workers: 1,
  projects: [{ name: 'firefox' }, { name: 'webkit' }],
});
