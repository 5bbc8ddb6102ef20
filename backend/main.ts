/*
 * Starts the development server with the settings of the environment, fills it with the demo, and
 * prints where to open it and how to sign in. Settings are checked before the start, and errors of
 * the start are translated into the setting to change; either way the process ends with code 1.
 * After that it runs until a signal closes it.
 */
import { dirname, join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { demoSignIns } from './demo/demo';
import { startServer } from './server';

const {
  PORT = '4400',
  HOST = '127.0.0.1',
  DADOS = '.data',
  CODIGO_SMS = '123456',
  NODE_ENV,
  /** Where the app is opened, when something else serves it. */
  ENDERECO,
} = process.env;

/**
 * The type never tells the compiler that nothing goes on after a call, so the catch below adds no
 * undefined to the server's type.
 */
function stop(message: string): never {
  console.error(message);
  process.exit(1);
}

if (NODE_ENV === 'production') {
  stop('This is a development server: it does not start with NODE_ENV=production.');
}
const port = Number(PORT);
// The digits are tested as well, because Number also takes forms such as 1e3 or 0x50. Port 0
// passes and leaves the choice to the system.
if (!/^\d+$/.test(PORT) || port > 65535) stop(`PORT must be a number up to 65535, not "${PORT}".`);
// The app takes no other code.
if (!/^\d{6}$/.test(CODIGO_SMS)) stop(`CODIGO_SMS must have six digits, not "${CODIGO_SMS}".`);

const server = await startServer({
  port,
  host: HOST,
  dataFolder: resolve(DADOS),
  smsCode: CODIGO_SMS,
  appFolder: join(dirname(fileURLToPath(import.meta.url)), '../dist/tarvo/browser'),
  log: console.log,
  demo: true,
  testing: NODE_ENV === 'test',
}).catch((error: NodeJS.ErrnoException) => {
  // The network's errors are sorted out first: they carry a syscall too, and the general test
  // further down would blame the data folder for them.
  if (error.code === 'EADDRINUSE') {
    stop(
      `Port ${port} is taken. Choose another one with the setting PORT, as in: PORT=4500 npm start`,
    );
  }
  if (error.code === 'EACCES' && error.syscall === 'listen')
    stop(`Port ${port} is not allowed here. Choose another: PORT=4500`);
  if (error.code === 'EADDRNOTAVAIL' || error.code === 'ENOTFOUND') {
    stop(`This machine has no address "${HOST}". Choose another with the setting HOST.`);
  }
  // Some errors of the disk don't tell where they happened.
  if (error.syscall) {
    stop(
      `The data cannot be kept in "${DADOS}" (${error.message}). Choose another with the setting DADOS.`,
    );
  }
  stop(`The back end did not start: ${error.message}`);
});

console.log(`
Tarvo (development server, not for real customers' data)

  ${ENDERECO ?? server.url}

Sign in by phone with the code ${CODIGO_SMS}:

  ${demoSignIns().join('\n  ')}
`);

// One request's fault is no reason to end everybody else's.
process.on('unhandledRejection', (error) => console.error('Nobody caught:', error));

/**
 * A second signal ends the process at once, in case closing hangs.
 */
let stopping = false;
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => {
    if (stopping) process.exit(1);
    stopping = true;
    void server.close().then(() => process.exit(0));
  });
}
