import { expect, test, type Page } from '@playwright/test';

test.beforeEach(({ page }) => {
  page.on('pageerror', (erro) => {
    throw erro;
  });
});

/** One screen is shown, and none of those below it. */
const mostraUmaTela = (page: Page) =>
  expect(page.locator('#tela').getByRole('heading', { level: 1 })).toHaveCount(1);

test('opens a deep link with the directory below it', async ({ page }) => {
  await page.goto('/sobre-aplicativo');
  await expect(page).toHaveURL('/sobre-aplicativo');
  await page.getByRole('button', { name: 'Voltar' }).click();
  await expect(page).toHaveURL('/');
  await mostraUmaTela(page);
});

test('leads home from an address that does not exist', async ({ page }) => {
  const aviso = page.waitForEvent('console', (m) => m.text().includes('Navegação não permitida'));
  await page.goto('/nao-existe');
  expect((await aviso).text()).toContain('/nao-existe');
  await expect(page).toHaveURL('/');
  await mostraUmaTela(page);
});

test("opens as an establishment's own app, in its colours, also after a reload", async ({
  page,
  baseURL,
}) => {
  const corPrimaria = () =>
    page.evaluate(() =>
      getComputedStyle(document.documentElement).getPropertyValue('--ion-color-primary'),
    );
  await page.goto('/');
  await mostraUmaTela(page);
  await expect(page).toHaveTitle('Tarvo');
  const nossa = await corPrimaria();

  await page.goto(baseURL!.replace('localhost', 'barbearia.localhost'));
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
