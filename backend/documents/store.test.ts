/*
 * Drives a store through its public calls and checks what can be read afterwards: queries, atomic
 * commits, transforms, derived documents and watched queries. Each test opens a store by
 * `newStore`, with its triggers if it needs some, fills it with plain records and compares the
 * results as plain data or as ids joined by spaces. Most writes go through `documents.commit`;
 * transforms and very large writes go straight to `store.write`, which takes values in their
 * stored form. Order within a test matters, because later expectations build on the commits before
 * them.
 */
import { expect, test, vi } from 'vitest';
import { worked } from '../testing/worked';
import type { Data, Trigger } from '../types';
import { reserved } from './path';
import { GeoPoint, Reference } from './plain';
import { type Filter, NAME, type Order, type Query, completeOrder } from './query';
import type { Store } from './store';
import { openStores } from './stores';
import type { Value } from './value';

/**
 * Triggers have to be given here, because the store turns them into derivations in its
 * constructor.
 */
async function newStore(...triggers: Trigger[]): Promise<Store> {
  return (await openStores(null, triggers)).get('teste');
}

const id = (path: string) => path.slice(path.lastIndexOf('/') + 1);
/**
 * Integers are carried as text: `int(10)` is `{ integerValue: '10' }`.
 */
const int = (value: number): Value => ({ integerValue: String(value) });
const text = (stringValue: string): Value => ({ stringValue });
const list = (...values: Value[]): Value => ({ arrayValue: { values } });

/**
 * The filter goes into the order too. A case that brings its own `order` replaces this one
 * completely, and so has to complete it itself.
 */
function query(collection: string, filter?: Filter, ...order: Order[]): Query {
  return { collection, filter, order: completeOrder(order, filter) };
}

test('conditions and orders', async () => {
  const store = await newStore();
  // One value of each kind, and some at the edges. `ultimo` and `emoji` tell two ways of comparing
  // texts apart: JavaScript compares the emoji's first half, D83D, and would put it before FFEE,
  // while the order expected here goes by whole characters, FFEE before 1F600.
  const values: Record<string, unknown> = {
    nulo: null,
    falso: false,
    nan: NaN,
    menos: -1.5,
    um: 1,
    dez: 10,
    data: new Date(0),
    a: 'a',
    emoji: '😀',
    ultimo: '\uffee',
    bytes: new Uint8Array([1]),
    ligacao: new Reference('/v/um'),
    ponto: new GeoPoint(1, 2),
    lista: [1, 'a', null, NaN],
    mapa: { x: 1 },
  };
  // `sem` lacks the field `v`, so an order by `v` must leave it out; only a condition on `outro`
  // brings it up.
  await store.documents.commit([
    ...Object.entries(values).map(([name, v]) => ({ set: `/v/${name}`, value: { v } })),
    { set: '/v/sem', value: { outro: 1 } },
  ]);
  const v = ['v'];
  // Each case has a name, the parts of the query that differ, and the ids expected in their order.
  // In the page from the end, the descending order after "a" goes on with data, dez, um, menos;
  // the offset skips data and the limit keeps dez and um.
  const cases: [string, Partial<Query>, string][] = [
    ['EQUAL 1.0', { filter: { field: v, operator: 'EQUAL', value: { doubleValue: 1 } } }, 'um'],
    ['< 10', { filter: { field: v, operator: 'LESS_THAN', value: int(10) } }, 'menos um'],
    [
      '>= "a"',
      { filter: { field: v, operator: 'GREATER_THAN_OR_EQUAL', value: text('a') } },
      'a ultimo emoji',
    ],
    ['in', { filter: { field: v, operator: 'IN', value: list(int(1), text('a')) } }, 'a um'],
    [
      'not-in',
      {
        filter: {
          all: [
            { field: v, operator: 'NOT_IN', value: list(int(1), int(10)) },
            { field: v, operator: 'LESS_THAN', value: int(99) },
          ],
        },
      },
      'menos',
    ],
    [
      '!= leaves out null and missing',
      {
        filter: {
          all: [
            { field: v, operator: 'NOT_EQUAL', value: int(1) },
            {
              any: [
                { field: v, operator: 'IS_NULL' },
                { field: v, operator: 'LESS_THAN', value: int(20) },
              ],
            },
          ],
        },
      },
      'menos dez',
    ],
    ['contains', { filter: { field: v, operator: 'ARRAY_CONTAINS', value: int(1) } }, 'lista'],
    [
      'contains any',
      { filter: { field: v, operator: 'ARRAY_CONTAINS_ANY', value: list(int(7), text('a')) } },
      'lista',
    ],
    ...(['IN', 'ARRAY_CONTAINS_ANY'] as const).map((operator): [string, Partial<Query>, string] => [
      `${operator} finds neither null nor NaN`,
      { filter: { field: v, operator, value: list({ nullValue: null }, { doubleValue: 'NaN' }) } },
      '',
    ]),
    ['null', { filter: { field: v, operator: 'IS_NULL' } }, 'nulo'],
    ['NaN', { filter: { field: v, operator: 'IS_NAN' } }, 'nan'],
    ['within a map', { filter: { field: ['v', 'x'], operator: 'EQUAL', value: int(1) } }, 'mapa'],
    [
      'or',
      {
        filter: {
          any: [
            { field: v, operator: 'EQUAL', value: int(10) },
            { field: ['outro'], operator: 'EQUAL', value: int(1) },
          ],
        },
      },
      'dez sem',
    ],
    [
      'every kind in its order',
      { order: completeOrder([{ field: v, descending: false }], undefined) },
      'nulo falso nan menos um dez data a ultimo emoji bytes ligacao ponto lista mapa',
    ],
    [
      'page from the end',
      {
        order: completeOrder([{ field: v, descending: true }], undefined),
        start: { values: [text('a')], before: false },
        offset: 1,
        limit: 2,
      },
      'dez um',
    ],
    [
      'between two names',
      {
        start: { values: [{ referenceValue: `${store.root}/v/dez` }], before: true },
        end: { values: [{ referenceValue: `${store.root}/v/lista` }], before: true },
      },
      'dez emoji falso ligacao',
    ],
  ];
  // Among many the store looks by the values of the fields.
  for (const others of [0, 1000]) {
    // The first pass adds nothing, the second a thousand documents. They have no `v`, their
    // `outro` is 2 rather than 1, and their names sort after `lista`, so each case must give the
    // same result both times.
    await store.documents.commit(
      Array.from({ length: others }, (_, i) => ({ set: `/v/x${i}`, value: { outro: 2 } })),
    );
    for (const [name, part, expected] of cases) {
      const found = store.find({ ...query('/v', part.filter), ...part });
      expect(found.map((doc) => id(doc.path)).join(' '), `${name}, ${others}`).toBe(expected);
    }
  }
});

test('what changes among many documents is found where it stands now', async () => {
  const { documents } = await newStore();
  // Days run from 2030-01-10 to 2030-01-29 and agendas from a0 to a6, beside the common b. The
  // searches below therefore find nothing until a document is moved.
  const record = (n: number) => ({ dia: `2030-01-${10 + (n % 20)}`, agendas: [`a${n % 7}`, 'b'] });
  await documents.commit(
    Array.from({ length: 1000 }, (_, n) => ({ set: `/v/${n}`, value: record(n) })),
  );
  // The range excludes its lower end, the last day that a record can have. The third search names
  // two entries that a moved document has both of, and must still give it once.
  const found = () => [
    documents.entries('/v', ['dia', '==', '2030-02-01']).map(([id]) => id),
    documents.entries('/v', ['dia', '>', '2030-01-29'], ['dia', '<', '2031']).map(([id]) => id),
    documents.entries('/v', ['agendas', 'array-contains-any', ['c', 'd']]).map(([id]) => id),
  ];
  // Searching before the changes matters: the store keeps the indexes of a collection once it has
  // been searched, and `put` must then hand them the old and the new document at each change.
  expect(found()).toEqual([[], [], []]);
  const moved = { dia: '2030-02-01', agendas: ['c', 'd'] };
  await documents.commit([
    { update: '/v/7', value: moved },
    { set: '/v/new', value: moved },
  ]);
  expect(found()).toEqual(Array(3).fill(['7', 'new']));
  // The last write fails while results are still being gathered, before anything is put in place.
  // So 8 must not turn up in the searches, nor 7 vanish from them.
  const refused = documents.commit([
    { update: '/v/8', value: moved },
    { delete: '/v/7' },
    { update: '/v/missing', value: moved },
  ]);
  await expect(refused).rejects.toThrow();
  await documents.commit([{ delete: '/v/new' }]);
  expect(found()).toEqual(Array(3).fill(['7']));
  // All thousand records had b, but the update replaced the whole list of 7, and `new` is gone:
  // 999 remain.
  expect(documents.list('/v', ['agendas', 'array-contains', 'b'])).toHaveLength(999);
});

test('plain records come back as they were', async () => {
  const { documents } = await newStore();
  // Values that are easily lost on the way: milliseconds, a negative zero, which `toEqual` tells
  // from zero, a null within a map within a list, and the lowest and highest byte.
  const record = {
    data: new Date(1_700_000_000_123),
    lista: [1, 2.5, -0, { a: null }],
    ponto: new GeoPoint(-23.5, -46.6),
    ligacao: new Reference('/a/b'),
    bytes: new Uint8Array([0, 255]),
  };
  await documents.commit([{ set: '/r/1', value: record }]);
  expect(documents.get('/r/1')).toEqual(record);
});

test('a commit happens as a whole or not at all', async () => {
  const { documents } = await newStore();
  await documents.commit([{ set: '/c/1', value: { n: 1, m: 1 } }]);
  const failing = documents.commit([
    { update: '/c/1', value: { n: 2 } },
    { update: '/c/falta', value: { n: 2 } },
  ]);
  await expect(failing).rejects.toThrow('No document to update');
  expect(documents.list('/c')).toEqual([{ n: 1, m: 1 }]);
  // Deleting a document that does not exist is no error: it is null before and after, so it does
  // not count as a change.
  await documents.commit([{ update: '/c/1', value: { n: undefined } }, { delete: '/c/2' }]);
  expect(documents.list('/c')).toEqual([{ m: 1 }]);
});

test('transforms', async () => {
  const store = await newStore();
  await store.documents.commit([{ set: '/t/1', value: { n: 1, lista: [1, 2], maior: 5 } }]);
  // The empty mask keeps the fields that no transform touches. Transforms of one field build on
  // each other: [1, 2] united with 2.0 and 3 gives [1, 2, 3], since 2.0 equals 2, and removing 1
  // leaves [2, 3]. A missing number counts as zero, so `novo.n` becomes 3, and the maximum of 5
  // and 4 stays 5.
  store.write([
    {
      path: '/t/1',
      kind: 'set',
      mask: [],
      transforms: [
        { field: ['n'], kind: 'increment', value: { doubleValue: 0.5 } },
        { field: ['novo', 'n'], kind: 'increment', value: int(3) },
        { field: ['lista'], kind: 'union', value: list({ doubleValue: 2 }, int(3)) },
        { field: ['lista'], kind: 'remove', value: list(int(1)) },
        { field: ['maior'], kind: 'maximum', value: int(4) },
      ],
    },
  ]);
  expect(store.documents.get('/t/1')).toEqual({ n: 1.5, novo: { n: 3 }, lista: [2, 3], maior: 5 });
});

test('derived documents are worked out once, within the same commit', async () => {
  const calls: unknown[] = [];
  const store = await newStore(
    {
      collections: ['/lojas/{loja}/vendas', '/lojas/{loja}/perdas'],
      // Changes in both collections with the same `loja` arrive in one call. The writes are
      // already in place by then, so the count includes them: 2 for a, whose third document is a
      // loss, and 1 for b.
      derive({ loja }, changes, db) {
        calls.push([loja, changes.map(({ path }) => id(path)).join(' ')]);
        return [{ set: `/total/${loja}`, value: { n: db.count(`/lojas/${loja}/vendas`) } }];
      },
    },
    { collections: ['/{...}'], derive: (keys, changes) => void calls.push([keys, changes.length]) },
  );
  const { documents } = store;
  await documents.commit(
    ['a/vendas/1', 'a/vendas/2', 'a/perdas/3', 'b/vendas/4'].map((path) => ({
      set: `/lojas/${path}`,
      value: {},
    })),
  );
  // The totals are two more changes, for whoever follows them.
  expect(calls).toEqual([
    ['a', '1 2 3'],
    ['b', '4'],
    [{}, 4],
    [{}, 2],
  ]);
  expect(documents.list('/total')).toEqual([{ n: 2 }, { n: 1 }]);
  const { updateTime } = store.get('/total/a')!;
  // The sale changes, so the total is derived again, but the count is still 2. Identical fields
  // keep the old document, and with it its time.
  await documents.commit([{ set: '/lojas/a/vendas/1', value: { valor: 1 } }]);
  expect(store.get('/total/a')!.updateTime, 'an unchanged derived document').toBe(updateTime);
});

test('a commit that cannot be finished leaves nothing behind', async () => {
  // Each refused commit logs its cause once. The spy keeps that out of the test's output and lets
  // it be counted.
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const store = await newStore(
    { collections: ['/d'], derive: () => [{ set: '/total/1', value: { n: Math.random() } }] },
    {
      collections: ['/d'],
      // Runs after the first trigger, which has written a new random total by then. The refusal
      // must therefore take back derived documents too, not just the caller's.
      derive(_, changes) {
        if (changes.some(({ after }) => after?.['ruim'])) throw new Error('A fault in a handler');
      },
    },
    { collections: ['/eco'], derive: () => [{ set: '/eco/1', value: { n: Math.random() } }] },
  );
  const { documents } = store;
  const set = (path: string, value: Data) => ({ set: path, value });
  // Separate commits give each document its own creation time, by which `undo` restores the order
  // after putting back a deleted one.
  for (const name of ['1', '2', '3']) await documents.commit([set(`/d/${name}`, { name })]);
  const state = () => ['/d', '/total', '/eco'].map((path) => documents.list(path));
  const before = state();
  const heard = vi.fn();
  store.watchQuery(query('/d'), heard);
  await expect(
    documents.commit([{ delete: '/d/1' }, set('/d/2', { ruim: true }), set('/d/4', {})]),
  ).rejects.toMatchObject({ status: 'INVALID_ARGUMENT' });
  // This trigger answers its own change with a new random number in each round, so the rounds
  // never come to rest and the store gives up at its limit.
  await expect(documents.commit([set('/eco/1', {})])).rejects.toThrow('cannot be worked out');
  // The ids are compared as well, because 1 was deleted and put back: without the sorting in
  // `undo` it would stand behind 2 and 3.
  expect([state(), documents.ids('/d')]).toEqual([before, ['1', '2', '3']]);
  expect(heard).not.toHaveBeenCalled();
  expect(complaint).toHaveBeenCalledTimes(2);
  complaint.mockRestore();
});

test('a write of very many parts takes no longer than it must', async () => {
  const store = await newStore();
  const numbers = Array.from({ length: 20_000 }, (_, n) => n);
  const fields = Object.fromEntries(numbers.map((n) => [`c${n}`, int(n)]));
  const mask = numbers.map((n) => [`c${n}`]);
  const field = ['lista'];
  const start = worked();
  // Without an `allow` function the store sets no limit to the effort, so a write of this size is
  // not refused.
  store.write([{ path: '/t/1', kind: 'set', fields, mask }]);
  // The second list overlaps the first by half: 0 to 19,999 and 10,000 to 29,999 unite to 30,000
  // different numbers.
  for (const from of [0, 10_000]) {
    const value = list(...numbers.map((n) => int(from + n)));
    const transforms = [{ field, kind: 'union' as const, value }];
    store.write([{ path: '/t/2', kind: 'set', mask: [], transforms }]);
  }
  // It took a minute when each part copied or searched all others.
  expect(worked() - start).toBeLessThan(5000);
  expect(Object.keys(store.documents.get('/t/1')!)).toHaveLength(20_000);
  expect(store.documents.get('/t/2')!['lista']).toHaveLength(30_000);
});

test('a watched query hears exactly what changes its result, limits included', async () => {
  const store = await newStore();
  let seed = 7;
  // A generator with a fixed seed, so that a failure can be repeated. The first call makes the
  // seed 7 × 48271 = 337897, and `random(12)` gives 1. The products stay small enough to be exact.
  const random = (below: number) => (seed = (seed * 48271) % 2147483647) % below;
  const order: Order = { field: ['n'], descending: true };
  const filter: Filter = { field: ['aberto'], operator: 'EQUAL', value: { booleanValue: true } };
  // The first query has neither limit nor offset and is followed by comparing changes alone; the
  // other three go through `LimitedResult`, where a change to one document can move another in or
  // out.
  const queries = [
    query('/w', filter),
    { ...query('/w', filter, order), limit: 3 },
    { ...query('/w', undefined, order), limit: 5 },
    { ...query('/w', undefined, order), offset: 2, limit: 2 },
  ];
  const seen = queries.map((one) => {
    // Rebuilds the result from what the listener hears. The listener uses `paths` before it is
    // assigned, which works only as long as `watchQuery` does not call it at once.
    const paths = new Map(
      store
        .watchQuery(one, ({ changed, removed }) => {
          // What is removed must have been there, and what is changed must be another object than
          // the one held, so needless news fails the test too.
          for (const { path } of removed) expect(paths.delete(path)).toBe(true);
          for (const doc of changed) {
            expect(paths.get(doc.path)).not.toBe(doc);
            paths.set(doc.path, doc);
          }
        })
        .docs.map((doc) => [doc.path, doc]),
    );
    return paths;
  });
  for (let i = 0; i < 1500; i++) {
    // Just twelve paths, so that documents are often replaced, deleted and made again, and both
    // writes of a commit sometimes meet in one.
    const path = () => `/w/${random(12)}`;
    await store.documents.commit([
      { set: path(), value: { n: random(20), aberto: random(3) > 0 } },
      random(2) ? { delete: path() } : { set: path(), value: { n: random(20), aberto: true } },
    ]);
    // Listeners must have been told by the time the commit resolves. Both sides are sorted by
    // path, because the news does not say where in the result a document stands.
    for (const [q, paths] of seen.entries())
      expect([...paths.values()].sort((a, b) => (a.path < b.path ? -1 : 1))).toEqual(
        store.find(queries[q]).sort((a, b) => (a.path < b.path ? -1 : 1)),
      );
  }
});

test('groups of collections leave out what is reserved', async () => {
  const store = await newStore();
  // All three collections end in `itens`, and the store picks candidates by that id alone; the
  // parent and the reserved path are left for the matcher to sort out.
  await store.documents.commit([
    { set: '/a/1/itens/x', value: {} },
    { set: '/itens/y', value: {} },
    { set: `${reserved('contas')}/1/itens/z`, value: {} },
  ]);
  const group = (parent: string) =>
    store
      .find({
        collection: `${parent}/itens`,
        group: { parent, id: 'itens' },
        order: [{ field: NAME, descending: false }],
      })
      .map((doc) => doc.path);
  expect(group('')).toEqual(['/a/1/itens/x', '/itens/y']);
  expect(group('/a/1')).toEqual(['/a/1/itens/x']);
});
