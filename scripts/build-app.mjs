// The app as `npm start` serves it, built anew when its sources changed.
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, readdirSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { ngBuild } from './ng-build.mjs';
import { root } from './setup.mjs';

export async function buildApp() {
  const stamp = join(root, 'dist', 'sources');
  const sources = fingerprint([
    'src',
    'public',
    'scripts/ng-build.mjs',
    'angular.json',
    'package.json',
    'package-lock.json',
    'tsconfig.json',
    'tsconfig.app.json',
  ]);
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === sources) return;
  console.log('Building the app...');
  await ngBuild('-c', 'production,local');
  writeFileSync(stamp, sources);
}

/** Changes with any name, size or time below the given paths. */
function fingerprint(paths) {
  const hash = createHash('sha256');
  const visit = (path) => {
    const stat = statSync(join(root, path));
    if (stat.isDirectory())
      for (const name of readdirSync(join(root, path)).sort()) visit(join(path, name));
    else hash.update(`${path}\n${stat.size}\n${stat.mtimeMs}\n`);
  };
  paths.forEach(visit);
  return hash.digest('hex');
}
