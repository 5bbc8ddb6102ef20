/*
 * Walks a visitor through the contact form and on to the terms. The form is sent twice: with the
 * message alone, which must bring up the notice about required fields, and again once name and
 * phone are there. The second sending must be confirmed and leave the form empty.
 */
import { expect } from '@playwright/test';
import { test } from './journey';

test('a visitor writes to the people behind the app and reads the terms', async ({ page }) => {
  await page.goto('/sobre-aplicativo');
  await page.getByRole('textbox', { name: 'Mensagem' }).fill('Gostei muito!');
  await page.getByRole('button', { name: 'Enviar mensagem' }).click();
  // The form decides a moment after the press: by then nothing may have been filled in.
  await expect(page.locator('ion-toast').getByText('Campo Obrigatório!')).toBeVisible();

  await page.getByRole('textbox', { name: 'Nome' }).fill('Joana Prado');
  await page
    .getByRole('textbox', { name: 'Telefone' })
    .pressSequentially('51987650003', { delay: 30 });
  await page.getByRole('button', { name: 'Enviar mensagem' }).click();
  // The digits typed above come back formatted: 51987650003 is shown as (51) 98765-0003.
  await expect(page.getByText("através do seu telefone '(51) 98765-0003'")).toBeVisible();
  await page.getByRole('button', { name: 'Fechar' }).click();
  await expect(page.getByRole('textbox', { name: 'Mensagem' })).toHaveValue('');

  await page.getByText('Termos e Condições de Uso').click();
  await expect(page.getByText('ambiente de demonstração')).toBeVisible();
  await page.goto('/privacidade');
  await expect(page.getByText('ambiente de demonstração')).toBeVisible();
});
