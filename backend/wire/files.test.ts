/*
 * Sends and fetches files with the storage client library, and by plain HTTP where an upload has
 * to be controlled step by step. The tests share one server and one signed-in user, who stays
 * until the next signIn. Several tests do not sign in themselves and need the user that an earlier
 * one left, so they fail when run alone or moved to the front.
 */
import { readdirSync, truncateSync } from 'node:fs';
import { request } from 'node:http';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { signInWithCustomToken } from 'firebase/auth';
import { getDownloadURL, ref, uploadBytes, uploadBytesResumable } from 'firebase/storage';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startTestServer, type TestServer } from '../testing/server';

let back: TestServer;
beforeAll(async () => void (back = await startTestServer()));
afterAll(() => back.stop());

/**
 * The same phone leads to the same account, so signing in with it again brings back the earlier
 * user together with the rights given to that account.
 */
async function signIn(phone: string) {
  const { identity } = back.server;
  const uid = await identity.accountByPhone(back.project, phone);
  await signInWithCustomToken(back.auth, identity.customToken(back.project, uid));
}

/**
 * The pattern repeats after 251 bytes and starts anew in each call, so bytes(500) equals the
 * beginning of bytes(2000) and pieces can be put together, while a piece moved by 1000 bytes
 * shows.
 */
const bytes = (length: number) => Uint8Array.from({ length }, (_, i) => (i * 31) % 251);
const read = async (address: string) => new Uint8Array(await (await fetch(address)).arrayBuffer());

test('small and large files keep their address over a restart', async () => {
  // This has to come before the first signIn, while nobody is signed in.
  await expect(uploadBytes(ref(back.storage, 'a'), bytes(3))).rejects.toMatchObject({
    code: 'storage/unauthenticated',
  });
  await signIn('+5551900000001');

  const small = await uploadBytes(ref(back.storage, '/usuarios/p/um ção.png'), bytes(5000), {
    contentType: 'image/png',
  });
  // Large enough for the client to send it in several pieces; the check of progress below needs a
  // report from between them.
  const task = uploadBytesResumable(ref(back.storage, 'large.pdf'), bytes(900_000));
  const progress: number[] = [];
  task.on('state_changed', ({ bytesTransferred }) => progress.push(bytesTransferred));
  const large = await task;
  expect(progress.filter((sent) => sent > 0 && sent < 900_000).length).toBeGreaterThan(0);

  const addresses = [await getDownloadURL(small.ref), await getDownloadURL(large.ref)];
  await back.restart();
  expect(await read(addresses[0])).toEqual(bytes(5000));
  expect(await read(addresses[1])).toEqual(bytes(900_000));
  expect((await fetch(addresses[0].replace(/token=.*/, 'token=other'))).status).toBe(403);

  await signIn('+5551900000002');
  await expect(uploadBytes(small.ref, bytes(1))).rejects.toMatchObject({
    code: 'storage/unauthorized',
  });
  // Its description holds the token.
  await expect(getDownloadURL(small.ref)).rejects.toMatchObject({ code: 'storage/unauthorized' });
  const headers = { Authorization: `Firebase ${await back.auth.currentUser!.getIdToken()}` };
  // Without the token in the address the request rests on the signed-in user, who is not the one
  // that sent the file.
  const address = addresses[0].replace(/&token=.*/, '');
  expect((await fetch(address, { headers })).status).toBe(403);
});

test.each([
  ['/estabelecimentos/e/logo.png', true],
  ['/estabelecimentos/e/agenda/a/1_ana.png', true],
  ['/estabelecimentos/e/restaurante/cardapio/itens/pizza/1.jpeg', true],
  ['/estabelecimentos/e/clientes/c/1_rosto.png', false],
  ['/estabelecimentos/e/agendamentos/a/1_comprovante.pdf', false],
  ['/estabelecimentos/e/restaurante/pedidos/realizados/p/1.jpeg', false],
  ['/usuarios/p/1_rosto.png', false],
])('the browser keeps %s: %s', async (name, kept) => {
  // The test before left another user signed in. User and content are the same for each row, so
  // the path decides.
  await signIn('+5551900000001');
  const { ref: stored } = await uploadBytes(ref(back.storage, name), bytes(3));
  const { headers } = await fetch(await getDownloadURL(stored));
  expect(headers.get('Cache-Control')).toContain(kept ? 'immutable' : 'no-store');
});

async function uploadHeaders(command: string, offset: number) {
  return {
    Authorization: `Firebase ${await back.auth.currentUser!.getIdToken()}`,
    'X-Goog-Upload-Protocol': 'resumable',
    'X-Goog-Upload-Command': command,
    'X-Goog-Upload-Offset': String(offset),
  };
}
const send = async (address: string, command: string, offset: number, body: BodyInit) =>
  fetch(address, { method: 'POST', headers: await uploadHeaders(command, offset), body });

test('an upload goes on where a restart cut it off', async () => {
  const begun = await send(`${back.url}/v0/b/x/o?name=cut.bin`, 'start', 0, '{}');
  const address = begun.headers.get('X-Goog-Upload-URL')!;
  await send(address, 'upload', 0, bytes(1000));
  await back.restart();
  // The client goes on from the number it is told here. Starting at 2000 would leave a hole and is
  // refused without ending the upload, so the last 24 bytes still fit at 1000 and make 1024.
  const state = await send(address, 'query', 0, '');
  expect(state.headers.get('X-Goog-Upload-Size-Received')).toBe('1000');
  expect((await send(address, 'upload, finalize', 2000, 'gap')).status).toBe(400);
  const end = await send(address, 'upload, finalize', 1000, bytes(24));
  expect(await end.json()).toMatchObject({ name: 'cut.bin', size: '1024' });
});

test('what an old connection still delivers does not get into the file', async () => {
  const begun = await send(`${back.url}/v0/b/x/o?name=late.bin`, 'start', 0, '{}');
  const address = begun.headers.get('X-Goog-Upload-URL')!;
  const connect = async (command: string, offset: number) =>
    request(address, { method: 'POST', headers: await uploadHeaders(command, offset) });
  // This connection stays open and unfinished. The server may cut it, and without a listener that
  // error would go uncaught.
  const old = (await connect('upload', 0)).on('error', () => undefined);
  old.write(bytes(1000));
  await wait(100);

  // Starting at 0 again, the second connection takes the place of the first. The zeros that the
  // first still sends would stand out in the pattern if they got in, and the pauses give the
  // server time to receive the pieces in this order.
  const next = await connect('upload, finalize', 0);
  const answered = new Promise((done) => next.on('response', (answer) => done(answer.resume())));
  next.write(bytes(500));
  await wait(100);
  old.write(new Uint8Array(5000));
  await wait(100);
  next.end(bytes(2000).subarray(500));
  await answered;
  expect(await read(await getDownloadURL(ref(back.storage, 'gs://x/late.bin')))).toEqual(
    bytes(2000),
  );
});

test('a file whose record is damaged can be sent again', async () => {
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const folder = join(back.dataFolder, 'files');
  const known = new Set(readdirSync(folder));
  const file = ref(back.storage, 'damaged.png');
  const { ref: stored } = await uploadBytes(file, bytes(10));
  const address = await getDownloadURL(stored);
  // The name on disk is not assumed: the record is the .json file that was not there before. Cut
  // to 20 bytes, it can no longer be read.
  const record = readdirSync(folder).find((name) => name.endsWith('.json') && !known.has(name))!;
  truncateSync(join(folder, record), 20);
  expect((await fetch(address)).status).toBe(404);
  await uploadBytes(file, bytes(11));
  expect(await read(await getDownloadURL(file))).toEqual(bytes(11));
  complaint.mockRestore();
});

test('names from outside stay inside the folder, and no page runs at the app’s address', async () => {
  const before = readdirSync(back.dataFolder);
  for (const name of ['../../../escaped.html', '/etc/escaped.svg', 'a\\..\\b.html']) {
    const type = name.endsWith('svg') ? 'image/svg+xml' : 'text/html';
    const content = new TextEncoder().encode('<script>alert(1)</script>');
    const stored = await uploadBytes(ref(back.storage, name), content, { contentType: type });
    const answer = await fetch(await getDownloadURL(stored.ref));
    expect(answer.status).toBe(200);
    // As a download whose type may not be guessed, the page or picture does not run its script in
    // the browser when the address is opened.
    expect(answer.headers.get('content-disposition')).toMatch(/^attachment/);
    expect(answer.headers.get('x-content-type-options')).toBe('nosniff');
  }
  expect(readdirSync(back.dataFolder)).toEqual(before);
});

test('nobody sends a file under the name of a picture that is still on its way', async () => {
  const shop = '/estabelecimentos/loja';
  const name = `${shop}/logo1_marca.png`;
  const uid = await back.server.identity.accountByPhone(back.project, '+5551900000003');
  const roles = { estabelecimentos: { loja: { administrador: true } } };
  // The rights lead from the account to the name dona and from there to the role for loja. The
  // shop's document names the picture's path before the file exists, and the refusal below depends
  // on that state.
  await back.db.commit([
    { set: shop, value: { logomarca: { id: 'logo1', doc: shop, caminho: name } } },
    { set: `/contas/${uid}`, value: { usuario: 'dona' } },
    { set: '/permissoes/dona', value: { usuario: 'dona', ...roles } },
  ]);
  await signIn('+5551900000002');
  await expect(uploadBytes(ref(back.storage, name), bytes(9))).rejects.toMatchObject({
    code: 'storage/unauthorized',
  });
  await signIn('+5551900000003');
  await uploadBytes(ref(back.storage, name), bytes(9));
});
