/*
 * Posts cards over HTTP to one server shared by the file, using an ID token got in exchange for a
 * custom token. The refused requests go first, so the empty list afterwards shows that none of
 * them left a record behind.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestServer, type TestServer } from '../testing/server';

let back: TestServer;
beforeAll(async () => void (back = await startTestServer()));
afterAll(() => back.stop());

test('keeps a card below its owner, with nothing that could pay elsewhere', async () => {
  const { db, identity, post, project, server } = back;
  const uid = await server.identity.accountByPhone(project, '+5551911110001');
  await db.commit([{ set: `/contas/${uid}`, value: { usuario: 'ana' } }]);
  const { body } = await identity('signInWithCustomToken', {
    token: server.identity.customToken(project, uid),
  });
  const card = {
    numero: '4111 1111 1111 1111',
    titular: 'ANA LIMA',
    validade: '12/99',
    bandeira: 'Visa',
    cvv: '123',
  };
  const save = (cartao: unknown, token = body['idToken']) =>
    post('/api/cadastro/cartao', { token, cartao });

  for (const wrong of [
    null,
    { ...card, numero: '4111 1111 1111 1112' },
    { ...card, numero: { toString: 1 } },
    { ...card, titular: '' },
    { ...card, titular: 'ANA 4111 1111 1111 1111' },
    { ...card, validade: '12/20' },
    { ...card, validade: '12/99/4111111111111111' },
  ]) {
    expect((await save(wrong)).status).toBe(400);
  }
  expect((await save(card, 'forged')).status).toBe(401);
  expect(db.list('/usuarios/ana/cartoes')).toEqual([]);

  const saved = {
    id: expect.any(String),
    numero: '**** **** **** 1111',
    titular: 'ANA LIMA',
    validade: '12/99',
    bandeira: 'Visa',
  };
  // The number sent as `bandeira` must not come back: the answer still says Visa, worked out from
  // `numero`.
  const { body: first } = await save({ ...card, bandeira: card.numero });
  expect(first).toEqual(saved);
  // An equal card is found in the store, so its id is used again and the list keeps one entry.
  expect((await save(card)).body, 'the answer was lost').toEqual(first);
  expect(db.list('/usuarios/ana/cartoes')).toEqual([first]);
});
