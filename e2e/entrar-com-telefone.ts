import { expect, type Page } from '@playwright/test';
import { abrirApp } from './abrir-app';

/** The local back end sends everybody the same. */
export const CODIGO = '123456';

/** From the login screen to wherever the app leads afterwards. */
export async function entrarComTelefone(page: Page, celular: string): Promise<void> {
  await page.getByRole('button', { name: 'Entrar c/ Telefone' }).click();
  await page.getByRole('textbox', { name: 'Celular' }).fill(celular);
  await page.getByRole('button', { name: 'Autenticar', exact: true }).click();
  await page.getByPlaceholder('000000').fill(CODIGO);
  await page.getByRole('button', { name: 'Confirmar' }).click();
}

/** Opens the directory of establishments, signed in. */
export async function abrirAppLogado(page: Page, celular: string): Promise<void> {
  await abrirApp(page);
  await page.getByRole('link', { name: 'Faça login' }).click();
  await entrarComTelefone(page, celular);
  await expect(page).toHaveURL('/');
}
