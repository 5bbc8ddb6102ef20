// npm run test:file -- <spec files>: a few test files alone, in Chromium, against the local back end.
import { chromium, installPackages, run } from './setup.mjs';

const files = process.argv.slice(2);
if (!files.length) {
  console.error('Name one or more files: npm run test:file -- src/app/core/format/money.spec.ts');
  process.exit(1);
}
installPackages();
const include = files.flatMap((file) => ['--include', file]);
run('npx', ['ng', 'test', ...include], { CHROME_BIN: chromium(), TZ: 'UTC' });
