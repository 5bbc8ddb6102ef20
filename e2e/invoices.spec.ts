/*
 * Two journeys pay invoices in the browser and compare what the screens show with what the
 * database holds. The first pays by Pix and cancels while the server's answers are thrown away, so
 * each step has to be recovered from stored state; it then pays again and writes the settled
 * status into the transaction itself. The second has one card refused and another accepted for one
 * of two invoices, then searches browser storage and console output for the card data. Both seed
 * an administrator and log in by phone before opening the admin pages, and each step builds on the
 * state left by the one before.
 */
import { expect } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { criarPessoa, ler, listar, semear } from './dados';
import { entrarComTelefone } from './entrar-com-telefone';
import { test } from './journey';

const RESTAURANTE = id('restaurante');
const ADMIN = `/admin/e/${RESTAURANTE}`;

test('an overdue invoice is paid once by Pix, and let go of, though both answers are lost', async ({
  page,
}) => {
  const usuario = await criarPessoa(page, '51988000301', 'Tesoureira');
  // The person becomes an administrator before logging in, by a record stored under their own id.
  await semear(page, {
    [`/estabelecimentos/${RESTAURANTE}/administradores/${usuario}`]: { usuario },
  });
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, '51988000301');
  // Waits for the login to finish; going to the next address earlier could cut it short.
  await expect(page).not.toHaveURL(/login/);
  const aviso = page.getByText('Fatura(s) VENCIDA(S)!');
  await page.goto(ADMIN);
  await expect(aviso).toBeVisible();

  await page.getByRole('link', { name: 'Visualizar' }).first().click();
  await expect(page).toHaveURL(`${ADMIN}/faturas`);
  await page.getByRole('link', { name: 'Realizar Pagamento' }).click();
  await expect(page.getByText('Total Pagamento (R$)')).toBeVisible();
  await expect(page.getByText('89,90').last()).toBeVisible();
  // Lets the request reach the server and take effect, then reports a network failure to the page.
  // It has to be set before the press that sends the request. With times: 1 it is used up by one
  // call, so the second payment further down gets its answer.
  const perderResposta = (endereco: string) =>
    page.route(
      endereco,
      async (chamada) => {
        await chamada.fetch();
        await chamada.abort();
      },
      { times: 1 },
    );
  await perderResposta('**/financeiro/faturas/pagamento');
  await page.getByRole('button', { name: 'Realizar Pagamento' }).last().click();
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(page.getByText('Sem conexão com o servidor')).toBeVisible();
  await page.getByRole('button', { name: 'Fechar' }).click();

  await expect(page).toHaveURL(`${ADMIN}/faturas`);
  // The page was told of a failure, yet the payment exists: exactly one Pix key is offered and no
  // invoice is left open to be paid again.
  await expect(page.getByRole('button', { name: 'Copiar Chave Pix' })).toHaveCount(1);
  await expect(page.getByText('Nenhuma fatura em aberto até o momento!')).toBeVisible();
  await page.goto(ADMIN);
  // The name shows that the dashboard has rendered. Without this wait, the check for a hidden
  // notice would pass on a page that is still empty.
  await expect(page.getByText('Cantina da Serra').last()).toBeVisible();
  await expect(aviso).toBeHidden();

  await page.goto(`${ADMIN}/faturas`);
  // The same loss for the cancellation: the server has carried it out, so the invoice must become
  // payable again although the page saw an error.
  await perderResposta('**/financeiro/cancelar/transacao');
  await page.getByRole('button', { name: 'Cancelar Chave Pix' }).click();
  await page.getByRole('button', { name: 'Sim' }).click();
  await page.getByRole('button', { name: 'Fechar' }).click();
  const pagar = page.getByRole('link', { name: 'Realizar Pagamento' });
  await expect(pagar).toBeVisible();
  const cancelar = page.getByRole('button', { name: 'Cancelar Chave Pix' });
  await expect(cancelar).toBeHidden();

  // Paying again after the cancellation, this time with the answer arriving, brings back a Pix
  // that can be cancelled.
  await pagar.click();
  await page.getByRole('button', { name: 'Realizar Pagamento' }).last().click();
  await page.getByRole('button', { name: 'Sim' }).click();
  await page.getByRole('button', { name: 'Fechar' }).click();
  await expect(cancelar).toBeVisible();
  const pagamentos = `/estabelecimentos/${id('operadora')}/transacoes`;
  // Finds this restaurant's transaction among those kept under the operator. Without a match,
  // reading its id below throws and the test stops there.
  const pix = (await listar(page, pagamentos)).find(
    ({ estabelecimento, status }) => estabelecimento === RESTAURANTE && status === 1,
  )!;
  // The spread keeps the transaction's other fields and replaces the status alone.
  await semear(page, { [`${pagamentos}/${pix.id}`]: { ...pix, status: 3 } });
  // Back from the bank's app.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(cancelar).toBeHidden();
  await expect(page.getByText('Faturas Quitadas')).toBeVisible();
});

test('a refused card changes nothing, another one pays the marked invoice, and no trace of either stays', async ({
  page,
}) => {
  const loja = '/estabelecimentos/lojadevedora';
  const faturas = `/estabelecimentos/${id('operadora')}/lancamentos`;
  // Both invoices cost 59.90 and differ by month, which also appears in the description and the
  // date; the test later picks one by that month.
  const fatura = (chave: string, mes: string) => ({
    id: chave,
    descricao: `Mensalidade ${mes}`,
    valor: 59.9,
    mes,
    dataLancamento: `${mes}-10T12:00:00.000Z`,
    situacaoPagamento: 'Pendente',
    fatura: { estabelecimento: 'lojadevedora', recorrente: true },
  });
  const usuario = await criarPessoa(page, '51988000302', 'Dona');
  await semear(page, {
    [loja]: { id: 'lojadevedora', nome: 'Loja Devedora', admin: { ativo: true } },
    [`${loja}/administradores/${usuario}`]: { usuario },
    [`${faturas}/devidaA`]: fatura('devidaA', '2026-05'),
    [`${faturas}/devidaB`]: fatura('devidaB', '2026-06'),
  });
  // Hides the global console inside this test. It is filled from before the first page load, so
  // messages from the login onwards are searched too.
  const console: string[] = [];
  page.on('console', (linha) => console.push(linha.text()));
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, '51988000302');
  await expect(page).not.toHaveURL(/login/);
  const total = page.locator('output');
  await page.goto('/admin/e/lojadevedora/faturas/pagamento');
  // Both invoices start out marked: 2 × 59.90 = 119.80. Unmarking May leaves 59.90 for June.
  await expect(total).toHaveText('119,80');
  await page.getByRole('checkbox', { name: /2026-05/ }).uncheck();
  await expect(total).toHaveText('59,90');
  await page.getByText('Cartão de Crédito', { exact: true }).click();

  // Adds a card, enters its security code and confirms the payment. It stops after "Sim", because
  // the outcome differs: the caller checks for refusal or success.
  const pagarCom = async (numero: string) => {
    await page.getByRole('button', { name: 'Novo Cartão' }).click();
    await page.getByRole('textbox', { name: 'Número do Cartão' }).fill(numero);
    await page.getByRole('textbox', { name: 'Titular do Cartão' }).fill('DONA DA LOJA');
    await page.getByRole('textbox', { name: 'Validade Cartão' }).fill('12/39');
    await page.getByRole('button', { name: 'Adicionar Cartão' }).click();
    const novo = page.getByRole('button', { name: `**** ${numero.slice(-4)}` });
    // A card that was just added is selected without a further press; its button is found by the
    // last four digits, such as 0002.
    await expect(novo).toHaveAttribute('aria-pressed', 'true');
    const codigo = page.getByRole('textbox', { name: 'Código Segurança' });
    // Not the one of the card before.
    await expect(codigo).toHaveValue('');
    await codigo.fill('739');
    await page.getByRole('button', { name: 'Realizar Pagamento' }).last().click();
    await page.getByRole('button', { name: 'Sim' }).click();
  };
  await pagarCom('4000 0000 0000 0002');
  await expect(page.getByText('Cartão recusado pela operadora!')).toBeVisible();
  await page.getByRole('button', { name: 'Fechar' }).click();
  await expect(total).toHaveText('59,90');
  // A gate for the second payment: the request waits until responder() is called, which holds the
  // progress message on screen long enough to be checked. The promise runs its callback at once,
  // so responder is already the real one when the route is set. The refused payment came before
  // this route and was not held.
  let responder = () => {};
  const espera = new Promise<void>((pronto) => (responder = pronto));
  await page.route('**/financeiro/faturas/pagamento', async (chamada) => {
    await espera;
    await chamada.continue();
  });
  await pagarCom('4111 1111 1111 1111');
  await expect(page.getByText('Pagamento em andamento...')).toBeVisible();
  await expect(total).toBeVisible();
  responder();
  await expect(page.getByText('Transação realizada com sucesso')).toBeVisible();
  await page.getByRole('button', { name: 'Fechar' }).click();

  await expect(page).toHaveURL('/admin/e/lojadevedora/faturas');
  await expect(page.getByText('Status Transação: Autorizado')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Cancelar Transação' })).toBeHidden();
  await expect(page.getByText('Faturas Quitadas')).toBeVisible();
  // The unmarked invoice stays pending, while the marked one carries the card as its payment
  // status. Polling allows for the records changing a little after the screen.
  await expect
    .poll(() => ler(page, `${faturas}/devidaA`))
    .toMatchObject({ situacaoPagamento: 'Pendente' });
  await expect
    .poll(() => ler(page, `${faturas}/devidaB`))
    .toMatchObject({
      situacaoPagamento: 'Cartão Crédito',
    });
  // IndexedDB has to be asked for explicitly; by default the snapshot holds cookies and local
  // storage.
  const guardado = JSON.stringify(await page.context().storageState({ indexedDB: true }));
  // Proves that the snapshot contains the app's data; otherwise the search below would also
  // succeed on an empty store.
  expect(guardado).toContain('lojadevedora');
  // The third group tells a card from a moment with its nanoseconds.
  expect(guardado + console.join()).not.toMatch(/4111.?1111|4000.?0000.?0000|"739"/);
});
