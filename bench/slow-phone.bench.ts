/**
 * How long a customer waits on a slow phone in a slow network, and how far what stands on a screen jumps meanwhile. Beside
 * it the same road without either: what remains there is animations and the machine itself.
 */
import type { BrowserContext, Page } from '@playwright/test';
import { openBrowser } from './browser';
import { report, text } from './report';
import { address, stopApp } from './running-app';

interface Conditions {
  /** Milliseconds that a round trip takes. */
  latency: number;
  /** Bytes a second; -1 is as fast as it goes. */
  throughput: number;
  /** How many times slower than this machine. */
  cpu: number;
}
const SLOW: Conditions = { latency: 560, throughput: 1_400_000 / 8, cpu: 4 };
const FAST: Conditions = { latency: 0, throughput: -1, cpu: 1 };

const GOALS = {
  'first visit: until the first question can be pressed': 5_000,
  'after 10 s in the directory: an establishment opens': 700,
  'its booking form opens': 1_200,
  'second visit: an establishment opens at once': 700,
  'largest jump (share of the screen times share of the way)': 0.02,
};
type Result = Record<keyof typeof GOALS, number>;
/** Others may be at work on this machine: the best of each counts. */
const RUNS = Number(process.env.RUNS ?? 3);

declare global {
  interface Window {
    measured: {
      pressed: number;
      jumps: number[];
      pressable: (text: string) => Promise<number>;
    };
  }
}

const pressable = (page: Page, text: string) =>
  page.evaluate((wanted) => window.measured.pressable(wanted), text);

/** From the press of one thing until another one can be pressed. */
async function opens(page: Page, press: string, next: string): Promise<number> {
  await page.locator('#tela').getByText(press).first().click();
  const ready = await pressable(page, next);
  return ready - (await page.evaluate(() => window.measured.pressed));
}

async function open(context: BrowserContext, address: string, conditions: Conditions) {
  const { latency, throughput, cpu } = conditions;
  const page = await context.newPage();
  const devtools = await context.newCDPSession(page);
  await devtools.send('Network.emulateNetworkConditions', {
    offline: false,
    latency,
    downloadThroughput: throughput,
    uploadThroughput: throughput,
  });
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: cpu });
  await page.addInitScript({ path: 'bench/slow-phone.page.js' });
  await page.goto(address, { waitUntil: 'commit' });
  return page;
}

async function visitTwice(address: string, conditions: Conditions): Promise<Result> {
  const browser = await openBrowser();
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    locale: 'pt-BR',
  });
  const jumps = (page: Page) => page.evaluate(() => window.measured.jumps);

  const first = await open(context, address, conditions);
  const question = await pressable(first, 'Pular');
  await opens(first, 'Pular', 'Clínica Bem Viver');
  await first.waitForTimeout(10_000);
  const home = await opens(first, 'Clínica Bem Viver', 'Agende Agora');
  await first.waitForTimeout(1_000);
  const form = await opens(first, 'Agende Agora', 'Avaliação postural');
  await first.waitForTimeout(1_000);
  const moved = await jumps(first);
  await first.close();

  const second = await open(context, address, conditions);
  await pressable(second, 'Clínica Bem Viver');
  const again = await opens(second, 'Clínica Bem Viver', 'Agende Agora');
  moved.push(...(await jumps(second)));
  await browser.close();

  const values = [question, home, form, again, Math.max(0, ...moved)];
  return Object.fromEntries(Object.keys(GOALS).map((name, i) => [name, values[i]])) as Result;
}

try {
  const slow: Result[] = [];
  for (let run = 0; run < RUNS; run++) slow.push(await visitTwice(address, SLOW));
  const baseline = await visitTwice(address, FAST);
  for (const [name, goal] of Object.entries(GOALS) as [keyof Result, number][]) {
    const best = Math.min(...slow.map((result) => result[name]));
    const beside = `without the slowness ${text(baseline[name])}`;
    report(name, best, goal < 1 ? '' : 'ms', { atMost: goal, beside });
  }
} finally {
  await stopApp();
}
