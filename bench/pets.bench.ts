/**
 * The list of 5,000 pets, on a computer four times slower than this one: how long until there is something to read, and
 * until all of them can be searched. At the second visit the device has them.
 */
import { id } from '../backend/demo/demo';
import { semear } from '../e2e/dados';
import { openBrowser } from './browser';
import { report } from './report';
import { enterAsAdministrator, stopApp } from './running-app';

const PETS = 5_000;
const SLOWER = 4;
const FIRST_ROWS_MS = 8_000;

const HOUSE = id('petshop');
const NAMES = 'Thor Luna Mel Bob Nina Fred Amora Theo Maya Simba'.split(' ');

const pet = (n: number) => ({
  id: `pet${n}`,
  nome: `${NAMES[n % NAMES.length]} ${n}`,
  raca: 'SRD',
  sexo: 'Macho',
  castrado: true,
  dataNascimento: '2020-01-01',
  responsaveis: ['+5554999990000'],
});

const browser = await openBrowser();
try {
  const page = await enterAsAdministrator(browser, HOUSE, '51988000096');
  for (let from = 0; from < PETS; from += 1_000) {
    const pets = Array.from({ length: 1_000 }, (_, i) => pet(from + i));
    await semear(
      page,
      Object.fromEntries(pets.map((one) => [`/estabelecimentos/${HOUSE}/pets/${one.id}`, one])),
    );
  }
  // The first visit of its staff binds the app to the establishment, which starts it again.
  await page.goto(`/e/${HOUSE}`);
  await page.waitForTimeout(5_000);

  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
  for (const visit of ['first', 'second']) {
    const start = Date.now();
    await page.goto(`/e/${HOUSE}/pets`);
    await page.locator('app-linha-pet').first().waitFor();
    report(`${visit} visit: first rows`, Date.now() - start, 'ms', { atMost: FIRST_ROWS_MS });
    await page.getByText(/Total de Pets: 5/).waitFor();
    report(`${visit} visit: all of them`, Date.now() - start, 'ms');
    // What is still being stored would slow the next one.
    await page.waitForTimeout(10_000);
  }
} finally {
  await browser.close();
  await stopApp();
}
