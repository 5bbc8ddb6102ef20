import { expect, type Locator, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { criarPessoa, semear } from './dados';
import { entrarComTelefone } from './entrar-com-telefone';

const RESTAURANTE = id('restaurante');
export const E = `/estabelecimentos/${RESTAURANTE}`;
export const PEDIDOS = `${E}/restaurante/pedidos/realizados`;

/** "yyyy-MM-dd" */
export const hoje = () => new Date().toLocaleDateString('sv', { timeZone: 'America/Sao_Paulo' });

/** Somebody of the test's own administers the restaurant, and opens the management of its orders. */
export async function administrar(page: Page, telefone: string, alvo: Locator): Promise<void> {
  const usuario = await criarPessoa(page, telefone, 'Teste');
  await semear(page, { [`${E}/administradores/${usuario}`]: { usuario } });
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, telefone);
  await expect(page).not.toHaveURL(/login/);
  await expect(async () => {
    // The first visit of its staff binds the app to the establishment, which starts it again.
    await page.goto(`/e/${RESTAURANTE}/r/gestao`);
    await expect(alvo).toBeVisible({ timeout: 5_000 });
  }).toPass();
}
