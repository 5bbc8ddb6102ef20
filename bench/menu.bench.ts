/** A menu of 400 items with pictures, in the running app, on a phone that is four times slower than this machine. */
import { id } from '../backend/demo/demo';
import { DEFAULT_PROJECT } from '../backend/server';
import { openBrowser } from './browser';
import { largeMenu } from './large-menu';
import { report } from './report';
import { address, stopApp } from './running-app';

const SLOWNESS = 4;
const FIRST_ITEMS_MS = 300;
const TASK_MS = 50;
const TREE_KIB = 700;
/** Others may be at work on this machine: the best of each counts. */
const RUNS = 3;

const RESTAURANT = `/estabelecimentos/${id('restaurante')}/restaurante`;
const MENU = `${RESTAURANT}/cardapio`;

type Stored = Record<string, unknown>;

async function documents(body: { documents: Stored } | { read: string[] }): Promise<Stored[]> {
  const response = await fetch(`${address}/testing/${DEFAULT_PROJECT}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
  });
  if (!response.ok) throw new Error(await response.text());
  return ((await response.json()) as { read: Stored[] }).read;
}

/** As it is published. */
const menu = async () => String((await documents({ read: [MENU] }))[0]['opcoes']);

/** With pictures of the demo's own categories; each address is another one to the browser. */
async function fillMenu(): Promise<void> {
  const pictures = [...(await menu()).matchAll(/"url":"(.+?)"/g)].map(([, url]) => url);
  await documents({
    documents: largeMenu(RESTAURANT, (n) => `${pictures[n % pictures.length]}&n=${n}`),
  });
}

interface Result {
  first: number;
  task: number;
}

async function visit(): Promise<Result> {
  const browser = await openBrowser();
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, locale: 'pt-BR' });
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Network.enable');
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWNESS });

  // The browser's own clock, in milliseconds since 1970; the menu is the one large answer of the database.
  let clock = 0;
  const database = new Set<string>();
  const answers: number[] = [];
  devtools.on('Network.requestWillBeSent', ({ requestId, request, wallTime, timestamp }) => {
    clock = wallTime - timestamp;
    if (request.url.includes('google.firestore')) database.add(requestId);
  });
  devtools.on('Network.dataReceived', ({ requestId, dataLength, timestamp }) => {
    if (database.has(requestId) && dataLength > 100_000) answers.push((timestamp + clock) * 1000);
  });
  // Photos, as restaurants have them; the demo's pictures are drawings.
  const body = await page.screenshot({ type: 'jpeg' });
  await page.route('**/v0/b/**', (route) => route.fulfill({ body, contentType: 'image/jpeg' }));
  await page.addInitScript(() => {
    const measured = { shown: 0, tasks: [] as number[] };
    Object.assign(window, { measured });
    new PerformanceObserver((list) =>
      measured.tasks.push(...list.getEntries().map(({ duration }) => duration)),
    ).observe({ type: 'longtask' });
    new MutationObserver((_, observer) => {
      if (!document.querySelector('app-cardapio-lista-itens button')) return;
      observer.disconnect();
      // After the frame that shows them.
      requestAnimationFrame(() =>
        setTimeout(() => (measured.shown = performance.timeOrigin + performance.now())),
      );
    }).observe(document, { childList: true, subtree: true });
  });
  const measured = () =>
    page.evaluate(
      () => (window as never as { measured: { shown: number; tasks: number[] } }).measured,
    );

  await page.goto(`${address}/e/${id('restaurante')}/r/cardapio`);
  // Asking more often would take the page's time.
  do await page.waitForTimeout(5_000);
  while (!(await measured()).shown);
  const { shown, tasks } = await measured();
  const first = shown - Math.max(...answers.filter((time) => time < shown));

  await page.mouse.move(200, 500);
  for (let step = 0; step < 60; step++) {
    await page.mouse.wheel(0, 200);
    await page.waitForTimeout(50);
  }
  const scrolling = (await measured()).tasks.slice(tasks.length);
  await browser.close();
  return { first, task: Math.max(0, ...scrolling) };
}

try {
  await fillMenu();
  const size = Buffer.byteLength(await menu()) / 1024;
  const runs: Result[] = [];
  for (let run = 0; run < RUNS; run++) runs.push(await visit());
  const first = Math.min(...runs.map((run) => run.first));
  const task = Math.min(...runs.map((run) => run.task));

  console.log(`400 items on a machine slowed ${SLOWNESS} times`);
  report("from the menu's arrival to its first items", first, 'ms', { atMost: FIRST_ITEMS_MS });
  report('longest task while scrolling (0: below 50)', task, 'ms', { atMost: TASK_MS });
  report('published menu', size, 'KiB', { atMost: TREE_KIB });
} finally {
  await stopApp();
}
