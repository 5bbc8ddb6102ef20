/*
 * Drives phone sign-in, custom tokens and token checks through one test server that is started
 * once for all tests. They share `back` and one phone number, so accounts made by an earlier test
 * may still be there. Tests that move the clock fake `Date` and set it back at their end. After a
 * restart the identity has to be read from `back.server` again, because one taken earlier belongs
 * to the server before it.
 */
import { signInWithCustomToken, signOut } from 'firebase/auth';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { CODE, startTestServer, type TestServer } from '../testing/server';

const PHONE = '+5551988887777';
let back: TestServer;
beforeAll(async () => void (back = await startTestServer()));
afterAll(() => back.stop());

async function askForCode(): Promise<unknown> {
  const { body } = await back.identity('sendVerificationCode', { phoneNumber: PHONE });
  return body['sessionInfo'];
}

/**
 * Merges other claims into the payload but keeps head and signature as they were, so the signature
 * no longer fits what it stands under.
 */
const part = (token: string, claims: object) => {
  const [head, payload, signature] = token.split('.');
  const changed = { ...JSON.parse(Buffer.from(payload, 'base64url').toString()), ...claims };
  return [head, Buffer.from(JSON.stringify(changed)).toString('base64url'), signature].join('.');
};

test('a phone signs in with its code only, and always as the same identity', async () => {
  const sessionInfo = await askForCode();
  const wrong = await back.identity('signInWithPhoneNumber', { sessionInfo, code: '000000' });
  expect([wrong.status, wrong.body]).toMatchObject([400, { error: { message: 'INVALID_CODE' } }]);

  // The same `sessionInfo` still works after one wrong code, but not after a right one, as the
  // next call shows.
  const first = await back.identity('signInWithPhoneNumber', { sessionInfo, code: CODE });
  expect(first.status).toBe(200);
  const used = await back.identity('signInWithPhoneNumber', { sessionInfo, code: CODE });
  expect(used.body).toMatchObject({ error: { message: 'SESSION_EXPIRED' } });

  const again = { sessionInfo: await askForCode(), code: CODE };
  const second = await back.identity('signInWithPhoneNumber', again);
  expect(second.body['localId']).toBe(first.body['localId']);
});

test('the code cannot be guessed by asking for ever new ones', async () => {
  const guess = async (code: string) => {
    const sessionInfo = await askForCode();
    const { body } = await back.identity('signInWithPhoneNumber', { sessionInfo, code });
    return (body['error'] as { message: string } | undefined)?.message;
  };
  let guesses = 0;
  // Each guess opens a new sign-in, so the limit of wrong codes per sign-in is never reached and
  // another one has to end the loop. The bound makes the test fail at the 200th wrong guess
  // instead of running on.
  while ((await guess('111111')) === 'INVALID_CODE') expect(++guesses).toBeLessThan(200);
  expect(await guess(CODE)).toBe('TOO_MANY_ATTEMPTS_TRY_LATER');
  // A little over an hour ahead (3,700 seconds) the right code works again. Faking `Date` alone
  // lets the timers that requests may need run on.
  vi.useFakeTimers({ now: Date.now() + 3_700_000, toFake: ['Date'] });
  expect(await guess(CODE)).toBeUndefined();
  vi.useRealTimers();
  await back.restart();
});

test('a custom token signs the client in, over a restart, until the account is deleted', async () => {
  const { identity } = back.server;
  const uid = await identity.accountByPhone(back.project, PHONE);
  const { user } = await signInWithCustomToken(back.auth, identity.customToken(back.project, uid));
  expect(user.uid).toBe(uid);
  expect(user.providerData).toMatchObject([{ providerId: 'phone', phoneNumber: PHONE }]);

  const token = await user.getIdToken();
  await back.restart();
  expect(back.server.identity.session(token)).toMatchObject({ uid, phone: PHONE });
  await user.reload();
  // `true` forces a refresh, so this also shows that the refresh token outlives the restart.
  const fresh = await user.getIdToken(true);
  expect(back.server.identity.session(fresh)?.uid).toBe(uid);

  await back.server.identity.deleteAccount(back.project, uid);
  // By its time this token would still hold; it fails because its session went with the account.
  expect(back.server.identity.session(fresh)).toBeNull();
  await expect(user.getIdToken(true)).rejects.toMatchObject({ code: 'auth/user-token-expired' });
  await signOut(back.auth);
});

test('forged and expired tokens are nobody', async () => {
  const { identity } = back.server;
  const uid = await identity.accountByPhone(back.project, PHONE);
  const custom = identity.customToken(back.project, uid);
  const { body } = await back.identity('signInWithCustomToken', { token: custom });
  const token = String(body['idToken']);
  const hour = 3_600_000;

  expect(identity.session(token)?.uid).toBe(uid);
  // A changed user already contradicts the stored session, whereas a changed `exp` leaves user and
  // session matching and is caught by the signature alone.
  const forged = [
    part(token, { sub: 'other', user_id: 'other' }),
    part(token, { exp: Math.floor(Date.now() / 1000) + 99_999 }),
    part(token, { sid: 'none' }),
    part(token, { aud: '../other' }),
    token.replace(/[^.]+$/, ''),
    'nonsense',
    'a.b.ç',
  ];
  for (const one of forged) expect(identity.session(one), one).toBeNull();
  const stolen = await back.identity('signInWithCustomToken', {
    token: part(custom, { sub: 'x' }),
  });
  expect(stolen.body).toMatchObject({ error: { message: 'INVALID_CUSTOM_TOKEN' } });

  // Five seconds before the hour is over the token holds, and ten seconds later it does not. The
  // margin absorbs rounding to whole seconds and the time the test itself takes.
  vi.useFakeTimers({ now: Date.now() + hour - 5000, toFake: ['Date'] });
  expect(identity.session(token)?.uid).toBe(uid);
  vi.setSystemTime(Date.now() + 10_000);
  expect(identity.session(token)).toBeNull();
  vi.useRealTimers();
});
