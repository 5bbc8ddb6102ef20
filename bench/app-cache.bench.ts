/** Writes from a real browser, with the cache that the app keeps on the device and shares between tabs. */
import { mkdtempSync, rmSync } from 'node:fs';
import { type AddressInfo, createServer, connect as open } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { createViteServer } from 'vitest/node';
import { startDocumentsServer } from '../backend/documents/testing/start';
import { executablePath } from './browser';
import { report } from './report';

const GOAL = 100;
/** For 500 records in one commit, with a round trip of 100 ms. */
const GOAL_TOGETHER = 500;
const ROUND_TRIP = 100;
const PAGE = 'bench/app-cache.page.ts';

const folder = mkdtempSync(join(tmpdir(), 'app-cache-bench-'));
const server = await startDocumentsServer(join(folder, 'documents'));
/** The same server, as far away as it is from a phone. */
const far = createServer((near) => {
  const there = open(server.port, '127.0.0.1');
  for (const [from, to] of [
    [near, there],
    [there, near],
  ]) {
    from.on('data', (data) => setTimeout(() => to.write(data), ROUND_TRIP / 2));
    from.on('close', () => to.destroy()).on('error', () => to.destroy());
  }
}).listen(0, '127.0.0.1');
const vite = await createViteServer({
  configFile: false,
  logLevel: 'error',
  cacheDir: join(folder, 'vite'),
  optimizeDeps: { entries: [PAGE] },
  server: { port: 0, hmr: false },
  plugins: [
    {
      name: 'page',
      configureServer({ middlewares }) {
        middlewares.use((request, answer, next) => {
          if (request.url !== '/') return next();
          answer.setHeader('Content-Type', 'text/html');
          answer.end(`<script type="module" src="/${PAGE}"></script>`);
        });
      },
    },
  ],
});
await vite.listen();

// A profile on disk: a private window would keep everything in memory.
const browser = await chromium.launchPersistentContext(join(folder, 'profile'), { executablePath });
const page = await browser.newPage();
await page.goto(vite.resolvedUrls!.local[0]);
await page.waitForFunction(() => window.bench);

const floor = await page.evaluate(() => window.bench!.measureFloor());
const writes = await page.evaluate(
  (backend) => window.bench!.measureWrites(backend, 300, 3),
  `http://127.0.0.1:${server.port}`,
);
const together = await page.evaluate(
  (backend) => window.bench!.measureTogether(backend, 500, 5),
  `http://127.0.0.1:${(far.address() as AddressInfo).port}`,
);
report('floor: one value kept by the browser', floor, 'ms');
report("acknowledged writes with the app's own cache, each second", writes, '', { atLeast: GOAL });
report(`floor: one record committed at ${ROUND_TRIP} ms a round trip`, together.one, 'ms');
report('500 records committed together, likewise', together.all, 'ms', { atMost: GOAL_TOGETHER });

await browser.close();
far.close();
await vite.close();
await server.kill();
rmSync(folder, { recursive: true, force: true });
process.exit();
