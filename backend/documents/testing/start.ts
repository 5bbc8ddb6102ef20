/*
 * Forks the documents server and hands back its port and a way to kill it. The child's first
 * message carries the port and is sent once it listens, so callers can connect straight away.
 */
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { fileURLToPath } from 'node:url';

export interface RunningServer {
  port: number;
  process: ChildProcess;
  /** Ends it at once, whatever it is doing. */
  kill(): Promise<void>;
}

/** Port 0 takes any free one. */
export async function startDocumentsServer(
  folder: string,
  port = 0,
  env: NodeJS.ProcessEnv = {},
): Promise<RunningServer> {
  const file = fileURLToPath(new URL('server.ts', import.meta.url));
  const server = fork(file, [String(port), folder], {
    execArgv: ['--import', 'tsx'],
    env: { ...process.env, ...env },
  });
  // A child that ends before its first message rejects here instead of leaving the caller waiting
  // forever.
  const [started] = (await Promise.race([
    once(server, 'message'),
    once(server, 'exit').then(() => Promise.reject(new Error('The server did not start'))),
  ])) as [{ port: number }];
  return {
    port: started.port,
    process: server,
    async kill() {
      // A process that is already gone emits no second `exit`, and waiting for one would never
      // end.
      if (server.exitCode !== null || server.signalCode !== null) return;
      const gone = once(server, 'exit');
      server.kill('SIGKILL');
      await gone;
    },
  };
}
