/**
 * A Friday night: 300 orders arrive, one a second, while the panel is open. How soon each is listed and heard, whether a
 * task blocks the screen, and what is left in memory after ten such rounds. Only the first round keeps the real pace;
 * the others come ten times as fast.
 */
import type { Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { semear } from '../e2e/dados';
import { openBrowser } from './browser';
import { report } from './report';
import { enterAsAdministrator, stopApp } from './running-app';

const ORDERS = Number(process.env.ORDERS ?? 300);
const ROUNDS = Number(process.env.ROUNDS ?? 10);
const PACE = Number(process.env.PACE ?? 1_000);
const PHONE = '51988000099';

const E = `/estabelecimentos/${id('restaurante')}`;
const pathOf = (number: number) => `${E}/restaurante/pedidos/realizados/bench-${number}`;
const wait = (ms: number) => new Promise((done) => setTimeout(done, ms));

interface Measured {
  /** When each order was first seen, by the name of its client. */
  listed: Record<string, number>;
  beeps: number[];
  longest: number;
}
declare global {
  interface Window {
    panel: Measured;
  }
}

/** The newest is for the earliest day, so that it stands first in the list. */
const order = (number: number) => ({
  id: `bench-${number}`,
  situacao: 'Aguardando Confirmação',
  clienteNaoCadastrado: { nome: `Cliente ${number}`, telefone: '+5554999123456' },
  formaRetirada: 'Retirar no Local',
  data: new Date(Date.UTC(2020, 0, 1) - number * 86_400_000).toISOString().slice(0, 10),
  horario: '20:00',
  valor: 42,
  itens: { 1: { id: '1', nome: 'Pizza', valor: 42 } },
});

/** Moments at which each order was stored. */
async function arrive(page: Page, pace: number): Promise<number[]> {
  const stored: number[] = [];
  for (let number = 0; number < ORDERS; number++) {
    const start = Date.now();
    await semear(page, { [pathOf(number)]: order(number) });
    stored.push(Date.now());
    await wait(Math.max(0, start + pace - Date.now()));
  }
  await wait(3_000);
  return stored;
}

async function clear(page: Page): Promise<void> {
  const all = Array.from({ length: ORDERS }, (_, number) => [pathOf(number), null]);
  await semear(page, Object.fromEntries(all));
  await page.waitForFunction(() => !document.body.innerText.includes('Cliente 1'));
}

const browser = await openBrowser();

try {
  const page = await enterAsAdministrator(browser, id('restaurante'), PHONE);
  await page.addInitScript({ path: 'bench/order-panel.page.js' });
  const panel = page.getByText('Aguardando Confirmação');
  // The first visit of its staff binds the app to the establishment, which starts it again.
  while (!(await panel.isVisible())) {
    await page.goto(`/e/${id('restaurante')}/r/gestao`);
    await panel.waitFor({ timeout: 5_000 }).catch(() => undefined);
  }
  await wait(3_000);
  await page.evaluate(() => (window.panel.longest = 0));

  const devtools = await page.context().newCDPSession(page);
  const memory = async () => {
    // The database client is still storing what came.
    await wait(15_000);
    await devtools.send('HeapProfiler.collectGarbage');
    return (await devtools.send('Runtime.getHeapUsage')).usedSize / 2 ** 20;
  };

  const stored = await arrive(page, PACE);
  const { listed, beeps, longest } = await page.evaluate(() => window.panel);
  const after = (moments: number[], since: number) =>
    (moments.find((moment) => moment >= since) ?? Infinity) - since;
  await clear(page);
  const first = await memory();
  for (let round = 1; round < ROUNDS; round++) {
    await arrive(page, PACE / 10);
    await clear(page);
  }
  const last = await memory();

  const untilListed = stored.map((moment, n) => (listed[`Cliente ${n}`] ?? Infinity) - moment);
  const untilHeard = stored.map((moment) => after(beeps, moment));
  report('slowest order to be listed', Math.max(...untilListed), 'ms', { atMost: 1_000 });
  report('slowest order to be heard', Math.max(...untilHeard), 'ms', { atMost: 2_000 });
  report('longest task', longest, 'ms', { atMost: 100 });
  const memoryLeft = (last / first) * 100;
  report(`memory after ${ROUNDS} rounds, of the first`, memoryLeft, '%', { atMost: 110 });
} finally {
  await browser.close();
  await stopApp();
}
