import { expect } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { criarPessoa, semear } from './dados';
import { entrarComTelefone } from './entrar-com-telefone';
import { test } from './journey';

const RESTAURANTE = id('restaurante');
const ADMIN = `/admin/e/${RESTAURANTE}`;

test('an overdue invoice is paid by Pix, and its notice is gone', async ({ page }) => {
  const usuario = await criarPessoa(page, '51988000301', 'Tesoureira');
  await semear(page, {
    [`/estabelecimentos/${RESTAURANTE}/administradores/${usuario}`]: { usuario },
  });
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, '51988000301');
  await expect(page).not.toHaveURL(/login/);
  const aviso = page.getByText('Fatura(s) VENCIDA(S)!');
  await expect(async () => {
    // The first visit of its staff binds the app to the establishment, which starts it again.
    await page.goto(ADMIN);
    await expect(aviso).toBeVisible({ timeout: 6_000 });
  }).toPass();

  await page.getByRole('link', { name: 'Visualizar' }).first().click();
  await expect(page).toHaveURL(`${ADMIN}/faturas`);
  await page.getByRole('link', { name: 'Realizar Pagamento' }).click();
  await expect(page.getByText('Total Pagamento (R$)')).toBeVisible();
  await expect(page.getByText('89,90').last()).toBeVisible();
  const pagar = page.getByRole('button', { name: 'Realizar Pagamento' }).last();
  await expect(async () => {
    await pagar.click({ timeout: 1_000 });
    await page.getByRole('button', { name: 'Sim' }).click({ timeout: 2_000 });
  }).toPass();
  await page.getByRole('button', { name: 'Fechar' }).click();

  await expect(page).toHaveURL(`${ADMIN}/faturas`);
  await expect(page.getByRole('button', { name: 'Copiar Chave Pix' })).toBeVisible();
  await expect(page.getByText('Nenhuma fatura em aberto até o momento!')).toBeVisible();
  await page.goto(ADMIN);
  await expect(page.getByText('Cantina da Serra').last()).toBeVisible();
  await expect(aviso).toBeHidden();
});
