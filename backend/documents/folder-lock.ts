import { createHash } from 'node:crypto';
import { realpathSync, rmSync } from 'node:fs';
import { type Server, connect, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/**
 * Two processes writing the same journals would lose data without noticing. The lock is a local socket: it goes
 * with its process, however that ends.
 */
export async function lockFolder(folder: string): Promise<() => Promise<void>> {
  const id = createHash('sha256').update(realpathSync(folder)).digest('hex').slice(0, 16);
  const path =
    process.platform === 'win32'
      ? `\\\\.\\pipe\\documents-${id}`
      : join(tmpdir(), `documents-${id}.sock`);
  const server = (await listen(path)) ?? (await takeOver(path));
  if (!server) throw new Error(`Another process already uses the data in ${folder}`);
  server.unref();
  return () => new Promise((resolve) => server.close(() => resolve()));
}

/** Null when the address is taken. */
function listen(path: string): Promise<Server | null> {
  return new Promise((resolve, reject) => {
    const server = createServer((socket) => socket.destroy());
    server.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(null) : reject(error),
    );
    server.listen(path, () => resolve(server));
  });
}

/** A killed process leaves its socket's file behind, and nobody answers there. */
async function takeOver(path: string): Promise<Server | null> {
  const answered = await new Promise<boolean>((resolve) => {
    const socket = connect(path, () => {
      socket.destroy();
      resolve(true);
    });
    socket.once('error', () => resolve(false));
  });
  if (answered) return null;
  rmSync(path, { force: true });
  return listen(path);
}
