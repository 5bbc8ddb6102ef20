/*
 * Follows the tabs (comandas) of a barbershop through the staff's screen: adding a service, taking
 * the payment, counting in an agenda's queue, and changes that a colleague makes at the same time.
 * Each test signs in a person of its own through administrar and works on the card that carries
 * its guest's name. Writing with semear while a dialog is open plays the colleague, and ler reads
 * back what is stored. Phone numbers, guests and seeded tab ids differ from test to test, because
 * all of them work in the same barbershop.
 */
import { expect, type Locator, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { criarPessoa, ler, semear } from './dados';
import { entrarComTelefone } from './entrar-com-telefone';
import { salvarDialogo } from './formulario';
import { test } from './journey';

const BARBEARIA = id('barbearia');
const E = `/estabelecimentos/${BARBEARIA}`;
const URL = `/e/${BARBEARIA}`;

/** Somebody of the test's own administers the barbershop, and opens a screen of it. */
async function administrar(page: Page, telefone: string, caminho: string, alvo: Locator) {
  const usuario = await criarPessoa(page, telefone, 'Teste');
  // Written before the sign-in, so that the rights are already there when the session begins. The
  // key and the field both hold the user's id.
  await semear(page, { [`${E}/administradores/${usuario}`]: { usuario } });
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, telefone);
  // Waits until the login screen is left, as going on to caminho sooner could cut the sign-in
  // short.
  await expect(page).not.toHaveURL(/login/);
  await page.goto(caminho);
  await expect(alvo).toBeVisible();
}

/** As it is stored: open, for a guest who has no account. */
const comandaAberta = (id: string, nome: string, dia = new Date()) => ({
  id,
  data: dia.toLocaleDateString('sv', { timeZone: 'America/Sao_Paulo' }),
  situacao: 'Aberta',
  clienteNaoCadastrado: { nome },
});

/**
 * With several dialogs open this takes the last in the document. A locator is resolved anew at
 * each use, so the same call keeps up as dialogs open and close.
 */
const modal = (page: Page) => page.locator('ion-modal').last();

const cartao = (page: Page, cliente: string) =>
  page.locator('app-cartao-comanda').filter({ hasText: cliente });
/**
 * The value of such a field is the text of the first button in its labelled group, so it is read
 * from there and not from an input.
 */
const campo = (page: Page, name: string) =>
  modal(page).getByRole('group', { name }).getByRole('button').first();

test('a tab from the first service to the payment, with an order in it', async ({ page }) => {
  const jornada = comandaAberta('jornada', 'Zulmira Prates');
  // The order belongs to the tab through its comanda field. The same path is read again at the
  // end, to see that paying the tab settles the order too.
  const pedido = `${E}/restaurante/pedidos/realizados/da-comanda`;
  await semear(page, {
    [`${E}/comandas/jornada`]: jornada,
    [pedido]: {
      id: 'da-comanda',
      comanda: 'jornada',
      data: jornada.data,
      situacao: 'Confirmado',
      valor: 12.5,
      itens: { 1: { id: '1', nome: 'Pomada', valor: 12.5 } },
    },
  });
  const zulmira = cartao(page, 'Zulmira Prates');
  await administrar(page, '51988000071', `${URL}/comandas`, zulmira);
  await expect(zulmira).toContainText('- Pomada');
  await expect(zulmira).toContainText('Total: R$ 12,50');

  await zulmira.getByRole('button', { name: 'Serviço' }).click();
  await modal(page).getByRole('button', { name: 'Barba', exact: true }).click();
  await modal(page).getByRole('button', { name: /Bruno/ }).click();
  // The service alone costs 40,00; with the 12,50 of the order the card must come to 52,50 once
  // this is saved.
  await expect(modal(page).getByText('Valores (Total R$ 40,00)')).toBeVisible();
  // The start is read once, while the check on the end is repeated until the two differ: choosing
  // the service has to move the end.
  await expect(campo(page, 'Término')).not.toHaveText(await campo(page, 'Inicio').innerText());
  await salvarDialogo(page);
  await expect(zulmira).toContainText('- Barba');
  await expect(zulmira).toContainText('Total: R$ 52,50');

  await zulmira.getByRole('button', { name: 'Receber' }).click();
  await modal(page).getByRole('checkbox', { name: 'Marcar Todos' }).check();
  await expect(modal(page).getByRole('textbox', { name: /^Valor Total/ })).toHaveValue('52,50');
  await modal(page).getByRole('button', { name: 'Salvar' }).click();
  await page.getByRole('button', { name: 'Confirmar' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await page.locator('ion-segment-button', { hasText: 'Quitadas' }).click();
  await expect(zulmira).toContainText('- PAGO');
  // Read again until it matches, as the card may show the payment before the order's own record
  // has changed.
  await expect
    .poll(() => ler(page, pedido))
    .toMatchObject({ situacao: 'Realizado', quitado: true });
});

test('the queue of an agenda grows with a tab, and falls when the tab is closed', async ({
  page,
}) => {
  const nova = page.getByRole('button', { name: 'Comanda', exact: true });
  await administrar(page, '51988000072', `${URL}/comandas`, nova);
  const bruno = page.locator('app-filtro-agendas button', { hasText: 'Bruno' });
  // The tabs seeded by the other tests carry today's date or yesterday's, so on the next day they
  // do not shift this count.
  await page.getByRole('button', { name: 'Próximo dia' }).click();
  await expect(bruno.locator('.fila')).toBeVisible();
  // The queue may already hold somebody, so the test compares with what it finds: from 3 it must
  // go to 4 with the new tab, and back to 3 when that is closed.
  const antes = Number(await bruno.locator('.fila').innerText());
  await nova.click();
  await modal(page).locator('ion-segment-button', { hasText: 'Não Cadastrado' }).click();
  await modal(page).getByRole('textbox', { name: 'Nome Completo' }).fill('Yolanda Reis');
  await modal(page).getByRole('button', { name: /Bruno/ }).click();
  await salvarDialogo(page);
  await expect(cartao(page, 'Yolanda Reis')).toContainText(/Comanda \d\d/);
  await expect(bruno.locator('.fila')).toHaveText(`${antes + 1}`);

  await cartao(page, 'Yolanda Reis').getByRole('button', { name: 'Ver' }).click();
  await modal(page).getByRole('button', { name: 'Fechar Comanda' }).click();
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(cartao(page, 'Yolanda Reis')).toHaveCount(0);
  await expect(bruno.locator('.fila')).toHaveText(`${antes}`);
});

test('notes on a tab never take the place of what a colleague has written meanwhile', async ({
  page,
}) => {
  const comanda = `${E}/comandas/aDois`;
  const guardada = comandaAberta('aDois', 'Zeca Bastos');
  await semear(page, { [comanda]: guardada });
  await administrar(page, '51988000073', `${URL}/comandas`, cartao(page, 'Zeca Bastos'));
  await cartao(page, 'Zeca Bastos').getByRole('button', { name: 'Ver' }).click();
  await modal(page).getByRole('button', { name: 'Editar' }).first().click();
  const observacoes = modal(page).getByRole('textbox', { name: 'Observações' });
  await observacoes.fill('Paga no fim do mês.');

  // The colleague's note goes into the same record while the one typed here is still unsaved. The
  // rest of the tab is written as it was, so only the notes conflict.
  await semear(page, { [comanda]: { ...guardada, observacoes: 'Alergia a lâmina.' } });
  // Makes sure that the change has reached this page before saving, so that the app can ask which
  // text should stay.
  await expect(page.getByText('Alergia a lâmina.')).toBeVisible();
  await modal(page).getByRole('button', { name: 'Salvar' }).click();
  await page.getByRole('button', { name: 'Não', exact: true }).click();
  // Answering no loses neither text: the typed one stays in the field, the colleague's in the
  // database.
  await expect(observacoes).toHaveValue('Paga no fim do mês.');
  expect(await ler(page, comanda)).toMatchObject({ observacoes: 'Alergia a lâmina.' });
});

test('a tab that yesterday left open is still in sight, and takes what is added to it', async ({
  page,
}) => {
  // 86,400,000 ms are 24 hours. comandaAberta turns the moment into a calendar day in São Paulo,
  // written year first as the "sv" locale does.
  const ontem = new Date(Date.now() - 86_400_000);
  await semear(page, {
    [`${E}/comandas/deOntem`]: comandaAberta('deOntem', 'Turma Verde', ontem),
  });
  const turma = cartao(page, 'Turma Verde');
  await administrar(page, '51988000074', `${URL}/comandas`, turma);
  await expect(turma.getByRole('heading')).toContainText('(ontem)');
  await turma.getByRole('button', { name: 'Serviço' }).click();
  // The dialog must open with the existing tab already pressed, so that the service goes to that
  // one.
  await expect(
    modal(page).getByRole('button', { name: /Comanda \d+/, pressed: true }),
  ).toBeVisible();
});

test('who adds to a tab that a colleague closes or deletes meanwhile is told', async ({ page }) => {
  const comanda = `${E}/comandas/fechaAntes`;
  const aberta = comandaAberta('fechaAntes', 'Ximena Prado');
  const ximena = cartao(page, 'Ximena Prado');
  await semear(page, { [comanda]: aberta });
  await administrar(page, '51988000075', `${URL}/comandas`, ximena);
  for (const [depois, feito] of [
    [{ ...aberta, situacao: 'Fechada' }, 'fechar'],
    [null, 'excluir'],
  ] as const) {
    // The round before has left the tab closed, so it is stored as open again; its card must offer
    // the button once more.
    await semear(page, { [comanda]: aberta });
    await ximena.getByRole('button', { name: 'Serviço' }).click();
    // The dialog has to be up before the tab changes beneath it, or the test would not show what
    // somebody in the middle of adding is told.
    await expect(modal(page).getByRole('button', { name: 'Barba', exact: true })).toBeVisible();
    await semear(page, { [comanda]: depois });
    const aviso = page.locator('ion-alert', { hasText: `acabou de ${feito} esta comanda` });
    await aviso.getByRole('button', { name: 'Fechar' }).click();
    await modal(page).getByRole('button', { name: 'Cancelar' }).click();
    await expect(page.locator('ion-modal')).toHaveCount(0);
  }
});
