import { expect, type Page } from '@playwright/test';

/** Opens the directory of establishments. */
export async function abrirApp(page: Page): Promise<void> {
  await page.goto('/');
  await pularLocalizacao(page);
}

/** The first visit, and the first after signing out, asks for the position before it shows the establishments. */
export async function pularLocalizacao(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Pular' }).click();
  // While one screen replaces another, there are two.
  await expect(page.getByText('Barbearia Navalha')).toHaveCount(1);
  await expect(page).toHaveURL('/');
}

/** Once it has started the framework loads small parts of its own, which fails aloud when the network goes meanwhile. */
export async function ficarSemRede(page: Page): Promise<void> {
  await page.waitForFunction(() => 'focusVisible' in document.querySelector('ion-app')!);
  await page.context().setOffline(true);
}
