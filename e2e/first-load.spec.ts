import { expect, test } from '@playwright/test';
import { abrirApp } from './abrir-app';
import { entrarComTelefone } from './entrar-com-telefone';

const LIMITE_KB = 450;

// What loads behind the first screen starts a second after it: on a busy machine, before the directory has its data.
test.describe.configure({ retries: 2 });

test.beforeEach(({ page }) => {
  page.on('pageerror', (erro) => {
    throw erro;
  });
});

test('everything until the directory can be used is a small transfer', async ({
  page,
  context,
}) => {
  // Known beforehand, the position is not asked for: nothing but the directory loads.
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: -30.03, longitude: -51.22 });
  const rede = await context.newCDPSession(page);
  await rede.send('Network.enable');
  // Not every phone's network takes the smaller Brotli files.
  await rede.send('Network.setExtraHTTPHeaders', { headers: { 'Accept-Encoding': 'gzip' } });
  const arquivos = new Map<string, { url: string; bytes: number }>();
  rede.on('Network.responseReceived', ({ requestId, response }) => {
    arquivos.set(requestId, { url: response.url, bytes: 0 });
  });
  rede.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    const arquivo = arquivos.get(requestId);
    if (arquivo) arquivo.bytes = encodedDataLength;
  });

  await page.goto('/');
  await expect(page.getByRole('button', { name: 'Barbearias' })).toBeVisible();

  const maiores = [...arquivos.values()].sort((a, b) => b.bytes - a.bytes);
  const total = maiores.reduce((soma, { bytes }) => soma + bytes, 0) / 1000;
  const lista = maiores.map(({ url, bytes }) => `${(bytes / 1000).toFixed(1)} kB ${url}`);
  await test.info().attach('transfers', { body: lista.join('\n'), contentType: 'text/plain' });
  expect(total).toBeGreaterThan(LIMITE_KB / 4);
  expect(total, lista.slice(0, 12).join('\n')).toBeLessThan(LIMITE_KB);
});

test('a later visit shows what the device keeps while the server does not answer', async ({
  page,
}) => {
  await abrirApp(page);
  // Signed in, because then the database waits for the identity to be confirmed.
  await page.getByRole('link', { name: 'Faça login' }).click();
  await entrarComTelefone(page, '51999000100');
  await expect(page.getByRole('button', { name: 'Sou Cliente' })).toBeVisible();

  // The page's own files come as always; documents, identity and functions hang.
  await page.route(/google\.firestore|identitytoolkit|securetoken|\/api\//, () => undefined);
  await page.reload();
  await expect(page.getByRole('button', { name: 'Barbearias' })).toBeVisible({ timeout: 5_000 });
  await page.getByRole('searchbox').fill('cantina');
  await expect(page.getByRole('link', { name: 'Cantina da Serra' })).toBeVisible();
});

test('a first visit without a server says so, and goes on when it is back', async ({ page }) => {
  const documentos = /google\.firestore/;
  await page.route(documentos, (pedido) => pedido.abort());
  await page.goto('/');
  await page.getByRole('button', { name: 'Pular' }).click();
  const tentar = page.getByRole('button', { name: 'Tentar novamente' });
  await expect(tentar).toBeVisible({ timeout: 20_000 });
  await page.unroute(documentos);
  await tentar.click();
  await expect(page.getByRole('button', { name: 'Barbearias' })).toBeVisible();
});
