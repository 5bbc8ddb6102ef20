/*
 * Browser journeys around how the app starts and starts again: by deep link, at unknown addresses,
 * without browser storage, after its page has been put aside, and as the app of a single
 * establishment. Each test drives its page through addresses and buttons, and runs scripts inside
 * the page where no click can bring the state about.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { abrirApp, pularLocalizacao } from './abrir-app';
import { abrirAppLogado } from './entrar-com-telefone';
import { test } from './journey';

test('opens a deep link with the directory below it', async ({ page }) => {
  await page.goto('/sobre-aplicativo');
  await expect(page).toHaveURL('/sobre-aplicativo');
  await page.getByRole('button', { name: 'Voltar', exact: true }).click();
  await pularLocalizacao(page);
});

for (const endereco of ['/nao-existe', '/admin']) {
  test(`leads home from ${endereco}, where there is nothing`, async ({ page }) => {
    // The wait begins before the navigation, since the warning may come while goto is still
    // running. It matches on the text, so other console output does not end it.
    const aviso = page.waitForEvent('console', (m) => m.text().includes('Navegação não permitida'));
    await page.goto(endereco);
    expect((await aviso).text()).toContain(endereco);
    await pularLocalizacao(page);
  });
}

test('opens where the browser keeps nothing on the device', async ({ page }) => {
  await page.addInitScript(() => {
    const recusar = () => {
      throw new DOMException('Access is denied', 'SecurityError');
    };
    for (const armazem of ['localStorage', 'indexedDB']) {
      // Merely reading window.localStorage or window.indexedDB throws, before any method is
      // called. Init scripts run ahead of the page's own, so the app meets this from its first
      // line.
      Object.defineProperty(window, armazem, { get: recusar });
    }
  });
  await abrirApp(page);
});

test('a left page that the browser keeps holds up no other, and starts anew when it is shown again', async ({
  page,
  context,
}) => {
  await page.goto('/');
  const outra = await context.newPage();
  await outra.goto('/');
  /** Writes for as long as the page lives, or once. */
  const gravar = (pagina: Page, semFim: boolean) =>
    pagina.evaluate(async (semFim) => {
      const abertura = indexedDB.open('disputado');
      abertura.onupgradeneeded = () => abertura.result.createObjectStore('valores');
      await new Promise((resolve) => (abertura.onsuccess = resolve));
      // Both pages share one context and so one database, where readwrite transactions on the same
      // store run one after another, also across pages.
      const transacao = abertura.result.transaction('valores', 'readwrite');
      const escrever = () => {
        const pedido = transacao.objectStore('valores').put(1, 1);
        // A new put from within the success handler keeps the transaction active, so it does not
        // complete by itself and goes on holding the store.
        if (semFim) pedido.onsuccess = escrever;
      };
      escrever();
      if (!semFim) await new Promise((resolve) => (transacao.oncomplete = resolve));
    }, semFim);
  const mudar = (tipo: string) =>
    page.evaluate((t) => {
      dispatchEvent(new PageTransitionEvent(t, { persisted: true }));
    }, tipo);

  await gravar(page, true);
  // Sent by hand while the page in fact stays open: the event alone must make it give up its
  // transaction. Otherwise the next gravar waits for its oncomplete until the test times out.
  await mudar('pagehide');
  await gravar(outra, false);

  // Registered before the event is sent, as the reload might be over before a later wait began.
  const recomeco = page.waitForEvent('load');
  await mudar('pageshow');
  await recomeco;
});

test('leads the staff straight on when it starts again to stay with their establishment', async ({
  page,
}) => {
  await abrirAppLogado(page, '51999000040');
  const painel = `/admin/e/${id('restaurante')}`;
  await page.goto(painel);
  // goto has already waited for the first load, so this is a second one, from the app starting
  // again. The listener below is added after it and records only later navigations.
  await page.waitForEvent('load');
  const enderecos: string[] = [];
  page.on('framenavigated', (frame) => enderecos.push(new URL(frame.url()).pathname));
  await expect(page.getByRole('heading', { name: 'Cantina' })).toBeVisible();
  await expect(page).toHaveURL(painel);
  // Checked last, when heading and address have settled: a list still being filled would pass
  // without proving anything.
  expect(enderecos).not.toContain(`/e/${id('restaurante')}/a`);
});

test('says that an establishment is gone', async ({ page }) => {
  await page.goto('/e/EstabelecimentoAntigo/a');
  await expect(page.getByText('Estabelecimento não encontrado!')).toBeVisible();
});

test("opens as an establishment's own app, in its colours, also after a reload", async ({
  page,
  appProprio,
}) => {
  const corPrimaria = () =>
    page.evaluate(() =>
      getComputedStyle(document.documentElement).getPropertyValue('--ion-color-primary'),
    );
  await abrirApp(page);
  await expect(page).toHaveTitle('Tarvo');
  const nossa = await corPrimaria();

  await page.goto(appProprio);
  // Both rounds end in a reload, so the menu below is looked at after the second one.
  for (const _vez of ['first', 'reloaded']) {
    await expect(page).toHaveTitle('Barbearia Navalha');
    await expect(page).toHaveURL(/\/e\/\w+\/a$/);
    await expect.poll(corPrimaria).not.toBe(nossa);
    await page.reload();
  }

  // The menu offers the establishment's pages, and no other establishments.
  await page.getByRole('button', { name: 'Menu' }).click();
  await expect(page.getByRole('link', { name: 'Meus Horários' })).toBeVisible();
  await expect(page.getByText('Estabelecimentos', { exact: true })).toHaveCount(0);
});
