/*
 * Commits visits and finance entries to a test server and checks how its triggers adjust shares,
 * clients, days and proofs. No trigger is called here: a commit sets them off, and the tests then
 * read back what they wrote. One server serves all tests, so the set-up before each one writes the
 * visits v and w and the entries paid, rest and last anew. Tests edit a visit through change and
 * compare state, or read the entries themselves.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../../testing/server';
import type { Data, Write } from '../../types';

let back: TestServer;
const E = '/estabelecimentos/e';
const [FIRST, SECOND] = [new Date('2026-03-02T15:00:00Z'), new Date('2026-03-05T15:00:00Z')];

beforeAll(async () => {
  back = await startTestServer();
});
afterAll(() => back.stop());

/**
 * The amount is the sum of the shares unless value, spread last, overrides it to make the two
 * disagree.
 */
const entry = (id: string, valores: Data, value: Data = {}): Write => ({
  set: `${E}/lancamentos/${id}`,
  value: {
    id,
    tipo: 'Entrada',
    cliente: 'rui',
    valor: Object.values(valores).reduce<number>((sum, one) => sum + (one as number), 0),
    valores,
    agendamentos: Object.keys(valores),
    descricao: 'Parcela.\n\nHorário: 02/03/2026 10:00\nHorário: 02/03/2026 11:00',
    situacaoPagamento: 'Pendente',
    ...value,
  },
});
const PIX = { situacaoPagamento: 'Pix', dataSituacaoPagamento: FIRST };

/** Two visits of 100,00: of the first one 60,00 were paid, of the second one nothing. */
beforeEach(() => {
  const visit = (id: string, inicio: string, payment: Data): Write => ({
    set: `${E}/agendamentos/${id}`,
    value: {
      id,
      usuario: 'rui',
      data: '2026-03-02',
      inicio,
      situacao: 'Realizado',
      valor: 100,
      ...payment,
    },
  });
  // Entries are cleared first, also those that triggers added. Visits are not: one with another id
  // than v or w would still show in state for later tests.
  return back.db.commit([
    { set: E, value: { id: 'e', fusoHorario: 'America/Sao_Paulo' } },
    ...back.db.ids(`${E}/lancamentos`).map((id) => ({ delete: `${E}/lancamentos/${id}` })),
    visit('v', '10:00', PIX),
    visit('w', '11:00', { situacaoPagamento: 'Pago' }),
    entry('paid', { v: 60 }, PIX),
    entry('rest', { v: 40, w: 40 }),
    entry('last', { w: 60 }),
  ]);
});

const change = (id: string, value: Data | null) =>
  back.db.commit([
    value ? { update: `${E}/agendamentos/${id}`, value } : { delete: `${E}/agendamentos/${id}` },
  ]);
/** What the entries say of both visits, and how these stand. */
const state = () => ({
  ...Object.fromEntries(
    back.db.list(`${E}/lancamentos`).map(({ id, valores }) => [id as string, valores]),
  ),
  ...Object.fromEntries(
    back.db.list(`${E}/agendamentos`).map((one) => [one['id'] as string, one['situacaoPagamento']]),
  ),
});
/**
 * Pago on w does not mean that money came: entries share out its 100, whereas Pendente would have
 * it owed as a whole.
 */
const BOTH = { v: 'Pix', w: 'Pago' };
const BEGUN = { ...BOTH, paid: { v: 60 }, rest: { v: 40, w: 40 }, last: { w: 60 } };

// The 60 paid of v never move, only what is open. At 90, v has 90 - 60 = 30 left; at 50 nothing,
// so rest drops it. At 150, the open 40 and 60 of w grow in proportion to 60 and 90. An entry left
// without shares, as last when w is cancelled, is deleted.
test.each<[string, 'v' | 'w', Data | null, Data]>([
  ['a lower price', 'v', { valor: 90 }, { ...BEGUN, rest: { v: 30, w: 40 } }],
  ['one below what was paid', 'v', { valor: 50 }, { ...BEGUN, rest: { w: 40 } }],
  [
    'a higher one, shared like the instalments',
    'w',
    { valor: 150 },
    { ...BEGUN, rest: { v: 40, w: 60 }, last: { w: 90 } },
  ],
  ['cancelled', 'v', { situacao: 'Cancelado' }, { ...BEGUN, rest: { w: 40 } }],
  [
    'cancelled, and nothing came',
    'w',
    { situacao: 'Cancelado' },
    { v: 'Pix', w: 'Pendente', paid: { v: 60 }, rest: { v: 40 } },
  ],
  ['in a package', 'w', { pacote: 'k' }, { ...BOTH, paid: { v: 60 }, rest: { v: 40 } }],
  ['deleted', 'w', null, { v: 'Pix', paid: { v: 60 }, rest: { v: 40 } }],
])('what is left to pay follows the visit: %s', async (_, id, value, expected) => {
  const before = back.db.get(`${E}/agendamentos/${id}`)!;
  await change(id, value);
  expect(state()).toEqual(expected);
  if (!value) return;
  // Puts the old values back, undefined where the visit had none, as with pacote; the shares taken
  // out must then return.
  await change(id, Object.fromEntries(Object.keys(value).map((field) => [field, before[field]])));
  // Payment states are strings, whose entries are keyed by index, so they match no visit id and
  // add nothing to the sums.
  const owed = Object.values(state()).flatMap((shares) => Object.entries(shares as Data));
  const sum = (visit: string) =>
    owed.reduce((all, [one, cents]) => all + (one === visit ? (cents as number) : 0), 0);
  expect([sum('v'), sum('w'), state()]).toMatchObject([100, 100, BOTH]);
});

test('the price that a visit gets later joins what is left to pay of it', async () => {
  await change('w', { valor: 0 });
  // All three name w with 0, but paid is settled and last is eva's, so rest takes the whole 30.
  await back.db.commit([
    entry('paid', { v: 60, w: 0 }, PIX),
    entry('rest', { v: 40, w: 0 }),
    entry('last', { v: 0, w: 0 }, { cliente: 'eva' }),
  ]);
  await change('w', { valor: 30 });
  expect(state()).toEqual({
    ...BOTH,
    paid: { v: 60, w: 0 },
    rest: { v: 40, w: 30 },
    last: { v: 0, w: 0 },
  });
});

test.each<[string, Data, Data]>([
  ['cancelled', { situacao: 'Cancelado' }, { v: 'Pix', w: 'Pendente', rest: { v: 40 } }],
  ['cheaper', { valor: 30 }, { ...BOTH, rest: { v: 40, w: 0 } }],
])('what was let off of a visit does not count as paid: %s', async (_, value, expected) => {
  // Nothing of w's 100 is owed now, yet nothing came either. Cancelled, it must turn Pendente
  // instead of passing as paid; at 30, its share stays 0.
  await back.db.commit([{ delete: `${E}/lancamentos/last` }, entry('rest', { v: 40, w: 0 })]);
  await change('w', value);
  expect(state()).toEqual({ ...expected, paid: { v: 60 } });
});

test('what is left to pay of a deleted sale stays when a visit beside it changes', async () => {
  const links = { agendamentos: ['v'], lancamentos: ['deleted'] };
  // No record has the id deleted; its place in lancamentos is what tells layAside to keep the
  // share.
  await back.db.commit([entry('rest', { v: 40, deleted: 50 }, links)]);
  await change('v', { valor: 90 });
  await change('v', { situacao: 'Cancelado' });
  expect(state()).toMatchObject({ rest: { deleted: 50 } });
  await change('v', { situacao: 'Realizado' });
  const owed = back.db.list(`${E}/lancamentos`, ['situacaoPagamento', '==', 'Pendente']);
  // v returns with 90 - 60 = 30 in an entry of its own, beside 50 in rest and 60 in last. This
  // sort compares as text, which fits amounts of equal length.
  expect(owed.map(({ valor }) => valor).sort()).toEqual([30, 50, 60]);
});

test('a visit is settled once what was left to pay of it is corrected to nothing', async () => {
  const { db } = back;
  const settled = () => db.list(`${E}/agendamentos`, ['quitado', '==', true]).map(({ id }) => id);
  expect(settled()).toEqual([]);
  await db.commit([entry('rest', { v: 0, w: 40 })]);
  expect(settled()).toEqual(['v']);
  // Older corrections left the shares as they were.
  await db.commit([entry('rest', { w: 40 }, { valor: 0 }), entry('last', { w: 0 })]);
  // rest still names 40 for w but is itself worth 0, and that amount decides.
  expect(settled()).toEqual(['v', 'w']);
});

test('instalments of a few cents are never below nothing', async () => {
  // Each share is a cent, but the entries are worth 1 and 0 cents: taking v's cent out of last
  // would give -1, so the amount must stop at 0.
  await back.db.commit([
    entry('rest', { v: 0.01, w: 0.01 }, { valor: 0.01 }),
    entry('last', { v: 0.01, w: 0.01 }, { valor: 0 }),
  ]);
  await change('v', null);
  const amounts = back.db.list(`${E}/lancamentos`).map(({ valor }) => valor as number);
  expect(Math.min(...amounts)).toBe(0);
});

test('instalments of a rest are each worth what they pay of its visits', async () => {
  const instalment = { agendamentos: [], lancamentos: ['rest'] };
  // The 6 cents of rest are owed through instalments of 3, 1, 1 and 1. Without v, w's 3 cents
  // remain, and each rounded amount must still equal its share. last is deleted so that only
  // instalments are pending.
  await back.db.commit([
    { delete: `${E}/lancamentos/last` },
    entry('rest', { v: 0.03, w: 0.03 }, { ...PIX, valorPago: 0, valorPendente: 0.06 }),
    ...[0.03, 0.01, 0.01, 0.01].map((rest, i) => entry(`${i}`, { rest }, instalment)),
  ]);
  await change('v', null);
  const left = back.db.list(`${E}/lancamentos`, ['situacaoPagamento', '==', 'Pendente']);
  const shares = left.map(({ valores }) => (valores as { w?: number }).w);
  expect(left.map(({ valor }) => valor)).toEqual(shares);
  expect(shares.reduce<number>((sum, share) => sum + (share ?? 0) * 100, 0)).toBeCloseTo(3);
});

test('instalments name the visits that they pay', async () => {
  await change('v', { situacao: 'Cancelado' });
  const described = () =>
    back.db
      .list(`${E}/lancamentos`, ['situacaoPagamento', '==', 'Pendente'])
      .map(({ descricao }) => descricao);
  const eleven = 'Parcela.\n\nHorário: 02/03/2026 11:00';
  expect(described()).toContain(eleven);
  await change('v', { situacao: 'Realizado' });
  // The share of v comes back in an entry that names 10:00 alone, while rest goes on naming 11:00.
  expect(described()).toEqual(
    expect.arrayContaining([eleven, 'Parcela.\n\nHorário: 02/03/2026 10:00']),
  );
});

test('the entries that pay nothing of anybody else go to the new client, and to the new day', async () => {
  const get = (id: string) => back.db.get(`${E}/lancamentos/${id}`);
  await change('v', { usuario: 'eva', dataSituacaoPagamento: SECOND });
  // paid pays v alone and goes to eva; rest also pays w, still rui's, and stays. The day of paid
  // does not move while rest pays v too.
  expect([get('paid'), get('rest')]).toMatchObject([
    { cliente: 'eva', ...PIX },
    { cliente: 'rui' },
  ]);
  await change('w', { usuario: 'eva' });
  expect([get('rest'), get('last')]).toMatchObject([{ cliente: 'eva' }, { cliente: 'eva' }]);

  await back.db.commit([{ delete: `${E}/lancamentos/rest` }]);
  // v already has SECOND, so it goes to FIRST and back for a real change of day, which paid
  // follows now that rest is gone.
  await change('v', { dataSituacaoPagamento: FIRST });
  await change('v', { dataSituacaoPagamento: SECOND });
  expect(get('paid')).toMatchObject({ dataSituacaoPagamento: SECOND });
  // Without a file nobody could be asked for what is open.
  await change('w', { usuario: null });
  expect(get('last')).toMatchObject({ cliente: 'eva' });
});

test("a proof stays with the client who has sent it when his visit is somebody else's", async () => {
  const { db } = back;
  const path = `${E}/agendamentos/p`;
  const proof = (validacao: Data | null) => ({
    pgto: { formaPagamento: 'pix', comprovante: { arquivo: { id: 'foto' }, validacao } },
  });
  const visit = { id: 'p', usuario: 'rui', data: '2026-03-02', inicio: '12:00', valor: 100 };
  const of = (client: string) => db.list(`${E}/lancamentos`, ['cliente', '==', client]);

  await db.commit([{ set: path, value: { ...visit, ...proof(null) } }]);
  // A proof not yet accepted is dropped from the visit without a new entry: rui keeps the three of
  // the set-up.
  await change('p', { usuario: 'ana' });
  expect(db.get(path)).not.toHaveProperty('pgto');
  expect(of('rui')).toHaveLength(3);

  const accepted = proof({ data: FIRST, usuario: 'boss' });
  await db.commit([{ set: path, value: { ...visit, situacao: 'Realizado', ...PIX, ...accepted } }]);
  // Changed twice to show that the accepted proof stays in rui's entry of 100 and does not travel
  // on to ana or eva.
  await change('p', { usuario: 'ana' });
  await change('p', { usuario: 'eva' });
  expect(db.get(path)).toMatchObject({ ...PIX, quitado: true, pgto: { formaPagamento: 'pix' } });
  expect(db.get(path)!['pgto']).not.toHaveProperty('comprovante');
  expect(of('rui')).toContainEqual(
    expect.objectContaining({ ...PIX, ...accepted, valor: 100, valores: { p: 100 } }),
  );
  expect([...of('ana'), ...of('eva')]).toEqual([]);
});
