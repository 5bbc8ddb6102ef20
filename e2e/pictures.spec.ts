/*
 * Collects every asset path written in the TypeScript, HTML and CSS files under src, adds the
 * values of Icones, and fails with the list of those that have no file under public.
 */
import { expect, test } from '@playwright/test';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Icones } from '../src/app/core/enums/icones-site';

test('every picture that the sources name is there', () => {
  const sources = readdirSync('src', { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && /\.(ts|html|css)$/.test(entry.name))
    .map(({ parentPath, name }) => readFileSync(join(parentPath, name), 'utf8'));
  const named = sources.flatMap((text) => text.match(/assets\/[\w/-]+\.\w+/g) ?? []);
  // Without a match, the check below would pass having looked at nothing but Icones.
  expect(named.length).toBeGreaterThan(0);

  const missing = [...named, ...Object.values(Icones)].filter(
    (path) => !existsSync(`public/${path}`),
  );
  expect([...new Set(missing)]).toEqual([]);
});
