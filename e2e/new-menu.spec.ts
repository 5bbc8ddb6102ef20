/*
 * Two journeys work on a restaurant's administration. The first builds a menu through the forms,
 * starting from a shop with no more than its record and an administrator, and then has a customer
 * order from it, so the prices typed in cents must add up in the customer's total. The second
 * tries to delete preparation areas while the server is silent, while a category uses one and
 * while an open order uses the other. In the first, the order of the forms matters, since later
 * records select earlier ones.
 */
import { expect, type Page } from '@playwright/test';
import { criarPessoa, ler, semear } from './dados';
import { entrarComTelefone } from './entrar-com-telefone';
import {
  adicionar,
  adicionarVariacoes,
  botao,
  enviarComSim,
  linha,
  marcarEmTodas,
  preencher,
  salvar,
  salvarDialogo,
} from './formulario';
import { outraPessoa, test } from './journey';

const LOJA = 'fornoNovo';

test('a menu from nothing, and the first order from it', async ({ page, browser }) => {
  const dona = await criarPessoa(page, '51988180001', 'Dona Pizza');
  await semear(page, {
    [`/estabelecimentos/${LOJA}`]: {
      id: LOJA,
      nome: 'Forno Novo',
      funcionalidades: ['Restaurantes - Cardápio / Pedidos'],
    },
    [`/estabelecimentos/${LOJA}/administradores/${dona}`]: { usuario: dona },
  });
  await page.goto(`/e/${LOJA}/r/inicio`);
  await botao(page, 'Login').click();
  await entrarComTelefone(page, '51988180001');
  // A button for the staff shows that the login has taken effect before the page is left.
  await expect(botao(page, 'Gestão Pedidos')).toBeVisible();
  await page.goto(`/admin/e/${LOJA}`);

  await test.step('where and how it serves', async () => {
    await botao(page, 'Configurações Pedidos / Delivery').click();
    for (const opcao of ['Entregue na Mesa', 'Tele Entrega']) {
      await linha(page, 'Opções p/ Retirada Pedidos (Cliente)')
        .getByRole('button', { name: opcao })
        .click();
    }
    await salvar(page);
    await novo(page, 'Mesas', 'Mesa 1');
    await adicionar(page, 'Opções p/ Tele Entrega');
    // Amounts are in cents: the delivery to Centro costs 6.00.
    await preencher(page, { Nome: 'Centro', Valor: '600' });
    await salvar(page);
  });

  await test.step('what it sells', async () => {
    await novo(page, 'Categorias', 'Bebidas');
    // With two names, the list is opened first and then the category inside it, so the category
    // has to exist.
    await adicionar(page, 'ITENS do Catálogo / Cardápio', 'Bebidas');
    await preencher(page, { Nome: 'Guaraná', Valor: '700' });
    await salvar(page);

    // "Pizzas" is created from the row of its parent, which is why the lists show it as "Cozinha -
    // Pizzas".
    await novo(page, 'Categorias', 'Cozinha');
    await page
      .locator('app-linha-categoria', { hasText: 'Cozinha' })
      .getByRole('link', { name: 'Adicionar categoria filha' })
      .click();
    await preencher(page, { Nome: 'Pizzas' });
    // The sizes and their prices belong to the category; the pizza added further down gets no
    // price of its own.
    await adicionarVariacoes(page, { Média: '4500', Grande: '6200' });
    await salvar(page);

    // One ingredient is free and the other costs 9.00. The second is later offered as an upgrade
    // of the pizza.
    for (const [ingrediente, preco] of [
      ['Cebola', '0'],
      ['Borda Recheada', '900'],
    ]) {
      await adicionar(page, 'Ingredientes', PIZZAS);
      await preencher(page, { Nome: ingrediente, 'Valor Adicional': preco });
      await salvar(page);
    }
    // A flavour's value is a surcharge on the size: none for Calabresa, 12.50 for Camarão.
    for (const [sabor, preco] of [
      ['Calabresa', '0'],
      ['Camarão', '1250'],
    ]) {
      await adicionar(page, 'Sabores', PIZZAS);
      await preencher(page, { Nome: sabor, Valor: preco });
      await salvar(page);
    }
    // The combo adds 5.00 and brings a Guaraná, which costs 7.00 when ordered alone.
    await adicionar(page, 'Combos');
    await preencher(page, { Nome: 'Com Guaraná', 'Valor Adicional': '500' });
    await linha(page, 'Itens').getByRole('button', { name: 'Veja todas' }).click();
    await page.getByRole('treeitem', { name: 'Guaraná' }).click();
    await botao(page, 'Concluir').click();
    await salvar(page);

    // The item comes last because its form selects the upgrade and the combo saved above.
    await adicionar(page, 'ITENS do Catálogo / Cardápio', PIZZAS);
    // The labels are matched exactly, which keeps this field apart from the one ending in
    // "(Obrigatórios)".
    await preencher(page, { Nome: 'Pizza Meio a Meio', 'Quantidade de Sabores': '2' });
    await preencher(page, { 'Quantidade de Sabores (Obrigatórios)': '2' });
    await linha(page, 'Upgrades').getByRole('button', { name: 'Adicionar / Editar' }).click();
    await botao(page, 'Borda Recheada').click();
    await salvarDialogo(page);
    await marcarEmTodas(page, 'Combos', 'Com Guaraná');
    await salvar(page);
  });

  await test.step('a customer orders from it', async () => {
    const cliente = await outraPessoa(browser);
    // The owner's page serves to create the record; the customer logs in within their own browser.
    await criarPessoa(page, '51988180002', 'Fome de Pizza');
    await cliente.goto(`/e/${LOJA}/r/inicio`);
    await botao(cliente, 'Login').click();
    await entrarComTelefone(cliente, '51988180002');
    await botao(cliente, 'Cardápio').click();
    await cliente.locator('ion-segment-button', { hasText: 'Cozinha' }).click();
    await botao(cliente, /^Pizza Meio a Meio/).click();
    await cliente.locator('ion-segment-button', { hasText: 'Grande' }).click();
    await botao(cliente, /^Calabresa/).click();
    await botao(cliente, /^Camarão/).click();
    await botao(cliente, 'Adicionar Upgrades').click();
    await botao(cliente, 'Mais Borda Recheada').click();
    await botao(cliente, /^Com Guaraná/).click();
    // Grande 62.00 + Camarão 12.50 + crust 9.00 + combo 5.00 = 88.50. The drink's own price is not
    // added.
    await expect(cliente.getByRole('group', { name: 'Preço' })).toContainText('R$ 88,50');
    await cliente.getByRole('button', { name: 'Adicionar', exact: true }).first().click();
    await expect(cliente).toHaveURL(/\/r\/pedido$/);
    await cliente.locator('ion-segment-button', { hasText: 'Tele Entrega' }).click();
    await botao(cliente, 'Centro').click();
    // The delivery to Centro adds its 6.00: 88.50 + 6.00 = 94.50.
    await expect(cliente.getByText('R$ 94,50').last()).toBeVisible();
    await cliente
      .getByRole('textbox', { name: 'Endereço Completo' })
      .first()
      .fill('Rua das Hortênsias, 40');
    await botao(cliente, 'Concluir').click();
    await botao(cliente, 'Sim').click();
    await expect(cliente).toHaveURL(/\/r\/pedidos$/);
    await expect(cliente.locator('app-cartao-pedido')).toContainText('R$ 94,50');
  });
});

/**
 * Adicionar puts such a title into a regular expression unescaped, so a title with characters
 * special there would not match itself.
 */
const PIZZAS = 'Cozinha - Pizzas';

/**
 * For records whose form can be saved with a name alone. It starts from the dashboard and returns
 * to it.
 */
async function novo(page: Page, lista: string, nome: string): Promise<void> {
  await adicionar(page, lista);
  await preencher(page, { Nome: nome });
  await salvar(page);
}

test('an area stays as long as something is prepared there', async ({ page }) => {
  // Two areas, one for each reason to refuse: the category Pizzas uses "forno", and an order
  // seeded further down uses "bar".
  const areas = '/estabelecimentos/areasAntigas/restaurante/areas/todas';
  const dono = await criarPessoa(page, '51988180003', 'Dono Antigo');
  await semear(page, {
    '/estabelecimentos/areasAntigas': {
      id: 'areasAntigas',
      nome: 'Áreas Antigas',
      funcionalidades: ['Restaurantes - Cardápio / Pedidos'],
    },
    [`/estabelecimentos/areasAntigas/administradores/${dono}`]: { usuario: dono },
    [`${areas}/forno`]: { id: 'forno', nome: 'Forno' },
    [`${areas}/bar`]: { id: 'bar', nome: 'Bar' },
    '/estabelecimentos/areasAntigas/restaurante/cardapio/categorias/pizzas': {
      id: 'pizzas',
      nome: 'Pizzas',
      area: 'forno',
      idCategoriaPai: null,
    },
  });
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, '51988180003');
  await expect(page).not.toHaveURL(/login/);

  await page.goto('/admin/e/areasAntigas/r/areas/forno');
  const documentos = '**/google.firestore.v1.Firestore/**';
  // Waits for the screen to load its data, since requests to the database get no answer from here
  // on.
  await expect(botao(page, 'Excluir')).toBeVisible();
  // A handler that neither continues nor aborts leaves the request hanging, so the page sees
  // silence rather than an error. The check must then give up by itself and say so.
  await page.route(documentos, () => undefined);
  await botao(page, 'Excluir').click();
  await expect(page.getByText('Verificando...')).toBeVisible();
  await expect(page.getByText('Sem conexão com o servidor')).toBeVisible();
  await botao(page, 'Fechar').click();
  await page.unroute(documentos);

  // Starts afresh, without the requests that were left hanging.
  await page.reload();
  await botao(page, 'Excluir').click();
  await expect(page.getByText('ainda é utilizada em: Pizzas')).toBeVisible();

  const pedido = '/estabelecimentos/areasAntigas/restaurante/pedidos/realizados/suco';
  // Shared by both versions of the order, so the status is the one thing that differs between the
  // refused deletion and the accepted one.
  const suco = { id: 'suco', areas: ['bar'], cancelado: false, quitado: false };
  await semear(page, { [pedido]: { ...suco, situacao: 'Confirmado' } });
  await page.goto('/admin/e/areasAntigas/r/areas/bar');
  await botao(page, 'Excluir').click();
  await expect(page.getByText('ainda possui pedidos em aberto')).toBeVisible();
  await botao(page, 'Fechar').click();

  // Once the order is "Realizado" the same area can be deleted, even though the order still names
  // it and is not marked as paid.
  await semear(page, { [pedido]: { ...suco, situacao: 'Realizado' } });
  await enviarComSim(page, botao(page, 'Excluir'));
  await expect.poll(() => ler(page, `${areas}/bar`)).toBeNull();
  // The refused deletion of the other area must have left its record in place.
  expect(await ler(page, `${areas}/forno`)).not.toBeNull();
});
