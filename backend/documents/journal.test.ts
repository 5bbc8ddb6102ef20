/*
 * Checks that stored documents survive cut lines, wrong bytes, rewrites, a failing disk and killed
 * servers. Most tests write through the stores, harm or inspect the file on disk, then open it
 * again and compare what is left. Two helpers do the writing and reading, and both close the
 * stores afterwards, because the folder admits one user at a time. Two tests use the journal class
 * directly, and the last two run real servers.
 */
import {
  appendFileSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  readdirSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { crc32 } from 'node:zlib';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FileJournal } from './journal';
import { Store } from './store';
import { openStores } from './stores';
import { connect, sdk } from './testing/client';
import { startDocumentsServer } from './testing/start';

let folder: string;
let file: string;
// A new folder for each test, so no lock or journal passes from one to the next. The file carries
// the name of the store that the helpers open.
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'journal-'));
  file = join(folder, 'teste.journal');
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

/**
 * Opening reads the journal from disk, so this shows what a restart would find; an empty store
 * gives an empty text.
 */
async function ids(): Promise<string> {
  const stores = await openStores(folder);
  const found = stores.get('teste').documents.list<{ n: number }>('/d');
  await stores.close();
  return found.map(({ n }) => n).join(' ');
}

async function write(...numbers: number[]): Promise<void> {
  const stores = await openStores(folder);
  const { documents } = stores.get('teste');
  // One commit at a time, so every number gets a line of its own.
  for (const n of numbers) await documents.commit([{ set: `/d/${n}`, value: { n } }]);
  await stores.close();
}

test('a line that was cut short is dropped, and the store goes on from there', async () => {
  const warning = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  await write(1, 2, 3);
  const content = readFileSync(file);
  // Takes away just the line feed: the checksum still fits, so the entry counts.
  writeFileSync(file, content.subarray(0, -1));
  expect(await ids(), 'only its end is missing').toBe('1 2 3');
  // Cuts into the third line itself. The single warning expected below is for this case, so the
  // missing line feed alone raises none.
  writeFileSync(file, content.subarray(0, -20));
  expect(await ids()).toBe('1 2');
  expect(warning).toHaveBeenCalledTimes(1);
  // If the broken rest were still in the file, this line would be joined to it and lost as well.
  await write(4);
  expect(await ids()).toBe('1 2 4');
  expect(readdirSync(folder)).toEqual(['teste.journal']);
  warning.mockRestore();
});

test.each([
  ['/d/2', '1 3'],
  ['/d/3', '1 2'],
])('a wrong byte in the line of %s loses only that, and the line is kept', async (path, left) => {
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  await write(1, 2, 3);
  // The line remains valid JSON, so only the checksum can tell that it was changed.
  writeFileSync(file, readFileSync(file, 'utf8').replace(path, '/d/X'));
  expect(await ids()).toBe(left);
  expect(complaint.mock.calls[0][0]).toContain('1 of 3 lines are damaged');
  const copy = readdirSync(folder).find((name) => name.includes('damaged'))!;
  expect(readFileSync(join(folder, copy), 'utf8')).toMatch(/^\w{8} \[.*"\/d\/X".*\]\n$/);
  complaint.mockRestore();
});

test('the file is rewritten while it grows, and whole at every moment', async () => {
  const store = new Store('teste', new FileJournal(file, 10_000));
  const states: [acknowledged: number, content: Buffer][] = [];
  for (let n = 1; n <= 600; n++) {
    // Not awaited, so that two commits are under way at once. The remainder runs from 0 to 6 and
    // never touches document 9.
    void store.documents.commit([{ set: `/d/${n % 7}`, value: { n: 0 } }]);
    await store.documents.commit([{ set: '/d/9', value: { n } }]);
    // Taken as soon as the commit is acknowledged: a crash at this moment would leave exactly this
    // content.
    states.push([n, readFileSync(file)]);
  }
  // The 1200 commits together are far longer than this, so the limit holds only if outdated lines
  // are dropped along the way.
  expect(Math.max(...states.map(([, { length }]) => length))).toBeLessThan(30_000);
  // Every fifth state, 120 in all, is loaded from a copy and must hold the number acknowledged
  // last.
  for (const [n, content] of states.filter((_, i) => i % 5 === 0)) {
    writeFileSync(`${file}.copy`, content);
    const docs = new FileJournal(`${file}.copy`).load(() => []);
    expect(docs.find(({ path }) => path === '/d/9')?.fields).toEqual({
      n: { integerValue: String(n) },
    });
  }
});

test('opening removes what is outdated; an interrupted rewrite does no harm', async () => {
  await write(1, 1, 2);
  const stores = await openStores(folder);
  await stores
    .get('teste')
    .documents.commit([{ set: '/d/1', value: { n: -Infinity } }, { delete: '/d/2' }]);
  // The lock also works within one process, since each opening takes a new id.
  await expect(openStores(folder)).rejects.toThrow('Another process');
  await stores.close();
  // What a rewrite leaves behind when it stops halfway. The next opening must neither read it nor
  // stumble over it.
  appendFileSync(`${file}.new`, 'half a line');
  expect(await ids()).toBe('-Infinity');
  expect(readFileSync(file, 'utf8').trim().split('\n')).toHaveLength(1);
});

test('a journal of the first form opens, and every value stays exactly what it is', () => {
  // Chosen for what a shorter form could confuse: texts that look like moments or JSON, whole
  // numbers beyond the exact range of a double, negative zero, and a field named like a type.
  const values = [
    ...[
      '',
      'ação 😀',
      '@',
      '@{"nullValue":null}',
      '2027-01-02T12:00:00.000000000Z',
      'x'.repeat(99),
    ].map((stringValue) => ({ stringValue })),
    ...['0', '-5', '9007199254740993', '-9223372036854775808'].map((integerValue) => ({
      integerValue,
    })),
    ...[5, 0.1, 1e300, '-0', 'NaN', '-Infinity'].map((doubleValue) => ({ doubleValue })),
    ...['2027-01-02T12:00:00.123456789Z', '+010000-01-01T00:00:00.000000000Z'].map(
      (timestampValue) => ({ timestampValue }),
    ),
    { nullValue: null },
    { booleanValue: false },
    { bytesValue: 'AQI=' },
    { referenceValue: 'projects/teste/databases/(default)/documents/d/1' },
    { geoPointValue: { latitude: -30.03, longitude: -51.2 } },
    { arrayValue: { values: [] } },
    { mapValue: { fields: { stringValue: { mapValue: { fields: {} } } } } },
  ];
  const time = '2027-01-02T12:00:00.000001000Z';
  const doc = {
    path: '/d/1',
    fields: { a: { arrayValue: { values } } },
    createTime: time,
    updateTime: time,
  };
  // The older form has documents as objects and deleted paths as bare texts, so a line goes on
  // with "[{" or "[\"" after the checksum, where the present one has "[[". The second line deletes
  // document 2, which leaves only document 1.
  const lines = [[{ ...doc, path: '/d/2' }], ['/d/2', doc]].map((entries) => {
    const text = JSON.stringify(entries);
    return `${crc32(text).toString(16).padStart(8, '0')} ${text}\n`;
  });
  writeFileSync(file, lines.join(''));
  // The first load reads the old form and rewrites the file, the second reads the result; both
  // must give the same document.
  for (const form of ['as it was', 'rewritten'])
    expect(
      new FileJournal(file).load(() => []),
      form,
    ).toEqual([doc]);
  expect(readFileSync(file, 'utf8')).not.toContain('"path"');
});

test('while the disk takes nothing, everybody can read and nobody is told that it is saved', async () => {
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const later = join(folder, 'later');
  // Its folder does not exist yet, so writing fails until it is made below.
  const journal = new FileJournal(join(later, 'x.journal'));
  journal.load(() => []);
  let saved = false;
  const written = journal.append(['/d/1']).then(() => (saved = true));
  // Resolves although the entry cannot be saved; reading must not wait for the disk.
  await journal.readable();
  void journal.append(['/d/2']);
  await journal.readable();
  expect(saved).toBe(false);
  // From here on writing can succeed, and the append that was waiting completes without being
  // called again.
  mkdirSync(later);
  await written;
  await journal.close();
  expect(complaint).toHaveBeenCalledTimes(1);
  complaint.mockRestore();
});

test('of two servers that start on the folder of a killed one a single one runs', async () => {
  await (await startDocumentsServer(folder)).kill();
  // Three start at once beside the lock file that the killed server left. Those that lose reject,
  // hence the settled results.
  const started = await Promise.allSettled(
    [folder, tmpdir(), tmpdir()].map((TMPDIR) => startDocumentsServer(folder, 0, { TMPDIR })),
  );
  const running = started.flatMap((one) => (one.status === 'fulfilled' ? [one.value] : []));
  expect(running).toHaveLength(1);
  await running[0].kill();
  expect(await ids()).toBe('');
});

test('killing the server under load loses no acknowledged write', async () => {
  const acknowledged = new Set<number>();
  // Counts on through all rounds, so no document is written twice.
  let n = 0;
  for (let round = 0; round < 3; round++) {
    const server = await startDocumentsServer(folder);
    const { db } = connect(server.port, 'teste');
    // Writes still under way at the end of a round may be acknowledged later, so the goal starts
    // from the number reached.
    const until = acknowledged.size + 300;
    await new Promise<void>((resolve) => {
      const next = (): void => {
        const own = n++;
        void sdk.setDoc(sdk.doc(db, `d/${own}`), { n: own }).then(() => {
          acknowledged.add(own);
          if (acknowledged.size === until) resolve();
          if (acknowledged.size < until) next();
        });
      };
      // Fifty chains, each sending its next write when the last is acknowledged, keep the server
      // busy up to the kill.
      for (let i = 0; i < 50; i++) next();
    });
    await server.kill();
    void sdk.terminate(db);
    const kept = new Set((await ids()).split(' ').map(Number));
    // Checked in one direction only: a write may have been saved without its answer getting
    // through.
    expect([...acknowledged].filter((one) => !kept.has(one))).toEqual([]);
  }
});
