// npm run test:file -- <spec files>: a few test files alone, in Chromium, against the local back end.
import { createHash } from 'node:crypto';
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { browser, installPackages, root, run } from './setup.mjs';

/** What each test starts with, as in angular.json. */
const SETUP = [
  'src/app/core/display/ion-icon.ts',
  'src/testing/patience.ts',
  'src/testing/new-device.ts',
];

const files = process.argv.slice(2);
if (!files.length) {
  console.error('Name one or more files: npm run test:file -- src/app/core/format/money.spec.ts');
  process.exit(1);
}
installPackages();

// Only what these files import is compiled: quicker, and unfinished work elsewhere does not matter.
const tsConfig = `.angular/tsconfig.${process.pid}.json`;
mkdirSync(join(root, '.angular'), { recursive: true });
writeFileSync(
  join(root, tsConfig),
  JSON.stringify({
    extends: '../tsconfig.spec.json',
    include: [...SETUP, ...files].map((file) => `../${file}`),
  }),
);
process.on('exit', () => rmSync(join(root, tsConfig)));

const include = files.flatMap((file) => ['--include', relative(root, join(root, file))]);
run('npx', ['ng', 'test', '--ts-config', tsConfig, ...include], {
  CHROME_BIN: browser('Chromium'),
  TZ: 'UTC',
  TEST_CACHE: `.angular/vitest-${createHash('sha1').update(files.join()).digest('hex').slice(0, 8)}`,
});
