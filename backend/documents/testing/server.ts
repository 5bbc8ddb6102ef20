/**
 * Serves documents and nothing else: `server.ts <port> <folder>`, a process of its own that can be killed.
 * "/fechado/..." is closed, the rest open to everybody.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { DOCUMENTS_PATHS, createDocumentsWire } from '../../wire/documents';
import { HttpError, allowOrigin } from '../../wire/http';
import { openStores } from '../stores';

/**
 * Without a folder argument `openStores` keeps nothing on disk.
 */
const [, , port, folder] = process.argv;
const open = (path: string) => !path.startsWith('/fechado');
const stores = await openStores(folder);
const documents = createDocumentsWire({
  stores,
  access: { read: open, list: open, write: ({ path }) => open(path) },
  // The token itself becomes the user's id, so a test picks who it is by picking a token.
  session: (_, token) => (token ? { uid: token, phone: null } : null),
});

const server = createServer((request, answer) => {
  const url = new URL(request.url ?? '/', 'http://localhost');
  allowOrigin(request, answer);
  if (request.method === 'OPTIONS') return void answer.writeHead(204).end();
  if (!DOCUMENTS_PATHS.test(url.pathname)) return void answer.writeHead(404).end();
  // Only an `HttpError` becomes an answer; anything else is thrown again and ends as an unhandled
  // rejection.
  Promise.resolve(documents(request, answer, url)).catch((error: unknown) => {
    if (!(error instanceof HttpError)) throw error;
    answer.writeHead(error.status).end(error.message);
  });
});
// Zero lifts Node's limit on how long a request may take to arrive.
server.requestTimeout = 0;
// With port 0 the system picks the port, so the real one is known only here. `process.send` exists
// only in a forked process.
server.listen(Number(port), '127.0.0.1', () => {
  process.send?.({ port: (server.address() as AddressInfo).port });
});

process.on('message', () => process.send?.({ memory: process.memoryUsage().rss }));
// The channel closes when the parent ends, so no server outlives its test run.
process.on('disconnect', () => process.exit());
