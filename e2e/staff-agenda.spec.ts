/*
 * Follows the agenda that the staff works with during the day. Bookings and staff entries are
 * written with semear, as if somebody else had made them; in the first and the last test this
 * happens while the page is open, which has to show the change without a reload. The first test
 * leads one booking through confirmation and payment, the second opens one from the grid of
 * agendas, and the last takes a professional off the team.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { criarPessoa, ler, semear } from './dados';
import { abrirAppLogado } from './entrar-com-telefone';
import { test } from './journey';

const BARBEARIA = `/e/${id('barbearia')}`;
const AGENDAMENTOS = `/estabelecimentos/${id('barbearia')}/agendamentos`;
const AGENDAMENTO = `${AGENDAMENTOS}/jornadaDoDia`;
const RAFAEL = '51999000010';

const linha = (page: Page, texto: string) =>
  page.locator('app-registro-agendamento').filter({ hasText: texto });

/** A double tap counts once: the next press on the same button may have to wait. */
async function escolher(page: Page, texto: string, botao: RegExp, opcao: string): Promise<void> {
  const item = page.locator('ion-popover').getByText(opcao, { exact: true });
  // The button is pressed only while the option is not showing, so a repeated try goes on with a
  // list that is already open.
  await expect(async () => {
    if (!(await item.isVisible()))
      await linha(page, texto).getByRole('button', { name: botao }).click();
    // The short limit ends a try that got stuck, so that the next one can start from the button
    // again.
    await item.click({ timeout: 1_500 });
  }).toPass();
}

/**
 * The day in São Paulo, not on the machine: after 21:00 there, it is already the next day in UTC.
 */
const hoje = new Date().toLocaleDateString('sv', { timeZone: 'America/Sao_Paulo' });

/** Somebody who called for half an hour of the night. */
const ligou = (registro: string, nome: string, inicio: string, termino: string) => ({
  id: registro,
  estabelecimento: id('barbearia'),
  cliente: { nome },
  usuario: null,
  data: hoje,
  inicio,
  termino,
  duracao: '00:30',
  agendas: [id('agendaBruno')],
  servicos: [],
  valor: 80,
  situacao: 'Aguardando Confirmação',
  situacaoPagamento: 'Pendente',
  // Other journeys book meanwhile: it stays among the latest.
  dataCadastro: new Date(Date.now() + 3_600_000).toISOString(),
});

test('the reception watches the day, confirms who calls and takes the money', async ({ page }) => {
  await abrirAppLogado(page, RAFAEL);
  await page.goto(`${BARBEARIA}/a`);
  await page.getByRole('link', { name: 'Agenda', exact: true }).last().click();
  await page.getByRole('button', { name: 'Todas' }).click();
  await expect(page.locator('app-registro-agendamento').first()).toBeVisible();

  // Somebody else books: the row comes by itself.
  await semear(page, { [AGENDAMENTO]: ligou('jornadaDoDia', 'Zulmira Jornada', '00:00', '00:30') });
  // The seeded record holds only the id of the agenda, so the page has to find the name 'Bruno' by
  // itself.
  await expect(linha(page, 'Zulmira Jornada')).toContainText('Bruno');
  await escolher(page, 'Zulmira Jornada', /^Situação/, '$ Confirmado');
  await expect(linha(page, 'Zulmira Jornada').getByText('Confirmado')).toBeVisible();

  await escolher(page, 'Zulmira Jornada', /^Pagamento/, 'Dinheiro');
  await page.locator('ion-modal').getByRole('button', { name: 'Confirmar' }).click();
  const pago = linha(page, 'Zulmira Jornada');
  await expect(pago.getByRole('button', { name: 'Pagamento: Dinheiro' })).toBeVisible();
  // Who pays has come.
  await expect(pago.getByText('Realizado')).toBeVisible();
  // The screen may be ahead of the database, hence the poll; the seeded value of 80 must survive
  // the payment.
  await expect
    .poll(() => ler(page, AGENDAMENTO))
    .toMatchObject({ situacaoPagamento: 'Dinheiro', valor: 80 });

  await page.locator('ion-segment-button', { hasText: 'Mais Recentes' }).click();
  // For '2026-03-05' this is '05/': the list of the latest names the day of a booking.
  await expect(linha(page, 'Zulmira Jornada')).toContainText(hoje.slice(8) + '/');
  // Anchored, as plain text would match any segment that merely contains the word.
  await page.locator('ion-segment-button', { hasText: /^Cliente$/ }).click();
  await expect(page.getByText('Informe os critérios para busca de registros acima!')).toBeVisible();
});

test('the agendas of a day stand side by side, and a booking opens from there', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  // Begins when the booking of the first test ends, so the two do not overlap on the same agenda.
  await semear(page, {
    [`${AGENDAMENTOS}/grade`]: ligou('grade', 'Ofélia Grade', '00:30', '01:00'),
  });
  await abrirAppLogado(page, RAFAEL);
  await page.goto(`${BARBEARIA}/a`);
  await page.getByRole('link', { name: 'Grid Agendas' }).click();

  const visita = page.getByRole('gridcell').getByRole('button', { name: 'Ofélia Grade' });
  await visita.click();
  const dialogo = page.locator('ion-modal');
  await expect(dialogo).toContainText(/00:30.*Ofélia Grade/);
});

test('who is taken off the staff reads so on the open agenda', async ({ page }) => {
  const usuario = await criarPessoa(page, '51988000076', 'Ex-barbeiro');
  const profissional = `/estabelecimentos/${id('barbearia')}/profissionais/${usuario}`;
  await semear(page, { [profissional]: { usuario, agendas: [id('agendaBruno')] } });
  await abrirAppLogado(page, '51988000076');
  await page.goto(`${BARBEARIA}/a/agenda`);
  await expect(page.getByRole('button', { name: /Bruno/ }).first()).toBeVisible();
  // Deleted only after the agenda has been seen, as the notice is meant for a page that is already
  // open.
  await semear(page, { [profissional]: null });
  await expect(page.getByText('Você não faz mais parte da equipe')).toBeVisible();
});
