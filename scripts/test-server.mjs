// The back end of one test run: any free port, and fresh data that go with it, also when the run is broken off.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const data = mkdtempSync(join(tmpdir(), 'tarvo-test-'));
process.on('exit', () => rmSync(data, { recursive: true, force: true }));
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit());
// Whoever started it holds the other end, and lets go even when killed.
process.stdin.on('close', () => process.exit()).resume();

Object.assign(process.env, { PORT: '0', DADOS: data });
await import('../backend/main.ts');
