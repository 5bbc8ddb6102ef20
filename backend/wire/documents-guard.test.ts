/*
 * Tries the access rules from outside, on a started server: once through live reads of the client
 * library, once through commits posted directly. The setup gives one account a role at one shop
 * and stores the documents there that both tests ask for. The first test takes that role away and
 * does not give it back, so a test that needs it has to run earlier.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { type Client, connect, sdk } from '../documents/testing/client';
import { startTestServer, type TestServer } from '../testing/server';

const SHOP = '/estabelecimentos/e';
let back: TestServer;
let ana: Client;

/** Ana works at the shop. */
beforeAll(async () => {
  back = await startTestServer();
  const { identity } = back.server;
  const uid = await identity.accountByPhone(back.project, '+5551900000001');
  const token = identity.customToken(back.project, uid);
  const { body } = await back.identity('signInWithCustomToken', { token });
  await back.db.commit([
    { set: `/contas/${uid}`, value: { id: uid, usuario: 'ana' } },
    {
      set: '/permissoes/ana',
      value: { usuario: 'ana', estabelecimentos: { e: { profissional: true } } },
    },
    { set: SHOP, value: { id: 'e' } },
    { set: `${SHOP}/lancamentos/1`, value: { id: '1' } },
    { set: `${SHOP}/clientes/+5551900000002`, value: { usuario: '+5551900000002' } },
  ]);
  ana = connect(Number(new URL(back.url).port), back.project, String(body['idToken']));
});
afterAll(async () => {
  await sdk.terminate(ana.db);
  await back.stop();
});

test('a live read ends with the right to it', async () => {
  const now: Record<string, unknown> = {};
  sdk.onSnapshot(
    sdk.collection(ana.db, `${SHOP}/lancamentos`),
    ({ size }) => (now['entries'] = size),
    ({ code }) => (now['entries'] = code),
  );
  // Not there yet: whose it will be is open.
  sdk.onSnapshot(
    sdk.doc(ana.db, `${SHOP}/agendamentos/next`),
    (doc) => (now['next'] = doc.exists()),
    ({ code }) => (now['next'] = code),
  );
  // Both reads must have succeeded before the role goes; otherwise a refusal at the start would
  // pass for one that came later.
  await vi.waitFor(() => expect(now).toEqual({ entries: 1, next: false }));

  await back.db.commit([{ update: '/permissoes/ana', value: { estabelecimentos: {} } }]);
  // A listener's right is checked again when one of its documents changes, so the loss of the role
  // alone tells it nothing. These writes touch one document for each listener and bring out both
  // refusals.
  await back.db.commit([
    { set: `${SHOP}/lancamentos/2`, value: { id: '2' } },
    { set: `${SHOP}/agendamentos/next`, value: { id: 'next', usuario: 'bia' } },
  ]);
  await vi.waitFor(() =>
    expect(now).toEqual({ entries: 'permission-denied', next: 'permission-denied' }),
  );
});

test('nobody learns from a refused write whether somebody is a client', async () => {
  const root = `projects/${back.project}/databases/(default)/documents`;
  const commit = (write: object) => back.post(`/v1/${root}:commit`, { writes: [write] });
  // The first number has a file at the shop and the second has none, so `exists` holds for one and
  // fails for the other; both must end in the same 403.
  for (const phone of ['+5551900000002', '+5551900000003']) {
    const name = `${root}${SHOP}/clientes/${phone}`;
    const currentDocument = { exists: true };
    expect((await commit({ verify: name, currentDocument })).status).toBe(403);
    expect((await commit({ update: { name, fields: {} }, currentDocument })).status).toBe(403);
  }
});
