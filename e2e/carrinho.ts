/*
 * Fills a customer's cart for tests. One way builds the order with the app's own menu and price
 * rules and writes it straight to the database, the other presses the button on the open page.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { porId } from '../src/app/restaurant/cardapio.rules';
import type { NoItem } from '../src/app/restaurant/cardapio-publicado.model';
import { adicionarItem, type NovoItem } from '../src/app/restaurant/itens-pedido.rules';
import type { Pedido } from '../src/app/restaurant/pedido.model';
import { montarItem, obterCategoria } from '../src/app/restaurant/precos.rules';
import { ler, semear } from './dados';

const RESTAURANTE = `/estabelecimentos/${id('restaurante')}/restaurante`;

type Escolha = Pick<NovoItem, 'nome'> & Partial<NovoItem>;

/** Puts items of the demo's menu into somebody's cart, by their names. */
export async function encherCarrinho(
  page: Page,
  usuario: string,
  ...escolhas: Escolha[]
): Promise<void> {
  const publicado = await ler(page, `${RESTAURANTE}/cardapio`);
  const cardapio = porId(JSON.parse(String(publicado!['opcoes'])));
  // Each new id is ten more than the last, so ids stay distinct within a call even when made in
  // the same millisecond: 1000 leads to 1010, then 1020.
  let ultimo = Date.now();
  const contexto = { cardapio, agrupar: false, novoId: () => String((ultimo += 10)) };
  const vazio: Pick<Pedido, 'itens' | 'areas' | 'valor'> = { itens: null };
  // Each item is added to the order that the one before it produced, starting from an empty cart.
  const pedido = escolhas.reduce((antes, escolha) => {
    // The label must match exactly; a name that is not on the menu fails on the next line.
    const no = [...cardapio.values()].find(({ label }) => label === escolha.nome) as NoItem;
    const { categoria, nomeCategoria, area = null } = no.extras;
    const { escolha: montada, valor } = montarItem(
      escolha,
      no,
      obterCategoria(cardapio, categoria),
    );
    // Later fields win, so the computed valor replaces one given in the choice.
    const item = { ...escolha, ...montada, item: no.valor, categoria, nomeCategoria, area, valor };
    return adicionarItem(antes, item, contexto);
  }, vazio);
  await semear(page, {
    [`${RESTAURANTE}/pedidos/andamento/${usuario}`]: { ...pedido, id: usuario, cliente: usuario },
  });
}

/** The item that is open, as it stands. */
export async function porNoCarrinho(page: Page): Promise<void> {
  const botao = page.getByRole('button', { name: 'Adicionar', exact: true }).last();
  await expect(botao).toBeVisible();
  // A tap of the first moments is left over from the screen before.
  await page.waitForTimeout(500);
  await botao.click();
  await expect(page).toHaveURL(/\/r\/pedido$/);
}
