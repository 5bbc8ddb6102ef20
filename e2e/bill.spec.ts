/*
 * Drives the restaurant's management screen in a browser, once to correct an order and once to
 * settle a table's bill. Orders are written to the database with semear before the page is used,
 * and the stored records are read back with ler at the end. In between, what the page shows is
 * checked after each change, because the next step relies on those amounts. The second test
 * depends strictly on its order: each payment changes what is left and how the remaining parts are
 * numbered.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { ler, semear } from './dados';
import { enviarComSim } from './formulario';
import { test } from './journey';
import { administrar, E, hoje, PEDIDOS } from './restaurante';

const aba = (page: Page, nome: string) =>
  page.locator('app-gestao ion-segment-button', { hasText: nome });
const area = id('areas/todas Cozinha');
/**
 * Gives a record with one entry keyed by the number, so that several items can be spread into one
 * itens object. What is in mais comes last and can add fields, as valorPago does, or replace the
 * defaults.
 */
const item = (numero: number, nome: string, valor: number, mais = {}) => ({
  [numero]: { id: `${numero}`, nome, nomeCategoria: 'Da casa', area, valor, ...mais },
});
/**
 * The key is the full database path, so the result can go to semear by itself or be spread beside
 * other records. Fields in mais win over the defaults.
 */
const pedido = (chave: string, mais: object) => ({
  [`${PEDIDOS}/${chave}`]: {
    id: chave,
    data: hoje(),
    dataCadastro: new Date().toISOString(),
    situacao: 'Confirmado',
    formaRetirada: 'Entregue na Mesa',
    areas: [area],
    cancelado: false,
    quitado: false,
    ...mais,
  },
});

test('an order is corrected after a part of it was paid', async ({ page }) => {
  await semear(
    page,
    pedido('corrigido', {
      clienteNaoCadastrado: { nome: 'Iolanda Kuhn' },
      mesa: id('mesas/todas Mesa 7'),
      valor: 60,
      itens: { ...item(1, 'Galeto', 40, { valorPago: 25 }), ...item(2, 'Radicci', 20) },
    }),
  );
  const cartao = page.locator('app-registro-pedido').filter({ hasText: 'Iolanda Kuhn' }).first();
  await administrar(page, '51988000085', cartao);
  await cartao.getByRole('button', { name: /Corrig/ }).click();
  await page.getByRole('button', { name: 'Corrigir / Alterar Pedido' }).click();

  const editor = page.locator('app-modal-pedido');
  const linhas = editor.locator('form li');
  await expect(linhas).toHaveCount(2);
  // Galeto has 25 of its 40 paid, so removing it brings up a question, and Não keeps it. Radicci
  // has nothing paid and goes at once; the one row left shows that both answers took effect.
  await editor.getByRole('button', { name: 'Remover Galeto' }).click();
  await expect(page.getByText("'Galeto' já tem R$ 25,00 pagos.")).toBeVisible();
  await page.getByRole('button', { name: 'Não' }).click();
  await editor.getByRole('button', { name: 'Remover Radicci' }).click();
  await expect(linhas).toHaveCount(1);
  // As a code reader types it.
  await editor.getByRole('searchbox').fill('7890001');
  await editor.getByRole('searchbox').press('Enter');
  await expect(linhas.nth(1)).toContainText('Suco de uva');
  // Galeto's 40 stay and the juice adds 12, which makes 52.
  await expect(editor.getByText('Total R$ 52,00')).toBeVisible();
  await editor.getByRole('button', { name: 'Salvar', exact: true }).click();
  await expect(editor).toHaveCount(0);

  const corrigido = await ler(page, `${PEDIDOS}/corrigido`);
  // toMatchObject ignores further entries, so the juice may have whatever key it was given; the
  // count on the next line makes sure there are just two items.
  expect(corrigido).toMatchObject({ valor: 52, itens: { 1: { valor: 40, valorPago: 25 } } });
  expect(Object.keys(corrigido!['itens'] as object)).toHaveLength(2);
});

test('a table of three pays in four steps', async ({ page }) => {
  const mesa = 'mesa-da-conta';
  // Kept apart because the same order is written again later with another table.
  const conta = {
    mesa,
    valor: 90,
    itens: { ...item(1, 'Rodízio', 60), ...item(2, 'Espumante', 30) },
  };
  await semear(page, {
    [`${E}/restaurante/mesas/todas/${mesa}`]: {
      id: mesa,
      nome: 'Mesa da conta',
      ordem: 99,
      ativa: true,
    },
    ...pedido('conta-a', conta),
    ...pedido('conta-b', { mesa, valor: 10.01, itens: item(3, 'Cafezinho', 10.01) }),
  });
  await administrar(page, '51988000086', aba(page, 'Pagamento'));
  await aba(page, 'Pagamento').click();
  // Until the payments are there, the panel shows the table's orders.
  const pagamentos = page.locator('app-gestao-pagamento');
  await pagamentos.getByRole('button', { name: 'Mesa da conta' }).click();

  // Looked up by number each time, since a part moves up when one before it is paid.
  const parte = (numero: number) => page.getByRole('region', { name: `${numero}º Lançamento` });
  const valor = (numero: number) => parte(numero).getByRole('textbox', { name: 'Valor (R$)' });
  const pagar = async (numero: number, total: string) => {
    await parte(numero).getByRole('button', { name: 'Confirmar Pagamento' }).click();
    const dialogo = page.locator('app-gestao-modal-pagamento');
    // The dialog must show the expected total before anything is confirmed.
    await expect(dialogo.getByText(`Valor Total R$ ${total}`)).toBeVisible();
    await enviarComSim(page, dialogo.getByRole('button', { name: 'Confirmar', exact: true }));
    await expect(dialogo).toHaveCount(0);
  };

  // The coffee first, by itself.
  const cafe = page.locator('label.item').filter({ hasText: 'Cafezinho' });
  await cafe.getByRole('checkbox').check();
  await pagar(1, '10,01');
  await expect(cafe).toHaveCount(0);

  await page.getByText('Marcar Todos').click();
  await page.locator('ion-segment-button', { hasText: '3 pessoas' }).click();
  // The coffee is paid, so 90 split by three gives 30 each.
  await expect(valor(3)).toHaveValue('30,00');
  await parte(3).getByRole('checkbox', { name: 'Pagar Espumante inteiro' }).check();
  // Part 3 takes the whole Espumante of 30. The other 60 are split by three, so it pays 20 + 30 =
  // 50.
  await expect(valor(3)).toHaveValue('50,00');
  // The digits count as cents, so 1000 becomes 10,00. Of the 60 to be shared 50 remain, 25 for
  // each of the other two, and part 3 adds its 30 to make 55.
  await valor(1).fill('1000');
  await expect(valor(2)).toHaveValue('25,00');
  await expect(valor(3)).toHaveValue('55,00');

  // Meanwhile a waiter moves them to another table, and somebody looks at the panel.
  await semear(page, pedido('conta-a', { ...conta, mesa: id('mesas/todas Mesa 7') }));
  // Waiting for the new table's name makes sure that the change has reached the open page before
  // the tab is left.
  await expect(pagamentos.locator('.pedido', { hasText: 'Mesa 7' })).toBeVisible();
  await aba(page, 'Painel').click();
  // The payment view is really gone from the page here, so what is found on return has outlived
  // it.
  await expect(pagamentos).toHaveCount(0);
  await aba(page, 'Pagamento').click();
  await expect(pagamentos.getByRole('button', { name: 'Mesa da conta' })).toBeVisible();
  await expect(pagamentos.locator('.cabecalho').getByRole('checkbox')).toBeChecked();
  await expect(valor(2)).toHaveValue('25,00');

  await pagar(1, '10,00');
  // The others find their parts again.
  await expect(parte(3)).toHaveCount(0);
  // With the first part paid, the former parts 2 and 3 are now 1 and 2, with their amounts and the
  // Espumante unchanged.
  await expect(valor(1)).toHaveValue('25,00');
  await expect(valor(2)).toHaveValue('55,00');
  await expect(parte(2).getByRole('checkbox', { name: 'Pagar Espumante inteiro' })).toBeChecked();
  await pagar(2, '55,00');
  await expect(parte(2)).toHaveCount(0);
  await pagar(1, '25,00');
  await expect(parte(1)).toHaveCount(0);

  // Polled because the stored order may change a little after the dialog closes. 10 + 55 + 25 make
  // up the 90; the coffee's 10,01 went to the other order.
  await expect
    .poll(() => ler(page, `${PEDIDOS}/conta-a`))
    .toMatchObject({ quitado: true, valorPago: 90 });
  await expect
    .poll(() => ler(page, `${PEDIDOS}/conta-b`))
    .toMatchObject({ quitado: true, valorPago: 10.01 });
});
