import { expect, type Page } from '@playwright/test';

/** While one screen replaces another, there are two; the last one is the new one. */
export const botao = (page: Page, name: string | RegExp) =>
  page.getByRole('link', { name }).or(page.getByRole('button', { name })).last();

/** A screen that has saved leaves. */
export async function salvar(page: Page): Promise<void> {
  const formulario = page.url();
  await page.getByRole('button', { name: 'Salvar' }).last().click();
  await expect(page).not.toHaveURL(formulario);
}

/** A dialog that has saved closes. */
export async function salvarDialogo(page: Page): Promise<void> {
  await page.locator('ion-modal').last().getByRole('button', { name: 'Salvar' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
}
