/*
 * Works through the restaurant's side of an order: confirming, preparing, delivering, charging,
 * taking up a cancelled one, and issuing and cancelling an invoice. Each test writes its own
 * records with fixed keys, signs in as staff and then acts through the panel. The lists of the
 * panel stand for the state of an order, so finding a card under another title shows that the
 * change took effect. The data is then polled, as the screen alone does not prove what was stored.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { ler, semear } from './dados';
import { enviarComSim } from './formulario';
import { test } from './journey';
import { administrar, E, hoje, PEDIDOS } from './restaurante';

const PEDIDO = `${PEDIDOS}/da-jornada`;

const lista = (page: Page, titulo: string) =>
  page.locator('app-lista-gestao').filter({ hasText: titulo });
/**
 * A card is found by the title of its list and the customer's name together. The same order
 * therefore stops matching under the old title as soon as it moves.
 */
const cartao = (page: Page, titulo: string, cliente = 'Zenaide Brum') =>
  lista(page, titulo).locator('app-registro-pedido').filter({ hasText: cliente });

/**
 * The first text is the title of the list that holds the card now, not the stored state: a
 * confirmed order is looked for under 'Fila de Pedidos'. The second is the button in the popover,
 * matched by part of its name when given as a string.
 */
async function mudarSituacao(page: Page, de: string, para: string | RegExp, cliente?: string) {
  await cartao(page, de, cliente).getByRole('button', { name: 'Situação' }).click();
  await page.locator('ion-popover').getByRole('button', { name: para }).click();
}

test('an order is confirmed with a forecast, cooked, delivered and paid', async ({ page }) => {
  // The order and both items carry this area, and it is under the tab of the same area that the
  // kitchen part looks for them.
  const bar = id('areas/todas Bar');
  await semear(page, {
    [PEDIDO]: {
      id: 'da-jornada',
      data: hoje(),
      dataCadastro: new Date().toISOString(),
      situacao: 'Aguardando Confirmação',
      formaRetirada: 'Tele Entrega',
      clienteNaoCadastrado: { nome: 'Zenaide Brum', telefone: '+5554999887766' },
      areas: [bar],
      valor: 30,
      itens: {
        1: { id: '1', nome: 'Suco da jornada', area: bar, valor: 10 },
        2: { id: '2', nome: 'Vinho da jornada', area: bar, valor: 20 },
      },
    },
  });
  await administrar(page, '51988000081', cartao(page, 'Aguardando Confirmação'));
  // Asking for another forecast and then cancelling must change nothing: the next change still
  // looks for the card among those waiting for confirmation.
  await mudarSituacao(page, 'Aguardando Confirmação', 'Confirmado (Outra previsão)');
  await page.locator('ion-alert').getByRole('button', { name: 'Cancelar' }).click();
  // The alert has to be gone first, as an overlay that is still closing would catch the next
  // press.
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await mudarSituacao(page, 'Aguardando Confirmação', 'Confirmado (Previsão 30 min)');
  await expect(cartao(page, 'Fila de Pedidos')).toContainText('Suco da jornada & Vinho da jornada');
  await expect(cartao(page, 'Aguardando Confirmação')).toHaveCount(0);
  // The record is polled because the write may land after the screen has changed. Only the named
  // fields are compared, and the forecast merely has to exist, since its value depends on the time
  // of the run.
  await expect
    .poll(() => ler(page, PEDIDO))
    .toMatchObject({
      situacao: 'Confirmado',
      dataPrevisaoEntrega: expect.anything(),
    });

  await page.locator('ion-segment-button', { hasText: 'Execução dos Pedidos' }).click();
  await page.locator('ion-segment-button', { hasText: 'Bar' }).click();
  const cozinha = page.locator('ion-card').filter({ hasText: 'Zenaide Brum' });
  // One of the two items is marked first and the other through the button for all, so the count
  // goes from 1 to 2. The exact label keeps longer names containing the same word out of that
  // count. Once everything is ready, the card offers no button any more.
  await cozinha.getByRole('button', { name: 'Pronto / Realizado' }).first().click();
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(cozinha.getByLabel('Pronto', { exact: true })).toHaveCount(1);
  await cozinha.getByRole('button', { name: 'Todos Prontos / Realizados' }).click();
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(cozinha.getByLabel('Pronto', { exact: true })).toHaveCount(2);
  await expect(cozinha.getByRole('button')).toHaveCount(0);

  await page.locator('ion-segment-button', { hasText: 'Painel' }).click();
  await mudarSituacao(page, 'Fila de Pedidos', 'Saiu p/ Entrega');
  await mudarSituacao(page, 'Pedidos em Entrega', 'Realizado');
  await expect(cartao(page, 'Pedidos Realizados')).toBeVisible();
  await expect.poll(() => ler(page, PEDIDO)).toMatchObject({ situacao: 'Realizado', pronto: true });

  // Its payment button leads to the split of the bill, where it is the one to be paid.
  await cartao(page, 'Pedidos Realizados').getByRole('button', { name: 'Pagamento' }).click();
  await page.getByRole('checkbox', { name: 'Marcar Todos' }).check();
  await page.getByRole('button', { name: 'Pix' }).click();
  await page.getByRole('button', { name: 'Confirmar Pagamento' }).click();
  const confirmar = { name: 'Confirmar', exact: true };
  await enviarComSim(page, page.locator('ion-modal').getByRole('button', confirmar));
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect.poll(() => ler(page, PEDIDO)).toMatchObject({ quitado: true });
});

test('a cancelled order is taken up again without the cashback that went elsewhere', async ({
  page,
}) => {
  // The order had 5,00 of its 30,00 paid with cashback, hence -5 points and 5 paid. The client has
  // no other order here that would give points, so the amount cannot be taken again.
  const pedido = `${PEDIDOS}/da-volta`;
  await semear(page, {
    [`${E}/clientes/da-volta`]: { usuario: 'da-volta', nome: 'Volnei Prates' },
    [pedido]: {
      id: 'da-volta',
      data: hoje(),
      dataCadastro: new Date().toISOString(),
      situacao: 'Cancelado',
      cliente: 'da-volta',
      valor: 30,
      valorPago: 5,
      fidelizacao: { pontos: -5 },
      itens: { 1: { id: '1', nome: 'Galeto', valor: 30, valorPago: 5 } },
    },
  });
  const cancelados = page.getByRole('button', { name: 'Pedidos Cancelados' });
  await administrar(page, '51988000082', cancelados);
  // Cancelled orders are not in sight at first; the button opens their list, and the card can be
  // found only after that.
  await cancelados.click();
  await mudarSituacao(page, 'Pedidos Cancelados', 'Realizado', 'Volnei Prates');
  const aviso = page.locator('ion-alert');
  await expect(aviso).toContainText('O cliente já usou R$ 5,00 do cashback deste pedido');
  await aviso.getByRole('button', { name: 'Fechar' }).click();
  // The order is taken up all the same, but with nothing paid and no points, so the full 30,00 is
  // due again.
  await expect.poll(() => ler(page, pedido)).toMatchObject({ valorPago: 0, fidelizacao: null });
});

test('a consumer gets an invoice, which is cancelled again', async ({ page }) => {
  // The payment refers to its order by id and covers the item at its full 45, made up of 40
  // received and 5 of discount. The list therefore shows 45,00, while the invoice below has a
  // total of 40,00.
  const pagamento = `${E}/restaurante/pedidos/pagamentos/da-nota`;
  await semear(page, {
    [`${E}/clientes/da-nota`]: { usuario: 'da-nota', nome: 'Olga Fiscal', cpf: '52998224725' },
    [`${E}/restaurante/pedidos/realizados/da-nota`]: {
      id: 'da-nota',
      data: '2020-01-01',
      situacao: 'Realizado',
      cliente: 'da-nota',
      valor: 45,
      itens: { 1: { id: '1', nome: 'Galeto', valor: 45, valorPago: 45 } },
    },
    [pagamento]: {
      id: 'da-nota',
      pedido: 'da-nota',
      data: new Date().toISOString(),
      valor: 40,
      desconto: 5,
      formaPagamento: 'Pix',
      itens: { 1: 45 },
    },
  });
  const aba = page.locator('ion-segment-button', { hasText: 'NFC-e' });
  await administrar(page, '51988000083', aba);
  await aba.click();
  const pago = page.locator('label').filter({ hasText: 'Olga Fiscal' });
  await expect(pago).toContainText('Valor Total: R$ 45,00');
  // Choosing the payment fills in the CPF from the client's record, where it is stored as bare
  // digits and shown here with separators.
  await pago.getByRole('checkbox').check();
  // The client's own document.
  await expect(page.getByRole('textbox', { name: 'CPF' })).toHaveValue(/^529\.982\.247.25$/);
  await enviarComSim(page, page.getByRole('button', { name: 'Emitir/Transmitir NFC-e' }));
  // An invoiced payment leaves the list of those to choose from, and the payment record gets a
  // reference to the invoice.
  await expect(pago).toHaveCount(0);
  await expect.poll(() => ler(page, pagamento)).toMatchObject({ nfce: expect.any(String) });

  // The invoice is shown in an iframe. Locators of the page do not look inside one, so its text is
  // reached through frameLocator.
  await page.getByRole('button', { name: 'Visualizar NFC-e' }).click();
  await expect(
    page.frameLocator('iframe[title="NFC-e"]').getByText('Total R$ 40,00'),
  ).toBeVisible();
  await page.locator('ion-modal').getByRole('button', { name: 'Fechar' }).click();

  await page.getByRole('button', { name: 'Cancelar NFC-e' }).click();
  // The button on the page and the one in the dialog have the same name, so the second press is
  // looked for inside the dialog.
  const dialogo = page.locator('ion-modal');
  await dialogo.getByRole('textbox', { name: 'Justificativa' }).fill('O cliente devolveu o galeto');
  await dialogo.getByRole('button', { name: 'Cancelar NFC-e' }).click();
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(dialogo).toHaveCount(0);
  await expect(page.getByText('Cancelada')).toBeVisible();
});
