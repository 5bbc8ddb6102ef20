/*
 * Cancels a customer's booking and follows its time through the booking screen: not offered while
 * the booking stands, offered again afterwards. The booking is picked from the customer's list,
 * and its time and date are read from the text there, so the journey depends on no fixed date. The
 * answer to the cancellation is lost on purpose, and the customer must not notice.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { entrarComTelefone } from './entrar-com-telefone';
import { test } from './journey';

const BARBEARIA = `/e/${id('barbearia')}/a`;

test('a customer cancels a booking, and its time is free again', async ({ page }) => {
  await page.goto(BARBEARIA);
  await page.getByText('Meus Horários').last().click();
  await page.getByText('Login / Cadastro').click();
  await entrarComTelefone(page, '51999000100');
  await expect(page).toHaveURL(`${BARBEARIA}/meus-horarios`);

  // The last one is far enough ahead to be cancelled.
  const marcado = page.getByRole('link', { name: /Sobrancelha.*(Confirmado|Aguardando)/ }).last();
  const texto = (await marcado.textContent())!;
  // For a text with "09:30" and then "14-05-2031" this gives inicio 09:30, data 14-05-2031 and dia
  // 14.
  const [, inicio, data, dia] = /(\d\d:\d\d)\D+((\d\d)-\d\d-\d{4})/.exec(texto)!;
  // Found by time and date, because the status in the first locator no longer matches once the
  // booking is cancelled.
  const horario = page.getByRole('link', { name: new RegExp(`${inicio}.*${data}`) }).last();
  await expect(await horarioLivre(page, dia, inicio)).toBeHidden();

  await page.goto(`${BARBEARIA}/meus-horarios`);
  await horario.click();
  await expect(page).toHaveURL(/meus-horarios\/\w+$/);
  const cancelar = page.getByRole('button', { name: 'Cancelar este agendamento?' });
  await cancelar.click();
  await page.getByRole('button', { name: 'Não' }).click();
  await expect(page.getByRole('alertdialog')).toBeHidden();
  // The connection breaks before the answer arrives, which changes nothing for the customer.
  await page.route('**/executarFuncao', async (chamada) => {
    // Other functions go through the same address and pass unchanged.
    if (!chamada.request().postData()?.includes('cancelarAgendamento')) return chamada.continue();
    // The request reaches the back end and is carried out; only its answer is dropped.
    await chamada.fetch();
    await chamada.abort();
  });
  // Both presses are repeated together, since the question may not open at the first one.
  await expect(async () => {
    await cancelar.click();
    await page.getByRole('button', { name: 'Sim' }).click({ timeout: 1_000 });
  }).toPass();
  await expect(page.getByRole('definition').getByText('- Cancelado')).toBeVisible();
  await expect(cancelar).toBeHidden();
  await expect(page.getByText('Cancelando agendamento...')).toBeHidden();
  await expect(page.getByText('Sem conexão')).toBeHidden();

  await page.getByRole('button', { name: 'Voltar' }).last().click();
  await expect(horario).toContainText('Cancelado');
  await expect(await horarioLivre(page, dia, inicio)).toBeVisible();
});

/** The button of a time on the booking screen, for the same service on that day. */
async function horarioLivre(page: Page, dia: string, inicio: string) {
  await page.goto(`${BARBEARIA}/agende-agora`);
  await page.getByRole('button', { name: 'Sobrancelha', exact: true }).click();
  await page.getByRole('button', { name: new RegExp(`, ${dia} de `) }).click();
  // Once any time is shown the list has loaded, so a missing time is a taken one and not one still
  // to come.
  await expect(page.getByRole('button', { name: /^\d\d:\d\d$/ }).first()).toBeVisible();
  return page.getByRole('button', { name: inicio, exact: true });
}
