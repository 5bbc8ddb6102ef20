import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { readFileSync, readdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { type AddressInfo, connect, createServer } from 'node:net';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';

const LOCK = /^([\w-]+)\.lock$/;
const ASK_AGAIN_AFTER = 50;
const SILENT_FOR = 5000;

/** Nobody answers at the port, the file went meanwhile, or it names no port. */
const GONE = ['ECONNREFUSED', 'ENOENT', 'ERR_SOCKET_BAD_PORT'];

type State = 'holds' | 'waits' | 'gone';

/**
 * Two processes writing the same journals would lose data without noticing. Each names in the folder a port at which
 * it answers: the answer goes with its process, however that ends. It does so before it looks for others: of two
 * that start together each sees the other, and the first by name goes on.
 */
export async function lockFolder(folder: string): Promise<() => Promise<void>> {
  const id = randomUUID();
  let state: State = 'waits';
  const server = createServer((socket) => {
    socket.on('error', () => undefined);
    socket.end(`${id} ${state}`);
  });
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  server.unref();
  const file = join(folder, `${id}.lock`);
  const release = async () => {
    for (const name of [file, `${file}.new`]) rmSync(name, { force: true });
    await new Promise((closed) => server.close(closed));
  };
  try {
    writeFileSync(`${file}.new`, String((server.address() as AddressInfo).port));
    renameSync(`${file}.new`, file);
    while (await anotherWaits(folder, id)) await pause(ASK_AGAIN_AFTER);
  } catch (error) {
    await release();
    throw error;
  }
  state = 'holds';
  return release;
}

/** Whether one is there that will give way; throws when there is one that will not. */
async function anotherWaits(folder: string, id: string): Promise<boolean> {
  let waits = false;
  for (const name of readdirSync(folder)) {
    const [, other] = LOCK.exec(name) ?? [];
    if (!other || other === id) continue;
    const file = join(folder, name);
    const state = await ask(other, file);
    if (state === 'holds' || (state === 'waits' && other < id))
      throw new Error(
        `Another process already uses the data in ${folder} (if there is none, delete ${name} there)`,
      );
    // Names are never used again: what is gone once stays gone.
    if (state === 'gone') rmSync(file, { force: true });
    else waits = true;
  }
  return waits;
}

async function ask(id: string, file: string): Promise<State> {
  let answer = '';
  try {
    const socket = connect(Number(readFileSync(file, 'utf8')), '127.0.0.1');
    // Busy or stopped, it may still have the data.
    socket.setTimeout(SILENT_FOR, () => {
      answer = `${id} holds`;
      socket.destroy();
    });
    socket.on('data', (text) => (answer += String(text)));
    await once(socket, 'close');
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException;
    return GONE.includes(String(code)) ? 'gone' : 'holds';
  }
  const [, state] = answer.startsWith(`${id} `) ? answer.split(' ') : [];
  return (state as State | undefined) ?? 'gone';
}
