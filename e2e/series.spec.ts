/*
 * Creates bookings in bulk from the agenda of the demo barbershop, once by repeating a seeded
 * visit week by week and once by selling a package of 20 sessions to two clients. Both tests seed
 * their own records, sign in as the same owner and then work in dialogs that may lie on top of
 * each other, where dialogo takes the last one. The days are counted from the time of the run, so
 * no fixed date grows old.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { ler, semear } from './dados';
import { abrirAppLogado } from './entrar-com-telefone';
import { marcar } from './formulario';
import { test } from './journey';

const BARBEARIA = id('barbearia');
const E = `/estabelecimentos/${BARBEARIA}`;
const RAFAEL = '51999000010';

/**
 * Taken once, so that all distances are counted from the same moment even if midnight passes
 * during the run.
 */
const HOJE = Date.now();
/**
 * The Swedish locale writes dates as yyyy-MM-dd, the form that the seeded paths and records use;
 * one day is 86,400,000 ms.
 */
const dia = (distancia: number) =>
  new Date(HOJE + distancia * 86_400_000).toLocaleDateString('sv', {
    timeZone: 'America/Sao_Paulo',
  });
/**
 * '2026-03-05' loses the century and is turned round: '05/03/26'.
 */
const curto = (data: string) => data.slice(2).split('-').reverse().join('/');
/** Two weeks ahead at most, where the agenda is open; never a Sunday. */
const INICIO = new Date(`${dia(10)}T12:00`).getDay() ? dia(10) : dia(11);
/**
 * A locator is looked up again at each use, so one that is kept follows whatever dialog is last at
 * that moment.
 */
const dialogo = (page: Page) => page.locator('ion-modal').last();

async function abrirAgenda(page: Page): Promise<void> {
  await abrirAppLogado(page, RAFAEL);
  await page.goto(`/e/${BARBEARIA}/a`);
  await page.getByRole('link', { name: 'Agenda', exact: true }).last().click();
  await expect(page.getByRole('button', { name: 'Diego' }).first()).toBeVisible();
}

test('a booking is repeated by the week, and nobody is booked on the holiday', async ({ page }) => {
  // Exactly one week apart, so the two repetitions of the first day fall on the holiday and on the
  // last day.
  const [primeiro, feriado, segundo] = [dia(40), dia(47), dia(54)];
  const visita = `${E}/agendamentos/serieJornada`;
  await semear(page, {
    [`${E}/feriados/${feriado}`]: { data: feriado, nome: 'Dia da Jornada' },
    [visita]: {
      id: 'serieJornada',
      estabelecimento: BARBEARIA,
      cliente: { nome: 'Otacília Série' },
      data: primeiro,
      inicio: '07:00',
      termino: '07:30',
      duracao: '00:30',
      agendas: [id('agendaDiego')],
      servicos: [id('barbearia Barba')],
      situacao: 'Confirmado',
    },
  });
  await abrirAgenda(page);
  await page.goto(`/e/${BARBEARIA}/a/agenda/replicar/serieJornada`);
  await page.getByRole('button', { name: 'Editar / Visualizar réplicas existentes' }).click();
  const modal = dialogo(page);
  const replicar = async (vezes: string) => {
    await modal.getByRole('button', { name: 'Replicar', exact: true }).click();
    await page.getByText('Semanal (1x por semana)').click();
    await page.locator('ion-alert').getByRole('spinbutton').fill(vezes);
    await page.locator('ion-alert').getByRole('button', { name: 'Replicar' }).click();
  };
  // Two weeks are asked for, but the first is the holiday, so one change remains. Asking for the
  // same again leaves no free date and brings the notice.
  await replicar('2');
  await expect(modal.getByText('Alterações (1)')).toBeVisible();
  await replicar('2');
  await expect(
    page.getByText('Estas datas são feriados ou já possuem este horário!'),
  ).toBeVisible();
  await page.locator('ion-alert').getByRole('button', { name: 'Fechar' }).click();

  await modal.getByRole('button', { name: 'Salvar Alterações' }).click();
  await page.getByRole('button', { name: 'Sim', exact: true }).click();
  await expect(modal.getByText('Alterações (')).toBeHidden();
  await expect(modal.getByRole('button', { name: `Excluir ${curto(segundo)}` })).toBeVisible();
  // One button to delete means one copy: none was made for the holiday.
  await expect(modal.getByRole('button', { name: /^Excluir/ })).toHaveCount(1);
  // The visit that was repeated is marked too, with its own id as the original.
  expect((await ler(page, visita))!['replica']).toEqual({
    original: 'serieJornada',
    frequencia: 'Semanal',
    automatico: false,
  });
});

test('a programme of 20 sessions is sold to two clients at once', async ({ page }) => {
  const clientes = { programaIda: 'Ida Programa', programaUgo: 'Ugo Programa' };
  await semear(
    page,
    Object.fromEntries(
      Object.entries(clientes).map(([usuario, nome]) => [
        `${E}/clientes/${usuario}`,
        { id: usuario, usuario, nome },
      ]),
    ),
  );
  await abrirAgenda(page);
  await page.getByRole('button', { name: 'Diego' }).first().click();
  // For a start on the 5th this looks for ', 05 de ' in the name of the day's button.
  await page.getByRole('button', { name: new RegExp(`, ${INICIO.slice(8)} de `, 'i') }).click();
  await page.getByRole('button', { name: 'Agendar' }).first().click();
  await dialogo(page).getByRole('button', { name: 'Gerar em Massa' }).click();
  const modal = dialogo(page);
  await modal.getByRole('button', { name: 'Adicionar serviços' }).click();

  // The template opens on top, for the agenda, the day and the hour that were pressed.
  await modal.getByRole('searchbox').fill('Programa');
  for (const nome of Object.values(clientes))
    await modal.getByRole('treeitem', { name: nome }).click();
  await modal.getByRole('button', { name: 'Barba', exact: true }).click();
  await expect(modal.getByText('Valores (Total R$ 40,00)')).toBeVisible();
  await modal.getByRole('button', { name: 'Salvar' }).click();
  await expect(modal.getByText('Ida Programa, Ugo Programa').first()).toBeVisible();

  const grupo = (name: string) => modal.getByRole('group', { name });
  await grupo('Gerar Pacote').getByRole('button', { name: 'Sim' }).click();
  await grupo('Quantidade de Sessões').getByRole('textbox').fill('20');
  // 20 sessions at R$ 40,00 each, for one client.
  await expect(grupo('Valor Total do Pacote').getByRole('textbox')).toHaveValue('800,00');
  const meses = grupo('Selecione o(s) mês(es)').getByRole('button');
  // Seven months hold more than 20 weeks; those that are left over make no package, and no bookings.
  for (let i = 3; i < 10; i++) await marcar(meses.nth(i));
  // 20 sessions for each of the two clients. The pages visited below show that each has a package
  // of 20, not a half of a shared one.
  await expect(modal.locator('dl')).toContainText(/Total Agendamentos Gerados:\s*40/);
  await modal.getByRole('button', { name: 'Gerar / Salvar' }).click();
  await page.locator('ion-alert').getByRole('button', { name: 'Sim' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);

  for (const cliente of Object.keys(clientes)) {
    await page.goto(`/e/${BARBEARIA}/clientes/${cliente}`);
    await page.getByText('Caixa / Pacotes').click();
    await expect(page.getByText('Pacote com 20 sessões: Barba')).toBeVisible();
    await expect(page.getByText('0 de 20')).toBeVisible();
  }
});
