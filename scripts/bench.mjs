// npm run bench: every measurement, one after the other, each beside a baseline of the same run.
import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { buildApp } from './build-app.mjs';
import { browser, installPackages, root } from './setup.mjs';

installPackages();
await buildApp();
const only = process.argv[2] ?? '';
for (const file of readdirSync(join(root, 'bench'))
  .filter((f) => f.endsWith('.bench.ts'))
  .sort()) {
  if (!file.includes(only)) continue;
  console.log(`\n=== ${file.replace('.bench.ts', '')}`);
  const { status } = spawnSync(process.execPath, ['--import', 'tsx', `bench/${file}`], {
    cwd: root,
    stdio: 'inherit',
    env: { ...process.env, CHROME_BIN: browser('Chromium') },
  });
  // The others are measured all the same.
  if (status !== 0) process.exitCode = 1;
}
