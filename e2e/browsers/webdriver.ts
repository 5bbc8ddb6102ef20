/*
 * Starts a Firefox or WebKit on this machine and returns a session through which WebDriver
 * commands can be sent. Firefox is spoken to over a socket and WebKit through its HTTP driver, but
 * callers use the same command names for both. Each start makes a folder, launches the processes,
 * waits until the browser can be reached and opens a WebDriver session before it returns. Closing
 * kills the processes and deletes the folder.
 */
import { spawn, type ChildProcess } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { connect, createServer, type AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import { setTimeout as pause } from 'node:timers/promises';

/** Sends a WebDriver command by the name that the standard gives it, and resolves with its answer. */
export type Command = <T = unknown>(name: string, data?: object) => Promise<T>;

export interface Session {
  command: Command;
  close(): void;
}

/** Each browser run has a folder of its own for its settings and data. */
function start() {
  const folder = mkdtempSync(join(tmpdir(), 'tarvo-browser-'));
  const children: ChildProcess[] = [];
  // Processes are killed last started first, so WebKit's driver goes before the screen it draws
  // on. Deleting is retried, because a dying process may still hold or write files.
  const close = () => {
    children.reverse().forEach((child) => child.kill('SIGKILL'));
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  };
  // Covers a run that ends without close. Exit handlers cannot wait for anything, which is why the
  // cleanup is synchronous.
  process.once('exit', close);
  return {
    folder,
    run(program: string, args: string[], env: NodeJS.ProcessEnv = {}): ChildProcess {
      const child = spawn(program, args, {
        stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
        env: { ...process.env, ...env },
      });
      // Without a listener, a program that cannot be started would bring down the whole process
      // with an unhandled error event.
      child.on('error', (error) => console.error(`${program} did not start: ${error.message}`));
      children.push(child);
      return child;
    },
    // Takes the exit handler off first, so the cleanup runs once. The inner call is to the
    // constant above, not to this method.
    close() {
      process.off('exit', close);
      close();
    },
  };
}

/**
 * Anything falsy counts as not ready yet, and so does an error. After a minute the last attempt's
 * error is thrown, or a general one if it merely gave nothing.
 */
async function until<T>(attempt: () => T | Promise<T>): Promise<NonNullable<T>> {
  for (const end = Date.now() + 60_000; ; await pause(50)) {
    try {
      const result = await attempt();
      if (result) return result;
    } catch (error) {
      if (Date.now() > end) throw error;
    }
    if (Date.now() > end) throw new Error('The browser did not start.');
  }
}

function failure(command: string, { error, message }: { error?: string; message?: string }): Error {
  return new Error(`${command}: ${error}${message ? `, ${message}` : ''}`);
}

/** Firefox takes the commands itself, over a socket: `<length>:[0, number, name, data]`. */
export async function startFirefox(program = process.env.FIREFOX_BIN || 'firefox-esr') {
  const { folder, run, close } = start();
  const settings = {
    'marionette.port': 0,
    // A proxy that nobody is: switched on, it cuts off this machine's own server too.
    'network.proxy.http': '127.0.0.1',
    'network.proxy.http_port': 9,
    'network.proxy.allow_hijacking_localhost': true,
  };
  // Firefox reads user.js when it starts, so the file has to be there before the program runs.
  writeFileSync(
    join(folder, 'user.js'),
    Object.entries(settings)
      .map(([name, value]) => `user_pref("${name}", ${JSON.stringify(value)});`)
      .join('\n'),
  );
  const options = ['--headless', '--no-remote', '--profile', folder];
  run(program, [...options, '--marionette', '--remote-allow-system-access']);
  const portFile = join(folder, 'MarionetteActivePort');
  // Port 0 lets Firefox choose a free port, which it writes to this file. If the file is there but
  // still empty, Number gives 0 and the wait goes on.
  const port = await until(() =>
    existsSync(portFile) ? Number(readFileSync(portFile, 'utf8')) : null,
  );

  const socket = connect(port, '127.0.0.1');
  // Callbacks by command number, so that answers find their callers even when several commands are
  // under way.
  const waiting = new Map<number, (error: unknown, result: unknown) => void>();
  // A chunk from the socket may hold part of a message or several, so bytes are kept here until a
  // message is complete.
  let received = Buffer.alloc(0);
  socket.on('data', (data) => {
    received = Buffer.concat([received, data]);
    for (;;) {
      // For 13:[1,1,null,{}] the colon is at 2, so the message runs from 3 to 16. With no colon
      // yet, start is 0 and the loop waits for more data.
      const start = received.indexOf(':') + 1;
      const end = start + Number(received.subarray(0, start - 1));
      if (!start || received.length < end) return;
      const message = JSON.parse(received.toString('utf8', start, end));
      received = received.subarray(end);
      // The greeting is no answer.
      if (Array.isArray(message)) waiting.get(message[1])?.(message[2], message[3]);
    }
  });
  let last = 0;
  const command: Command = (name, data = {}) =>
    new Promise((resolve, reject) => {
      const number = ++last;
      waiting.set(number, (error, result) => {
        waiting.delete(number);
        if (error) reject(failure(name, error as object));
        else resolve((result as { value: never }).value);
      });
      // Navigate is sent as WebDriver:Navigate, while a name with its own prefix, such as
      // Marionette:SetContext, goes out unchanged.
      const text = JSON.stringify([
        0,
        number,
        name.includes(':') ? name : `WebDriver:${name}`,
        data,
      ]);
      // The length counts bytes, not characters: an ã counts as two.
      socket.write(`${Buffer.byteLength(text)}:${text}`);
    });
  await command('NewSession');
  return {
    command,
    close() {
      socket.destroy();
      close();
    },
  };
}

/** Where WebKit's driver takes a command; what is not named here is posted to an address like its own name. */
const ADDRESSES: Record<string, string> = {
  Navigate: 'url',
  ExecuteScript: 'execute/sync',
  SetWindowRect: 'window/rect',
  PerformActions: 'actions',
  TakeScreenshot: 'GET screenshot',
  ElementClick: 'element/{id}/click',
  ElementSendKeys: 'element/{id}/value',
};

/** WebKit has a driver that listens to HTTP, and needs a screen. */
export async function startWebKit(program = process.env.WEBKIT_DRIVER || 'WebKitWebDriver') {
  const { folder, run, close } = start();
  // Xvfb picks a free display itself and writes its number to descriptor 3, the pipe that run sets
  // up.
  const screen = run('Xvfb', ['-displayfd', '3', '-screen', '0', '1280x1024x24']);
  const display = await new Promise((resolve) =>
    (screen.stdio[3] as Readable).once('data', resolve),
  );
  // Its window becomes as narrow as a phone only when its own buttons allow it.
  mkdirSync(join(folder, 'gtk-3.0'));
  // Has to be written before the driver starts, whose XDG_CONFIG_HOME points to this folder.
  writeFileSync(
    join(folder, 'gtk-3.0', 'gtk.css'),
    'toolbar, toolitem, entry, button, image { min-width: 0; margin: 0; padding: 0; font-size: 1px; }',
  );
  const port = await freePort();
  run(program, [`--port=${port}`], {
    DISPLAY: `:${String(display).trim()}`,
    GDK_BACKEND: 'x11',
    XDG_CONFIG_HOME: folder,
  });

  const send = async (name: string, method: string, path: string, data?: object) => {
    // fetch refuses a GET with a body, so just a POST gets one.
    const body = method === 'POST' ? JSON.stringify(data ?? {}) : undefined;
    const answer = await fetch(`http://127.0.0.1:${port}/session${path}`, { method, body });
    const { value } = (await answer.json()) as { value: { error?: string } };
    // Failure is told from the answer's content, not from the HTTP status.
    if (value?.error) throw failure(name, value);
    return value;
  };
  // The first tries may fail because the driver is not listening yet; until repeats them.
  const { sessionId } = (await until(() =>
    send('NewSession', 'POST', '', { capabilities: {} }),
  )) as { sessionId: string };
  const command: Command = async (name, data = {}) => {
    const { id } = data as { id?: string };
    // ElementClick with id 7 becomes element/7/click, and Refresh, which is not in the table,
    // becomes refresh.
    const address = (ADDRESSES[name] ?? name.toLowerCase()).replace('{id}', id!);
    // Reversed, the path comes first and the method second, so an entry without a method falls
    // back to POST.
    const [path, method = 'POST'] = address.split(' ').reverse();
    return (await send(name, method, `/${sessionId}/${path}`, data)) as never;
  };
  return { command, close };
}

/**
 * The system picks the port, and the server is closed again before the number is returned so that
 * the driver can listen there.
 */
async function freePort(): Promise<number> {
  const server = createServer();
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  await new Promise((resolve) => server.close(resolve));
  return port;
}
