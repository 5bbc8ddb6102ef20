import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { encherCarrinho } from './carrinho';
import { criarPessoa, ler, semear } from './dados';
import { entrarComTelefone } from './entrar-com-telefone';
import { test } from './journey';

const CANTINA = `/e/${id('restaurante')}/r`;
const E = `/estabelecimentos/${id('restaurante')}/restaurante/pedidos`;
const PEDIDOS = `${E}/realizados`;
const CARRINHOS = `${E}/andamento`;

test('a delivery is paid with cashback and cash, and followed until it is done', async ({
  page,
}) => {
  const lia = await criarPessoa(page, '51977000001', 'Lia Moraes');
  await semear(page, {
    [`${PEDIDOS}/antigo${lia}`]: {
      cliente: lia,
      dataCadastro: new Date(Date.now() - 86_400_000).toISOString(),
      situacao: 'Realizado',
      quitado: true,
      cancelado: false,
      fidelizacao: { pontos: 12.5 },
    },
  });
  await encherCarrinho(page, lia, { nome: 'Espaguete à bolonhesa' }, { nome: 'Suco de uva' });
  await entrar(page, '51977000001');
  await page.goto(`${CANTINA}/pedido`);

  await page.getByRole('button', { name: 'Planalto' }).click();
  await expect(total(page)).toHaveText('R$ 63,00');
  await page.getByRole('button', { name: 'Quero usar meu cashback!' }).click();
  await expect(total(page)).toHaveText('R$ 50,50');

  // What is missing is shown before anything is sent.
  await concluir(page);
  await expect(page.getByRole('group', { name: 'Endereço p/ Entrega' })).toBeInViewport();
  await page
    .getByRole('textbox', { name: 'Endereço Completo' })
    .first()
    .fill('Rua das Hortênsias, 40');
  await page.locator('ion-segment-button', { hasText: 'Dinheiro' }).click();
  await page.getByRole('group', { name: 'Preciso de troco' }).getByRole('textbox').fill('6000');
  await expect(page.getByText('Troco (R$) R$ 9,50')).toBeVisible();
  await page.getByRole('group', { name: 'Data p/ Entrega' }).getByRole('button').nth(1).click();
  await page.getByRole('group', { name: 'Horário p/ Entrega' }).getByRole('button').last().click();
  await concluir(page);
  await page.getByRole('button', { name: 'Sim' }).click();

  await expect(page).toHaveURL(`${CANTINA}/pedidos`);
  const pedido = page.locator('app-cartao-pedido');
  await expect(pedido).toHaveCount(1);
  await expect(pedido).toContainText('Aguardando Confirmação');
  await expect(pedido).toContainText('Resto a pagar: R$ 50,50');
  await pedido.click();
  await expect(page.getByText('Endereço: Rua das Hortênsias, 40')).toBeVisible();
  const endereco = `${PEDIDOS}/${page.url().split('/').at(-1)}`;
  const { id: _id, ...gravado } = (await ler(page, endereco))!;
  await semear(page, { [endereco]: { ...gravado, situacao: 'Saiu p/ Entrega' } });
  await expect(page.getByText('Situação: Saiu p/ Entrega')).toBeVisible();
  await semear(page, { [endereco]: { ...gravado, situacao: 'Realizado' } });
  await expect(page.getByText('Situação: Realizado')).toBeVisible();
});

test('an order whose answer was lost is made once, also with the cart open in two windows', async ({
  page,
  context,
}) => {
  const bento = await criarPessoa(page, '51977000003', 'Bento Dias');
  await encherCarrinho(page, bento, { nome: 'Sopa de capeletti' });
  await entrar(page, '51977000003');
  await page.goto(`${CANTINA}/pedido`);
  await page.locator('ion-segment-button', { hasText: 'Entregue na Mesa' }).click();
  await page.getByRole('button', { name: 'Mesa 3' }).click();
  const outra = await context.newPage();
  await outra.goto(`${CANTINA}/pedido`);
  await expect(total(outra)).toHaveText('R$ 26,00');

  let chamadas = 0;
  await page.route('**/executarFuncao', async (rota) => {
    if (!rota.request().postData()?.includes('concluirPedidoRestaurante')) return rota.continue();
    chamadas++;
    await rota.fetch();
    await rota.abort();
  });
  await concluir(page);
  await page.getByRole('button', { name: 'Sim' }).dblclick();
  await expect(page).toHaveURL(`${CANTINA}/pedidos`);
  await expect(page.locator('app-cartao-pedido')).toContainText('Mesa: Mesa 3');
  expect(chamadas).toBe(1);

  await expect(outra.getByText('O seu pedido não possui nenhum item!')).toBeVisible();
  await outra.getByRole('link', { name: 'Adicionar' }).click();
  await expect(outra).toHaveURL(`${CANTINA}/cardapio`);
  await expect(page.locator('app-cartao-pedido')).toHaveCount(1);
  expect(await ler(page, `${CARRINHOS}/${bento}`)).toBeNull();
});

async function entrar(page: Page, telefone: string): Promise<void> {
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, telefone);
  await expect(page).not.toHaveURL(/login/);
}

const total = (page: Page) => page.locator('ion-footer strong');
const concluir = (page: Page) => page.getByRole('button', { name: 'Concluir Pedido' }).click();
