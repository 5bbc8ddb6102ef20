/*
 * A day at a clinic of the test's own, with two receptionists at desks and a patient on a phone.
 * It is first written into storage; then a session is repeated weekly around a holiday, the
 * patient books while the staff works, and one receptionist goes on without a network. The number
 * of the patient's bookings carries through the steps as 1, 13 and 14, so an extra or lost booking
 * shows at once. What one person does is mostly checked on another's screen, which proves that it
 * was stored and passed on.
 */
import { expect, type Browser, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { PermissoesProfissional } from '../src/app/core/enums/profissional';
import { criarPessoa, ler, semear } from './dados';
import { abrirAppLogado } from './entrar-com-telefone';
import { botao, salvar, salvarDialogo } from './formulario';
import { outraPessoa, test } from './journey';

const CLINICA = 'clinicaAroeira';
const E = `/estabelecimentos/${CLINICA}`;
const TELAS = `/e/${CLINICA}`;
const RITA = { telefone: '51988000061', nome: 'Rita Balcão' };
const SAULO = { telefone: '51988000062', nome: 'Saulo Balcão' };
const NINA = { telefone: '51988000063', nome: 'Nina Paciente' };

/**
 * Gives the date so many days from now as the clinic sees it, not as the machine running the test
 * does. The Swedish locale writes year-month-day, which sorts, slices and serves as a document
 * key. At 23:00 in São Paulo it is already tomorrow in UTC, and a date taken from UTC would be a
 * day off.
 */
const dia = (distancia: number) =>
  new Date(Date.now() + distancia * 86_400_000).toLocaleDateString('sv', {
    timeZone: 'America/Sao_Paulo',
  });
const DIA = dia(3);
/**
 * Exactly two weeks after DIA (17 - 3 = 14), so on the same weekday: a weekly repetition would
 * land on it unless holidays are left out.
 */
const FERIADO = dia(17);

/**
 * The newest dialog. The locator is resolved at each use, so it means the client search while that
 * lies on top and the booking again once the search is closed.
 */
const dialogo = (page: Page) => page.locator('ion-modal').last();
const linha = (page: Page, texto: string) =>
  page.locator('app-registro-agendamento').filter({ hasText: texto });
const escolherDia = (page: Page) =>
  page.getByRole('button', { name: new RegExp(`, ${DIA.slice(8)} de `, 'i') }).click();
/** Each booking of the customer has one. */
const horarios = (nina: Page) => nina.getByText('Serviço(s):');

test('a day at the clinic', async ({ browser }) => {
  const [rita, saulo, nina] = await Promise.all([
    abrir(browser, 1280),
    abrir(browser, 1280),
    abrir(browser, 390),
  ]);
  // Writes through the page's request context, so it works before the page has opened anything;
  // the sign-ins below need the people it creates.
  const paciente = await montarClinica(rita);
  const ficha = `${TELAS}/clientes/${paciente}`;
  // Replaces the timers of this context before the app loads, so that the app's own timers can
  // later be moved on. The other two keep the real clock.
  await rita.clock.install();
  await Promise.all([
    entrar(rita, RITA.telefone, 'agenda'),
    entrar(saulo, SAULO.telefone, 'agenda'),
    entrar(nina, NINA.telefone, 'meus-horarios'),
  ]);

  await test.step('a session is repeated over three months, but not on the holiday', async () => {
    await escolherDia(rita);
    await marcar(rita, '10:00', async (modal) => {
      await modal.getByRole('button', { name: 'Buscar cliente' }).click();
      await dialogo(rita).getByRole('button', { name: NINA.nome }).click();
    });
    // The patient's list was opened before the booking was made, so it must show it without a
    // reload.
    await expect(horarios(nina)).toHaveCount(1);
    await repetir(rita);
    // The session first booked and its 12 repetitions.
    await expect(horarios(nina)).toHaveCount(13);
    // The list writes the day first, so 2030-05-21 is searched as 21-05-2030. The count before it
    // makes sure that the repetitions have arrived, or their absence would prove nothing.
    await expect(nina.getByText(FERIADO.split('-').reverse().join('-'))).toHaveCount(0);
  });

  await test.step('the patient books while both receptionists are at work', async () => {
    // The three tasks touch different times and pages: the patient books 14:00, Saulo books 09:00
    // for somebody without an account, and Rita writes an insurance plan into the patient's file.
    // The 09:00 booking must not add to the patient's 14.
    await Promise.all([agendarPeloCelular(nina), anotarConvenio(rita, ficha), atender(saulo)]);
    await expect(horarios(nina)).toHaveCount(14);
    await avaliar(saulo, ficha);
    await nina.locator('ion-segment-button', { hasText: 'Avaliações' }).click();
    await expect(nina.getByText('Escoliose discreta.')).toBeVisible();
  });

  await test.step('the network is gone for ten minutes, and nothing is lost', async () => {
    await Promise.all([rita, saulo].map((page) => page.goto(`${TELAS}/a/agenda`)));
    await Promise.all([escolherDia(rita), escolherDia(saulo)]);
    // Rita's agenda of that day must have loaded before the network goes, since she works on this
    // row and the patient's while offline.
    await expect(linha(rita, 'Otávio Telefone')).toBeVisible();
    await rita.context().setOffline(true);

    await linha(rita, NINA.nome).getByRole('button', { name: 'Prontuário' }).click();
    await dialogo(rita).getByRole('textbox', { name: 'Descrição' }).fill('Dor 6, depois 3.');
    await salvarDialogo(rita);
    await mudarSituacao(rita, 'Otávio Telefone', '$ Não Compareceu');
    await expect(linha(rita, 'Otávio Telefone')).toContainText('Não Compareceu');
    await marcarPorTelefone(saulo, '16:00', 'Vera Telefone');
    await rita.clock.fastForward('10:00');
    // Ten minutes have passed on Rita's side, yet Saulo still reads the old state: her change has
    // not left her browser. Without this check the later one could pass with the network never
    // cut.
    await expect(linha(saulo, 'Otávio Telefone')).toContainText('Confirmado');

    await rita.context().setOffline(false);
    // Both directions are checked once the network is back: Rita's change reaches Saulo, and the
    // booking he made meanwhile reaches her.
    await expect(linha(saulo, 'Otávio Telefone')).toContainText('Não Compareceu');
    await expect(linha(rita, 'Vera Telefone')).toBeVisible();
    await nina.locator('ion-segment-button', { hasText: 'Prontuários' }).click();
    await expect(nina.getByText('Dor 6, depois 3.')).toBeVisible();
  });
});

/**
 * The width chooses between desk and phone at 600. For a phone it is not passed on: an empty
 * object leaves the settings to outraPessoa().
 */
function abrir(browser: Browser, width: number): Promise<Page> {
  const computador = { viewport: { width, height: 800 }, isMobile: false, deviceScaleFactor: 1 };
  return outraPessoa(browser, width > 600 ? computador : {});
}

async function entrar(page: Page, telefone: string, tela: string): Promise<void> {
  await abrirAppLogado(page, telefone);
  await page.goto(`${TELAS}/a/${tela}`);
}

/** A clinic like that of the demo, without its past; it stands in no category, where other journeys look. */
async function montarClinica(page: Page): Promise<string> {
  // The ids come back in the order of the list, after the demo's document. As the array mixes both
  // kinds of result, the compiler cannot tell them apart, hence the cast at the return.
  const [modelo, rita, saulo, nina] = await Promise.all([
    ler(page, `/estabelecimentos/${id('clinica')}`),
    ...[RITA, SAULO, NINA].map(({ telefone, nome }) => criarPessoa(page, telefone, nome)),
  ]);
  const agendas = ['iris', 'caio'];
  const agenda = { ativa: true, tamanhoAgenda: 30, atendimentosParalelos: 1 };
  // The patient is entered among the clinic's clients so that reception finds her by name. The
  // service takes 45 minutes while the agendas are cut into 30, and the holiday is stored under
  // its own date.
  await semear(page, {
    [E]: {
      ...modelo,
      id: CLINICA,
      nome: 'Clínica Aroeira',
      // Without a short name: the address of the demo's own app leads to the demo.
      admin: { ativo: true },
      categorias: [],
      cidades: [],
    },
    [`${E}/administradores/${rita}`]: { usuario: rita, nome: RITA.nome },
    [`${E}/profissionais/${saulo}`]: {
      usuario: saulo,
      nome: SAULO.nome,
      permissoes: Object.values(PermissoesProfissional),
      agendas,
    },
    [`${E}/clientes/${nina}`]: { usuario: nina, nome: NINA.nome },
    [`${E}/agenda/iris`]: { ...agenda, id: 'iris', nome: 'Dra. Íris', ordem: 0 },
    [`${E}/agenda/caio`]: { ...agenda, id: 'caio', nome: 'Dr. Caio', ordem: 1 },
    [`${E}/servicos/fisioterapia`]: {
      id: 'fisioterapia',
      nome: 'Fisioterapia',
      nomeCompleto: 'Fisioterapia',
      ativo: true,
      publico: true,
      atendimentosSimultaneos: 1,
      agendas,
      duracao: '00:45',
      valor: 120,
    },
    [`${E}/horariosAtendimento/todos`]: {
      id: 'todos',
      dias: [0, 1, 2, 3, 4, 5, 6],
      inicio: '08:00',
      termino: '18:00',
      agendas,
      servicos: [],
    },
    [`${E}/feriados/${FERIADO}`]: { data: FERIADO, nome: 'Aniversário da cidade' },
  });
  return nina as string;
}

/** The only service is chosen already. */
async function marcar(
  page: Page,
  horario: string,
  escolherCliente: (modal: ReturnType<typeof dialogo>) => Promise<void>,
): Promise<void> {
  await page
    .locator('app-linha-periodo')
    .filter({ hasText: horario })
    .getByRole('button', { name: 'Agendar' })
    .click();
  // The caller decides how the client is chosen, by search or by typing a name; what comes before
  // and after is the same for both.
  await escolherCliente(dialogo(page));
  await expect(dialogo(page).getByText('Valores (Total R$ 120,00)')).toBeVisible();
  // The end must contain a digit other than zero, so 00:00 does not pass. This waits until the end
  // has been worked out, as 10:45 for a session at 10:00.
  await expect(dialogo(page).getByRole('group', { name: 'Término' })).toContainText(/[1-9]/);
  await salvarDialogo(page);
}

const marcarPorTelefone = (page: Page, horario: string, nome: string) =>
  marcar(page, horario, async (modal) => {
    await modal.locator('ion-segment-button', { hasText: 'Não Cadastrado' }).click();
    await modal.getByRole('textbox', { name: 'Nome Completo' }).fill(nome);
  });

async function repetir(page: Page): Promise<void> {
  await linha(page, NINA.nome).getByRole('button', { name: 'Editar' }).click();
  await dialogo(page).getByRole('button', { name: 'Replicar / Repetir' }).click();
  const grupo = (name: string) => page.getByRole('group', { name });
  await grupo('Total de sessões').getByRole('textbox').fill('12');
  // The buttons are counted by getDay(), with Sunday as 0. Noon is added because a bare date is
  // read as midnight UTC: 2030-05-07 would still be the evening of the 6th in São Paulo and choose
  // the wrong weekday.
  await grupo('dias(s) da semana')
    .getByRole('button')
    .nth(new Date(`${DIA}T12:00`).getDay())
    .click();
  // Three months are behind; a holiday and the rest of this month may ask for a fifth.
  for (let mes = 3; mes < 8; mes++) await grupo('mês(es)').getByRole('button').nth(mes).click();
  // With the holiday skipped, 12 sessions take 13 weeks. On 30 January DIA is 2 February and the
  // last session falls on 4 May, so five months, January to May, have to be chosen. With one too
  // few the total would stay below 12.
  await expect(page.getByText('Total de sessões geradas: 12')).toBeVisible();
  await botao(page, 'Gerar Repetições').click();
  await page.locator('ion-alert').getByRole('button', { name: 'Sim' }).click();
}

async function agendarPeloCelular(page: Page): Promise<void> {
  await page.goto(`${TELAS}/a/agende-agora`);
  // The booking page chooses the clinic's single service by itself; waiting for the pressed state
  // makes sure that it has done so before an agenda is picked.
  await expect(page.getByRole('button', { name: 'Fisioterapia', pressed: true })).toBeVisible();
  await botao(page, 'Dr. Caio').click();
  await escolherDia(page);
  await botao(page, '14:00').click();
  await botao(page, 'Marcar Horário!').click();
  await dialogo(page).getByRole('button', { name: 'Confirmar' }).click();
  await expect(page).toHaveURL(/meus-horarios$/);
}

/**
 * Opens a section of the client's file and its form for a new entry. The title is put into a
 * pattern and must begin the button's name, so characters with a meaning in patterns would need
 * escaping.
 */
async function abrirSecao(page: Page, ficha: string, titulo: string): Promise<void> {
  await page.goto(ficha);
  await page.getByRole('button', { name: new RegExp(`^${titulo}`) }).click();
  await page
    .locator('conteudo-accordion', { hasText: titulo })
    .last()
    .getByRole('link', { name: 'Adicionar' })
    .click();
}

async function anotarConvenio(page: Page, ficha: string): Promise<void> {
  await abrirSecao(page, ficha, 'Convênios');
  await page.getByRole('textbox', { name: 'Nome' }).last().fill('Vida Plena');
  await page.getByRole('textbox', { name: 'Sessões Liberadas' }).fill('13');
  await salvar(page);
  await expect(page.getByText('Nº Sessões Liberadas: 13')).toBeVisible();
}

async function atender(page: Page): Promise<void> {
  await escolherDia(page);
  await marcarPorTelefone(page, '09:00', 'Otávio Telefone');
}

async function avaliar(page: Page, ficha: string): Promise<void> {
  await abrirSecao(page, ficha, 'Avaliações');
  await page.getByRole('textbox', { name: 'Diagnóstico' }).fill('Escoliose discreta.');
  await salvar(page);
}

async function mudarSituacao(page: Page, texto: string, situacao: string): Promise<void> {
  await linha(page, texto)
    .getByRole('button', { name: /^Situação/ })
    .click();
  // The whole text must match, and as it is a string the dollar sign in it is an ordinary
  // character.
  await page.locator('ion-popover').getByText(situacao, { exact: true }).click();
}
