import { expect, type Page } from '@playwright/test';

/** While one screen replaces another, there are two; the last one is the new one. */
export const botao = (page: Page, name: string | RegExp) =>
  page.getByRole('link', { name }).or(page.getByRole('button', { name })).last();

/** A form takes nothing in its first moments. */
export async function salvar(page: Page): Promise<void> {
  const formulario = page.url();
  await expect(async () => {
    if (page.url() !== formulario) return;
    await page.getByRole('button', { name: 'Salvar' }).last().click({ timeout: 1_000 });
    await expect(page).not.toHaveURL(formulario, { timeout: 3_000 });
  }).toPass();
}
