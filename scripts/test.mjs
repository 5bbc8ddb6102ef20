// npm test: everything that must hold, from a fresh machine. Ends with the runners' own summaries.
import { browser, installPackages, run } from './setup.mjs';

installPackages();
const env = { CHROME_BIN: browser('Chromium'), TZ: 'UTC', CI: process.env.CI ?? '' };

const steps = [
  ['Formatting', 'prettier', '--check', '--log-level', 'warn', '.'],
  ['Lint', 'eslint', '.', '--max-warnings', '0'],
  ['Types of back end and journeys', 'tsc', '-p', 'backend/tsconfig.json'],
  ['Types of the tests', 'tsc', '-p', 'tsconfig.spec.json', '--noEmit'],
  ['Production build with its size budgets', 'node', 'scripts/build.mjs', '-c', 'production,local'],
  ['Back end', 'vitest', 'run', '--config', 'vitest.node.config.ts', 'backend/'],
  ['App: rules, services and controls in Chromium', 'ng', 'test'],
  ['Journeys', 'playwright', 'test'],
];
const parent = process.ppid;
for (const [title, command, ...args] of steps) {
  // npm that is stopped leaves its scripts running.
  if (process.ppid !== parent) process.exit(1);
  console.log(`\n=== ${title}`);
  run('npx', ['--no-install', command, ...args], env);
}
