/**
 * A reception far away from the server, 300 ms a round trip: how soon a client's open visits and entries are paid after
 * the press on "Confirmar". Beside it the same without the distance.
 */
import type { Browser } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { ler, semear } from '../e2e/dados';
import { openBrowser } from './browser';
import { report } from './report';
import { enterAsAdministrator, stopApp } from './running-app';

const LATENCY = 300;
/** Records that are paid together, and the milliseconds that it may take. */
const GOALS: [records: number, goal: number][] = [
  [20, 2_500],
  [60, 6_000],
];
const E = `/estabelecimentos/${id('barbearia')}`;

/** Half of them visits, half of them entries. */
function debts(client: string, records: number): Record<string, Record<string, unknown>> {
  const common = { data: '2026-11-05', situacaoPagamento: 'Pendente', valor: 19.99 };
  const visit = { usuario: client, inicio: '09:30', situacao: 'Realizado' };
  const sale = { tipo: 'Entrada', cliente: client, dataLancamento: '2026-11-05T12:00:00.000Z' };
  const all = Array.from({ length: records }, (_, i) => {
    // Even numbers become visits and odd ones entries, so record 0 is a visit, the one whose
    // payment `pay` waits for.
    const [collection, value] = i % 2 ? ['lancamentos', sale] : ['agendamentos', visit];
    const one = { id: `${client}-${i}`, ...common, ...value };
    return [`${E}/${collection}/${one.id}`, one];
  });
  // The client's own document goes in with the debts, under the id that `pay` puts in the address
  // of the page.
  return { ...Object.fromEntries(all), [`${E}/clientes/${client}`]: { id: client, nome: client } };
}

async function pay(browser: Browser, records: number, latency: number): Promise<number> {
  // Each run signs in with a phone of its own: 20 records give the endings 00020 and 00320, 60
  // give 00060 and 00360. The client's id differs in the same way, so no run finds the debts of
  // another one already paid.
  const phone = `519880${String(records + latency).padStart(5, '0')}`;
  const client = `cliente-${records}-${latency}`;
  const page = await enterAsAdministrator(browser, id('barbearia'), phone);
  await semear(page, debts(client, records));
  await page.goto(`/e/${id('barbearia')}/clientes/${client}/financeiro`);
  await page.getByRole('button', { name: 'Efetuar Pag./Rec.' }).click();
  const dialog = page.locator('ion-modal').last();
  await dialog.getByRole('checkbox', { name: 'Marcar Todos' }).check();
  await page.waitForTimeout(1_000);

  // The distance begins only here, so signing in, seeding and opening the dialog run at full
  // speed. A throughput of -1 sets no limit, which leaves the round trip as the only thing that is
  // slowed.
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Network.emulateNetworkConditions', {
    offline: false,
    latency,
    downloadThroughput: -1,
    uploadThroughput: -1,
  });
  await dialog.getByRole('button', { name: 'Salvar' }).click();
  const confirm = page.getByRole('button', { name: 'Confirmar' });
  await confirm.waitFor();
  await page.waitForTimeout(500);
  // The clock starts when the confirmation has been on screen for half a second, so its opening is
  // not counted.
  const start = Date.now();
  await confirm.click();
  const first = `${E}/agendamentos/${client}-0`;
  while ((await ler(page, first))?.['situacaoPagamento'] === 'Pendente') {
    if (Date.now() - start > 60_000) throw new Error('It was not paid');
    // The pause between two reads, and the read itself, are the grain of the result: it can be
    // later than the payment by about that much.
    await page.waitForTimeout(20);
  }
  const stored = Date.now() - start;
  await page.context().close();
  return stored;
}

const browser = await openBrowser();

try {
  for (const [records, goal] of GOALS) {
    // One run after the other, so that they don't compete for the machine.
    const near = await pay(browser, records, 0);
    const far = await pay(browser, records, LATENCY);
    const beside = `without the distance ${near}`;
    report(`${records} records paid together`, far, 'ms', { atMost: goal, beside });
  }
} finally {
  await browser.close();
  await stopApp();
}
