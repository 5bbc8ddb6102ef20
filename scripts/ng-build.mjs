// The Angular build, and then fewer files: each costs a phone a round trip, and it fetches six at a time.
import { readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { loadPart } from './load-part.mjs';
import { root, run } from './setup.mjs';

/** What so many screens and dialogs share becomes one file. */
const MANY = 45;
/** Bytes of what the start loads by itself, with all that it needs. */
const HELPER = 15_000;
/** The screens that customers open most. What they need comes in a few files, which hold nothing that one of them lacks. */
const OFTEN = [
  'AgendamentosInicioComponent',
  'AgendeAgoraComponent',
  'MeusHorariosComponent',
  'InicioRestauranteComponent',
  'CardapioComponent',
  'PedidoCarrinhoComponent',
  'ConfiguracoesCadastroComponent',
];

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
      groups: [
        { name: outside(join(folder, main)), minShareCount: MANY, priority: 1 },
        { name: ofScreens(join(folder, main)), minShareCount: 2 },
      ],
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

/** Names the group of a module: the same for all that the same of these screens need. */
function ofScreens(main) {
  let first;
  let screens;
  return (id, modules) => {
    const info = (module) => modules.getModuleInfo(module);
    first ??= start(main, info);
    screens ??= [...withNeeded(main, info, ['importedIds', 'dynamicallyImportedIds'])]
      .filter((module) => info(module).exports.some((name) => OFTEN.includes(name)))
      .map((module) => withNeeded(module, info));
    const needing = screens.flatMap((needed, i) => (needed.has(id) ? [i] : []));
    return needing.length && !first.has(id) ? `screens-${needing.join('-')}` : null;
  };
}

/** A module with all that it imports, and that they import. */
function withNeeded(module, info, kinds = ['importedIds']) {
  const all = new Set([module]);
  for (const known of all) {
    kinds.flatMap((kind) => info(known)[kind]).forEach((needed) => all.add(needed));
  }
  return all;
}

function start(main, info) {
  const first = withNeeded(main, info);
  for (const later of [...first].flatMap((module) => info(module).dynamicallyImportedIds)) {
    const parts = [...withNeeded(later, info)].filter((module) => !first.has(module));
    const size = parts.reduce((sum, module) => sum + info(module).code.length, 0);
    if (size < HELPER) parts.forEach((module) => first.add(module));
  }
  return first;
}
