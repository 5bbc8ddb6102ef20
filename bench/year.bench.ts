/**
 * A year of a large house, see `large-house.ts`: how soon its screens show their first rows on a computer that is four
 * times slower than this one, what the back end needs for it, and whether a staff computer that is never switched off
 * keeps what it has shown. Beside the screens the same ones of an establishment without records.
 */
import { execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import type { Page } from '@playwright/test';
import { DEFAULT_PROJECT } from '../backend/server';
import { entrarComTelefone } from '../e2e/entrar-com-telefone';
import { openBrowser } from './browser';
import { EMPTY_HOUSE, HOUSE, largeHouse } from './large-house';
import { NODE_OPTIONS } from './node-options';
import { report, text } from './report';

const SLOWER = 4;
const FIRST_MS = 1_500;
const AGAIN_MS = 500;
/** Somebody looks at what was opened. */
const PAUSE = 1_500;
/** Long enough for one screen to take the place of another. */
const BETWEEN = 500;
/** Who administers both houses. */
const PHONE = '51999000010';
const BOOKINGS = 1_000;
/** Each in a window of its own, which has opened nothing yet. */
const VISITS = 3;
/** Rounds through all screens: an hour's work, and a week's. */
const HOUR = 5;
const WEEK = Number(process.env.ROUNDS ?? 25);

declare global {
  interface Window {
    shown: (rows: string) => Promise<number>;
  }
}

const folder = mkdtempSync(join(tmpdir(), 'year-bench-'));
cpSync(await largeHouse(), folder, { recursive: true });
const begun = performance.now();
const server = spawn(process.execPath, [...NODE_OPTIONS, 'backend/main.ts'], {
  stdio: ['ignore', 'pipe', 'inherit'],
  env: { ...process.env, PORT: '0', DADOS: folder, NODE_ENV: 'test' },
});
const address = await new Promise<string>((found) => {
  createInterface(server.stdout).on('line', (line) => {
    const port = /http:\S+:(\d+)/.exec(line)?.[1];
    if (port) found(`http://localhost:${port}`);
  });
});
const started = performance.now() - begun;
const ask = (column: string) =>
  execFileSync('ps', ['-o', `${column}=`, '-p', String(server.pid)], { encoding: 'utf8' }).trim();
const memory = () => Number(ask('rss')) / 1024;
/** Seconds that it has had a processor for: on a busy machine they say more than the clock. */
const computed = () =>
  ask('time')
    .split(/[-:]/)
    .reduce((sum, part) => sum * 60 + Number(part), 0);
const computedAtStart = computed();

interface Screen {
  name: string;
  /** Where it is opened. */
  press: string;
  rows: string;
  /** What stands there without records. */
  none: string;
}

const menu = (item: string) => `ion-menu :text-is("${item}")`;
const SCREENS: Screen[] = [
  {
    name: 'agenda',
    press: menu('Agenda'),
    rows: 'app-agenda app-registro-agendamento',
    none: 'app-agenda app-linha-periodo',
  },
  {
    name: 'clients',
    press: menu('Clientes'),
    rows: 'app-linha-cliente',
    none: 'app-linha-cliente',
  },
  {
    name: "a client's file",
    press: 'app-linha-cliente',
    rows: 'app-campos-preenchidos',
    none: 'app-campos-preenchidos',
  },
  {
    name: 'cash book',
    press: menu('Entradas e Saídas'),
    rows: 'app-listagem conteudo-accordion',
    none: 'app-listagem .coluna > p:not([role])',
  },
  {
    name: 'order panel',
    press: menu('Gestão de Pedidos'),
    rows: 'app-gestao-painel app-registro-pedido',
    none: 'app-gestao-painel .nenhum',
  },
  {
    name: 'dashboard',
    press: menu('Estabelecimento'),
    rows: 'app-lista-registros',
    none: 'app-lista-registros',
  },
  {
    name: 'reports',
    press: menu('Relatório Mensal'),
    rows: 'app-relatorio-grade .ag-row',
    none: 'app-relatorio-grade .ag-overlay',
  },
];

async function signIn(page: Page): Promise<void> {
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, PHONE);
  await page.waitForURL((url) => !url.pathname.includes('login'));
}

/** The first visit of its staff binds the app to the establishment, which starts it again. */
async function enter(page: Page, house: string): Promise<void> {
  const item = page.locator(menu('Clientes'));
  while (!(await item.isVisible())) {
    await page.goto(`/e/${house}/a`);
    await item.waitFor({ timeout: 10_000 }).catch(() => undefined);
  }
  await page.waitForTimeout(3_000);
}

/** Opens all screens, each from where people open it, and goes back to the home. */
async function goThrough(page: Page, house: string, pause: number): Promise<number[]> {
  const times: number[] = [];
  for (const { press, rows, none } of SCREENS) {
    const item = page.locator(press).first();
    const nested = !press.startsWith('ion-menu');
    if (nested) {
      await page.locator(menu('Clientes')).click();
      await item.waitFor();
      await page.waitForTimeout(pause);
    }
    await item.click();
    times.push(await page.evaluate((look) => window.shown(look), house === HOUSE ? rows : none));
    await page.waitForTimeout(pause);
    for (let i = 0; i < (nested ? 2 : 1); i++)
      await page.locator('nav-botao-voltar:visible').last().click();
    await page.waitForTimeout(pause);
  }
  return times;
}

async function openHouse(house: string) {
  const context = await browser.newContext({
    baseURL: address,
    viewport: { width: 1280, height: 800 },
    locale: 'pt-BR',
  });
  await context.addInitScript({ path: 'bench/year.page.js' });
  const page = await context.newPage();
  await signIn(page);
  await enter(page, house);
  const devtools = await context.newCDPSession(page);
  return { context, page, devtools };
}

async function measureScreens(house: string): Promise<{ first: number[]; again: number[] }> {
  const first: number[][] = [];
  const again: number[][] = [];
  for (let visit = 0; visit < VISITS; visit++) {
    const { context, page, devtools } = await openHouse(house);
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
    first.push(await goThrough(page, house, PAUSE));
    again.push(await goThrough(page, house, PAUSE));
    await context.close();
  }
  return { first: best(first), again: best(again) };
}

/** Others may be at work on this machine. */
const best = (rounds: number[][]) => rounds[0].map((_, i) => Math.min(...rounds.map((r) => r[i])));

async function reportScreens(): Promise<void> {
  // The back end reads the records for its reports once after a start.
  const { context, page } = await openHouse(HOUSE);
  await goThrough(page, HOUSE, PAUSE);
  await context.close();
  const [large, empty] = [await measureScreens(HOUSE), await measureScreens(EMPTY_HOUSE)];
  for (const [i, { name }] of SCREENS.entries()) {
    for (const [visit, atMost] of [
      ['first', FIRST_MS],
      ['again', AGAIN_MS],
    ] as const) {
      const beside = `without records ${text(empty[visit][i])}`;
      report(`${name}: first rows, ${visit}`, large[visit][i], 'ms', { atMost, beside });
    }
  }
}

/** Each is a commit of its own, of a client on one of the next days. */
async function book(number: number): Promise<void> {
  const id = `bench${number}`;
  const day = new Date(Date.now() + (1 + (number % 25)) * 86_400_000).toISOString().slice(0, 10);
  const hour = String(9 + (number % 9)).padStart(2, '0');
  const booking = {
    id,
    estabelecimento: HOUSE,
    usuario: `bench${number % 1_000}`,
    data: day,
    inicio: `${hour}:00`,
    termino: `${hour}:30`,
    duracao: '00:30',
    agendas: [`agenda${number % 12}`],
    servicos: ['corte'],
    valor: 50,
    valores: { corte: 50 },
    situacao: 'Confirmado',
    situacaoPagamento: 'Pendente',
    dataCadastro: new Date().toISOString(),
  };
  const answer = await fetch(`${address}/testing/${DEFAULT_PROJECT}`, {
    method: 'POST',
    body: JSON.stringify({
      documents: { [`/estabelecimentos/${HOUSE}/agendamentos/${id}`]: booking },
    }),
  });
  if (!answer.ok) throw new Error(await answer.text());
}

async function reportBookings(): Promise<void> {
  let number = 0;
  const rates: number[] = [];
  const before = computed();
  for (let round = 1; round <= 3; round++) {
    const start = performance.now();
    const several = async () => {
      while (number < round * BOOKINGS) await book(number++);
    };
    await Promise.all(Array.from({ length: 30 }, several));
    rates.push((BOOKINGS / (performance.now() - start)) * 1_000);
  }
  const beside = `each second of computing ${text(number / (computed() - before || 1))}`;
  report('bookings taken each second', Math.max(...rates), '', { atLeast: 500, beside });
}

async function reportMemory(): Promise<void> {
  const { context, page, devtools } = await openHouse(HOUSE);
  const heap = async () => {
    await devtools.send('HeapProfiler.collectGarbage');
    return (await devtools.send('Runtime.getHeapUsage')).usedSize / 2 ** 20;
  };
  let server = memory();
  let hour = 0;
  for (let round = 1; round <= WEEK; round++) {
    await goThrough(page, HOUSE, BETWEEN);
    server = Math.max(server, memory());
    if (round === HOUR) hour = await heap();
  }
  const week = await heap();
  await context.close();
  report('memory of the back end, at most', server, 'MB', { atMost: 1_024 });
  report('memory of the screens after a week', week, 'MB', {
    atMost: Math.ceil(hour * 1.1),
    beside: `after an hour ${text(hour)}`,
  });
}

const browser = await openBrowser();
try {
  const beside = `computing ${computedAtStart} s`;
  report('start of the back end', started, 'ms', { atMost: 5_000, beside });
  await reportScreens();
  await reportBookings();
  await reportMemory();
} finally {
  await browser.close();
  server.kill();
  await once(server, 'exit');
  rmSync(folder, { recursive: true, force: true });
}
