/*
 * Checks the side menu in two sizes. On a wide screen it stands beside the page, hides for the
 * monthly report and is back on the next page. On a narrow one it has to close after a choice that
 * comes during its opening.
 */
import { expect } from '@playwright/test';
import { entrarComTelefone } from './entrar-com-telefone';
import { test } from './journey';

test.use({ viewport: { width: 1280, height: 800 }, isMobile: false, hasTouch: false });

test('the menu stands beside the screen, but gives way where the whole width is needed', async ({
  page,
  appProprio,
}) => {
  await page.goto(appProprio);
  const menu = page.getByRole('navigation', { name: 'menu' });
  await menu.getByRole('link', { name: 'Login', exact: true }).click();
  await entrarComTelefone(page, '51999000010');
  await expect(page).toHaveURL(/\/a$/);

  await menu.getByRole('link', { name: 'Relatório Mensal' }).click();
  await expect(page).toHaveURL(/relatorios\/mensal$/);
  await expect(menu).toBeHidden();

  await page.getByRole('button', { name: 'Menu' }).last().click();
  await menu.getByRole('link', { name: 'Sobre o Aplicativo' }).press('Enter');
  await expect(page).toHaveURL(/sobre-aplicativo$/);
  await expect(menu).toBeVisible();
});

test('the menu closes behind a choice that was made while it was still opening', async ({
  page,
}) => {
  // Replaces the wide size set for the whole file, so that the menu has to be opened by its
  // button.
  await page.setViewportSize({ width: 390, height: 844 });
  await page.goto('/sobre-aplicativo');
  const abrir = page.getByRole('button', { name: 'Menu' });
  const escolha = page.locator('app-menu').getByText('Login', { exact: true });
  // Its choices are loaded when it opens for the first time.
  const menu = page.locator('ion-menu');
  await abrir.click();
  await expect(escolha).toBeVisible();
  // Its own key closes it only once it has opened.
  const aberto = () => menu.evaluate((um) => (um as HTMLIonMenuElement).isOpen());
  await expect.poll(aberto).toBe(true);
  await page.keyboard.press('Escape');
  await expect(menu).toBeHidden();

  // The first round has loaded the choices, so this time they are there before the opening ends.
  await abrir.click();
  await expect(menu).toBeVisible();
  // A normal click would wait until the moving element stands still; the dispatched event arrives
  // at once.
  await escolha.dispatchEvent('click');
  await expect(page).toHaveURL(/login$/);
  await expect(menu).toBeHidden();
});
