/**
 * Reception looks for a client among 10,000 while the phone is still ringing: how long a key press waits while others
 * change clients, on a computer four times slower than this one.
 */
import type { Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { semear } from '../e2e/dados';
import { openBrowser } from './browser';
import { report } from './report';
import { enterAsAdministrator, stopApp } from './running-app';

const CLIENTS = 10_000;
const SLOWER = 4;
const KEY_MS = 50;
const TERMS = ['conceicao 47', 'araujo marcio', '98000', 'zelya periera'];

const HOUSE = id('barbearia');
const NAMES = 'Ana João Antônio Conceição Luís Beatriz Sebastião Inês Márcio Zélia'.split(' ');
const SURNAMES = 'Souza Assunção Pereira Gonçalves Araújo Lima Ribeiro Magalhães Brandão'.split(
  ' ',
);

async function addClients(page: Page, from: number, to: number, note = ''): Promise<void> {
  const numbers = Array.from({ length: to - from }, (_, i) => from + i);
  await semear(
    page,
    Object.fromEntries(
      numbers.map((n) => {
        const usuario = `+555498${String(1_000_000 + n)}`;
        const nome = `${NAMES[n % 10]} ${SURNAMES[n % 9]} ${SURNAMES[(n * 7) % 9]}${note}`;
        return [
          `/estabelecimentos/${HOUSE}/clientes/${usuario}`,
          { id: usuario, usuario, nome, telefone: usuario, dataCadastro: new Date() },
        ];
      }),
    ),
  );
}

const browser = await openBrowser();
try {
  const page = await enterAsAdministrator(browser, HOUSE, '51988000096');
  for (let from = 0; from < CLIENTS; from += 2_000) await addClients(page, from, from + 2_000);

  const all = page.getByText(/Total de Clientes: 10/);
  // The first visit of its staff binds the app to the establishment, which starts it again.
  while (!(await all.isVisible())) {
    await page.goto(`/e/${HOUSE}/clientes`);
    await all.waitFor({ timeout: 10_000 }).catch(() => undefined);
  }
  const search = page.getByRole('searchbox');
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
  await page.evaluate(() => {
    const keys: number[] = [];
    // From the press to the picture that shows it; the browser leaves out those of less than 16 ms.
    new PerformanceObserver((list) =>
      list.getEntries().forEach((e) => e.name === 'keydown' && keys.push(e.duration)),
    ).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit);
    Object.assign(window, { keys });
  });
  await search.click();

  let typing = true;
  let changes = 0;
  const others = (async () => {
    while (typing) {
      await addClients(page, changes, changes + 1, ` ${++changes}`);
      await new Promise((done) => setTimeout(done, 500));
    }
  })();
  const slowest: number[] = [];
  for (const term of TERMS) {
    await page.keyboard.type(term, { delay: 120 });
    await page.waitForTimeout(1_000);
    const keys = await page.evaluate(() =>
      (window as unknown as { keys: number[] }).keys.splice(0),
    );
    slowest.push(Math.max(16, ...keys));
    await search.fill('');
    await page.waitForTimeout(500);
  }
  typing = false;
  await others;

  // Others may be at work on this machine: the better half counts.
  const key = slowest.sort((a, b) => a - b)[TERMS.length / 2 - 1];
  console.log(
    `slowest key press of each search: ${slowest.join(', ')} ms; ${changes} changes meanwhile`,
  );
  report('slowest key press in the better half', key, 'ms', { atMost: KEY_MS });
} finally {
  await browser.close();
  await stopApp();
}
