/*
 * Starts one server with a tiny built app in its data folder and asks it over real HTTP. The tests
 * share that server and folder: some add files or an establishment as they go, and nothing is
 * removed in between.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { request, type IncomingMessage } from 'node:http';
import { join } from 'node:path';
import { brotliDecompressSync } from 'node:zlib';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DEFAULT_PROJECT } from '../server';
import { startTestServer, type TestServer } from '../testing/server';

/**
 * The comment at the end is what the server replaces for a tenant; for other hosts it stays, so
 * the page comes back unchanged.
 */
const PAGE = '<title>Tarvo</title><!-- estabelecimento -->';
/**
 * 21 letters 200 times are 4200 bytes, above the 1000 from which the server compresses.
 */
const SCRIPT = 'console.log("tarvo");'.repeat(200);
let back: TestServer;

beforeAll(async () => {
  back = await startTestServer();
  const folder = join(back.dataFolder, 'app');
  mkdirSync(folder);
  writeFileSync(join(folder, 'index.html'), PAGE);
  writeFileSync(join(folder, 'main-ABCD1234.js'), SCRIPT);
  // One level above the served folder, just where a path with two dots would lead.
  writeFileSync(join(back.dataFolder, 'secret.txt'), 'secret');
});
afterAll(() => back.stop());

/** Sends the path as it stands; `fetch` would tidy it up. */
async function get(path: string, headers: Record<string, string> = {}) {
  // The path option replaces that of the URL, which gives only host and port here.
  const answer = await new Promise<IncomingMessage>((done, failed) =>
    request(new URL(back.url), { path, headers }, done).on('error', failed).end(),
  );
  const { statusCode: status, headers: received } = answer;
  return { status, headers: received, body: Buffer.concat(await answer.toArray()) };
}

test('app routes get the page, files their cache times, missing files a 404', async () => {
  const page = await get('/e/x/agenda', { Accept: 'text/html' });
  expect([page.status, page.body.toString()]).toEqual([200, PAGE]);
  expect(page.headers['cache-control']).toBe('no-cache');

  // With both encodings on offer brotli is taken, though gzip stands first.
  const script = await get('/main-ABCD1234.js', { 'Accept-Encoding': 'gzip, br' });
  expect(brotliDecompressSync(script.body).toString()).toBe(SCRIPT);
  expect(script.headers['cache-control']).toContain('immutable');
  expect((await get('/chunk-00000000.js')).status).toBe(404);
});

// The hash may hold a hyphen itself, as in B-mY3Yui. The last three names have no hyphen followed
// by eight such characters before .js or .css.
test.each([
  ['chunk-B-mY3Yui.js', true],
  ['main-EA4JMYWK.js', true],
  ['styles-XYRFGEYF.css', true],
  ['situacao-pagamento-pendente.svg', false],
  ['firebase-messaging-sw.js', false],
  ['aplicativos.js', false],
])('%s is asked for only once: %s', async (name, once) => {
  // Empty content will do: the cache time goes by the name alone.
  writeFileSync(join(back.dataFolder, 'app', name), '');
  expect((await get(`/${name}`)).headers['cache-control']!.includes('immutable')).toBe(once);
});

test('nothing outside the app’s folder is served', async () => {
  // The encoded dots and slash show only after decoding; %00 and %zz can name no file at all.
  for (const path of ['/../secret.txt', '/%2e%2e/secret.txt', '/..%2fsecret.txt', '/%00', '/%zz']) {
    const { status, body } = await get(path);
    expect([400, 404], path).toContain(status);
    expect(body.toString()).not.toContain('secret');
  }
});

test('a tenant’s host gets its establishment written into the page', async () => {
  // A closing tag and a quote, which would both break a script if written as they are.
  const id = 'e</script><b>"';
  const value = { id, nome: 'Navalha', admin: { nome: 'navalha' } };
  const db = back.server.stores.get(DEFAULT_PROJECT).documents;
  await db.commit([{ set: '/estabelecimentos/e', value }]);
  const page = (host: string) => get('/', { Host: host }).then(({ body }) => body.toString());

  // Capitals and a port in the host still find the lower-case name.
  const [, written] =
    /<script>window\.ESTABELECIMENTO=(.*?)<\/script>$/.exec(await page('Navalha.localhost:1')) ??
    [];
  expect(JSON.parse(written)).toBe(id);
  expect(await page('outra.localhost')).toBe(PAGE);
  expect(await page('localhost')).toBe(PAGE);
});
