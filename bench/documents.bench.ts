/** The document database from real clients, beside what this machine takes for a flush and an empty request. */
import { once } from 'node:events';
import { closeSync, fdatasyncSync, mkdtempSync, openSync, rmSync, writeSync } from 'node:fs';
import { Agent, createServer, request } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Client, connect, sdk } from '../backend/documents/testing/client';
import { startDocumentsServer } from '../backend/documents/testing/start';
import { report } from './report';
import { median } from './timing';

const PROJECT = 'bench';
const DOCUMENTS = 20_000;
const LISTENERS = 300;
const WRITES = 3_000;

const folder = mkdtempSync(join(tmpdir(), 'documents-bench-'));
const server = await startDocumentsServer(folder);

/**
 * Runs one call after another, never two at once, and returns the milliseconds of each in the
 * order they ran.
 */
async function measure(times: number, run: () => unknown): Promise<number[]> {
  const taken: number[] = [];
  for (let i = 0; i < times; i++) {
    const start = performance.now();
    await run();
    taken.push(performance.now() - start);
  }
  return taken;
}

/**
 * What the disk and HTTP cost without a database, to read the other results against.
 */
async function floor(): Promise<void> {
  const file = openSync(join(folder, 'floor'), 'w');
  const flushes = await measure(200, () => {
    writeSync(file, 'x'.repeat(300));
    fdatasyncSync(file);
  });
  closeSync(file);
  report('floor: one line flushed to disk', median(flushes), 'ms');

  const empty = createServer((_, answer) => answer.end()).listen(0, '127.0.0.1');
  await once(empty, 'listening');
  const { port } = empty.address() as AddressInfo;
  // Keeps the connection open between requests, so that the median is of a round trip and not of
  // connecting.
  const agent = new Agent({ keepAlive: true });
  const trips = await measure(500, async () => {
    const [answer] = await once(request({ port, host: '127.0.0.1', agent }).end(), 'response');
    // The body has to be consumed even when it is empty: otherwise "end" does not come and the
    // connection is not free for the next request.
    await once(answer.resume(), 'end');
  });
  report('floor: one empty HTTP round trip', median(trips), 'ms');
  agent.destroy();
  empty.close();
}

async function writes({ db }: Client): Promise<void> {
  const write = (i: number) =>
    sdk.setDoc(sdk.doc(db, `escritas/${i}`), { n: i, nome: 'Corte', data: sdk.serverTimestamp() });
  // 500 writes that are not timed, so that connecting and the first, slower calls stay out of the
  // rate.
  await Promise.all(Array.from({ length: 500 }, (_, i) => write(i)));
  const start = performance.now();
  await Promise.all(Array.from({ length: WRITES }, (_, i) => write(i)));
  const perSecond = (WRITES / (performance.now() - start)) * 1000;
  report('acknowledged writes from one client, each second', perSecond, '', { atLeast: 1000 });
  // Each write waits for the one before and goes to the same document, so nothing can be grouped
  // with it.
  report('one write alone, until acknowledged', median(await measure(200, () => write(1))), 'ms');
}

async function fill({ db }: Client): Promise<void> {
  for (let from = 0; from < DOCUMENTS; from += 500) {
    const batch = sdk.writeBatch(db);
    for (let i = from; i < from + 500; i++) {
      // Documents 0 to 299 get the agenda of their own number, on which `listeners` relies. With
      // 20,000 documents, an agenda has 66 or 67 of them.
      const agenda = i % LISTENERS;
      const value = { agenda, cliente: `Cliente ${i}`, valor: i / 4, data: new Date(i * 1e9) };
      batch.set(sdk.doc(db, `horarios/${i}`), value);
    }
    await batch.commit();
  }
}

/** Every listener watches an agenda of its own in one large collection. */
async function listeners(writer: Client, readers: Client[]): Promise<void> {
  const heard = new Map<number, number>();
  let calls = 0;
  let ready = 0;
  // Replaced before each write by what resolves the promise awaited for it.
  let tell = () => undefined as void;
  const start = performance.now();
  await new Promise<void>((resolve) => {
    for (let agenda = 0; agenda < LISTENERS; agenda++) {
      // 300 listeners over six readers are 50 for each.
      const { db } = readers[agenda % readers.length];
      const query = sdk.query(sdk.collection(db, 'horarios'), sdk.where('agenda', '==', agenda));
      let first = true;
      sdk.onSnapshot(query, () => {
        // The first call of a listener brings what is already stored and counts towards being
        // ready; later ones are news of a write.
        if (first && ++ready === LISTENERS) resolve();
        if (!first) {
          calls++;
          heard.set(agenda, performance.now());
          tell();
        }
        first = false;
      });
    }
  });
  report(
    `${LISTENERS} listeners opened over ${DOCUMENTS} documents`,
    performance.now() - start,
    'ms',
  );

  let agenda = 0;
  const delays = await measure(200, async () => {
    // 7 and 300 have no common divisor, so the 200 writes go to 200 different agendas.
    agenda = (agenda + 7) % LISTENERS;
    // Must be in place before the write: the listener may hear of it before the writer has its
    // acknowledgement. The time measured covers both.
    const told = new Promise<void>((resolve) => (tell = resolve));
    await sdk.updateDoc(sdk.doc(writer.db, `horarios/${agenda}`), { valor: Math.random() });
    await told;
  });
  report('a write until the listener concerned has it, median', median(delays), 'ms', {
    atMost: 30,
  });
  // Of 200 sorted delays this is the one at index 190, with nine slower ones after it.
  const late = delays.sort((a, b) => a - b)[Math.floor(delays.length * 0.95)];
  report('the same, 95 of 100', late, 'ms');
  // Leaves time for calls that nobody waits for to arrive, before they are counted.
  await new Promise((resolve) => setTimeout(resolve, 300));
  // Each of the 200 writes concerns one listener, so 200 calls are due and any above that are
  // needless.
  report('listeners told without need', calls - delays.length, '', { atMost: 0 });
}

await floor();
/**
 * The first client writes and the other six listen, so what a listener hears has come through the
 * server and not from its own client's pending writes.
 */
const clients = Array.from({ length: 7 }, () => connect(server.port, PROJECT));
await writes(clients[0]);
await fill(clients[0]);
await listeners(clients[0], clients.slice(1));
server.process.send('memory');
/**
 * Listening after sending is early enough: the reply cannot be delivered before this code gives
 * way to the event loop.
 */
const [{ memory }] = (await once(server.process, 'message')) as [{ memory: number }];
report('memory of the server', memory / 2 ** 20, 'MB', { atMost: 200 });

await server.kill();
rmSync(folder, { recursive: true });
// The clients are still connected, which could keep the process alive.
process.exit();
