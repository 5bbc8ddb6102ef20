/*
 * One journey takes an establishment from creation to its first booking, with a separate browser
 * context for each person. The platform's administrator creates it, three people sign up and
 * become its clients, the owner is made administrator and sets it up, and a customer then books a
 * service. The steps depend on their order: people are picked from the clients, services refer to
 * schedules and stages saved earlier, and booking needs opening hours. The dashboard's address,
 * returned by the first step, is how the owner gets there.
 */
import { expect, type Page } from '@playwright/test';
import { abrirApp } from './abrir-app';
import { semear } from './dados';
import { CODIGO, abrirAppLogado } from './entrar-com-telefone';
import { adicionar, botao, marcarEmTodas, salvar } from './formulario';
import { outraPessoa, test } from './journey';

const ADMINISTRADORA_GERAL = '51999000001';
const CLIENTE = '51999000102';
const NOME = 'Estúdio Aurora';

/**
 * A file held in memory, in the form setInputFiles accepts, so nothing is read from disk.
 */
const FOTO = {
  name: 'foto.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
};

test('from nothing to the first customer', async ({ browser }) => {
  const plataforma = await outraPessoa(browser);
  // In a category of the demo it would stand in the way of other journeys.
  await semear(plataforma, {
    '/categorias/beleza': { id: 'beleza', nome: 'Beleza', cor: { clara: '#eee', escura: '#555' } },
  });
  await abrirAppLogado(plataforma, ADMINISTRADORA_GERAL);
  const painel = await test.step('the platform opens the establishment', () =>
    abrirEstabelecimento(plataforma));

  // The three sign up at the same time, each in their own context. Promise.all keeps the order of
  // the list, so the first page is the owner's whichever finishes first; the other two pages are
  // not needed again.
  const [dona] = await test.step('its people sign up and become its clients', () =>
    Promise.all(
      [
        ['51988000031', 'Dona Aurora'],
        ['51988000032', 'Ivo Tesoura'],
        ['51988000033', 'Lia Pente'],
      ].map(async ([telefone, nome]) => {
        const page = await outraPessoa(browser);
        await cadastrar(page, telefone, nome);
        return page;
      }),
    ));

  await test.step('the platform makes the owner administrator', async () => {
    // This page is still on the dashboard, where the first step left it.
    await adicionar(plataforma, 'Administradores');
    await escolherPessoa(plataforma, 'Dona Aurora');
    await salvar(plataforma);
  });

  await test.step('the owner sets it up', async () => {
    await dona.goto(painel);
    await expect(dona.getByText('Copiar Link')).toBeVisible();
    await configurar(dona);
  });

  await test.step('a customer finds it and books', async () => {
    const cliente = await outraPessoa(browser);
    await abrirAppLogado(cliente, CLIENTE);
    await achar(cliente);
    await botao(cliente, 'Agende Agora').click();
    await botao(cliente, 'Coloração').click();
    // The button to remove the service shows that the choice has been taken before a day is
    // picked.
    await expect(botao(cliente, 'Remover Coloração')).toBeVisible();
    const horarios = cliente.getByRole('button', { name: /^\d\d:\d\d$/ });
    // Picks the last free day that is not selected and gives its times three seconds to appear. If
    // there are none, that day is now pressed, so the next attempt moves to a different one.
    await expect(async () => {
      await cliente
        .getByRole('button', { name: /, \d\d de /i, disabled: false, pressed: false })
        .last()
        .click();
      await expect(horarios.first()).toBeVisible({ timeout: 3_000 });
    }).toPass();
    await horarios.first().click();
    // The short limit on the confirmation sends a failed attempt back to the first button. The
    // double press must still end on the list of bookings.
    await expect(async () => {
      await botao(cliente, 'Marcar Horário!').click();
      await botao(cliente, 'Confirmar').dblclick({ timeout: 1_500 });
    }).toPass();
    await expect(cliente).toHaveURL(/meus-horarios$/);
    await expect(cliente.getByText('Coloração').last()).toBeVisible();
  });
});

/** Gives the address of its dashboard, on which it ends. */
async function abrirEstabelecimento(page: Page): Promise<string> {
  await botao(page, 'Menu').click();
  await botao(page, 'Estabelecimentos').click();
  await botao(page, 'Adicionar').click();
  await page.getByRole('textbox', { name: 'Nome' }).last().fill(NOME);
  // The form has three image fields, and each gets the same picture.
  for (const imagem of [0, 1, 2]) {
    await page.locator('arq-campo-imagem input[type=file]').nth(imagem).setInputFiles(FOTO);
  }
  // "Beleza" is the category stored at the start of the test.
  for (const [linha, opcao] of [
    ['Categorias', 'Beleza'],
    ['Cidades', 'Porto Alegre'],
  ]) {
    await marcarEmTodas(page, linha, opcao);
  }
  await page.getByRole('treeitem', { name: 'Agendamentos - Agenda', exact: true }).click();
  await salvar(page);

  await botao(page, NOME).click();
  await expect(page.getByText('Copiar Link')).toBeVisible();
  // Read after the dashboard has appeared, since the address before that may still be the list's.
  const painel = page.url();
  // Nobody finds it before it is made active.
  await expect(page.getByRole('heading', { name: `${NOME} (inativo)` })).toBeVisible();
  await botao(page, 'Configurações Aplicativo').click();
  await page.getByRole('textbox', { name: 'Nome Estabelecimento (URL)' }).fill('estudio-aurora');
  await botao(page, 'Sim').click();
  await salvar(page);
  // The schedules carry first names and exist before any professional does; configurar later links
  // each to a person.
  for (const agenda of ['Ivo', 'Lia']) {
    await adicionar(page, 'Agendas');
    await page.getByRole('textbox', { name: 'Nome' }).last().fill(agenda);
    await salvar(page);
  }
  return painel;
}

/**
 * Registers one person from a fresh app through the phone code and the profile form, then makes
 * them a client. The establishment must already be findable, because the last part searches for
 * it.
 */
async function cadastrar(page: Page, telefone: string, nome: string): Promise<void> {
  await abrirApp(page);
  await botao(page, 'Faça login').click();
  await botao(page, 'Criar novo cadastro').click();
  await page.getByRole('textbox', { name: 'Celular' }).fill(telefone);
  const codigo = page.getByPlaceholder('000000');
  await page.getByRole('button', { name: 'Autenticar', exact: true }).click();
  await codigo.fill(CODIGO);
  await botao(page, 'Confirmar').click();
  await page.getByRole('textbox', { name: 'Nome Completo' }).fill(nome);
  await page.getByLabel('Dia').fill('7');
  await page.getByLabel('Mês').fill('9');
  await page.getByRole('checkbox', { name: 'Eu li e concordo' }).click();
  await botao(page, 'Concluir').click();
  await expect(page).toHaveURL('/');

  await achar(page);
  await botao(page, 'Já sou cliente').click();
  await botao(page, 'Sim').click();
  // Waits until the offer to become a client has gone, so the caller does not go on before the app
  // has taken the answer.
  await expect(page.getByText('Já sou cliente')).toHaveCount(0);
}

/**
 * Part of the name is enough for the search. It ends on the establishment's page, from which
 * callers continue.
 */
async function achar(page: Page): Promise<void> {
  await page.getByRole('searchbox').fill('aurora');
  await page.getByRole('link', { name: NOME }).click();
}

/**
 * Expects the dashboard to be open and returns to it after each save. Professionals and stages
 * come before the services that use them, and the hours come late so that the warning about
 * missing ones can be checked.
 */
async function configurar(page: Page): Promise<void> {
  for (const [nome, agenda] of [
    ['Ivo Tesoura', 'Ivo'],
    ['Lia Pente', 'Lia'],
  ]) {
    await adicionar(page, 'Profissionais / Permissões');
    await escolherPessoa(page, nome);
    await botao(page, agenda).click();
    await salvar(page);
  }
  // "Aplicar" takes 30 minutes and occupies one schedule, Lia's; "Esperar" takes 15 and occupies
  // none. The number typed is the length of the list, so the two cannot disagree. "as const" keeps
  // each position's own type; without it, name and duration could also be lists and would not fit
  // fill().
  for (const [nome, duracao, agendas] of [
    ['Aplicar', '00:30', ['Lia']],
    ['Esperar', '00:15', []],
  ] as const) {
    await adicionar(page, 'Etapas Serviços');
    await page.getByRole('textbox', { name: 'Nome' }).last().fill(nome);
    await page.getByRole('textbox', { name: 'Duração' }).last().fill(duracao);
    await page.getByRole('textbox', { name: 'Ocupa quantas' }).last().fill(`${agendas.length}`);
    for (const agenda of agendas) {
      await page
        .locator('form-linha', { hasText: 'Selecione as agendas que realizam' })
        .getByRole('button', { name: agenda })
        .click();
    }
    await salvar(page);
  }
  for (const [nome, duracao] of [
    ['Corte', '00:45'],
    ['Escova', '00:30'],
  ]) {
    await adicionar(page, 'Serviços');
    await page.getByRole('textbox', { name: 'Nome' }).last().fill(nome);
    await botao(page, 'Ivo').click();
    await page.getByRole('textbox', { name: 'Duração utilizada' }).fill(duracao);
    await salvar(page);
  }
  await adicionar(page, 'Serviços');
  await page.getByRole('textbox', { name: 'Nome' }).last().fill('Coloração');
  // This service gets no duration of its own here; it is made of the two stages, 30 + 15 minutes.
  // Each is chosen in a dialog opened anew.
  for (const etapa of ['Aplicar', 'Esperar']) await marcarEmTodas(page, 'Etapas', etapa);
  await salvar(page);

  // Both schedules have services but no hours yet, so the dashboard names both.
  await expect(page.getByText('nenhum cliente consegue agendar com: Ivo, Lia')).toBeVisible();
  await adicionar(page, 'Horários de atendimento');
  // Two schedules and five weekdays share one form. Exact names matter, because a short one such
  // as "ter" could otherwise match inside a longer label.
  for (const opcao of ['Ivo', 'Lia', 'seg', 'ter', 'qua', 'qui', 'sex']) {
    await page.getByRole('button', { name: opcao, exact: true }).last().click();
  }
  await page.getByRole('textbox', { name: 'Inicio' }).fill('09:00');
  await page.getByRole('textbox', { name: 'Término' }).fill('18:00');
  await salvar(page);

  await adicionar(page, 'Feriados');
  await page.getByRole('textbox', { name: 'Nome' }).last().fill('Aniversário da cidade');
  await botao(page, 'Data').click();
  await page
    .locator('ion-modal')
    .getByRole('button', { name: /, \d\d de /i })
    .last()
    .click();
  await salvar(page);
}

/**
 * Needs a form with the client search open, and leaves saving to the caller, who may have more to
 * fill in.
 */
async function escolherPessoa(page: Page, nome: string): Promise<void> {
  await botao(page, /Buscar cliente/).click();
  await page.locator('ion-modal').getByRole('button', { name: nome }).click();
}
