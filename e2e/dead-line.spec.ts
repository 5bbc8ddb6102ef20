/*
 * Follows one booking made while the connection hangs, from the reception's form to the server.
 * Two other people open the app through the address of the same linha, so one call of mudar
 * changes the network for both the kitchen and the reception. While the line is muda, the kitchen
 * must show its warning and the reception must keep the booking across a reload. Once it is viva,
 * the warning goes and the booking arrives a single time. The test's own page never uses the line.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { listar } from './dados';
import { abrirAppLogado } from './entrar-com-telefone';
import { outraPessoa, test } from './journey';
import { abrirLinha } from './linha';
import { administrar } from './restaurante';

const BARBEARIA = id('barbearia');
const RAFAEL = '51999000010';
const NOME = 'Tereza Sem Linha';

/** Two weeks ahead the demo has no bookings; at weekends the barbershop closes early or stays closed. */
const DIA = [13, 14, 15]
  .map((distancia) => new Date(Date.now() + distancia * 86_400_000))
  .find((data) => data.getDay() % 6)!
  .toLocaleDateString('sv', { timeZone: 'America/Sao_Paulo' });

/**
 * Finds this journey's bookings by the customer's name alone, so NOME must stay unique among the
 * barbershop's bookings. A booking may have no cliente, hence the optional access.
 */
const reservas = async (page: Page) =>
  (await listar(page, `/estabelecimentos/${BARBEARIA}/agendamentos`)).filter(
    ({ cliente }) => (cliente as { nome?: string } | null)?.nome === NOME,
  );

test('a dead line behind a living wifi: the kitchen is told, the reception works on and starts anew', async ({
  browser,
  baseURL,
}) => {
  const linha = await abrirLinha(baseURL!);
  const [cozinha, recepcao] = await Promise.all([
    outraPessoa(browser, { baseURL: linha.endereco }),
    outraPessoa(browser, { baseURL: linha.endereco }),
  ]);
  await administrar(cozinha, '51988000471', cozinha.getByText('Próximos Horários'));
  const cortada = cozinha.getByText('Sem conexão: novos pedidos não chegam a esta tela!');

  await abrirAppLogado(recepcao, RAFAEL);
  await recepcao.goto(`/e/${BARBEARIA}/a`);
  await recepcao.getByRole('link', { name: 'Agenda', exact: true }).last().click();
  // DIA is written year first, so slice(8) leaves the day with its leading zero: an ending of -09
  // looks for ", 09 de ". The locator is resolved at each use, which is why it still works after
  // the reload.
  const dia = recepcao.getByRole('button', { name: new RegExp(`, ${DIA.slice(8)} de `, 'i') });
  await recepcao.getByRole('button', { name: 'Bruno' }).click();
  await dia.click();
  const livre = recepcao.locator('app-linha-periodo').filter({ hasText: '16:00' });
  await livre.getByRole('button', { name: 'Agendar' }).click();
  const modal = recepcao.locator('ion-modal').last();
  await modal.locator('ion-segment-button', { hasText: 'Não Cadastrado' }).click();
  await modal.getByRole('textbox', { name: 'Nome Completo' }).fill(NOME);
  await modal.getByRole('button', { name: 'Barba' }).click();
  await expect(modal.getByText('Valores (Total R$ 40,00)')).toBeVisible();

  // Has to come before the line goes silent, because the reload further down happens while it
  // still is.
  await linha.guardarApp(recepcao);
  linha.mudar('muda');
  await modal.getByRole('button', { name: 'Salvar' }).click();
  await expect(recepcao.getByText('Salvo neste aparelho, será enviado!')).toBeVisible();
  await expect(cortada).toBeVisible({ timeout: 20_000 });

  await recepcao.reload();
  const visita = recepcao.locator('app-registro-agendamento').filter({ hasText: NOME });
  await expect(recepcao.getByRole('button', { name: 'Agendamento extra' })).toBeVisible();
  await recepcao.getByRole('button', { name: 'Bruno' }).click();
  await dia.click();
  await expect(visita).toBeVisible();
  // Read once and without polling: the server has nothing yet, so the visit just seen can only
  // come from the device.
  expect(await reservas(recepcao)).toEqual([]);

  linha.mudar('viva');
  await expect(cortada).toBeHidden();
  // Exactly one: none would mean a lost booking, two would mean it was sent twice.
  await expect.poll(() => reservas(recepcao)).toHaveLength(1);
  // A file that is still on its way would fail the next journey.
  await recepcao.unrouteAll({ behavior: 'ignoreErrors' });
  linha.fechar();
});
