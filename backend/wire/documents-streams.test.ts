/*
 * Plays a device that connects again and again to one store, and counts the documents each new
 * `ListenStream` sends it. The guard allows everything, and the channel only collects what it is
 * given. Each `listen` opens a stream, closes it and returns the tokens that later calls present,
 * so the steps depend on their order.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { openStores } from '../documents/stores';
import type { Guard } from './documents-guard';
import type { Json } from './documents-protocol';
import { ListenStream } from './documents-streams';
import type { Channel } from './channel';

afterEach(() => void vi.useRealTimers());

test('a device that comes back is sent its lists again only where they may have changed', async () => {
  // Only these timers are faked: the wait before the lasting token can be skipped, while promises
  // and microtasks run as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const store = (await openStores(null)).get('teste');
  const guard = {
    checkSession: () => null,
    liveCheck: () => () => undefined,
    checkRead: () => true,
  };
  const put = (id: string, value = {}) =>
    store.documents.commit([{ set: `/fila/${id}`, value: { dia: 1, ...value } }]);
  const drop = (id: string) => store.documents.commit([{ delete: `/fila/${id}` }]);

  /** Asks for a list on a new connection: what comes, and what to name the next time. */
  const listen = async (
    before?: { resumeToken: unknown; expectedCount: number },
    limit?: number,
  ) => {
    const sent: Json[] = [];
    const channel = {
      id: 'canal',
      // The messages must be run through here: documents are made as they are taken, and the timer
      // for the lasting token starts only when the confirmation is. Documents come as JSON text,
      // the rest as objects.
      send: (messages: Iterable<Json | string>) =>
        sent.push(...[...messages].map((one) => (typeof one === 'string' ? JSON.parse(one) : one))),
      close: vi.fn(),
    };
    const stream = new ListenStream(
      store,
      guard as unknown as Guard,
      channel as unknown as Channel,
    );
    const structuredQuery = {
      from: [{ collectionId: 'fila' }],
      where: {
        fieldFilter: { field: { fieldPath: 'dia' }, op: 'EQUAL', value: { integerValue: 1 } },
      },
      limit,
    };
    const query = { parent: store.root, structuredQuery };
    stream.message({ addTarget: { targetId: 2, query, ...before } });
    const change = (back: number) => sent.at(-back)?.['targetChange'] as Json | undefined;
    await vi.waitFor(() => expect(change(1)?.['targetChangeType']).toBe('NO_CHANGE'));
    // The message before the last is CURRENT. Its token carries a time but not the run, so it does
    // not prove that the documents were stored.
    const early = change(2)!['resumeToken'];
    // Has to come before `closed`, which clears the timer. The token it releases arrives as a
    // further message, the one `change(1)` reads below.
    vi.advanceTimersByTime(10_000);
    stream.closed();
    const documents = sent.filter((message) => message['documentChange']).length;
    const reset = JSON.stringify(sent).includes('RESET');
    return { documents, reset, early, token: change(1)!['resumeToken'] };
  };

  await put('a');
  await put('b');
  const first = await listen();
  expect(first).toMatchObject({ documents: 2, reset: false });
  const before = { resumeToken: first.token, expectedCount: 2 };
  expect(await listen(before)).toMatchObject({ documents: 0, reset: false });
  expect(await listen({ ...before, resumeToken: 'MjAyNw==' })).toMatchObject({ documents: 2 });
  // It may have failed to store what came last.
  expect(await listen({ ...before, resumeToken: first.early })).toMatchObject({ documents: 2 });
  // Nothing has changed, but with a limit the token is not relied on, and the whole list comes
  // again after a reset.
  expect(await listen(before, 2)).toMatchObject({ documents: 2, reset: true });

  // The number is the length of the list after the change, as the list is sent whole. When `a`
  // leaves, the count shows it: 1 instead of 2. When `c` replaces `a` the count stays 2, and the
  // newer time of `c` gives it away.
  const changes: [string, () => unknown, number][] = [
    ['changed', () => put('a', { hora: 9 }), 2],
    ['left the list', () => put('a', { dia: 2 }), 1],
    ['came back', () => put('a'), 2],
    ['one for another', () => Promise.all([drop('a'), put('c')]), 2],
    ['deleted', () => drop('c'), 1],
  ];
  let known = { resumeToken: first.token, expectedCount: 2 };
  for (const [name, change, documents] of changes) {
    await change();
    const now = await listen(known);
    expect(now, name).toMatchObject({ documents, reset: true });
    // The next change is measured from here; an older token would bring a reset for changes
    // already seen.
    known = { resumeToken: now.token, expectedCount: documents };
    expect(await listen(known), name).toMatchObject({ documents: 0, reset: false });
  }
});
