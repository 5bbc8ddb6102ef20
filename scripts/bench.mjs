// npm run bench: every measurement, one after the other, each beside a baseline of the same run.
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { installPackages, root, run } from './setup.mjs';

installPackages();
const only = process.argv[2] ?? '';
for (const file of readdirSync(join(root, 'bench'))
  .filter((f) => f.endsWith('.bench.ts'))
  .sort()) {
  if (!file.includes(only)) continue;
  console.log(`\n=== ${file.replace('.bench.ts', '')}`);
  run(process.execPath, ['--import', 'tsx', `bench/${file}`]);
}
