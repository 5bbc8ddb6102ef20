// The Angular build, and then fewer files: each costs a phone a round trip, and it fetches six at a time.
import { readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { loadPart } from './load-part.mjs';
import { root, run } from './setup.mjs';

/** What so many screens and dialogs share becomes one file. */
const MANY = 45;
/** Bytes of what the start loads by itself, with all that it needs. */
const HELPER = 15_000;

export async function ngBuild(...options) {
  run('npx', ['--no-install', 'ng', 'build', ...options]);
  await joinFiles(join(root, 'dist', 'tarvo', 'browser'));
}

async function joinFiles(folder) {
  const files = readdirSync(folder).filter((name) => /^(main|chunk)-.*\.js$/.test(name));
  const main = files.find((name) => name.startsWith('main-'));
  // Development builds keep their names and their files.
  if (!main) return;

  // It comes with the Angular build, which may just have been installed.
  const { rolldown } = await import('rolldown');
  const bundle = await rolldown({
    input: join(folder, main),
    preserveEntrySignatures: false,
    // Each screen brings its own icons, instead of all screens those of everybody.
    optimization: { inlineConst: true },
  });
  const { output } = await bundle.generate({
    minify: { mangle: true, compress: false },
    entryFileNames: 'main-[hash].js',
    chunkFileNames: 'chunk-[hash].js',
    codeSplitting: {
      // What a shared part needs is shared by as many, or already there.
      includeDependenciesRecursively: false,
      groups: [{ name: outside(join(folder, main)), minShareCount: MANY }],
    },
  });
  await bundle.close();

  const index = readFileSync(join(folder, 'index.html'), 'utf8');
  for (const name of files) rmSync(join(folder, name));
  for (const { fileName, code, isEntry } of output) {
    const parts = code.replaceAll('import(`./chunk-', 'loadPart(`./chunk-');
    const text = isEntry ? `globalThis.loadPart=${loadPart};${parts}` : parts;
    writeFileSync(join(folder, fileName), text);
  }
  writeFileSync(join(folder, 'index.html'), index.replaceAll(main, output[0].fileName));
  console.log(`Joined ${files.length} files to ${output.length}.`);
}

/**
 * Names the group of a module. The first screen's own stay in the first file, and the small helpers that the start loads
 * beside it stay small.
 */
function outside(main) {
  let first;
  return (id, modules) => {
    first ??= start(main, (module) => modules.getModuleInfo(module));
    return first.has(id) ? null : 'shared';
  };
}

function start(main, info) {
  const withNeeded = (module) => {
    const all = new Set([module]);
    for (const known of all) info(known).importedIds.forEach((needed) => all.add(needed));
    return all;
  };
  const first = withNeeded(main);
  for (const later of [...first].flatMap((module) => info(module).dynamicallyImportedIds)) {
    const parts = [...withNeeded(later)].filter((module) => !first.has(module));
    const size = parts.reduce((sum, module) => sum + info(module).code.length, 0);
    if (size < HELPER) parts.forEach((module) => first.add(module));
  }
  return first;
}
