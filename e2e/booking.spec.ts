/*
 * Books appointments at the demo's clinic: one customer signs in halfway through the form, then
 * two compete for the same time. The helpers below follow the form's order, with service and
 * agenda first, then the day, then the time, then the confirmation. Times are offered to signed-in
 * customers, so the helper for the second test signs in before choosing. The names of the day and
 * time that were picked are carried along to check the page later.
 */
import { expect, type Browser, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { abrirApp } from './abrir-app';
import { entrarComTelefone } from './entrar-com-telefone';
import { outraPessoa, test } from './journey';

const CLINICA = `/e/${id('clinica')}/a`;

test('a customer fills in the form, signs in on the way, and books', async ({ page }) => {
  await abrirApp(page);
  await page.getByText('Clínica Bem Viver').click();
  await page.getByText('Agende Agora').click();
  await escolher(page, 'Avaliação postural', 'Dra. Marina');
  // The day's label is kept to find the same button after the sign-in, which must not lose the
  // choice.
  const dia = await escolherDia(page);
  await expect(page.getByText('Horários disponíveis')).toBeHidden();

  await page.getByText('Login / Cadastro').click();
  await entrarComTelefone(page, '51999000100');
  await expect(page).toHaveURL(`${CLINICA}/agende-agora`);
  await expect(page.getByText('(Valor R$ 180,00)')).toBeVisible();
  await expect(page.getByRole('button', { name: dia })).toHaveAttribute('aria-pressed', 'true');

  const horario = horarios(page).last();
  // The text is read before the click, so that the dialog and the button can be checked against
  // it.
  const inicio = (await horario.textContent())!.trim();
  await horario.click();
  await expect(page.getByText('(Previsão término')).toBeVisible();

  await page.getByRole('button', { name: 'Marcar Horário!' }).click();
  const pergunta = page.locator('ion-modal');
  await expect(pergunta).toContainText(inicio);
  await expect(pergunta).toContainText('Dra. Marina');
  // Cancelling must leave the form as it was, with the time still pressed.
  await pergunta.getByRole('button', { name: 'Cancelar' }).click();
  await expect(pergunta).toBeHidden();
  await expect(page.getByRole('button', { name: inicio })).toHaveAttribute('aria-pressed', 'true');

  await confirmar(page);
  await expect(page).toHaveURL(`${CLINICA}/meus-horarios`);
  // The first two digits in a row are the day of the month: from a label with ", 07 de " comes 07,
  // which then matches a date such as 07-03-2031.
  const [numero] = /\d\d/.exec(dia)!;
  await expect(page.getByText(new RegExp(`\\b${numero}-\\d\\d-\\d{4}`))).toHaveCount(1);
});

test('two customers confirm the same time at once: one gets it, the other may choose again', async ({
  browser,
}) => {
  const [ana, julia] = await Promise.all([
    preencher(browser, '51999000103'),
    preencher(browser, '51999000104'),
  ]);
  // The time comes from one page and is pressed by name on both, so they surely ask for the same
  // one.
  const inicio = (await horarios(ana).last().textContent())!.trim();
  // Both dialogs are open before either is confirmed; otherwise the first booking could take the
  // time out of the other's list.
  for (const page of [ana, julia]) {
    await page.getByRole('button', { name: inicio }).click();
    await page.getByRole('button', { name: 'Marcar Horário!' }).click();
    await expect(page.locator('ion-modal')).toContainText(inicio);
  }
  await Promise.all(
    [ana, julia].map((page) => page.getByRole('button', { name: 'Confirmar' }).click()),
  );

  const recusa = (page: Page) => page.getByText('Este horário não está mais disponível');
  // Whichever shows first, the refusal or the page of booked times, tells how it ended for this
  // customer.
  const fim = (page: Page) =>
    Promise.race([
      recusa(page)
        .waitFor()
        .then(() => 'refused'),
      page.waitForURL(`**${CLINICA}/meus-horarios`).then(() => 'booked'),
    ]);
  const fins = await Promise.all([fim(ana), fim(julia)]);
  // Either may win, so the results are sorted before they are compared.
  expect([...fins].sort()).toEqual(['booked', 'refused']);

  const outra = fins[0] === 'refused' ? ana : julia;
  await outra.getByRole('button', { name: 'Fechar' }).last().click();
  // The lost time must be gone from the list while the chosen service stays, so that just a new
  // time is needed.
  await expect(outra.getByText(inicio, { exact: true })).toHaveCount(0);
  await expect(outra.getByRole('button', { name: 'Remover Fisioterapia' })).toBeVisible();
  await horarios(outra).last().click();
  await confirmar(outra);
  await expect(outra).toHaveURL(`${CLINICA}/meus-horarios`);
});

/**
 * Anchored at both ends, so that a button with more text than a time like 09:30 does not match.
 */
const horarios = (page: Page) => page.getByRole('button', { name: /^\d\d:\d\d$/ });

async function escolher(page: Page, servico: string, agenda: string): Promise<void> {
  await page.getByRole('button', { name: servico }).click();
  await page.getByRole('button', { name: agenda }).click();
  await expect(page.getByRole('button', { name: `Remover ${servico}` })).toBeVisible();
}

/** The last free day on the page, far from what other journeys do; gives its name. */
async function escolherDia(page: Page): Promise<string> {
  // Days that cannot be booked are disabled buttons and are left out.
  const livres = page.getByRole('button', { name: /, \d\d de /i, disabled: false });
  await expect(livres.first()).toBeVisible();
  const dia = (await livres.last().getAttribute('aria-label'))!;
  await livres.last().click();
  return dia;
}

/**
 * Opens the question if it is not there and answers it with a double click, repeating both until
 * the click succeeds.
 */
async function confirmar(page: Page): Promise<void> {
  // Two presses within three seconds count as one.
  const sim = page.getByRole('button', { name: 'Confirmar' });
  await expect(async () => {
    // A slow dialog lies over the form by the next attempt.
    if (!(await sim.isVisible()))
      await page.getByRole('button', { name: 'Marcar Horário!' }).click();
    // The short limit ends a stuck attempt early, so that the next one looks afresh whether the
    // question is open.
    await sim.dblclick({ timeout: 1_500 });
  }).toPass();
}

/** A signed-in customer on a phone of her own, who only has to choose the time. */
async function preencher(browser: Browser, celular: string): Promise<Page> {
  const page = await outraPessoa(browser);
  await page.goto(`${CLINICA}/agende-agora`);
  await page.getByText('Login / Cadastro').click();
  await entrarComTelefone(page, celular);
  await escolher(page, 'Fisioterapia', 'Dr. André');
  await escolherDia(page);
  // Once times show, the page is ready for the race.
  await expect(horarios(page).first()).toBeVisible();
  return page;
}
