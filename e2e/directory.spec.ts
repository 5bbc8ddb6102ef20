/*
 * Checks how a visitor without an account reaches an establishment: by city and category, by
 * search, or by position. The journeys work on what the start page shows and then read the address
 * and the title, which tell whether an establishment has become current. Two of them change the
 * browser before the app opens, and one cuts the network after it. The last one signs in and looks
 * at the groups of the menu instead.
 */
import { expect } from '@playwright/test';
import { abrirApp, ficarSemRede } from './abrir-app';
import { abrirAppLogado } from './entrar-com-telefone';
import { test } from './journey';

test('finds an establishment by city and category, and another by its name', async ({ page }) => {
  await abrirApp(page);
  const restaurantes = page.getByRole('button', { name: 'Restaurantes' });
  const barbearias = page.getByRole('button', { name: 'Barbearias' });
  await expect(barbearias).toBeVisible();
  await expect(restaurantes).toContainText('Gramado');

  await page.getByRole('button', { name: 'Selecione sua cidade' }).click();
  await page.getByRole('button', { name: 'Porto Alegre', exact: true }).click();
  // Restaurantes was offered for Gramado before; with Porto Alegre chosen it must be gone, which
  // shows that the categories follow the city.
  await expect(restaurantes).toHaveCount(0);
  await barbearias.click();
  // The category was clicked, yet an establishment opens directly, with its own title.
  await expect(page).toHaveURL(/\/e\/\w+\/a$/);
  await expect(page).toHaveTitle('Barbearia Navalha');
  await expect(barbearias).toBeHidden();

  await page.getByRole('button', { name: 'Voltar', exact: true }).click();
  await expect(page).toHaveURL('/');
  await expect(page).toHaveTitle('Tarvo');
  await expect(page.getByRole('button', { name: 'Porto Alegre' })).toBeVisible();

  // The browser's own button leads nowhere, and makes no establishment current.
  const recusa = page.waitForEvent('console', (m) => m.text().includes('NavegacaoGuard'));
  // The wait for the console message was set up before going back, since a message that came
  // earlier than its listener would be missed.
  await page.goBack();
  await recusa;
  await expect(page).toHaveURL('/');
  await expect(page).toHaveTitle('Tarvo');

  // In whatever city, by what it does, and also without the accent.
  const busca = page.getByRole('searchbox');
  await busca.fill('clinica');
  await page.getByRole('link', { name: 'Clínica Bem Viver' }).click();
  await expect(page).toHaveTitle('Clínica Bem Viver');

  // The choice is remembered.
  await page.goto('/');
  await expect(page.getByRole('button', { name: 'Porto Alegre' })).toBeVisible();
  await busca.fill('xyzxyz');
  await expect(page.getByText('Nenhum resultado encontrado')).toBeVisible();
  await page.getByRole('button', { name: 'Limpar' }).click();
  await expect(page.getByText('Nenhum resultado encontrado')).toBeHidden();
});

test('finds what was typed without a connection as soon as there is one again', async ({
  page,
  context,
}) => {
  await abrirApp(page);
  await expect(page.getByRole('button', { name: 'Barbearias' })).toBeVisible();
  // Only after the first screen is complete: the start page itself needs the network.
  await ficarSemRede(page);
  const falha = page.waitForEvent('requestfailed', (pedido) => pedido.url().endsWith('.js'));
  await page.getByRole('searchbox').fill('clinica');
  // A script must really have failed before the network returns. Otherwise the search could simply
  // succeed at the first try and the journey would prove nothing about trying again.
  await falha;
  await context.setOffline(false);
  await expect(page.getByRole('link', { name: 'Clínica Bem Viver' })).toBeVisible();
});

test('shows the nearest city where the position may be read, without asking', async ({
  page,
  context,
}) => {
  // Both the permission and the position are set before the first load, because the page is
  // expected to pick Gramado with no click. The missing Barbearias confirms that the list was
  // narrowed to that city too.
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: -29.38, longitude: -50.87 });
  await page.goto('/');
  await expect(page.getByRole('button', { name: 'Gramado', exact: true })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Restaurantes' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Barbearias' })).toHaveCount(0);
});

test('offers the cities also when the browser does not tell whether it may know the position', async ({
  page,
}) => {
  // Init scripts run before the page's own, so the app never sees navigator.permissions. Added
  // after abrirApp, it would come too late for the page already open.
  await page.addInitScript(() => {
    Object.defineProperty(navigator, 'permissions', { value: undefined });
  });
  await abrirApp(page);
  await page.getByRole('button', { name: 'Selecione sua cidade' }).click();
  await expect(page.getByRole('dialog', { name: 'Cidades Próximas' })).toBeVisible();
});

test("a group opens again after the browser's own Back", async ({ page }) => {
  await abrirAppLogado(page, '51999000100');
  const grupo = page.getByRole('button', { name: 'Sou Cliente' });
  await grupo.click();
  await expect(grupo).toBeHidden();
  await page.goBack();
  await page.getByRole('button', { name: 'Voltar', exact: true }).click();
  // The same button as at the start: it has to react a second time, although the group was left by
  // the browser's Back and not by the app's button.
  await grupo.click();
  await expect(page).toHaveURL('/itens');
});
