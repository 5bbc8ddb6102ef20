/*
 * Follows money through the app in a real browser: packages, payments with their proof and
 * receipt, the cash book, and the change from points to cashback. Each test first stores its
 * records directly, then signs in somebody with rights of their own and works through the screens.
 * Results are checked on the screen and, where the stored state matters, by reading the document
 * back. Stored changes that may arrive after the click are polled for.
 */
import { expect, type Locator, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { criarPessoa, ler, semear } from './dados';
import { entrarComTelefone } from './entrar-com-telefone';
import { escolherUma, marcar, preencher, salvar } from './formulario';
import { outraPessoa, test } from './journey';

const BARBEARIA = id('barbearia');
/**
 * Path of the documents, for storing and reading records; the constant below is the address in the
 * browser. Both contain the same id and must not be swapped.
 */
const E = `/estabelecimentos/${BARBEARIA}`;
const URL = `/e/${BARBEARIA}`;

/**
 * Held in memory, so that the upload needs no image file on disk.
 */
const COMPROVANTE = {
  name: 'pix.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
};

/**
 * Finds a control whether it is built as a link or as a button. When several carry the name, the
 * last one in the document is taken, so a second match further down changes what is clicked.
 */
const botao = (page: Page, name: string | RegExp) =>
  page.getByRole('link', { name }).or(page.getByRole('button', { name })).last();

/** Somebody of the test's own administers the barbershop, and opens a screen of it. */
async function administrar(page: Page, telefone: string, caminho: string, alvo: Locator) {
  // The person has to exist first, since the administrator's record is stored under the id that
  // comes back. Both are in place before the login.
  const usuario = await criarPessoa(page, telefone, 'Teste');
  await semear(page, { [`${E}/administradores/${usuario}`]: { usuario } });
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, telefone);
  // Waits until the login has led away from its screen; opening the next address earlier could cut
  // the login short.
  await expect(page).not.toHaveURL(/login/);
  await page.goto(caminho);
  await expect(alvo).toBeVisible();
}

test('a package is sold, used, and shown with what is left of it', async ({ page }) => {
  await semear(page, {
    [`${E}/clientes/quirino`]: { usuario: 'quirino', nome: 'Quirino Pacote' },
  });
  // Both locators are looked up anew at each use, so they also serve after the page has been left
  // and opened again.
  const pacotes = page.locator('app-pacotes-cliente');
  const abrir = pacotes.getByRole('button', { name: /Caixa . Pacotes/ });
  await administrar(page, '51988000411', `${URL}/clientes/quirino`, abrir);
  await abrir.click();
  await pacotes.getByText('Adicionar').click();

  await expect(botao(page, 'Quirino Pacote')).toBeVisible();
  await escolherUma(page, 'Serviço', 'Barba');
  await page.getByRole('textbox', { name: 'Quantidade de sessões' }).fill('2');
  // Two sessions for 70,00 make 35,00 each. The package's name and the price per session are not
  // typed but expected to follow from service, number and total.
  await page.getByRole('textbox', { name: 'Valor Total do Pacote' }).fill('70,00');
  await botao(page, 'Dinheiro').click();
  await expect(page.getByRole('textbox', { name: 'Nome do Pacote' })).toHaveValue(
    'Barba com 2 sessões.',
  );
  await expect(page.getByRole('textbox', { name: 'Valor p/ Sessão' })).toHaveValue('35,00');
  await botao(page, 'Salvar').click();
  await expect(pacotes).toContainText('Sessões Disponíveis: 2 de 2');

  await page.goto(`${URL}/a/agenda`);
  // In the evening nothing is free any more on the day itself.
  await page
    .getByRole('button', { name: /^segunda-feira/i })
    .nth(1)
    .click();
  await botao(page, 'Agendar').click();
  await page.getByRole('button', { name: 'Buscar cliente' }).click();
  await page.getByRole('searchbox').last().fill('Quirino');
  await botao(page, /Quirino Pacote/).click();
  await botao(page, /Barba com 2 sessões/).click();
  await expect(page.getByRole('button', { name: 'Remover Barba' })).toBeVisible();
  // An end of 00:00 contains no digit from 1 to 9, so this waits for a real end time before the
  // appointment is saved.
  await expect(page.getByRole('group', { name: 'Término' })).toContainText(/[1-9]/);
  await botao(page, 'Salvar').click();
  await expect(page.getByRole('dialog', { name: 'Agendamento' })).toBeHidden();

  await page.goto(`${URL}/clientes/quirino`);
  await abrir.click();
  // One of two sessions is used, so of the 70,00 paid 35,00 remain.
  await expect(pacotes).toContainText('Sessões Disponíveis: 1 de 2');
  await expect(pacotes).toContainText('Disponível: R$ 35,00');
});

test('a customer proves a payment, the staff accepts it, prints the receipt and takes it back', async ({
  browser,
  page,
}) => {
  // The same number creates the customer here and signs her in further down, which makes the
  // seeded visits hers.
  const celular = '51988000412';
  const cliente = await criarPessoa(page, celular, 'Zilda Recibo');
  // Builds a visit of December 2026. The day goes into the date unpadded, so it needs two digits,
  // and the given fields come last and replace the defaults.
  const visita = (dia: number, campos: object) => ({
    estabelecimento: BARBEARIA,
    usuario: cliente,
    data: `2026-12-${dia}`,
    inicio: '09:00',
    termino: '09:30',
    duracao: '00:30',
    agendas: [id('agendaDiego')],
    servicos: [],
    situacao: 'Realizado',
    valor: 40,
    ...campos,
  });
  // Shared by the paid visit and its cash entry, so that both agree on the means, the time and the
  // amount of the payment.
  const pago = {
    situacaoPagamento: 'Dinheiro',
    dataSituacaoPagamento: '2026-12-11T12:00:00.000Z',
    valor: 40,
  };
  // The paid visit and the entry are tied by the visit's id, in the list and as the key of its
  // amount. The entry starts with a print date, which lets the reprint be noticed later.
  await semear(page, {
    [`${E}/clientes/${cliente}`]: { usuario: cliente, nome: 'Zilda Recibo' },
    [`${E}/agendamentos/zilda-paga`]: visita(11, { id: 'zilda-paga', ...pago }),
    [`${E}/agendamentos/zilda-deve`]: visita(12, {
      id: 'zilda-deve',
      situacaoPagamento: 'Pendente',
    }),
    [`${E}/lancamentos/zilda`]: {
      id: 'zilda',
      tipo: 'Entrada',
      cliente,
      descricao: 'Pagamento total de horários.',
      data: '2026-12-11',
      mes: '2026-12',
      dataLancamento: '2026-12-11T12:00:00.000Z',
      dataImpressao: '2026-12-11T12:01:00.000Z',
      agendamentos: ['zilda-paga'],
      valores: { 'zilda-paga': 40 },
      ...pago,
    },
  });
  // Takes the page as an argument, because customer and staff each look at the screen in a page of
  // their own.
  const abertos = (tela: Page) => tela.locator('section', { hasText: 'Itens em Aberto' });
  const pagos = (tela: Page) => tela.locator('section', { hasText: 'Itens Pagos' });
  const mes = { name: /dez/i };

  const dela = await outraPessoa(browser);
  await dela.goto('/cadastro/login');
  await entrarComTelefone(dela, celular);
  await expect(dela).not.toHaveURL(/login/);
  await dela.goto(`${URL}/financeiro`);
  await abertos(dela).getByRole('button', mes).click();
  await botao(dela, 'Realizar o Pagamento Online').click();
  await dela.locator('input[type=file]').setInputFiles(COMPROVANTE);
  await botao(dela, 'Enviar Comprovante').click();
  await expect(dela.getByText('Aguardando validação!')).toBeVisible();

  const comprovante = page.locator('article', { hasText: 'Zilda Recibo' });
  await administrar(page, '51988000413', `${URL}/financeiro/comprovantes`, comprovante);
  await comprovante.getByRole('button', { name: 'Validar' }).click();
  await botao(page, 'Sim').click();
  await expect(comprovante).toBeHidden();
  // The customer's page has not been reloaded: the staff's decision has to reach it while it stays
  // open.
  await expect(dela.getByText('Aguardando validação!')).toBeHidden();

  await page.goto(`${URL}/clientes/${cliente}/financeiro`);
  await pagos(page).getByRole('button', mes).click();
  await botao(page, 'Reimprimir Recibo').click();
  // Reprinting clears the print date that was stored at the start. If the entry were missing, the
  // result would be undefined, which does not pass as null.
  await expect
    .poll(async () => (await ler(page, `${E}/lancamentos/zilda`))?.['dataImpressao'])
    .toBeNull();

  await botao(page, 'Cancelar/Desfazer Pagamento').click();
  await botao(page, 'Sim').click();
  await expect(page.locator('app-linha-conta', { hasText: 'Pagamento: Dinheiro' })).toHaveCount(0);
  // Undoing the payment turns the visit back to pending and removes the entry. The visit is polled
  // for first; the entry is then read just once.
  await expect
    .poll(async () => (await ler(page, `${E}/agendamentos/zilda-paga`))?.['situacaoPagamento'])
    .toBe('Pendente');
  expect(await ler(page, `${E}/lancamentos/zilda`)).toBeNull();
});

test('an expense stands in the cash book, in the totals too', async ({ page }) => {
  const adicionar = botao(page, 'Adicionar');
  await administrar(page, '51988000414', `${URL}/financeiro/lancamentos`, adicionar);
  const mes = page.locator('conteudo-accordion').first();
  await expect(mes).toContainText('Total:');
  // Read only after the total has appeared, since the later check merely asks for a text that
  // differs from this one.
  const antes = await mes.getByText('Total:').first().textContent();

  await adicionar.click();
  await marcar(botao(page, 'Saída'));
  await preencher(page, { 'Descrição do Lançamento': 'Toalhas', 'Valor (R$)': '12345' });
  await marcar(botao(page, 'Dinheiro'));
  await salvar(page);

  await expect(mes.getByText('Total:').first()).not.toHaveText(antes!);
  await mes.getByRole('button').first().click();
  // The first button of the month opens it; the second one in it is then pressed to bring the
  // entry's description into view.
  await mes.getByRole('button').nth(1).click();
  await expect(mes.getByText('Toalhas')).toBeVisible();
});

test('what somebody pays while its amount is corrected stays as it was paid', async ({ page }) => {
  const restante = `${E}/lancamentos/restante`;
  const guardado = {
    id: 'restante',
    tipo: 'Entrada',
    descricao: 'Restante a pagar de horários.',
    valor: 100,
    valores: { 'visita-em-partes': 100 },
    situacaoPagamento: 'Pendente',
    data: '2026-12-14',
    mes: '2026-12',
    dataLancamento: '2026-12-14T12:00:00.000Z',
  };
  await semear(page, { [restante]: guardado });
  const valor = page.getByRole('textbox', { name: 'Valor (R$)' });
  const endereco = `${URL}/financeiro/lancamentos/restante`;
  await administrar(page, '51988000415', endereco, valor);
  await expect(valor).toHaveValue('100,00');
  // Digits fill the field from the cents upwards: 15000 stands for 150,00. It is left unsaved
  // while the payment is stored behind the screen's back.
  await valor.fill('15000');
  const pago = { situacaoPagamento: 'Dinheiro', dataSituacaoPagamento: '2026-12-15T12:00:00.000Z' };
  await semear(page, { [restante]: { ...guardado, ...pago } });
  // The question before deleting tells whether the screen has learned of the payment yet.
  // Answering no deletes nothing and lets the next attempt ask again; the short timeouts keep one
  // stuck click from using up the whole test.
  await expect(async () => {
    await botao(page, 'Excluir').click({ timeout: 2_000 });
    const pergunta = await page.locator('ion-alert').innerText({ timeout: 2_000 });
    await botao(page, 'Não').click({ timeout: 2_000 });
    expect(pergunta).toContain('O que ele pagou volta a ficar em aberto.');
  }).toPass();
  // The form was opened on an unpaid entry, so its save is refused: the amount stays 100 and the
  // payment is kept.
  await botao(page, 'Salvar').click();
  await expect(page.getByText('o pagamento já foi alterado por outra pessoa')).toBeVisible();
  expect(await ler(page, restante)).toMatchObject({ valor: 100, situacaoPagamento: 'Dinheiro' });

  // Opened afresh, the form knows the payment, and the same correction goes through: 150 is stored
  // with the means and time of payment unchanged.
  await page.reload();
  await expect(botao(page, 'Dinheiro')).toHaveAttribute('aria-pressed', 'true');
  await valor.fill('15000');
  await salvar(page);
  expect(await ler(page, restante)).toMatchObject({ valor: 150, ...pago });
});

test('who turns points into cashback is told what becomes of their numbers', async ({ page }) => {
  const loja = '/estabelecimentos/lojapontos';
  const programa = `${loja}/config/fidelizacao`;
  const usuario = await criarPessoa(page, '51988000416', 'Dona');
  // The service has 50 points of its own, which is the one service the question has to count.
  await semear(page, {
    [loja]: { id: 'lojapontos', nome: 'Loja de Pontos', admin: { ativo: true } },
    [`${loja}/administradores/${usuario}`]: { usuario },
    [`${loja}/servicos/barba`]: {
      id: 'barba',
      nome: 'Barba',
      idServicoPai: null,
      ativo: true,
      publico: true,
      fidelizacao: { pontos: 50 },
    },
    [programa]: { formato: 'Pontos', mesesValidade: 12 },
  });
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, '51988000416');
  await expect(page).not.toHaveURL(/login/);
  await page.goto('/admin/e/lojapontos/fidelizacao');
  await expect(page.getByRole('textbox', { name: 'Validade' })).toHaveValue('12');
  await marcar(botao(page, 'Cashback (R$)'));

  const pergunta = page.getByRole('alertdialog', { name: 'Atenção' });
  // Presses the button only, because a question comes between it and the stored change.
  const enviar = () => botao(page, 'Salvar').click();
  await enviar();
  await expect(pergunta).toContainText('1 serviço tem pontuação própria');
  await pergunta.getByRole('button', { name: 'Não' }).click();
  await expect(pergunta).toBeHidden();
  // After a no, the stored format must still be the old one; only the yes below may change it.
  expect((await ler(page, programa))?.['formato']).toBe('Pontos');
  await enviar();
  await pergunta.getByRole('button', { name: 'Sim' }).click();
  await expect.poll(async () => (await ler(page, programa))?.['formato']).toBe('Cashback (R$)');
});
