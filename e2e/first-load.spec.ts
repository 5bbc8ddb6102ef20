/*
 * Guards how much the app loads, and how it behaves when files or the server are slow or out of
 * reach. Transfers are measured in two ways: through the browser's network events for the
 * directory, and through the page's own resource timings for single screens. The other tests hold
 * back or break off chosen requests and check what can still be seen and used. Whatever is to be
 * held back or delayed has to be set up before the page load it should affect.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { abrirApp, ficarSemRede } from './abrir-app';
import { abrirAppLogado, entrarComTelefone } from './entrar-com-telefone';
import { test } from './journey';
import { semEsperas } from './relogio';

/**
 * Counted in units of 1000 bytes, as the sums below are.
 */
const LIMITE_KB = 450;
const LUGAR = {
  permissions: ['geolocation'],
  geolocation: { latitude: -30.03, longitude: -51.22 },
};

/** Documents, identity and functions; the page's own files come as always. */
const SERVIDOR = /google\.firestore|identitytoolkit|securetoken|executarFuncao|\/api\//;

/**
 * What works behind a screen and what loads ahead begin after a pause. They count as no part of it, and on a busy machine
 * would come before its data: here no such pause ends. What the browser kept shortens it, so the page learns of none.
 */
const adiarSegundoPlano = async (page: Page) => {
  await semEsperas(page, 'setInterval', 1_000);
  await page.addInitScript(() => {
    // Only this one way of asking is emptied. The measurement further down uses getEntries, which
    // still tells everything.
    performance.getEntriesByType = () => [];
  });
};

test('everything until the directory can be used is a small transfer', async ({
  page,
  context,
}) => {
  // Known beforehand, the position is not asked for: nothing but the directory loads.
  await context.grantPermissions(LUGAR.permissions);
  await context.setGeolocation(LUGAR.geolocation);
  const rede = await context.newCDPSession(page);
  // Without this the session reports no network events, so it comes before the page is opened.
  await rede.send('Network.enable');
  // Not every phone's network takes the smaller Brotli files.
  await rede.send('Network.setExtraHTTPHeaders', { headers: { 'Accept-Encoding': 'gzip' } });
  // An address and its size arrive in two separate events, joined by the id of the request. What
  // never finishes loading stays at 0 bytes.
  const arquivos = new Map<string, { url: string; bytes: number }>();
  rede.on('Network.responseReceived', ({ requestId, response }) => {
    arquivos.set(requestId, { url: response.url, bytes: 0 });
  });
  rede.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    const arquivo = arquivos.get(requestId);
    if (arquivo) arquivo.bytes = encodedDataLength;
  });

  // Scripts added this way run only in documents opened afterwards, hence before the address is
  // visited.
  await adiarSegundoPlano(page);
  await page.goto('/');
  await expect(page.getByRole('button', { name: 'Barbearias' })).toBeVisible();

  const maiores = [...arquivos.values()].sort((a, b) => b.bytes - a.bytes);
  const total = maiores.reduce((soma, { bytes }) => soma + bytes, 0) / 1000;
  const lista = maiores.map(({ url, bytes }) => `${(bytes / 1000).toFixed(1)} kB ${url}`);
  await test.info().attach('transfers', { body: lista.join('\n'), contentType: 'text/plain' });
  // A lower bound of 112.5 kB: a measurement that missed the files would otherwise pass as a small
  // transfer.
  expect(total).toBeGreaterThan(LIMITE_KB / 4);
  // On failure the message names the twelve largest files; the attachment holds the whole list on
  // every run.
  expect(total, lista.slice(0, 12).join('\n')).toBeLessThan(LIMITE_KB);
});

const BARBEARIA = `/e/${id('barbearia')}`;
const CANTINA = `/e/${id('restaurante')}`;

/** Who opens screens from which one, each with its title. Reports are missing: they bring a grid. */
const AREAS: { celular: string; inicio: [string, string]; telas: Record<string, string> }[] = [
  {
    celular: '51999000100',
    inicio: ['/', 'Tarvo'],
    telas: {
      [`${BARBEARIA}/a`]: 'Barbearia Navalha',
      [`${BARBEARIA}/a/agende-agora`]: 'Agendamento',
      [`${BARBEARIA}/a/meus-horarios`]: 'Meus Horários',
      [`${CANTINA}/r/cardapio`]: 'Cardápio',
      [`${CANTINA}/r/pedido`]: 'Pedido',
      '/cadastro': 'Configurações',
    },
  },
  {
    celular: '51999000010',
    inicio: [`${BARBEARIA}/a`, 'Barbearia Navalha'],
    telas: {
      [`${BARBEARIA}/a/agenda`]: 'Agenda',
      [`${BARBEARIA}/clientes`]: 'Clientes',
      [`${BARBEARIA}/clientes/${id('ana')}`]: 'Cliente',
      [`${BARBEARIA}/financeiro`]: 'Situação Financeira',
      [`/admin${BARBEARIA}`]: 'Estabelecimento',
    },
  },
  {
    celular: '51999000040',
    inicio: [`${CANTINA}/r/inicio`, 'Cantina da Serra'],
    telas: {
      [`${CANTINA}/r/gestao`]: 'Gestão de Pedidos',
      [`/admin${CANTINA}/r/configuracoes`]: 'Configurações',
    },
  },
  {
    celular: '51999000001',
    inicio: ['/', 'Tarvo'],
    telas: { '/admin/configuracoes': 'Configurações Tarvo', '/admin/e': 'Estabelecimentos' },
  },
];
/**
 * Holds for each screen by itself, not for the sum of an area.
 */
const LIMITE_AREA_KB = 150;

for (const { celular, inicio, telas } of AREAS) {
  test(`what each area adds for ${celular} is a small transfer`, async ({ page, browser }) => {
    await page.goto('/cadastro/login');
    await entrarComTelefone(page, celular);
    await expect(page).toHaveURL('/');
    // The sign-in is kept in IndexedDB, which the saved state leaves out unless asked for it.
    const storageState = await page.context().storageState({ indexedDB: true });

    for (const [tela, titulo] of Object.entries(telas)) {
      // A new context per screen starts signed in but with an empty cache, so no screen profits
      // from files that an earlier one loaded.
      const context = await browser.newContext({
        storageState,
        ...LUGAR,
        extraHTTPHeaders: { 'Accept-Encoding': 'gzip' },
      });
      const nova = await context.newPage();
      await adiarSegundoPlano(nova);
      // The starting screen fills the cache and its figure is dropped. The second call then counts
      // only the scripts that the screen adds.
      await scriptsBaixados(nova, ...inicio);
      const kb = await scriptsBaixados(nova, tela, titulo);
      // A soft check lets the remaining screens be measured even if this one is too large.
      expect.soft(kb, tela).toBeLessThan(LIMITE_AREA_KB);
      await context.close();
    }
  });
}

/** Opens a screen and tells how many kilobytes came over the network for it. */
async function scriptsBaixados(page: Page, tela: string, titulo: string): Promise<number> {
  // A file taken from the cache has a transfer size of 0 and is left out. Of the others the
  // compressed body counts, without headers. Each page load starts a new list, so nothing from the
  // screen before is included.
  const medir = () =>
    page.evaluate(() =>
      performance
        .getEntries()
        .filter((arquivo) => arquivo instanceof PerformanceResourceTiming)
        .filter(({ name, transferSize }) => name.endsWith('.js') && transferSize > 0)
        .reduce((soma, { encodedBodySize }) => soma + encodedBodySize / 1000, 0),
    );
  await page.goto(tela);
  await expect(page.getByRole('heading', { level: 1, name: titulo, exact: true })).toBeVisible();
  // Measures every second until two results are equal: 90, 120, 120 gives 120. NaN equals nothing,
  // so even a first result of 0 is measured again.
  for (let antes = NaN; ;) {
    const agora = await medir();
    if (agora === antes) return agora;
    antes = agora;
    await page.waitForTimeout(1_000);
  }
}

test('the first question of a first visit waits for no second file', async ({ page }) => {
  // A handler that neither answers nor continues leaves the request hanging, so whatever is needed
  // here has to come with the first files.
  await page.route('**/chunk-*.js', () => undefined);
  await page.goto('/');
  await page.getByRole('button', { name: 'Pular' }).click();
  await expect(page.getByRole('button', { name: 'Barbearias' })).toBeVisible();
});

test('a link to a screen has its code come in few files while the establishment is asked for', async ({
  page,
}) => {
  await adiarSegundoPlano(page);
  for (const [tela, componente] of [
    [`${CANTINA}/r/cardapio`, 'app-cardapio'],
    [`${BARBEARIA}/a/agende-agora`, 'app-agende-agora'],
  ]) {
    // With the server silent, the screen's code has to arrive without waiting for any data.
    await page.route(SERVIDOR, () => undefined);
    const partes: string[] = [];
    // The listener of the first round stays on, but it fills that round's own array and does not
    // disturb the second count.
    page.on('request', (pedido) => pedido.url().includes('/chunk-') && partes.push(pedido.url()));
    // Set up before the page is opened, or the answer could pass unnoticed. The file is recognised
    // by the component's name in its text.
    const codigo = page.waitForResponse(
      async (parte) => parte.url().includes('/chunk-') && (await parte.text()).includes(componente),
    );
    await page.goto(tela);
    await codigo;
    // What it needs is asked for at once.
    await page.waitForTimeout(1_000);
    // Each address counts once, so up to 31 different files are allowed.
    expect(new Set(partes).size, tela).toBeLessThan(32);
    await page.unrouteAll();
  }
});

test('a later visit shows what the device keeps while the server does not answer', async ({
  page,
}) => {
  // Signed in, because then the database waits for the identity to be confirmed.
  await abrirAppLogado(page, '51999000100');
  // Seen while the server still answers, so that the signed-in directory has loaded before the
  // requests are held back.
  await expect(page.getByRole('button', { name: 'Sou Cliente' })).toBeVisible();

  // What the device shows by itself, not what the database takes from there after ten seconds.
  await semEsperas(page, 'setTimeout', 10_000, '/');
  // Requests are left hanging rather than refused: the app gets no error that would tell it to
  // fall back on what it keeps.
  await page.route(SERVIDOR, () => undefined);
  await page.reload();
  await expect(page.getByRole('button', { name: 'Barbearias' })).toBeVisible();

  // A card that leads straight to an establishment has read it beforehand.
  await page.getByRole('button', { name: 'Restaurantes' }).click();
  await expect(page.getByRole('heading', { name: 'Cantina da Serra' })).toBeVisible();

  // What the device does not keep is waited for under a sign, and not for ever.
  await page.goto(`/e/${id('operadora')}`);
  // First the sign of waiting, then the message, and after closing it the directory is usable
  // again.
  await expect(page.getByRole('progressbar', { name: 'Carregando' })).toBeVisible();
  await expect(page.getByText('Sem conexão com o servidor')).toBeVisible();
  await page.getByRole('button', { name: 'Fechar' }).click();
  await expect(page.getByRole('button', { name: 'Barbearias' })).toBeVisible();
});

test("an establishment's own app opens from what the device keeps", async ({
  page,
  appProprio,
}) => {
  await page.goto(appProprio);
  await page.getByRole('link', { name: 'Fazer Login' }).click();
  await entrarComTelefone(page, '51999000100');
  await expect(page).toHaveURL(/\/a$/);
  await expect(page.getByRole('link', { name: 'Meus Horários' })).toBeVisible();

  // The visit above, with the server answering, has left on the device what this second opening
  // must show.
  await semEsperas(page, 'setTimeout', 10_000, '/');
  await page.route(SERVIDOR, () => undefined);
  await page.goto(appProprio);
  await expect(page).toHaveTitle('Barbearia Navalha');
  await expect(page.getByText('Corte, barba e conversa boa')).toBeVisible();
});

test('a first visit without a server says so, and goes on when it is back', async ({ page }) => {
  const documentos = /google\.firestore/;
  // Refused at once, unlike the hanging requests elsewhere, so the app learns of the failure
  // without waiting.
  await page.route(documentos, (pedido) => pedido.abort());
  await page.goto('/');
  await page.getByRole('button', { name: 'Pular' }).click();
  const tentar = page.getByRole('button', { name: 'Tentar novamente' });
  await expect(tentar).toBeVisible();
  await tentar.click();
  // The first retry is pressed while documents are still refused. Once they come through again,
  // the directory has to appear without another click.
  await expect(tentar).toBeHidden();
  await page.unroute(documentos);
  await expect(page.getByRole('button', { name: 'Barbearias' })).toBeVisible();
});

test('a start that the network broke off can be tried again', async ({ page }) => {
  const partes = '**/main-*.js';
  await page.route(partes, (pedido) => pedido.abort());
  await page.goto('/');
  const tentar = page.getByRole('button', { name: 'Tentar novamente' });
  await expect(tentar).toBeVisible();
  // Here the way is cleared before the retry, so that a single click has to be enough.
  await page.unroute(partes);
  await tentar.click();
  await expect(page.getByRole('button', { name: 'Pular' })).toBeVisible();
});

test('what has not been loaded when the network goes says so, and comes once it is back', async ({
  page,
  context,
}) => {
  // Otherwise the login screen and the menu could be loaded ahead, and nothing would be missing
  // once the network goes.
  await adiarSegundoPlano(page);
  await abrirApp(page);
  await ficarSemRede(page);
  await page.getByRole('link', { name: 'Faça login' }).click();
  await expect(page.getByText('Não foi possível abrir a tela')).toBeVisible();
  await page.getByRole('button', { name: 'Menu' }).click();
  await expect(page.getByText('Não foi possível carregar o menu')).toBeVisible();

  // Nothing is clicked after this: the open menu has to fill itself when the network returns.
  await context.setOffline(false);
  await expect(page.getByRole('link', { name: 'Sobre o Aplicativo' })).toBeVisible();
});
