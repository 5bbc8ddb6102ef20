/*
 * Two journeys fill a restaurant's cart and compare it with the stored order. The first builds a
 * pizza step by step and checks the price after the choices that change it, then checks how the
 * cart splits that price. The second adds a dish offline and expects it to reach the server after
 * reconnecting. Both create their own person, under whose id the cart is stored, so they do not
 * share one.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import type { ItemPedido } from '../src/app/restaurant/pedido.model';
import { ehTaxaEntrega } from '../src/app/restaurant/precos.rules';
import { criarPessoa, ler } from './dados';
import { abrirAppLogado } from './entrar-com-telefone';
import { test } from './journey';

const CANTINA = `/estabelecimentos/${id('restaurante')}`;

test('two halves with extras and a combo cost what the menu says, in the item and in the cart', async ({
  page,
}) => {
  const telefone = '51988160001';
  const pessoa = await criarPessoa(page, telefone, 'Fome de Pizza');
  await abrirAppLogado(page, telefone);
  await page.getByText('Cantina da Serra').first().click();
  await page.getByRole('button', { name: 'Cardápio' }).click();
  // A new person has no order yet, so there is nothing to open.
  await expect(page.getByRole('link', { name: 'Pedido em andamento' })).toBeDisabled();

  await escolher(page, /Pizza meio a meio/);
  const preco = page.getByRole('group', { name: 'Preço' });
  await expect(preco).toContainText('R$ 52,00');
  await page.locator('ion-segment-button', { hasText: 'Grande' }).click();
  await escolher(page, /^Calabresa/);
  // The large size with Calabresa costs 68.00. Camarão adds 14.50, giving 82.50.
  await expect(preco).toContainText('R$ 68,00');
  await escolher(page, /^Camarão/);
  await expect(preco).toContainText('R$ 82,50');

  await escolher(page, 'Adicionar ou Remover Ingredientes');
  await escolher(page, 'Menos Cebola');
  await escolher(page, 'Mais Orégano');
  await escolher(page, 'Adicionar Upgrades');
  await escolher(page, 'Mais Borda de catupiry');
  // Removing onion and doubling oregano cost nothing; the crust adds 9.90, so 82.50 becomes 92.40.
  // The combo then adds 11.00, giving 103.40.
  await expect(preco).toContainText('R$ 92,40');
  await escolher(page, /Pizza e refrigerante/);
  await expect(preco).toContainText('R$ 103,40');

  await escolher(page, 'Adicionar');
  await expect(page).toHaveURL(/\/r\/pedido$/);
  // The combo's price is part of the pizza's 103.40, so the drink is stored with 0. The array must
  // have exactly these two dishes, while fields not named here are ignored.
  await expect
    .poll(() => pratos(page, pessoa))
    .toMatchObject([
      {
        nome: 'Pizza meio a meio',
        valor: 103.4,
        variacao: 'Grande, 8 fatias',
        sabores: [
          {
            nome: 'Calabresa',
            ingredientes: [{ nome: 'Cebola', quantidade: 0 }, { quantidade: 2 }],
          },
          { nome: 'Camarão', valor: 14.5 },
        ],
        upgrades: [{ nome: 'Borda de catupiry', quantidade: 1, valor: 9.9 }],
      },
      { nome: 'Refrigerante', variacao: '2 litros', valor: 0 },
    ]);
});

test('the first dish gets into the cart without a connection, and is sent later', async ({
  page,
  context,
}) => {
  const telefone = '51988160002';
  const pessoa = await criarPessoa(page, telefone, 'Fome no Metrô');
  await abrirAppLogado(page, telefone);
  const prato = page.getByRole('button', { name: /Pizza de um sabor/ }).first();
  // Its screen loads ahead, once after each start; the opening hours, which it asks for, do not.
  await expect(async () => {
    await page.goto(`/e/${id('restaurante')}/r/cardapio`);
    await expect(prato).toBeVisible();
    await page.waitForTimeout(5_000);
    await context.setOffline(true);
    await prato.click();
    // Whichever comes first decides: the dish's screen opens, or the app says that it could not.
    const aberto = await Promise.race([
      page.waitForURL(/\/adicionar\//).then(() => true),
      page
        .getByText('Não foi possível abrir a tela')
        .waitFor()
        .then(() => false),
    ]);
    // The next attempt starts by loading the page, which needs the network. After a success the
    // browser stays offline for the steps below.
    if (!aberto) await context.setOffline(false);
    expect(aberto).toBe(true);
  }).toPass();
  await escolher(page, /^Calabresa/);
  await escolher(page, 'Adicionar');
  // Checked before reconnecting, so the dish is known to have been accepted on the device first.
  await expect(page.getByText('Salvo neste aparelho, será enviado!')).toBeVisible();
  await expect(page).toHaveURL(/\/r\/pedido$/);

  await context.setOffline(false);
  await expect.poll(() => pratos(page, pessoa)).toMatchObject([{ valor: 52 }]);
});

/**
 * A string must match the whole name, so "Adicionar" does not hit "Adicionar Upgrades"; exact has
 * no effect on a regular expression.
 */
const escolher = (page: Page, nome: string | RegExp) =>
  page.getByRole('button', { name: nome, exact: true }).first().click();

/** What is in the cart, which adds the fee of a delivery at any moment. */
async function pratos(page: Page, pessoa: string): Promise<ItemPedido[]> {
  // Before the order or its items exist this yields an empty list, so a poll keeps trying instead
  // of failing on null.
  const pedido = await ler(page, `${CANTINA}/restaurante/pedidos/andamento/${pessoa}`);
  const itens = (pedido?.['itens'] ?? {}) as Record<string, ItemPedido>;
  return Object.values(itens).filter((item) => !ehTaxaEntrega(item));
}
