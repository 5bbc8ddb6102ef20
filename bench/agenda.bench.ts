/**
 * The reception's screen on a full day: 300 bookings on 15 agendas, all of them in one list, on a computer four times
 * slower than this one. How soon the rows are there, whether scrolling stutters, and how soon a change made elsewhere
 * shows.
 */
import type { Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { ler, semear } from '../e2e/dados';
import { openBrowser } from './browser';
import { report } from './report';
import { enterAsAdministrator, stopApp } from './running-app';

const AGENDAS = 15;
const BOOKINGS = 300;
const FRAMES = 250;
const SLOWER = 4;

const HOUSE = id('barbearia');
const E = `/estabelecimentos/${HOUSE}`;
/**
 * The Swedish locale writes a date as YYYY-MM-DD. The time zone is fixed, so the day does not
 * depend on where this runs.
 */
const today = new Date().toLocaleDateString('sv', { timeZone: 'America/Sao_Paulo' });

/** A few services and 20 half hours: many share their row's heading. */
async function fillDay(page: Page): Promise<void> {
  // An agenda of the demo lends its fields to the new ones, which differ from it in id and name.
  const model = await ler(page, `${E}/agenda/${id('agendaBruno')}`);
  const { opcoes } = (await ler(page, `${E}/opcoes/servicos`)) as { opcoes: string };
  // The options arrive as JSON text. The pattern picks what follows each `"valor":"`, the set
  // drops repeated values, and the first four remain.
  const services = [...new Set(opcoes.match(/(?<="valor":")[^"]+/g))].slice(0, 4);
  const agendas = Array.from({ length: AGENDAS }, (_, i) => `bench-agenda${i}`);
  await semear(
    page,
    Object.fromEntries(
      agendas.map((agenda, i) => [
        `${E}/agenda/${agenda}`,
        { ...model, id: agenda, nome: `Profissional ${i + 1}` },
      ]),
    ),
  );
  const bookings = Array.from({ length: BOOKINGS }, (_, i) => {
    // Fifteen bookings in a row share a half hour, one for each agenda: 0 to 14 start at 08:00, 15
    // to 29 at 08:30, and the last, 285 to 299, at 17:30.
    const half = Math.floor(i / AGENDAS);
    // Counts half hours from 08:00: for 3, 8 + 1 is 9 and the odd half adds 30 minutes, so 09:30.
    const clock = (n: number) => `${String(8 + (n >> 1)).padStart(2, '0')}:${n % 2 ? '30' : '00'}`;
    const booking = {
      id: `bench-${i}`,
      estabelecimento: HOUSE,
      cliente: { nome: `Cliente ${i}`, telefone: '+5554999123456' },
      usuario: null,
      data: today,
      inicio: clock(half),
      termino: clock(half + 1),
      duracao: '00:30',
      agendas: [agendas[i % AGENDAS]],
      servicos: [services[(i * 7) % services.length]],
      valor: 50,
      situacao: i % 3 ? 'Confirmado' : 'Aguardando Confirmação',
      situacaoPagamento: 'Pendente',
      dataCadastro: new Date().toISOString(),
    };
    return [`${E}/agendamentos/${booking.id}`, booking];
  });
  await semear(page, Object.fromEntries(bookings));
}

/** Times between pictures while the day is scrolled through at a steady pace. */
const scrollThrough = (page: Page) =>
  page.evaluate(async (frames) => {
    const content = document.querySelector('app-agenda ion-content') as HTMLIonContentElement;
    const area = await content.getScrollElement();
    const times: number[] = [];
    // Waits for a picture first, so that the first time measured also runs from one picture to the
    // next.
    let last = await new Promise(requestAnimationFrame);
    for (let i = 0; i < frames; i++) {
      // 60 pixels a picture, 15,000 over the 250 pictures, unless the list ends before.
      area.scrollBy(0, 60);
      const now = await new Promise<number>(requestAnimationFrame);
      times.push(now - last);
      last = now;
    }
    return times;
  }, FRAMES);

const browser = await openBrowser();
try {
  const page = await enterAsAdministrator(browser, HOUSE, '51988000097');
  await fillDay(page);
  const row = page.locator('app-registro-agendamento');
  // Tries again until a row is visible. A missing button or a timeout is swallowed, as the next
  // visit to the page may succeed; the number of tries has no limit.
  while (!(await row.first().isVisible())) {
    await page.goto(`/e/${HOUSE}/a/agenda`);
    await page
      .getByRole('button', { name: 'Todas' })
      .click({ timeout: 5_000 })
      .catch(() => undefined);
    await row
      .first()
      .waitFor({ timeout: 5_000 })
      .catch(() => undefined);
  }
  // What still loads after the first row gets three seconds, so that it does not count as stutter.
  await page.waitForTimeout(3_000);

  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
  const frames = await scrollThrough(page);
  // Three pictures of the screen, measured a little unevenly.
  const slow = frames.filter((time) => time > 50.5);
  // Back to full speed before the clock starts: the change below is not measured on the slowed
  // computer.
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 });

  const started = Date.now();
  // Booking 299 is in the last half hour, from 17:30, which is why the page scrolls to the bottom
  // before looking for it.
  const path = `${E}/agendamentos/bench-${BOOKINGS - 1}`;
  // The stored booking is read and written back whole, with another `cliente`. The time for
  // reading, writing and scrolling is part of the result.
  await semear(page, { [path]: { ...(await ler(page, path)), cliente: { nome: 'Ana Mudança' } } });
  await page.evaluate(async () => {
    const content = document.querySelector('app-agenda ion-content') as HTMLIonContentElement;
    await content.scrollToBottom(0);
  });
  await page.getByText('Ana Mudança').waitFor();
  const changed = Date.now() - started;

  report(`frames over 50 ms, of ${FRAMES}`, slow.length, '', { atMost: 0 });
  report('longest frame', Math.max(...frames), 'ms', { atMost: 50.5 });
  report('until a change made elsewhere is on screen', changed, 'ms', { atMost: 1_000 });
} finally {
  await browser.close();
  await stopApp();
}
