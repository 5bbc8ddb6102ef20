/*
 * Follows a customer's restaurant order from the cart to the list of orders, with deliveries,
 * tables, guests, changed prices and stock. Most tests create a person, fill the cart directly in
 * the data, sign in and then work on the order page; the guest test goes through the menu instead.
 * The middle tests break the sending on purpose, by a lost answer, a reload or two windows, and
 * expect one order and an empty cart each time. Records are written while pages are open, so the
 * screens must follow the data without a reload.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { encherCarrinho, porNoCarrinho } from './carrinho';
import { criarPessoa, ler, semear } from './dados';
import { entrarComTelefone } from './entrar-com-telefone';
import { test } from './journey';

/**
 * An address in the browser. The constants below are paths in the data, used with ler and semear,
 * and the two are not interchangeable.
 */
const CANTINA = `/e/${id('restaurante')}/r`;
const E = `/estabelecimentos/${id('restaurante')}/restaurante`;
const PEDIDOS = `${E}/pedidos/realizados`;
/**
 * Carts lie here under the id of the person, one for each, so two windows of the same person work
 * on the same cart.
 */
const CARRINHOS = `${E}/pedidos/andamento`;
const CARDAPIO = `${E}/cardapio`;

test('a delivery is paid with cashback and cash, and followed until it is done', async ({
  page,
}) => {
  const lia = await criarPessoa(page, '51977000001', 'Lia Moraes');
  // An order of yesterday (86,400,000 ms ago), done and paid, whose 12.5 points are the cashback
  // spent below. Its key contains the person's id, which keeps it apart from other orders.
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
  // The 12,50 of cashback bring 63,00 down to 50,50, and the change for cash is reckoned from this
  // lower total.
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
  // Only the enabled field is wanted, since a disabled one may carry the same name.
  const dinheiro = page.getByRole('textbox', { name: 'Preciso de troco', disabled: false });
  // The field reads the last two digits as cents: 5000 is 50,00, which is 0,50 short of the 50,50
  // due. The 6000 further down is 60,00 and leaves 9,50 of change.
  await dinheiro.fill('5000');
  await concluir(page);
  // Refused: what is corrected before that is still sent.
  await expect(page.locator('ion-toast').getByText('não deve ser inferior a 50,50!')).toBeVisible();
  await dinheiro.fill('6000');
  await expect(page.getByText('Troco (R$) R$ 9,50')).toBeVisible();
  // A wrong tap on another way loses nothing.
  await page.locator('ion-segment-button', { hasText: 'Retirar no Local' }).click();
  // Collecting the order costs 9,00 less than having it delivered, with the cashback still taken
  // off. Going back to delivery must restore the change of 9,50, and with it the cash amount typed
  // before.
  await expect(total(page)).toHaveText('R$ 41,50');
  await page.locator('ion-segment-button', { hasText: 'Tele Entrega' }).click();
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
  // The last segment of the page's address is the key of the order in the data.
  const endereco = `${PEDIDOS}/${page.url().split('/').at(-1)}`;
  // The writes below carry the record as it was read, without its id and with another situacao.
  // The page is not reloaded in between, so each new text proves that it listens to the data.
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
  // Waits until the cart has loaded in the second window. Without this, the message about an empty
  // order expected there later could come from a cart that was never shown.
  await expect(total(outra)).toHaveText('R$ 26,00');

  let chamadas = 0;
  // The route applies to this window only. For the concluding call, fetch lets the backend do its
  // work and abort then keeps the answer from the page, so the order exists while the page sees a
  // network failure. Other calls pass through untouched.
  await page.route('**/executarFuncao', async (rota) => {
    if (!rota.request().postData()?.includes('concluirPedidoRestaurante')) return rota.continue();
    chamadas++;
    await rota.fetch();
    await rota.abort();
  });
  await concluir(page);
  // Two quick presses must lead to a single call, which the counter confirms below. The page must
  // still reach the list of orders, although its only call appeared to fail.
  await page.getByRole('button', { name: 'Sim' }).dblclick();
  await expect(page).toHaveURL(`${CANTINA}/pedidos`);
  await expect(page.locator('app-cartao-pedido')).toContainText('Mesa: Mesa 3');
  expect(chamadas).toBe(1);

  // The second window was not touched, so its cart has to empty itself once the order is made
  // elsewhere.
  await expect(outra.getByText('O seu pedido não possui nenhum item!')).toBeVisible();
  await outra.getByRole('link', { name: 'Adicionar' }).click();
  await expect(outra).toHaveURL(`${CANTINA}/cardapio`);
  await expect(page.locator('app-cartao-pedido')).toHaveCount(1);
  expect(await ler(page, `${CARRINHOS}/${bento}`)).toBeNull();
});

test('a page that is loaded anew while its order is on the way has no cart any more', async ({
  page,
}) => {
  const gil = await criarPessoa(page, '51977000007', 'Gil Matos');
  await encherCarrinho(page, gil, { nome: 'Água mineral' });
  await entrar(page, '51977000007');
  await page.goto(`${CANTINA}/pedido`);
  await page.locator('ion-segment-button', { hasText: 'Entregue na Mesa' }).click();
  await page.getByRole('button', { name: 'Mesa 7' }).click();
  const observacoes = page.getByRole('textbox', { name: 'Observações' }).first();
  await observacoes.fill('Sem gelo');
  // The note must have reached the data before the reload; otherwise the reload could come first
  // and the text would be lost for a reason this test is not about.
  await expect
    .poll(async () => (await ler(page, `${CARRINHOS}/${gil}`))?.['observacoes'])
    .toBe('Sem gelo');
  await page.reload();
  await expect(observacoes).toHaveValue('Sem gelo');
  // The promise resolves when the backend has answered, while the route is neither fulfilled nor
  // aborted, so the page keeps waiting. That puts the reload below at the exact point where the
  // order is made but the page has not been told.
  const recebido = new Promise<void>((resolve) =>
    page.route('**/executarFuncao', async (rota) => {
      if (!rota.request().postData()?.includes('concluirPedidoRestaurante')) return rota.continue();
      await rota.fetch();
      resolve();
    }),
  );
  await concluir(page);
  await page.getByRole('button', { name: 'Sim' }).click();
  await recebido;
  await page.reload();
  await expect(page.getByText('O seu pedido não possui nenhum item!')).toBeVisible();
  await page.getByRole('link', { name: 'Pedidos' }).click();
  await expect(page.locator('app-cartao-pedido')).toContainText('Mesa: Mesa 7');
  await expect(page.locator('app-cartao-pedido')).toHaveCount(1);
  expect(await ler(page, `${CARRINHOS}/${gil}`)).toBeNull();
});

test('two windows that send the same cart at once make one order', async ({ page, context }) => {
  const duda = await criarPessoa(page, '51977000006', 'Duda Alves');
  await encherCarrinho(page, duda, { nome: 'Água mineral' });
  await entrar(page, '51977000006');
  await page.goto(`${CANTINA}/pedido`);
  await page.locator('ion-segment-button', { hasText: 'Entregue na Mesa' }).click();
  await page.getByRole('button', { name: 'Mesa 8' }).click();
  // A page of the same context shares cookies and storage with the first, so this window is signed
  // in as the same person.
  const outra = await context.newPage();
  await outra.goto(`${CANTINA}/pedido`);
  await outra.getByRole('button', { name: 'Mesa 8' }).click();
  // Both windows are first brought to the confirmation, one after the other. Only the last press
  // is made in parallel, so that the two sends overlap as far as possible.
  for (const janela of [page, outra]) await concluir(janela);
  await Promise.all(
    [page, outra].map((janela) => janela.getByRole('button', { name: 'Sim' }).click()),
  );
  // The window that came second must not end in an error: both have to arrive at the list and show
  // the same single order.
  for (const janela of [page, outra]) {
    await expect(janela).toHaveURL(`${CANTINA}/pedidos`);
    await expect(janela.locator('app-cartao-pedido')).toHaveCount(1);
    await expect(janela.locator('app-cartao-pedido')).toContainText('Aguardando Confirmação');
  }
});

test('a guest at a table orders from the menu without signing in', async ({ page }) => {
  await page.goto(`${CANTINA}/cardapio`);
  await page.locator('ion-segment-button', { hasText: 'Entradas' }).click();
  await page.getByText('Polenta frita').click();
  await porNoCarrinho(page);
  await expect(page).toHaveURL(`${CANTINA}/pedido`);
  await page.locator('ion-segment-button', { hasText: 'Entregue na Mesa' }).click();
  await page.getByRole('button', { name: 'Mesa 4' }).click();
  await page.getByRole('textbox', { name: 'Observações' }).first().fill('Somos dois');

  // What was typed is there after another item was added, and after a reload.
  await page.getByRole('link', { name: 'Adicionar mais itens' }).click();
  // Coming back to the menu can leave the earlier menu page in the DOM, so the last match is the
  // one in sight.
  await page.locator('ion-segment-button', { hasText: 'Bebidas' }).last().click();
  await page.getByText('Suco de uva').last().click();
  await porNoCarrinho(page);
  await expect(total(page)).toHaveText('R$ 34,90');
  await page.reload();
  await expect(page.getByRole('textbox', { name: 'Observações' }).first()).toHaveValue(
    'Somos dois',
  );
  await expect(page.getByRole('button', { name: 'Mesa 4' })).toHaveAttribute(
    'aria-pressed',
    'true',
  );

  // Nobody is signed in, so the name and phone have to be typed; the phone is what later ties the
  // order to a person.
  await page.getByRole('textbox', { name: 'Nome Completo' }).fill('Bruna Lima');
  await page.getByRole('textbox', { name: 'Whatsapp' }).fill('51977000004');
  await concluir(page);
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(page.getByRole('alertdialog', { name: 'Pedido Cadastrado' })).toBeVisible();
  await page.getByRole('button', { name: 'Fechar' }).click();

  // With the same phone the order is there.
  await criarPessoa(page, '51977000004', 'Bruna Lima');
  // The person is created only after the order was sent, so the order can be found here only
  // through the phone number.
  await entrarComTelefone(page, '51977000004');
  await expect(page).not.toHaveURL(/login/);
  await page.goto(`${CANTINA}/pedidos`);
  await expect(page.locator('app-cartao-pedido')).toContainText('Mesa: Mesa 4');
});

test('who orders what has changed in price, or is sold out, is told first', async ({ page }) => {
  const pudim = `${CARDAPIO}/itens/pudim`;
  const item = { nome: 'Pudim de leite', categoria: id('cardapio/categorias Sobremesas') };
  // This test adds an item of its own to the menu, so its price and stock can change without
  // disturbing the totals expected in the other tests.
  await semear(page, {
    [pudim]: { ...item, valor: 15, ordem: 9, publico: true, ativo: true },
  });
  const caio = await criarPessoa(page, '51977000005', 'Caio Reis');
  await encherCarrinho(page, caio, { nome: 'Pudim de leite' }, { nome: 'Pudim de leite' });
  await entrar(page, '51977000005');
  await page.goto(`${CANTINA}/pedido`);
  await page.locator('ion-segment-button', { hasText: 'Entregue na Mesa' }).click();
  await page.getByRole('button', { name: 'Mesa 6' }).click();
  await expect(total(page)).toHaveText('R$ 30,00');
  // Two puddings at 15,00 make 30,00; at 16,50 they make 33,00. The price changes while the cart
  // is open, and the first attempt must stop with a message instead of ordering at a total the
  // customer has not seen.
  const novo = { ...item, valor: 16.5, ordem: 9, publico: true, ativo: true };
  await semear(page, { [pudim]: novo });
  await concluir(page);
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(page.getByText('O valor do seu pedido mudou para R$ 33,00')).toBeVisible();
  await page.getByRole('button', { name: 'Fechar' }).click();
  await expect(total(page)).toHaveText('R$ 33,00');

  // One is left while the cart holds two, so the order page has to block the button by itself,
  // before any attempt to send.
  const estoque = { item: 'pudim', nome: item.nome, quantidade: 1, saldo: 1 };
  await semear(page, { [`${CARDAPIO}/estoque/pudim`]: estoque });
  await expect(page.getByText("Temos somente 1 de 'Pudim de leite' em estoque!")).toBeVisible();
  await expect(page.getByRole('button', { name: 'Concluir Pedido' })).toBeDisabled();

  // Null removes the stock record. An item without one is not limited, so the two puddings can be
  // ordered again.
  await semear(page, { [`${CARDAPIO}/estoque/pudim`]: null });
  // Faster than anybody reads: a form is sent once in three seconds.
  await page.waitForTimeout(3_000);
  await concluir(page);
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(page.locator('app-cartao-pedido')).toContainText('R$ 33,00');
  await semear(page, { [pudim]: null });
});

/**
 * Waits until the address has left the login page, because a goto that follows too early would
 * interrupt the sign-in.
 */
async function entrar(page: Page, telefone: string): Promise<void> {
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, telefone);
  await expect(page).not.toHaveURL(/login/);
}

const total = (page: Page) => page.locator('ion-footer strong');
/**
 * Presses the button only. The question that follows is answered by the caller, since the press
 * may also be refused for missing or wrong fields, and then no question appears.
 */
const concluir = (page: Page) => page.getByRole('button', { name: 'Concluir Pedido' }).click();
