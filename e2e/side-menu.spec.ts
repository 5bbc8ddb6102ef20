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
