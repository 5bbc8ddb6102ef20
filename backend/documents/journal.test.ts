import {
  appendFileSync,
  mkdtempSync,
  readFileSync,
  readdirSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openStores } from './stores';
import { connect, sdk } from './testing/client';
import { startDocumentsServer } from './testing/start';

let folder: string;
let file: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'journal-'));
  file = join(folder, 'teste.journal');
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

async function ids(): Promise<string> {
  const stores = await openStores(folder);
  const found = stores.get('teste').documents.list<{ n: number }>('/d');
  await stores.close();
  return found.map(({ n }) => n).join(' ');
}

async function write(...numbers: number[]): Promise<void> {
  const stores = await openStores(folder);
  const { documents } = stores.get('teste');
  for (const n of numbers) await documents.commit([{ set: `/d/${n}`, value: { n } }]);
  await stores.close();
}

test('a line that was cut short is dropped, and the store goes on from there', async () => {
  const warning = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  await write(1, 2, 3);
  const content = readFileSync(file);
  for (const end of [content.length - 1, content.length - 20]) {
    writeFileSync(file, content.subarray(0, end));
    expect(await ids()).toBe('1 2');
  }
  expect(warning).toHaveBeenCalledTimes(2);
  await write(4);
  expect(await ids()).toBe('1 2 4');
  expect(readdirSync(folder)).toEqual(['teste.journal']);
  warning.mockRestore();
});

test('damage in the middle loses only the damaged line, and the file as it was is kept', async () => {
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  await write(1, 2, 3);
  const damaged = readFileSync(file, 'utf8').replace('/d/2', '/d/X');
  writeFileSync(file, damaged);
  expect(await ids()).toBe('1 3');
  expect(complaint.mock.calls[0][0]).toContain('1 of 3 lines are damaged');
  const copy = readdirSync(folder).find((name) => name.includes('damaged'))!;
  expect(readFileSync(join(folder, copy), 'utf8')).toBe(damaged);
  complaint.mockRestore();
});

test('opening removes what is outdated; an interrupted rewrite does no harm', async () => {
  await write(1, 1, 2);
  const stores = await openStores(folder);
  await stores
    .get('teste')
    .documents.commit([{ set: '/d/1', value: { n: -Infinity } }, { delete: '/d/2' }]);
  await expect(openStores(folder)).rejects.toThrow('Another process');
  await stores.close();
  appendFileSync(`${file}.new`, 'half a line');
  expect(await ids()).toBe('-Infinity');
  expect(readFileSync(file, 'utf8').trim().split('\n')).toHaveLength(1);
});

test('killing the server under load loses no acknowledged write', async () => {
  const acknowledged = new Set<number>();
  let n = 0;
  for (let round = 0; round < 3; round++) {
    const server = await startDocumentsServer(folder);
    const { db } = connect(server.port, 'teste');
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
      for (let i = 0; i < 50; i++) next();
    });
    await server.kill();
    void sdk.terminate(db);
    const kept = new Set((await ids()).split(' ').map(Number));
    expect([...acknowledged].filter((one) => !kept.has(one))).toEqual([]);
  }
});
