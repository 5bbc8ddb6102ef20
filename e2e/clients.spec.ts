/*
 * Two journeys through the demo's data, told from the browser. In the first, staff of the pet shop
 * enter a client, find her by phone, give her a pet with a photo and write a note. In the second,
 * a customer on one page and the clinic's staff in a second browser context write to each other,
 * and each side waits for what the other did. The steps of a journey build on one another, so
 * their order matters: the search needs the saved client, and the read mark needs the opened
 * message.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { abrirAppLogado } from './entrar-com-telefone';
import { botao, salvar, salvarDialogo } from './formulario';
import { outraPessoa, test } from './journey';

const PETSHOP = `/e/${id('petshop')}`;
/** Each message tells the whole staff, over whatever they are doing: no other journey works here. */
const CLINICA = `/e/${id('clinica')}`;
const PAULA = '51999000030';
const LUCIA = '51999000020';
const JULIA = '51999000104';

const FOTO = {
  name: 'foto.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
};

/**
 * An outer element whose text includes the title would match as well, so last() takes the match
 * that comes latest in the document.
 */
const secao = (page: Page, titulo: string) =>
  page.locator('conteudo-accordion', { hasText: titulo }).last();

test('the staff enters a client with a pet and notes, and finds it again', async ({ page }) => {
  await abrirAppLogado(page, PAULA);
  await page.goto(`${PETSHOP}/a`);
  await botao(page, 'Menu').click();
  await botao(page, 'Clientes').click();

  await botao(page, 'Adicionar').click();
  await page.getByRole('textbox', { name: 'Nome Completo' }).fill('Quitéria Jornada');
  await page.getByPlaceholder('(00) 00000-0000').first().fill('51977771234');
  await salvar(page);
  await expect(page).toHaveURL(`${PETSHOP}/clientes`);

  // By the phone, while it is still ringing.
  await page.getByPlaceholder('Buscar...').last().fill('97777 1234');
  // The number was saved as 51977771234 and searched as 97777 1234, so the search has to cope with
  // a missing area code and a space.
  await page.getByRole('link', { name: /Quitéria Jornada/ }).click();
  await expect(page.getByRole('heading', { name: 'Quitéria Jornada' })).toBeVisible();
  await expect(botao(page, 'Ligar')).toBeVisible();

  await botao(page, 'Adicionar').click();
  // The pet's form was opened from the client's page, so its owner has to be filled in already.
  await expect(page.getByRole('button', { name: /Quitéria Jornada/ })).toBeVisible();
  await page.getByRole('textbox', { name: 'Nome' }).last().fill('Faísca');
  // The wait starts before the click and is awaited after it; a chooser that opened before anybody
  // listened would be missed.
  const arquivo = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Adicionar uma Foto' }).click();
  await (await arquivo).setFiles(FOTO);
  // Saving waits until the chosen photo can be opened, so the pet is not stored before its picture
  // is there.
  await expect(page.getByRole('button', { name: 'Abrir foto' })).toBeVisible();
  await salvar(page);
  await expect(page.getByRole('heading', { name: 'Faísca' })).toBeVisible();
  await expect(page.locator('app-detalhe header img').last()).toBeVisible();

  await page.getByRole('button', { name: 'Voltar' }).last().click();
  await expect(botao(page, /Faísca/)).toBeVisible();
  await page.getByRole('button', { name: /Observações/ }).click();
  await secao(page, 'Observações').getByRole('link', { name: 'Editar' }).click();
  await page.getByRole('textbox').last().fill('Tem medo do secador.');
  await salvar(page);
  await expect(page.getByText('Tem medo do secador.').last()).toBeVisible();
  // The pattern allows nothing after the client's id, so it fails if saving stays on the editing
  // page.
  await expect(page).toHaveURL(/clientes\/[^/]+$/);
});

test('client and staff write to each other; customers see only what is theirs', async ({
  browser,
  page,
}) => {
  const equipe = await outraPessoa(browser);
  await abrirAppLogado(equipe, LUCIA);
  // The staff has the clinic open before the customer writes, because the message must reach a
  // page that is already running.
  await equipe.goto(`${CLINICA}/a`);
  await abrirAppLogado(page, JULIA);
  await page.goto(`${PETSHOP}/a`);
  await botao(page, 'Meus Pets').click();
  await expect(page.getByRole('link', { name: /Mel/ })).toBeVisible();
  // An element that is absent counts as hidden, so this proves something only after Mel is visible
  // and the list has loaded.
  await expect(page.getByRole('link', { name: /Thor/ })).toBeHidden();
  // A made-up id and the id of a demo pet that is not in this customer's list must end in the same
  // message.
  for (const pet of ['removido', id('pet camila')]) {
    await page.goto(`${PETSHOP}/pets/${pet}`);
    await expect(page.getByText('Pet não encontrado!')).toBeVisible();
  }

  await page.goto(`${CLINICA}/a`);
  // The first letter is left out, so the button is found as Mensagens or Conversas, in capitals or
  // not.
  await botao(page, /ensagens|onversas/).click();
  await page.getByRole('textbox', { name: 'Mensagem' }).fill('Posso chegar às dez?');
  await botao(page, 'Enviar').click();
  const enviada = page.locator('app-mensagem', { hasText: 'Posso chegar às dez?' });
  await expect(enviada).toBeVisible();

  await equipe.getByRole('button', { name: 'Visualizar' }).click();
  await expect(equipe.getByText('Posso chegar às dez?').last()).toBeVisible();
  // The locator is looked up again at this point: the same message now bears the read mark, which
  // must come only from the staff having opened it.
  await expect(enviada.getByRole('img', { name: 'Lida' })).toBeVisible();
  await equipe.getByRole('textbox', { name: 'Mensagem' }).fill('Pode sim, até já!');
  await botao(equipe, 'Enviar').click();
  await expect(page.getByText('Pode sim, até já!')).toBeVisible();

  await equipe.goto(`${CLINICA}/clientes/${id('julia')}`);
  await equipe.getByRole('button', { name: /Prontuários/ }).click();
  const registros = equipe.locator('app-listagem-prontuarios');
  await registros.getByRole('button', { name: 'Editar' }).first().click();
  await equipe.locator('app-modal-prontuario').getByRole('textbox').last().fill('Sem dor hoje.');
  await salvarDialogo(equipe);
  await expect(registros.getByText('Sem dor hoje.')).toBeVisible();
  // The second person has a context of her own, which is closed here together with her page.
  await equipe.context().close();
});
