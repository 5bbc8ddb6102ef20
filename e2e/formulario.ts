import { expect, type Locator, type Page } from '@playwright/test';

/** While one screen replaces another, there are two; the last one is the new one. */
export const botao = (page: Page, name: string | RegExp) =>
  page.getByRole('link', { name }).or(page.getByRole('button', { name })).last();

/** A label with its control. */
export const linha = (page: Page, rotulo: string) =>
  page.locator('form-linha', { hasText: rotulo }).last();

/** Pressed a second time, it would be taken back. */
export async function marcar(
  opcao: Locator,
  estado: 'aria-pressed' | 'aria-expanded' = 'aria-pressed',
): Promise<void> {
  await expect(async () => {
    // Unlike the reading, this puts a notice aside, under which the page has no buttons.
    await expect(opcao).toBeVisible();
    const marcada = await opcao.getAttribute(estado, { timeout: 2_000 });
    if (marcada === 'false') await opcao.click();
  }).toPass();
}

/**
 * Sends a form that asks once more. One that has only just opened takes no press that may have been meant for the screen
 * before it.
 */
export async function enviarComSim(page: Page, envio: Locator): Promise<void> {
  const sim = botao(page, 'Sim');
  await expect(async () => {
    if (!(await sim.isVisible())) await envio.click({ timeout: 2_000 });
    await sim.click({ timeout: 2_000 });
  }).toPass();
}

/** By their labels; amounts are typed in cents. */
export async function preencher(page: Page, campos: Record<string, string>): Promise<void> {
  for (const [name, texto] of Object.entries(campos)) {
    await page.getByRole('textbox', { name, exact: true }).last().fill(texto);
  }
}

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

/** A new record of one of the dashboard's lists, or of one category in it. They stay open afterwards. */
export async function adicionar(page: Page, ...listas: string[]): Promise<void> {
  let dentro = page.locator('app-detalhe');
  for (const titulo of listas) {
    // It may say what is still missing.
    const cabecalho = page.getByRole('button', {
      name: new RegExp(`^${titulo}( Informe .+!)?( \\d+)?( Sem horários, .+?)?( Visualizar)?$`),
    });
    dentro = dentro.locator('app-lista-registros').filter({ has: cabecalho }).last();
    await marcar(dentro.locator(cabecalho).last(), 'aria-expanded');
  }
  await dentro.getByRole('link', { name: 'Adicionar', exact: true }).click();
}

/** A choice that only shows what is chosen, and the rest in a dialog. */
export async function marcarEmTodas(page: Page, linha: string, opcao: string): Promise<void> {
  await page
    .locator('form-linha', { hasText: linha })
    .getByRole('button', { name: 'Veja todas' })
    .click();
  await page.locator('ion-modal').getByRole('button', { name: opcao }).click();
}

/** One choice in a field's dialog, which keeps what is typed until it has closed. */
export async function escolherUma(page: Page, campo: string, opcao: string): Promise<void> {
  await page.getByRole('group', { name: campo }).getByRole('button').click();
  const dialogo = page.locator('ion-modal');
  await dialogo.getByRole('button', { name: opcao, exact: true }).click();
  await expect(dialogo).toHaveCount(0);
}

/** What an item of the menu, or a whole category, is offered in, with the price of each in cents. */
export async function adicionarVariacoes(
  page: Page,
  precos: Record<string, string>,
): Promise<void> {
  await linha(page, 'Variações').getByRole('button', { name: 'Adicionar / Editar' }).click();
  const dialogo = page.locator('ion-modal');
  for (const [n, [nome, valor]] of Object.entries(precos).entries()) {
    await dialogo.getByRole('button', { name: 'Adicionar Item' }).click();
    await dialogo.getByRole('textbox', { name: 'Nome' }).nth(n).fill(nome);
    await dialogo.getByRole('textbox', { name: 'Valor' }).nth(n).fill(valor);
  }
  await salvarDialogo(page);
}
