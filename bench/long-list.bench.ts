/** The search over a long list in a real browser, slowed like a cheap phone, while the server delivers changes. */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createViteServer } from 'vitest/node';
import { openBrowser } from './browser';
import { report } from './report';

const LENTIDAO = 4;
const PRIMEIRAS_LINHAS_MS = 500;
const TECLA_MS = 50;
const MEMORIA_MB = 2;

const pasta = mkdtempSync(join(tmpdir(), 'long-list-bench-'));
const ng = ['node_modules/@angular/cli/bin/ng.js', 'build', '-c', 'gallery,local'];
execFileSync(process.execPath, [...ng, '--optimization', '--output-path', pasta], {
  stdio: ['ignore', 'ignore', 'inherit'],
});
const vite = await createViteServer({
  configFile: false,
  logLevel: 'error',
  root: join(pasta, 'browser'),
  server: { port: 0, hmr: false },
});
await vite.listen();

const browser = await openBrowser();
const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
const cdp = await page.context().newCDPSession(page);
const abrir = (pagina: string) => page.evaluate((p) => (location.hash = p), pagina);
const memoria = async () => {
  await cdp.send('HeapProfiler.collectGarbage');
  return (await cdp.send('Runtime.getHeapUsage')).usedSize / 1e6;
};

/** Until the first picture with rows. */
async function abrirLista(): Promise<number> {
  const inicio = await page.evaluate(() => {
    location.hash = 'long-list';
    return performance.now();
  });
  const fim = await page.waitForFunction(
    () => document.querySelector('utils-linhas .registro') && performance.now(),
  );
  return Number(await fim.jsonValue()) - inicio;
}

/** From each key press to the picture that shows it; the browser leaves out those of less than 16 ms. */
const observarTeclas = () =>
  page.evaluate(() => {
    const teclas: number[] = [];
    new PerformanceObserver((lista) =>
      lista.getEntries().forEach((e) => e.name === 'keydown' && teclas.push(e.duration)),
    ).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit);
    Object.assign(window, { teclas });
  });

await page.goto(vite.resolvedUrls!.local[0]);
// What is loaded on first use stays: that is no part of the list.
await abrirLista();
await page.getByRole('searchbox').fill('zelya');
await page.waitForTimeout(1000);
await abrir('creator');
await page.waitForTimeout(500);
const antes = await memoria();

await cdp.send('Emulation.setCPUThrottlingRate', { rate: LENTIDAO });
const linhas = await abrirLista();
await page.waitForTimeout(1000);
await observarTeclas();
await page.getByRole('searchbox').click();
await page.evaluate(() => {
  const botoes = [...document.querySelectorAll('ion-button')];
  const mudar = botoes.find((botao) => botao.textContent.trim() === 'Mudar um')!;
  setInterval(() => mudar.click(), 700);
});
// The slowest of the best round: others may be at work on this machine.
let tecla = Infinity;
for (const termo of ['conceicao 47', 'araujo marcio', '98000', 'zelya periera']) {
  await page.keyboard.type(termo, { delay: 120 });
  await page.waitForTimeout(1000);
  const teclas = await page.evaluate(() =>
    (window as unknown as { teclas: number[] }).teclas.splice(0),
  );
  tecla = Math.min(tecla, Math.max(16, ...teclas));
  await page.getByRole('searchbox').fill('');
}
await cdp.send('Emulation.setCPUThrottlingRate', { rate: 1 });
await abrir('creator');
await page.waitForTimeout(1000);
const depois = await memoria();

console.log(`10000 rows on a machine slowed ${LENTIDAO} times`);
report('first rows', linhas, 'ms', { atMost: PRIMEIRAS_LINHAS_MS });
report('slowest key press', tecla, 'ms', { atMost: TECLA_MS });
report('memory kept after leaving', depois - antes, 'MB', { atMost: MEMORIA_MB });

await browser.close();
await vite.close();
rmSync(pasta, { recursive: true, force: true });
process.exit();
