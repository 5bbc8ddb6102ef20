/*
 * Follows people through their own account: signing up by phone, changing the profile, keeping a
 * card and mistyping the code. Every journey reaches its screen through the app's menu, with small
 * helpers for the menu, the phone number and the code. The first one keeps to a single phone
 * number, so what it saves after signing up has to come back when it signs in again.
 */
import { expect, type Page } from '@playwright/test';
import { abrirApp, pularLocalizacao } from './abrir-app';
import { abrirAppLogado, CODIGO, entrarComTelefone } from './entrar-com-telefone';
import { test } from './journey';

const FOTO = {
  name: 'eu.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
};
/** As fast as people are: forms ignore what is sent in their first moments. */
const TYPING = { delay: 120 };

test('sign up by phone, complete the profile, sign out and in again', async ({ page }) => {
  await abrirMenu(page, 'Login');
  await page.getByRole('button', { name: 'Criar novo cadastro' }).click();
  await autenticar(page, '11987650001');
  await digitarCodigo(page, CODIGO);

  const nome = page.getByRole('textbox', { name: 'Nome Completo' });
  await nome.fill('Joana Prado');
  await page.getByLabel('Dia').fill('7');
  await page.getByLabel('Mês').fill('9');
  await page.getByRole('checkbox', { name: 'Eu li e concordo' }).click();
  await page.getByRole('button', { name: 'Concluir' }).click();
  await expect(page).toHaveURL('/');

  await abrirMenu(page, 'Configurações / Perfil');
  await expect(page.getByRole('textbox', { name: 'Telefone' })).toHaveValue('(11) 98765-0001');
  // The day went in as 7 and comes back padded to two digits.
  await expect(page.getByLabel('Dia')).toHaveValue('07');
  // The caret goes to the end first, so that the typing appends: "Joana Prado" becomes "Joana
  // Prado Reis".
  await nome.press('End');
  await nome.pressSequentially(' Reis', TYPING);
  await page.locator('input[type=file]').setInputFiles(FOTO);
  const foto = page.getByRole('button', { name: 'Abrir' }).locator('img');
  // The chosen picture has to show before the form is saved, or the profile could be saved without
  // it.
  await expect(foto).toBeVisible();
  await page.getByRole('button', { name: 'Salvar Alterações' }).click();
  await expect(page).toHaveURL('/');
  // Signing out asks about pictures that have not arrived yet.
  const avatar = page.getByRole('link', { name: 'Joana Prado Reis' }).locator('img');
  // A token in the address tells the stored picture from a local preview, so no upload is pending
  // when the journey signs out below.
  await expect(avatar).toHaveAttribute('src', /token=/);

  // Pages of one context share their storage and so the session. This tab is not touched again: it
  // has to lose the name by itself when the other one signs out.
  const outraAba = await page.context().newPage();
  await outraAba.goto('/');
  await expect(outraAba.getByText('Joana Prado Reis')).toBeVisible();

  await abrirMenu(page, 'Sair / Deslogar');
  // What else it loads may be out of reach at that moment.
  await page.route('**/*.js', (pedido) => pedido.abort(), { times: 1 });
  await page.getByRole('main').getByRole('button', { name: 'Sair / Deslogar' }).click();
  // The app starts anew, signed out.
  await page.waitForEvent('load');
  await pularLocalizacao(page);
  await expect(outraAba.getByText('Joana Prado Reis')).toHaveCount(0);
  await outraAba.close();

  await abrirMenu(page, 'Login');
  await entrarComTelefone(page, '11987650001');
  await expect(page).toHaveURL('/');
  await abrirMenu(page, 'Configurações / Perfil');
  // The app has started anew since the name and the picture were entered, so both come from the
  // stored profile now.
  await expect(nome).toHaveValue('Joana Prado Reis');
  await expect(foto).toHaveAttribute('src', /token=/);
});

test('keep a card, with a masked number, and let go of it', async ({ page }) => {
  await abrirAppLogado(page, '51999000101');
  await abrirMenu(page, 'Configurações / Perfil');
  await page.getByRole('button', { name: 'Cartões Crédito' }).click();
  await page.getByRole('button', { name: 'Novo Cartão' }).click();
  await page.getByLabel('Número do Cartão').pressSequentially('4111111111111111', TYPING);
  await page.getByLabel('Titular do Cartão').pressSequentially('joana reis', TYPING);
  await page.getByLabel('Validade Cartão').pressSequentially('1239', TYPING);
  await page.getByRole('button', { name: 'Adicionar Cartão' }).click();
  // Only the last four of the sixteen digits may be shown.
  await expect(page.getByText('Cartão: **** **** **** 1111')).toBeVisible();
  await expect(page.getByText('Bandeira: Visa')).toBeVisible();

  await page.getByRole('button', { name: 'Excluir cartão' }).click();
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(page.getByText('Nenhum cartão cadastrado até o momento!')).toBeVisible();
});

test('a wrong code is asked for again, and who is not registered may register', async ({
  page,
}) => {
  await abrirMenu(page, 'Login');
  await page.getByRole('button', { name: 'Entrar c/ Telefone' }).click();
  await autenticar(page, '11987650002');
  // Each wrong code must leave an empty prompt behind, which digitarCodigo waits for before it
  // types the next. Notices of earlier attempts may still be on the screen, hence the last one is
  // looked at.
  for (const errado of ['000001', '000002', '000003']) {
    await digitarCodigo(page, errado);
    await expect(page.getByText('Código de verificação inválido').last()).toBeVisible();
  }
  // Who gives up may begin again on the same screen.
  await expect(page.getByPlaceholder('000000')).toHaveValue('');
  await page.getByRole('button', { name: 'Cancelar' }).click();
  // The cancelled prompt has to be gone, otherwise the next code could be typed into the one that
  // is closing.
  await expect(page.getByPlaceholder('000000')).toHaveCount(0);
  await page.getByRole('button', { name: 'Autenticar', exact: true }).click();
  await digitarCodigo(page, CODIGO);
  // The code is right, but nobody is registered with this number: the app asks whether to
  // register, and agreeing leads to the last step of signing up.
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(page.getByRole('heading', { name: 'Última etapa' })).toBeVisible();
});

async function abrirMenu(page: Page, entrada: string): Promise<void> {
  // A page that has opened nothing yet is at about:blank and gets the app first. Later calls use
  // the menu of the screen they are on, so that a journey keeps its state.
  if (page.url() === 'about:blank') await abrirApp(page);
  const menu = page.getByRole('button', { name: 'Menu' });
  // While one screen replaces another, there are two.
  await expect(menu).toHaveCount(1);
  await menu.click();
  await page.getByRole('navigation').getByRole('link', { name: entrada, exact: true }).click();
}

async function autenticar(page: Page, celular: string): Promise<void> {
  await page.getByRole('textbox', { name: 'Celular' }).pressSequentially(celular, TYPING);
  await page.getByRole('button', { name: 'Autenticar', exact: true }).click();
}

async function digitarCodigo(page: Page, codigo: string): Promise<void> {
  const campo = page.getByPlaceholder('000000');
  // The question before still holds its code while it closes.
  await expect(campo).toHaveValue('');
  await campo.fill(codigo);
  await page.getByRole('button', { name: 'Confirmar' }).click();
}
