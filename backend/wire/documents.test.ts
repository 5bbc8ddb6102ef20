/*
 * Runs the client library of the document database against a real server, and sends hand-written
 * HTTP where a test needs control over the request itself. Two clients of one project share the
 * server and a temporary folder, so what bia writes reaches ana through the server and not from a
 * local cache. The tests share one store and mostly keep apart by using different collections. The
 * last test replaces the server, so requests read the port from the variable when they are made.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { type Client, connect, sdk } from '../documents/testing/client';
import { type RunningServer, startDocumentsServer } from '../documents/testing/start';

const folder = mkdtempSync(join(tmpdir(), 'wire-'));
let server: RunningServer;
let ana: Client;
let bia: Client;

beforeAll(async () => {
  server = await startDocumentsServer(folder);
  ana = connect(server.port, 'teste');
  bia = connect(server.port, 'teste');
});
afterAll(async () => {
  await Promise.all([ana, bia].map(({ db }) => sdk.terminate(db)));
  await server.kill();
  rmSync(folder, { recursive: true, force: true });
});

/** What a live query showed last, as text. */
function watch(query: Parameters<typeof sdk.onSnapshot>[0]): { now: string; stop: () => void } {
  // The callbacks go on writing into this object after watch has returned, so read now through it
  // and do not destructure it. An empty text means that nothing came yet or nothing matches; a
  // refusal leaves its error code there.
  const state = { now: '', stop: () => undefined as void };
  state.stop = sdk.onSnapshot(
    query as ReturnType<typeof sdk.query>,
    (snapshot) => (state.now = snapshot.docs.map((doc) => doc.id).join(' ')),
    (error) => (state.now = error.code),
  );
  return state;
}

test('two devices see the same live query; a refused one disturbs nobody', async () => {
  const agenda = sdk.collection(ana.db, 'agenda');
  // The hours are 9 to 12 for a to d, so this one shows a and b. The next has no condition on dia
  // and takes the end of the same order, c and d.
  const first = sdk.query(agenda, sdk.where('dia', '==', 1), sdk.orderBy('hora'), sdk.limit(2));
  const last = sdk.query(agenda, sdk.orderBy('hora'), sdk.limitToLast(2));
  const [two, end] = [watch(first), watch(last)];
  const refused = watch(sdk.collection(ana.db, 'fechado'));
  const set = (id: string, hora: number) =>
    sdk.setDoc(sdk.doc(bia.db, `agenda/${id}`), { dia: 1, hora, em: sdk.serverTimestamp() });
  await Promise.all([set('a', 9), set('b', 10), set('c', 11), set('d', 12)]);
  await vi.waitFor(() => expect([two.now, end.now]).toEqual(['a b', 'c d']));
  expect(refused.now).toBe('permission-denied');

  // a leaves the first query because dia is no longer 1, but it still counts in the second, where
  // a, b and c remain without d. The last two of these are b and c, so both queries arrive at the
  // same pair from different sides.
  await sdk.updateDoc(sdk.doc(bia.db, 'agenda/a'), { dia: 2 });
  await sdk.deleteDoc(sdk.doc(bia.db, 'agenda/d'));
  await vi.waitFor(() => expect([two.now, end.now]).toEqual(['b c', 'b c']));
  for (const { stop } of [two, end]) stop();
});

test('writes go through together or fail with their reason', async () => {
  const { db } = ana;
  const doc = (id: string) => sdk.doc(db, `caixa/${id}`);
  // In setDoc a key with a dot is one field name, while in updateDoc it would be a path to b
  // within a. The list with null and the fraction check that values come back as they were.
  await sdk.setDoc(doc('1'), { saldo: 0, 'a.b': { c: [1, null] }, dobro: 1.5 });
  const batch = sdk.writeBatch(db);
  // This change could be carried out alone. If the batch did not fail as a whole, saldo would
  // start from 50 and the total below would be 89 instead of 39.
  batch.update(doc('1'), { saldo: 50 });
  batch.update(doc('falta'), { saldo: 1 });
  await expect(batch.commit()).rejects.toMatchObject({ code: 'not-found' });
  await expect(sdk.setDoc(sdk.doc(db, 'fechado/1'), {})).rejects.toMatchObject({
    code: 'permission-denied',
  });
  // Whatever was sent behind the refused ones counts once.
  await Promise.all(
    Array.from({ length: 20 }, (_, i) =>
      i === 3
        ? sdk.updateDoc(doc('falta'), { n: 1 }).catch(() => undefined)
        : sdk.updateDoc(doc('1'), { saldo: sdk.increment(1) }),
    ),
  );
  // Two devices take the balance and put it back: nothing may get lost.
  const add = ({ db }: Client) =>
    sdk.runTransaction(db, async (transaction) => {
      // If both devices read 19 here, the second to commit has to be refused and run again, so
      // that it reads 29 and writes 39. Writing its first result would lose one of the two tens.
      const stored = await transaction.get(sdk.doc(db, 'caixa/1'));
      transaction.update(stored.ref, { saldo: (stored.data()!['saldo'] as number) + 10 });
    });
  await Promise.all([add(ana), add(bia)]);
  expect((await sdk.getDocFromServer(sdk.doc(bia.db, 'caixa/1'))).data()).toEqual({
    saldo: 39,
    'a.b': { c: [1, null] },
    dobro: 1.5,
  });
  const caixa = sdk.query(sdk.collection(db, 'caixa'), sdk.where('saldo', '>', 1));
  const totals = { quantos: sdk.count(), soma: sdk.sum('saldo'), media: sdk.average('saldo') };
  const counted = await sdk.getAggregateFromServer(caixa, totals);
  expect(counted.data()).toEqual({ quantos: 1, soma: 39, media: 39 });
});

test('a client that greets twice gets one answer, and each write its own', async () => {
  const url = `http://127.0.0.1:${server.port}/google.firestore.v1.Firestore/Write/channel?database=projects%2Fteste%2F`;
  const greeting = { database: 'projects/teste/databases/(default)' };
  const name = `${greeting.database}/documents/caixa/2`;
  const body = new URLSearchParams({ count: '3', ofs: '0' });
  for (const [i, message] of [greeting, greeting, { writes: [{ delete: name }] }].entries())
    body.set(`req${i}___data__`, JSON.stringify(message));
  const opened = await fetch(url, { method: 'POST', body });
  const answers = `${url}&CI=1&AID=0&SID=${opened.headers.get('X-HTTP-Session-Id')}`;
  // AID stays 0, which confirms nothing, so a later read gets the earlier messages again.
  const read = async () => (await fetch(answers)).text();
  await vi.waitFor(async () => expect(await read()).toContain('"writeResults":[{}]'));
  // One token belongs to the greeting and one to the write; a third would mean that the repeated
  // greeting was answered too.
  expect((await read()).match(/"streamToken"/g)).toHaveLength(2);
});

test('a client that gets whole answers only is not answered before there is something to say', async () => {
  const url = `http://127.0.0.1:${server.port}/google.firestore.v1.Firestore/Write/channel?database=projects%2Fteste%2F`;
  // With count=0 the channel opens without a greeting, so the stream has nothing to answer and the
  // fetch below must hang until its own time limit. An empty answer at once would fail the test.
  const opened = await fetch(url, { method: 'POST', body: new URLSearchParams({ count: '0' }) });
  const answers = `${url}&CI=1&AID=0&SID=${opened.headers.get('X-HTTP-Session-Id')}`;
  await expect(fetch(answers, { signal: AbortSignal.timeout(500) })).rejects.toThrow('timeout');
});

test('a transaction whose reads are out of date does nothing and is tried again', async () => {
  const doc = ({ db }: Client, id: string) => sdk.doc(db, `estoque/${id}`);
  await sdk.setDoc(doc(ana, 'a'), { n: 1 });
  const seen: unknown[] = [];
  await sdk.runTransaction(ana.db, async (transaction) => {
    // Both reads count for the commit, also one that finds nothing: in the second try b is missing
    // when read and exists at the commit, and that alone must turn the try away.
    const [a, b] = [await transaction.get(doc(ana, 'a')), await transaction.get(doc(ana, 'b'))];
    seen.push([a.data()?.['n'], b.data()?.['n']]);
    // Another device is quicker: it changes the one at first, then makes the other, then takes it away.
    if (seen.length === 1) await sdk.updateDoc(doc(bia, 'a'), { n: 5 });
    if (seen.length === 2) await sdk.setDoc(doc(bia, 'b'), { n: 7 });
    if (seen.length === 3) await sdk.deleteDoc(doc(bia, 'b'));
    // The name carries the number of the try, so a leftover of a refused one would show in the
    // final list. The client makes five tries by default, and this needs four.
    transaction.set(doc(ana, `feito-${seen.length}`), {});
    transaction.update(a.ref, { n: sdk.increment(10) });
    transaction.set(b.ref, { n: 0 });
  });
  expect(seen).toEqual([
    [1, undefined],
    [5, undefined],
    [5, 7],
    [5, undefined],
  ]);
  const { docs } = await sdk.getDocsFromServer(sdk.collection(bia.db, 'estoque'));
  expect(docs.map((one) => [one.id, one.data()['n']])).toEqual([
    ['a', 15],
    ['b', 0],
    ['feito-4', undefined],
  ]);
});

test('what the service refuses is refused here too, and disturbs nobody', async () => {
  const { db } = ana;
  const doc = sdk.doc(db, 'limites/1');
  await sdk.setDoc(doc, { n: 1 });
  const all = watch(sdk.collection(bia.db, 'limites'));
  await vi.waitFor(() => expect(all.now).toBe('1'));
  let deep: object = {};
  for (let i = 0; i < 25; i++) deep = { deep };
  // The document exists when the batch begins, and the update fails because of the deletion before
  // it in the same batch. That gives invalid-argument, where a document missing from the start
  // gives not-found.
  const afterDeletion = sdk.writeBatch(db).delete(doc).update(doc, { n: 2 });
  // These are functions so that each write starts after the one before it was refused. The long
  // text is tried twice, because a plain write goes over the stream and a transaction commits by a
  // separate call.
  for (const refused of [
    () => sdk.setDoc(doc, { deep }),
    () => sdk.setDoc(doc, { texto: 'x'.repeat(2 ** 20) }),
    () => sdk.runTransaction(db, async (one) => one.set(doc, { texto: 'x'.repeat(2 ** 20) })),
    () => afterDeletion.commit(),
  ])
    await expect(refused()).rejects.toMatchObject({ code: 'invalid-argument' });
  await sdk.setDoc(sdk.doc(db, 'limites/2'), { texto: 'x'.repeat(2 ** 20 - 200) });
  await vi.waitFor(() => expect(all.now).toBe('1 2'));
  expect((await sdk.getDocFromServer(doc)).data()).toEqual({ n: 1 });
  all.stop();
});

test('malformed and foreign requests get a 4xx, and the server lives', async () => {
  const base = `http://127.0.0.1:${server.port}`;
  const stream = `${base}/google.firestore.v1.Firestore/Listen/channel`;
  const calls = `${base}/v1/projects/teste/databases/(default)/documents`;
  const database = 'database=projects%2Fteste%2Fdatabases%2F(default)';
  const names = (name: string) => JSON.stringify({ documents: [name] });
  // nested(2) gives {"a":{"a":1}}. With 5000 levels the text is still small, so it is the depth
  // that has to be refused.
  const nested = (levels: number) => '{"a":'.repeat(levels) + '1' + '}'.repeat(levels);
  // Expected status, address and body. One operator is an object whose toString is a number, so
  // turning it into text would throw. The last address holds an escape that cannot be decoded.
  const requests: [number, string, string | undefined][] = [
    [400, `${stream}?SID=unknown`, undefined],
    [400, `${stream}?VER=8`, 'count=0'],
    [400, `${stream}?${database}`, 'count=1&ofs=0&req0___data__=nonsense'],
    [400, `${calls}:runQuery`, '{"structuredQuery":{"from":[{"collectionId":"a"}],"where":{}}}'],
    [
      400,
      `${calls}:runQuery`,
      '{"structuredQuery":{"from":[{"collectionId":"a"}],"where":{"unaryFilter":{"field":{"fieldPath":"a"},"op":{"toString":1}}}}}',
    ],
    [400, `${calls}:batchGet`, names('projects/outro/databases/(default)/documents/a/b')],
    [403, `${calls}:batchGet`, names('projects/teste/databases/(default)/documents/__contas__/b')],
    [400, `${calls}:commit`, '{"writes":[{"update":{"name":"x"}}]}'],
    [400, `${calls}:commit`, nested(5000)],
    [400, `${stream}?${database}`, `count=1&ofs=0&req0___data__=${nested(5000)}x`],
    [413, `${calls}:commit`, ' '.repeat(12 * 2 ** 20)],
    [501, `${calls}:listen`, '{}'],
    [400, `${base}/v1/projects/%E0%A4%A/databases/x/documents:commit`, '{}'],
  ];
  for (const [status, url, body] of requests) {
    const answer = await fetch(url, { method: body === undefined ? 'GET' : 'POST', body });
    expect([answer.status, url]).toEqual([status, url]);
  }
  expect((await sdk.getDocsFromServer(sdk.collection(ana.db, 'vazia'))).size).toBe(0);
});

test('what would keep everybody waiting, or fill the memory, is refused at once', async () => {
  const base = `http://127.0.0.1:${server.port}`;
  const root = 'projects/teste/databases/(default)/documents';
  const stream = `${base}/google.firestore.v1.Firestore/Listen/channel?database=projects%2Fteste%2F`;
  const name = `${root}/muito/1`;
  const times = <T>(count: number, one: (i: number) => T) =>
    Array.from({ length: count }, (_, i) => one(i));
  // Going through 50,000 fields for each of the 500 changes below would take 25 million steps for
  // a single request.
  const many = Object.fromEntries(times(50_000, (i) => [`f${i}`, { nullValue: null }]));
  // The -1 that is appended below is not among 0 to 49,999, so the first search for it has to go
  // through the whole list.
  const list = { arrayValue: { values: times(50_000, (i) => ({ integerValue: i })) } };
  const one = { arrayValue: { values: [{ integerValue: -1 }] } };
  const commit = (...writes: object[]) => [`${base}/v1/${root}:commit`, JSON.stringify({ writes })];
  const refused = {
    'a form of very many fields': [stream, `count=1000&ofs=0${'&a'.repeat(5000)}`],
    'very many writes': commit(...times(2001, () => ({ delete: name }))),
    'very many orders': [
      `${base}/v1/${root}:runQuery`,
      JSON.stringify({
        structuredQuery: {
          from: [{ collectionId: 'agenda' }],
          orderBy: times(101, () => ({ field: { fieldPath: 'dia' } })),
        },
      }),
    ],
    'a name without end': commit({
      update: { name },
      updateMask: { fieldPaths: ['x'.repeat(1_000_000)] },
    }),
    'many changes of a document with many fields': commit({
      update: { name, fields: many },
      updateTransforms: times(500, () => ({ fieldPath: 'n', increment: { integerValue: 1 } })),
    }),
    'nothing but brackets': [stream, `count=1&ofs=0&req0___data__=${'['.repeat(20 * 2 ** 20)}`],
    'very many parts': [`${base}/v1/${root}:commit`, `{"writes":[${'{},'.repeat(200_000)}{}]}`],
    'many changes of a long list': commit({
      update: { name, fields: { list } },
      updateTransforms: times(500, () => ({
        fieldPath: 'list',
        appendMissingElements: one.arrayValue,
      })),
    }),
  };
  for (const [what, [url, body]] of Object.entries(refused)) {
    const { status } = await fetch(url, { method: 'POST', body });
    expect([what, status]).toEqual([what, 400]);
  }

  // The same one a thousand times is one.
  await sdk.setDoc(sdk.doc(ana.db, 'muito/1'), { texto: 'x' });
  const documents = times(1000, () => name);
  const answer = await fetch(`${base}/v1/${root}:batchGet`, {
    method: 'POST',
    body: JSON.stringify({ documents }),
  });
  expect(await answer.json()).toHaveLength(1);
});

test('what a visitor asks for is made when he fetches it, and he cannot ask for everything', async () => {
  const database = 'projects/teste/databases/(default)';
  const name = `${database}/documents/muito/2`;
  await sdk.setDoc(sdk.doc(ana.db, 'muito/2'), { texto: 'x'.repeat(1000) });
  const url = `http://127.0.0.1:${server.port}/google.firestore.v1.Firestore/Listen/channel?database=${encodeURIComponent(database)}`;
  const opened = await fetch(url, { method: 'POST', body: 'count=0' });
  const channel = `${url}&SID=${opened.headers.get('X-HTTP-Session-Id')}`;
  const body = new URLSearchParams({ count: '400', ofs: '0' });
  for (let i = 0; i < 400; i++)
    body.set(
      `req${i}___data__`,
      JSON.stringify({
        database,
        addTarget: { targetId: i + 1, documents: { documents: [name] } },
      }),
    );
  // Whether somebody fetches, the last message, and how much is kept for him.
  const answer = await fetch(channel, { method: 'POST', body });
  // The 7 is the length of the text after the line break. The last 0 means that nothing is kept
  // yet, although 400 targets were asked for and nobody has fetched.
  expect(await answer.text()).toBe('7\n[0,0,0]');

  const count = { documentChange: 0, REMOVE: 0 };
  // Each round confirms the last message number it has seen, so the next brings what follows. A
  // target ends up in one of the two counts, which makes 400 the end.
  for (let known = 0; count.documentChange + count.REMOVE < 400;) {
    const text = await (await fetch(`${channel}&CI=1&AID=${known}`)).text();
    const messages = JSON.parse(text.slice(text.indexOf('\n'))) as [number, unknown][];
    known = messages.at(-1)![0];
    for (const what of ['documentChange', 'REMOVE'] as const)
      count[what] += text.split(`"${what}"`).length - 1;
  }
  expect(count).toEqual({ documentChange: 300, REMOVE: 100 });
});

// The client waits 5 to 15 seconds before it tries a lost stream again.
test('devices catch up by themselves after the server was killed and came back', async () => {
  const notes = watch(sdk.collection(ana.db, 'notas'));
  await sdk.setDoc(sdk.doc(bia.db, 'notas/1'), {});
  await vi.waitFor(() => expect(notes.now).toBe('1'));
  await server.kill();
  // This promise settles when a server has confirmed the write, so waiting for it before the
  // restart would block for good.
  const meanwhile = sdk.setDoc(sdk.doc(bia.db, 'notas/2'), {});
  // The same folder brings notas/1 back, and the same port is where the clients go on trying.
  // Storing the result in server lets afterAll stop the new one.
  server = await startDocumentsServer(folder, server.port);
  await meanwhile;
  await vi.waitFor(() => expect(notes.now).toBe('1 2'), { timeout: 40_000 });
}, 90_000);
