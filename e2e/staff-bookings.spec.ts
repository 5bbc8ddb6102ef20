/*
 * Books, moves, blocks and documents visits on the agenda of the demo barbershop, then lets three
 * people reach for the same time at once. Small helpers open an agenda on a given day and find
 * free lines, rows and dialogs by their text. The tests that book ahead share two working days
 * worked out when the file is loaded, and keep apart by using other hours or agendas. The last
 * test prepares its three pages up to the final press, as only then the presses can collide.
 */
import { expect, type Browser, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { ler, semear } from './dados';
import { abrirAppLogado } from './entrar-com-telefone';
import { salvarDialogo } from './formulario';
import { outraPessoa, test } from './journey';

const BARBEARIA = id('barbearia');
const RAFAEL = '51999000010';
const DIEGO = '51999000011';
const BRUNO = '51999000012';
const PEDRO = '51999000101';

/**
 * Of four days in a row at most two are a Saturday or Sunday, whose getDay() of 6 or 0 leaves no
 * remainder by 6, so both days below are filled. Started on a Monday, 13 days ahead is a Sunday
 * and drops out: DIA is the Monday after it, OUTRO_DIA the Tuesday.
 */
const dia = (distancia: number) => new Date(Date.now() + distancia * 86_400_000);
/** Two weeks ahead, where the demo has no bookings; never at a weekend, when the barbershop closes early or stays closed. */
const [DIA, OUTRO_DIA] = [13, 14, 15, 16].map(dia).filter((data) => data.getDay() % 6);
const iso = (data: Date) => data.toLocaleDateString('sv', { timeZone: 'America/Sao_Paulo' });
/**
 * For the 5th this is ', 05 de '; the text around the number keeps other digits in a button's name
 * from matching.
 */
const doDia = (data: Date) => new RegExp(`, ${iso(data).slice(8)} de `, 'i');

/**
 * The newest dialog is the last, so while a calendar lies over a form, this means the calendar.
 */
const dialogo = (page: Page) => page.locator('ion-modal').last();
const campo = (page: Page, name: string) =>
  dialogo(page).getByRole('group', { name }).getByRole('button').first();
const linha = (page: Page, texto: string) =>
  page.locator('app-registro-agendamento').filter({ hasText: texto });

async function abrirAgenda(page: Page, telefone: string, agenda: string, data?: Date) {
  await abrirAppLogado(page, telefone);
  await page.goto(`/e/${BARBEARIA}/a`);
  await page.getByRole('link', { name: 'Agenda', exact: true }).last().click();
  await escolherAgenda(page, agenda, data);
}

async function escolherAgenda(page: Page, agenda: string, data?: Date) {
  // Waits until the page has an agenda pressed by itself, as a choice made before that might be
  // replaced.
  await expect(page.getByRole('button', { name: /Diego|Bruno/, pressed: true })).toBeVisible();
  await page.getByRole('button', { name: agenda }).click();
  if (data) await page.getByRole('button', { name: doDia(data) }).click();
}

/**
 * Both texts have to be in the same line: once an hour is blocked, its line no longer matches.
 */
const livre = (page: Page, horario: string) =>
  page.locator('app-linha-periodo').filter({ hasText: horario }).filter({ hasText: 'Aberto' });

test('a new client calls: booked at once, then moved to another day and professional', async ({
  page,
}) => {
  await abrirAgenda(page, RAFAEL, 'Diego', DIA);
  await livre(page, '10:00').getByRole('button', { name: 'Agendar' }).click();
  const modal = dialogo(page);
  await modal.locator('ion-segment-button', { hasText: 'Não Cadastrado' }).click();
  await modal.getByRole('textbox', { name: 'Nome Completo' }).fill('Marlene Jornada');
  await modal.getByPlaceholder('(00) 00000-0000').fill('51977774321');
  await modal.getByRole('button', { name: 'Barba' }).click();
  await expect(modal.getByText('Valores (Total R$ 40,00)')).toBeVisible();
  await expect(campo(page, 'Término')).toHaveText('10:30');
  await salvarDialogo(page);

  await linha(page, 'Marlene Jornada').getByRole('button', { name: 'Editar' }).click();
  await modal.getByRole('button', { name: 'Alterar Barba' }).click();
  await modal.getByRole('button', { name: 'Bruno' }).click();
  await expect(modal.getByText('Bruno (Porto Alegre) · 30 min')).toBeVisible();
  await campo(page, 'Data').click();
  await dialogo(page)
    .getByRole('button', { name: doDia(OUTRO_DIA) })
    .click();
  // The calendar was a second dialog. Until it has gone, the last dialog is not the form that is
  // to be saved.
  await expect(page.locator('ion-modal')).toHaveCount(1);
  await salvarDialogo(page);
  // The first agenda and day are still chosen here, so the row has to leave them before it is
  // looked for in its new place.
  await expect(linha(page, 'Marlene Jornada')).toBeHidden();

  await escolherAgenda(page, 'Bruno', OUTRO_DIA);
  await expect(linha(page, 'Marlene Jornada')).toContainText('10:30');
  await expect(linha(page, 'Marlene Jornada')).toContainText('Confirmado');
});

test('an afternoon is blocked on several days', async ({ page }) => {
  await abrirAgenda(page, RAFAEL, 'Diego', DIA);
  await livre(page, '14:00').getByRole('button', { name: 'Indisponibilizar' }).click();
  const modal = dialogo(page);
  // Earlier than the start at 14:00, so the dialog must refuse it and stay open for the
  // correction.
  await modal.getByRole('textbox', { name: 'Término' }).fill('12:00');
  await modal.getByRole('button', { name: 'Salvar' }).click();
  await expect(modal.getByText('O término deve ser depois do início!')).toBeVisible();
  // Refused: what is corrected before that is still sent.
  await expect(page.locator('ion-toast').getByText('O término deve ser depois')).toBeVisible();

  await modal.getByRole('button', { name: '19:00' }).click();
  await expect(modal.getByRole('textbox', { name: 'Término' })).toHaveValue('19:00');
  await modal.getByRole('button', { name: 'Replicar / Repetir' }).click();
  // The names begin with three characters, a dash and two digits. The list starts on the day after
  // the block, so positions 0 and 6 are one and seven days later, which the loop at the end reads
  // back.
  const proximas = modal.getByRole('button', { name: /^... - \d\d/ });
  await proximas.nth(0).click();
  await proximas.nth(6).click();
  await salvarDialogo(page);
  await expect(livre(page, '14:00')).toBeHidden();
  await expect(livre(page, '13:45')).toBeVisible();

  // An exception is stored under its day and start, as in 2026-03-05T14:00, so each repeated day
  // has a record of its own.
  const excecao = (data: Date) =>
    ler(
      page,
      `/estabelecimentos/${BARBEARIA}/agenda/${id('agendaDiego')}/excecoes/${iso(data)}T14:00`,
    );
  for (const distancia of [0, 1, 7]) {
    const data = new Date(DIA.getTime() + distancia * 86_400_000);
    expect(await excecao(data)).toMatchObject({ termino: '19:00', disponivel: false });
  }
});

test('the record is written after the visit, which is done by that, and no refusal loses it', async ({
  page,
}) => {
  const visita = `/estabelecimentos/${BARBEARIA}/agendamentos/visitaJornada`;
  const prontuario = `/estabelecimentos/${BARBEARIA}/prontuariosAtendimento/visitaJornada`;
  await semear(page, {
    [visita]: {
      id: 'visitaJornada',
      estabelecimento: BARBEARIA,
      cliente: { nome: 'Otacília Jornada' },
      data: iso(dia(-1)),
      inicio: '09:00',
      termino: '09:30',
      duracao: '00:30',
      agendas: [id('agendaDiego')],
      servicos: [id('barbearia Barba')],
      situacao: 'Confirmado',
      dataCadastro: new Date(Date.now() + 60_000).toISOString(),
    },
  });
  await abrirAgenda(page, DIEGO, 'Diego');
  // The visit was yesterday, but its registration time is set one minute ahead, which keeps it
  // among the latest.
  const recentes = page.locator('ion-segment-button', { hasText: 'Mais Recentes' });
  await recentes.click();
  const registro = linha(page, 'Otacília Jornada');
  await registro.getByRole('button', { name: 'Prontuário' }).click();
  const descricao = dialogo(page).getByRole('textbox', { name: 'Descrição' });
  await descricao.fill('Pele sensível.');
  await salvarDialogo(page);
  await expect(registro).toContainText('Realizado');

  // After a reload the text can only come from what was stored, no longer from the open form.
  await page.reload();
  await recentes.click();
  await registro.getByRole('button', { name: 'Prontuário' }).click();
  await expect(descricao).toHaveValue('Pele sensível.');

  // Changed without a connection, while somebody deletes it.
  await page.context().setOffline(true);
  await descricao.fill('Alergia a lâmina.');
  await salvarDialogo(page);
  await semear(page, { [prontuario]: null });
  await page.context().setOffline(false);
  // The question offers the text that could not be sent. After 'Sim' the dialog is there with it,
  // and the second save writes the deleted record anew.
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(descricao).toHaveValue('Alergia a lâmina.');
  await salvarDialogo(page);
  await expect.poll(() => ler(page, prontuario)).toMatchObject({ descricao: 'Alergia a lâmina.' });
});

test('a customer and two receptionists want the same time: one has it, the others are told', async ({
  browser,
}) => {
  const paginas = await Promise.all([
    cliente(browser),
    recepcao(browser, RAFAEL, 'Marta Jornada'),
    recepcao(browser, BRUNO, 'Rui Jornada'),
  ]);
  const [pedro, ...equipe] = paginas;
  // All three presses go out together. The order in which they arrive is open, so nothing below
  // assumes a winner.
  await Promise.all([
    pedro.locator('ion-modal').getByRole('button', { name: 'Confirmar' }).click(),
    ...equipe.map((page) => dialogo(page).getByRole('button', { name: 'Salvar' }).click()),
  ]);

  // Without waiting for anything else: a notice to the staff may come at the same moment.
  const fim = async (page: Page): Promise<string> => {
    const ocupado = page.getByText(/não está mais disponível|acabou de ser ocupado/);
    const aberto = page.locator('ion-modal', { hasText: 'Salvar' });
    let visto = '';
    await expect(async () => {
      // Success looks different: the customer is taken to another page, while for the staff the
      // form closes.
      const feito = page === pedro ? /meus-horarios/.test(page.url()) : !(await aberto.count());
      // The notice outranks the other sign, so a page that shows both counts as told. Neither
      // means undecided: the empty text fails the check and toPass tries again.
      visto = (await ocupado.isVisible()) ? 'told' : feito ? 'booked' : '';
      expect(visto).not.toBe('');
    }).toPass();
    return visto;
  };
  const fins = await Promise.all(paginas.map(fim));
  // Sorted as a copy, because the positions in fins still tell who is who: 0 is the customer, 1
  // and 2 are the staff. With one 'booked' among three, at least one of the staff was told, and
  // the choice below falls on that one.
  expect([...fins].sort()).toEqual(['booked', 'told', 'told']);

  // Nothing was written for the others.
  const outra = equipe[fins[1] === 'told' ? 0 : 1];
  await outra.getByRole('button', { name: 'Não', exact: true }).click();
  await expect(dialogo(outra).getByRole('button', { name: 'Salvar' })).toBeVisible();
  await dialogo(outra).getByRole('button', { name: 'Cancelar' }).click();
  await expect(
    outra.locator('app-registro-agendamento').filter({ hasText: 'Sobrancelha' }),
  ).toHaveCount(1);
});

/** Everything is chosen; one press is missing. */
async function cliente(browser: Browser): Promise<Page> {
  const page = await outraPessoa(browser);
  await abrirAppLogado(page, PEDRO);
  await page.goto(`/e/${BARBEARIA}/a/agende-agora`);
  await page.getByRole('button', { name: 'Sobrancelha' }).click();
  await expect(page.getByRole('button', { name: 'Remover Sobrancelha' })).toBeVisible();
  await page.getByRole('button', { name: doDia(DIA) }).click();
  await page.getByRole('button', { name: '17:00' }).click();
  await page.getByRole('button', { name: 'Marcar Horário!' }).click();
  await expect(page.locator('ion-modal')).toContainText('17:00');
  return page;
}

async function recepcao(browser: Browser, telefone: string, nome: string): Promise<Page> {
  const page = await outraPessoa(browser);
  await abrirAgenda(page, telefone, 'Bruno', DIA);
  await livre(page, '17:00').getByRole('button', { name: 'Agendar' }).click();
  const modal = dialogo(page);
  await modal.locator('ion-segment-button', { hasText: 'Não Cadastrado' }).click();
  await modal.getByRole('textbox', { name: 'Nome Completo' }).fill(nome);
  await modal.getByRole('button', { name: 'Sobrancelha' }).click();
  // 17:00 plus 15 minutes; it also shows that the service has been taken before the page is handed
  // back.
  await expect(campo(page, 'Término')).toHaveText('17:15');
  return page;
}
