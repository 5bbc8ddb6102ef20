/*
 * A day at a restaurant of the test's own, from an empty menu to the evening's sums. Storage gets
 * the people, areas, table and delivery district; the owner then enters the menu through the app,
 * and three orders come in at once: a delivery, a pick-up by a guest and a table. They pass
 * through confirmation, kitchen, payment and an invoice, on up to five browser contexts at a time.
 * The prices typed in the first step decide the amounts checked afterwards, so the sums must be
 * worked out anew when one of them changes.
 */
import { expect, type Browser, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { SituacoesPagamento } from '../src/app/core/enums/financeiro';
import { FormaRetirada } from '../src/app/core/enums/pedido';
import { PermissoesProfissional } from '../src/app/core/enums/profissional';
import { TipoImpressao } from '../src/app/core/enums/restaurante';
import { porNoCarrinho } from './carrinho';
import { criarPessoa, ler, listar, semear } from './dados';
import { entrarComTelefone } from './entrar-com-telefone';
import {
  adicionar,
  adicionarVariacoes,
  botao,
  enviarComSim,
  linha,
  marcar,
  preencher,
  salvar,
} from './formulario';
import { outraPessoa, test } from './journey';
import { FUSO } from './manha';

/**
 * The order of the keys matters: telefone() takes a person's place in it as the last digit of the
 * number. The names find the orders' cards by contained text, so none may be part of another.
 */
const PESSOAS = {
  dona: 'Dona Cantina',
  gil: 'Gil Garçom',
  nara: 'Nara Forno',
  lia: 'Lia Em Casa',
  beto: 'Beto Visita',
} as const;
type Quem = keyof typeof PESSOAS;

const aba = (page: Page, nome: string) =>
  page.locator('app-gestao ion-segment-button', { hasText: nome });
const segmento = (page: Page, nome: string) =>
  page.locator('ion-segment-button', { hasText: nome }).last();
/**
 * A card is looked for within one list of the panel, so finding it also proves the order's state.
 * An empty name matches each card of that list.
 */
const cartao = (page: Page, lista: string, nome: string) =>
  page
    .locator('app-lista-gestao')
    .filter({ hasText: lista })
    .locator('app-registro-pedido')
    .filter({ hasText: nome });

test('a day at the restaurant', async ({ browser, page }) => {
  // Each time another one: the day's sums are told to the cent.
  const casa = `cantinaDoDia${test.info().repeatEachIndex}`;
  // The restaurant must be stored before the others open it, as abrir() goes straight to its
  // pages.
  await montar(page, casa);
  const [dona, gil, nara, lia, beto] = await Promise.all(
    (['dona', 'gil', 'nara', 'lia', 'beto'] as const).map((quem) => abrir(browser, casa, quem)),
  );

  await test.step('a menu from nothing', async () => {
    await dona.goto(`/admin/e/${casa}`);
    // Prices are typed as digits with the cents last: 4550 stands for 45,50. The pizzas are priced
    // by size in the category, so the item below has no price of its own.
    await novaCategoria(dona, 'Pizzas', 'Forno', { Média: '4550', Grande: '6290' });
    await novaCategoria(dona, 'Bebidas', 'Bar');
    await novoItem(dona, 'Pizzas', { Nome: 'Pizza da Casa' });
    await novoItem(dona, 'Bebidas', { Nome: 'Guaraná', Valor: '730' });
    // The owner returns to the orders here, because the next steps expect her on that page.
    await dona.goto(`/e/${casa}/r/gestao`);
  });

  await test.step('a delivery, a guest who picks up, and a table', () =>
    Promise.all([pedirEntrega(lia), pedirSemCadastro(beto), anotarMesa(gil)]));

  await test.step('two confirm an order at once, and its tickets are queued once', async () => {
    const aguardando = 'Aguardando Confirmação';
    // Both menus are opened first, one after the other, so that only the two choices fall
    // together. mudarSituacao() does both steps in one go and would not bring the two clicks so
    // close.
    for (const um of [dona, gil]) await abrirSituacoes(um, aguardando, PESSOAS.lia);
    await Promise.all([dona, gil].map((um) => escolherSituacao(um, 'Confirmado')));
    await mudarSituacao(dona, aguardando, PESSOAS.beto, 'Confirmado');
    // The two confirmed orders and that of the table, which needed no confirmation. It is read on
    // Gil's page, so the owner's change has arrived there before the tickets are listed.
    await expect(cartao(gil, 'Fila de Pedidos', '')).toHaveCount(3);
    // Each order has a whole one, and one for each of its areas; the delivery fee stands in none.
    const fila = await listar(page, `/estabelecimentos/${casa}/restaurante/pedidos/impressao`);
    // The delivery holds a pizza, the guest's order a drink and the table both, which makes two
    // tickets for the oven and two for the bar. Both sides are sorted, so the order of the queue
    // does not matter. A second confirmation that queued tickets again would make the list longer.
    expect(fila.map(({ area }) => area).sort()).toEqual(
      ['bar', 'bar', 'forno', 'forno', null, null, null, null].sort(),
    );
  });

  await test.step('the oven is told what to bake, and the customer when it comes', async () => {
    const prontos = nara.getByRole('button', { name: 'Pronto / Realizado' });
    // The pizzas of the delivery and of the table. Nara belongs to the oven's area, so the drinks
    // must not appear here.
    await expect(prontos).toHaveCount(2);
    for (const restam of [1, 0]) {
      await prontos.first().click();
      await botao(nara, 'Sim').click();
      // Waits until the finished one is gone; otherwise first() could hit the same button again.
      await expect(prontos).toHaveCount(restam);
    }
    await mudarSituacao(dona, 'Fila de Pedidos', PESSOAS.lia, 'Saiu p/ Entrega');
    await expect(lia.locator('app-cartao-pedido')).toContainText('Saiu p/ Entrega');
  });

  await test.step('a table of three pays in three ways, the others what they got', async () => {
    await aba(gil, 'Pagamento').click();
    // The panel before it names the table too.
    const conta = gil.locator('app-gestao-pagamento');
    await conta.getByRole('button', { name: 'Mesa 1' }).click();
    await conta.getByText('Marcar Todos').click();
    // Splits 60,10 among three: 20,03 twice and 20,04 for the one that takes up the odd cent.
    await segmento(gil, '3 pessoas').click();
    // The parts are paid from the highest number down. receber() waits for the part with its
    // number to vanish, which works because the remaining ones are then numbered 1 to one less.
    await receber(gil, 3, '20,03', 'Dinheiro');
    await receber(gil, 2, '20,03', 'Pix');
    await receber(gil, 1, '20,04', 'Cartão Débito');

    // The two orders stand in different lists: the delivery has left the house, while the guest's
    // order is still in the queue. Each amount is what the customer was to pay, with the delivery
    // fee in the first: 62,90 + 6,00.
    for (const [lista, nome, valor] of [
      ['Pedidos em Entrega', PESSOAS.lia, '68,90'],
      ['Fila de Pedidos', PESSOAS.beto, '7,30'],
    ]) {
      // The payment of the order before leads away from the panel, so the loop goes back to it
      // before looking for the next card.
      await aba(dona, 'Painel').click();
      await mudarSituacao(dona, lista, nome, 'Realizado');
      await cartao(dona, 'Pedidos Realizados', nome)
        .getByRole('button', { name: 'Pagamento' })
        .click();
      await dona.getByText('Marcar Todos').click();
      await receber(dona, 1, valor, 'Pix');
    }
  });

  await test.step('one of them gets an invoice', async () => {
    await aba(dona, 'NFC-e').click();
    const pago = dona.locator('label').filter({ hasText: PESSOAS.lia });
    await pago.getByRole('checkbox').check();
    await enviarComSim(dona, botao(dona, 'Emitir/Transmitir NFC-e'));
    // An order with an invoice has to leave the list of those that can still get one.
    await expect(pago).toHaveCount(0);
    await expect(dona.getByText('Autorizada')).toBeVisible();
  });

  await test.step('in the evening all sums agree', async () => {
    await aba(dona, 'Painel').click();
    const totais = dona.locator('conteudo-accordion').filter({ hasText: 'Totalizadores' });
    await totais.getByRole('button').first().click();
    // Drinks are one for the guest and two for the table, 3 × 7,30 = 21,90; pizzas 62,90 + 45,50 =
    // 108,40; with the fee of 6,00 that makes 136,30. Pix has the delivery, the guest and one part
    // of the table: 68,90 + 7,30 + 20,03 = 96,23. Within this loop the name linha hides the
    // imported function.
    for (const linha of [
      '3 Bebidas 0,00 21,90 21,90',
      '2 Pizzas 0,00 108,40 108,40',
      '1 Tele Entrega 0,00 6,00 6,00',
      '6 Total 0,00 136,30 136,30',
      /^1 Pedidos Dinheiro .* 20,03$/,
      /^1 Pedidos Cartão Débito .* 20,04$/,
      /^3 Pedidos Pix .* 96,23$/,
    ]) {
      await expect(totais.getByRole('row', { name: linha })).toBeVisible();
    }
    await dona.goto(`/e/${casa}/relatorios/mensal`);
    await segmento(dona, 'Financeiro / Caixa c/ Totalizadores').click();
    // The month holds the same 136,30 as the day, because nothing else was ever sold in this
    // restaurant.
    await expect(dona.getByRole('row', { name: 'Pedidos 0,00 136,30 136,30' })).toBeVisible();
  });
});

/**
 * Prices given here become variations that the items of the category share; without them an item
 * needs a Valor of its own. The area decides who gets the ticket and sees the order in the
 * kitchen.
 */
async function novaCategoria(
  page: Page,
  nome: string,
  area: string,
  precos?: Record<string, string>,
): Promise<void> {
  await adicionar(page, 'Categorias');
  await preencher(page, { Nome: nome });
  await linha(page, 'Area').getByRole('button', { name: area }).click();
  if (precos) await adicionarVariacoes(page, precos);
  await salvar(page);
}

async function novoItem(page: Page, categoria: string, campos: Record<string, string>) {
  await adicionar(page, 'ITENS do Catálogo / Cardápio', categoria);
  await preencher(page, campos);
  await salvar(page);
}

async function pedirEntrega(page: Page): Promise<void> {
  await botao(page, 'Cardápio').click();
  await segmento(page, 'Pizzas').click();
  await botao(page, /^Pizza da Casa/).click();
  await segmento(page, 'Grande').click();
  await porNoCarrinho(page);
  await segmento(page, 'Tele Entrega').click();
  await botao(page, 'Centro').click();
  await page.getByRole('textbox', { name: 'Endereço Completo' }).first().fill('Rua das Flores, 4');
  await segmento(page, 'Pix').click();
  await concluir(page);
  // The large pizza and the delivery to Centro: 62,90 + 6,00.
  await expect(page.locator('app-cartao-pedido')).toContainText('R$ 68,90');
}

async function pedirSemCadastro(page: Page): Promise<void> {
  await botao(page, 'Cardápio').click();
  await segmento(page, 'Bebidas').click();
  await botao(page, /^Guaraná/).click();
  await porNoCarrinho(page);
  await segmento(page, 'Retirar no Local').click();
  await botao(page, 'Balcão').click();
  // A guest has no account to take these from, so name and number are asked for. The name is the
  // one under which the staff later finds the order.
  await preencher(page, { 'Nome Completo': PESSOAS.beto, Whatsapp: telefone('beto') });
  await concluir(page);
  // Without an account the order is confirmed by a dialog, so that is what shows here that it was
  // stored.
  await expect(page.getByRole('alertdialog', { name: 'Pedido Cadastrado' })).toBeVisible();
}

async function concluir(page: Page): Promise<void> {
  await botao(page, 'Concluir Pedido').click();
  await botao(page, 'Sim').click();
}

async function anotarMesa(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Pedido', exact: true }).click();
  const editor = page.locator('app-modal-pedido');
  await segmento(page, 'Pizzas').click();
  // The size is chosen before the pizza is added, since it decides the price: 45,50 and not 62,90.
  await segmento(page, 'Média').click();
  await editor.getByRole('button', { name: 'Adicionar Pizza da Casa' }).click();
  await segmento(page, 'Bebidas').click();
  // The quantity is raised before the drink is added, so two go in at once: 45,50 + 2 × 7,30 =
  // 60,10. Bebidas has a single item; with a second one this button would be ambiguous.
  await editor.getByRole('button', { name: 'Aumentar' }).click();
  await editor.getByRole('button', { name: 'Adicionar Guaraná' }).click();
  await editor.getByRole('button', { name: 'Mesa 1' }).click();
  await expect(editor.getByText('Total R$ 60,10')).toBeVisible();
  await editor.getByRole('button', { name: 'Salvar', exact: true }).click();
  await expect(editor).toHaveCount(0);
}

const abrirSituacoes = (page: Page, lista: string, nome: string) =>
  cartao(page, lista, nome).getByRole('button', { name: 'Situação' }).click();
const escolherSituacao = (page: Page, situacao: string) =>
  page.locator('ion-popover').getByRole('button', { name: situacao, exact: true }).click();

async function mudarSituacao(page: Page, lista: string, nome: string, para: string): Promise<void> {
  await abrirSituacoes(page, lista, nome);
  await escolherSituacao(page, para);
}

/** What one person at the table pays. */
async function receber(page: Page, numero: number, valor: string, forma: string): Promise<void> {
  const parte = page.getByRole('region', { name: `${numero}º Lançamento` });
  // The proposed amount is checked and not typed, so the split itself is under test.
  await expect(parte.getByRole('textbox', { name: 'Valor (R$)' })).toHaveValue(valor);
  await marcar(parte.getByRole('button', { name: forma }));
  await parte.getByRole('button', { name: 'Confirmar Pagamento' }).click();
  const dialogo = page.locator('app-gestao-modal-pagamento');
  // A card payment also asks for the brand; cash and Pix have no such choice.
  if (forma.startsWith('Cartão')) await dialogo.getByRole('button', { name: 'Visa' }).click();
  await enviarComSim(page, dialogo.getByRole('button', { name: 'Confirmar', exact: true }));
  await expect(dialogo).toHaveCount(0);
  // The part must be gone before the caller goes on, since the remaining parts are numbered anew
  // and the next call looks for one of them by its number.
  await expect(parte).toHaveCount(0);
}

/** A restaurant like that of the demo, but without a menu; it stands in no category, where other journeys look. */
async function montar(page: Page, casa: string): Promise<void> {
  const E = `/estabelecimentos/${casa}`;
  const R = `${E}/restaurante`;
  // The demo's restaurant has to be there: its admin is read further down, which would fail on
  // null.
  const modelo = (await ler(page, `/estabelecimentos/${id('restaurante')}`))!;
  // Lia is created because she signs in, but her id is not needed and is dropped. Beto is left out
  // on purpose of the journey: he orders as a guest.
  const [dona, gil, nara] = await Promise.all(
    (['dona', 'gil', 'nara', 'lia'] as const).map((quem) =>
      criarPessoa(page, telefone(quem), PESSOAS[quem]),
    ),
  );
  // Gives one entry to be spread into semear(); the permissions follow the user as separate
  // arguments and are stored as a list.
  const profissional = (usuario: string, ...permissoes: PermissoesProfissional[]) => ({
    [`${E}/profissionais/${usuario}`]: { usuario, permissoes },
  });
  const { Mesa, Local, TeleEntrega } = FormaRetirada;
  // The paths must agree with what the journey clicks: Mesa 1, Balcão and Centro are found by
  // these names, and Centro's 6 is the fee in the sums. Nara is named in the oven's area, which
  // brings its pizzas to her page. Here admin is merged, not replaced: the demo's values stay
  // except for its name.
  await semear(page, {
    [E]: {
      ...modelo,
      id: casa,
      nome: 'Cantina do Dia',
      // Without a short name: the address of the demo's own app leads to the demo.
      admin: { ...(modelo['admin'] as object), nome: null },
      categorias: [],
      cidades: [],
      fusoHorario: FUSO,
    },
    [`${E}/administradores/${dona}`]: { usuario: dona },
    ...profissional(
      gil,
      PermissoesProfissional.restaurantesPainelPedidos,
      PermissoesProfissional.restaurantesTelaPagamentos,
    ),
    ...profissional(nara, PermissoesProfissional.restaurantesExecucaoPedidos),
    [`${R}/configuracoes`]: {
      opcoesRetiradaPedidos: [Mesa, Local, TeleEntrega],
      opcoesRetiradaPedidosCliente: [TeleEntrega, Local],
      formasPagamento: [SituacoesPagamento.Pix, SituacoesPagamento.Dinheiro],
    },
    [`${R}/configImpressao`]: { padraoImpressao: TipoImpressao.DuasVias },
    [`${R}/nfce`]: { focusNFe: { tokenProducao: 'demonstracao' } },
    [`${R}/areas/todas/forno`]: { id: 'forno', nome: 'Forno', profissionais: [nara] },
    [`${R}/areas/todas/bar`]: { id: 'bar', nome: 'Bar' },
    [`${R}/mesas/todas/um`]: { id: 'um', nome: 'Mesa 1', ativa: true },
    [`${R}/locaisRetirada/todas/balcao`]: { id: 'balcao', nome: 'Balcão', ativo: true },
    [`${R}/teleEntregas/todas/centro`]: {
      id: 'centro',
      nome: 'Centro',
      valor: 6,
      publica: true,
      ativa: true,
    },
  });
}

/** The staff at the orders, where it stays all day; customers on a phone, one of them a guest. */
async function abrir(browser: Browser, casa: string, quem: Quem): Promise<Page> {
  // For customers this is false and the spread adds nothing, so they keep what outraPessoa()
  // gives. It also chooses the page at the end: the orders for the staff, the start page for
  // customers.
  const equipe = ['dona', 'gil', 'nara'].includes(quem);
  const computador = { isMobile: false, deviceScaleFactor: 1 };
  const page = await outraPessoa(browser, {
    ...(equipe && { ...computador, viewport: { width: 1280, height: 800 } }),
    timezoneId: FUSO,
  });
  // The guest skips the sign-in and goes straight to the restaurant.
  if (quem !== 'beto') {
    await page.goto('/cadastro/login');
    await entrarComTelefone(page, telefone(quem));
    await expect(page).not.toHaveURL(/login/);
  }
  await page.goto(`/e/${casa}/r/${equipe ? 'gestao' : 'inicio'}`);
  return page;
}

/** Everybody has one for each repetition. */
function telefone(quem: Quem): string {
  // The repetition takes three digits and the person one, so Nara in the repetition with index 2
  // ends in 0022. Numbers therefore do not meet between repetitions. The length holds for indexes
  // up to 999 and for ten people at most.
  const vez = `${test.info().repeatEachIndex}`.padStart(3, '0');
  return `5198822${vez}${Object.keys(PESSOAS).indexOf(quem)}`;
}
