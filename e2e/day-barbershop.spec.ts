/*
 * One working day at a barbershop that the test builds for itself, played by five people in five
 * browser contexts. The setup writes the people and the shop straight into storage; then three
 * customers book, one cancels, one is moved, one does not come and one pays. Reception watches the
 * same bookings change without reloading where another person acts. The steps depend on one
 * another to the cent, since the evening's totals add up what the earlier steps left behind. A
 * changed price, commission or booking therefore changes the sums expected further down.
 */
import { devices, expect, type Browser, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { PermissoesProfissional } from '../src/app/core/enums/profissional';
import { criarPessoa, ler, semear } from './dados';
import { entrarComTelefone } from './entrar-com-telefone';
import { botao, escolherUma, salvarDialogo } from './formulario';
import { outraPessoa, test } from './journey';
import { FUSO, HOJE } from './manha';

const LOJA = 'barbeariaDoDia';
const E = `/estabelecimentos/${LOJA}`;
const APP = `/e/${LOJA}`;

/**
 * The first entry is the phone number used for sign-up and sign-in, the second the name by which
 * rows of the agenda are found. The names must stay distinct, because linha() filters by contained
 * text.
 */
const PESSOAS = {
  dona: ['51988210001', 'Dona Navalha'],
  ivo: ['51988210002', 'Ivo Barbeiro'],
  caio: ['51988210003', 'Caio Pontual'],
  lara: ['51988210004', 'Lara Ausente'],
  davi: ['51988210005', 'Davi Desiste'],
} as const;
type Quem = keyof typeof PESSOAS;

const linha = (page: Page, texto: string) =>
  page.locator('app-registro-agendamento').filter({ hasText: texto });

test('a day at the barbershop', async ({ browser, page }) => {
  // People and shop must exist before anybody signs in, so this step is awaited before the five
  // contexts are opened.
  await test.step('the barbershop is set up', () => montar(page));
  const [dona, ivo, caio, lara, davi] = await Promise.all(
    (['dona', 'ivo', 'caio', 'lara', 'davi'] as const).map((quem) => abrir(browser, quem)),
  );

  await test.step('three customers book at once, and reception sees it', async () => {
    await abrirAgenda(dona);
    // The three bookings run side by side in separate contexts. Two of them go to Ivo, at 10:00
    // and 17:00, and one to Lia, so none competes for the same time.
    await Promise.all([
      agendar(caio, 'Corte', 'Ivo', '10:00'),
      agendar(lara, 'Barba', 'Lia', '11:00'),
      agendar(davi, 'Corte', 'Ivo', '17:00'),
    ]);
    for (const nome of ['Caio Pontual', 'Lara Ausente', 'Davi Desiste']) {
      await expect(linha(dona, nome)).toContainText('Confirmado');
    }
    // Two cuts and one beard are booked: 50 + 50 + 40 = 140. Nothing is paid yet, so the other two
    // columns are zero.
    await expect(dona.getByRole('row', { name: '140,00 0,00 0,00' })).toBeVisible();
  });

  await test.step('one cancels, another one is moved and reads it on the phone', async () => {
    // agendar() left this customer on the list of his own bookings, so the link is there without
    // another navigation.
    await davi.getByRole('link', { name: /17:00/ }).click();
    await davi.getByRole('button', { name: 'Cancelar este agendamento?' }).click();
    await davi.getByRole('button', { name: 'Sim' }).click();
    await expect(linha(dona, 'Davi Desiste')).toContainText('Cancelado');

    await linha(dona, 'Lara Ausente').getByRole('button', { name: 'Editar' }).click();
    const modal = dona.locator('ion-modal').last();
    const inicio = modal.getByRole('group', { name: 'Inicio' });
    // The first button of the group opens the time for typing; Enter hands the typed time over,
    // and the end has to follow it.
    await inicio.getByRole('button').first().click();
    await inicio.getByRole('textbox').fill('14:00');
    await inicio.getByRole('textbox').press('Enter');
    // The service lasts 00:30, so a start at 14:00 must give 14:30. Waiting for it keeps the
    // dialog from being saved with the old end.
    await expect(modal.getByRole('group', { name: 'Término' })).toContainText('14:30');
    await salvarDialogo(dona);
    // The customer's page has not been reloaded since she booked, so the new time has to reach it
    // by itself.
    await expect(lara.getByRole('link', { name: /14:00/ })).toBeVisible();
  });

  await test.step('a professional sees only his own agenda', async () => {
    await abrirAgenda(ivo);
    await expect(linha(ivo, 'Caio Pontual')).toBeVisible();
    // A count of zero would also hold on an empty agenda; the line before proves that the bookings
    // have loaded.
    await expect(linha(ivo, 'Lara Ausente')).toHaveCount(0);
    await expect(ivo.getByRole('button', { name: /Lia|Todas/ })).toHaveCount(0);
  });

  await test.step('one does not come, one pays and takes a package', async () => {
    await escolher(dona, 'Lara Ausente', /^Situação/, /Não Compareceu/);
    await expect(linha(dona, 'Lara Ausente')).toContainText('Não Compareceu');
    await escolher(dona, 'Caio Pontual', /^Pagamento/, 'Dinheiro');
    // Choosing the means of payment opens a dialog, and the booking counts as paid in cash only
    // after it is confirmed.
    await dona.locator('ion-modal').getByRole('button', { name: 'Confirmar' }).click();
    await expect(
      linha(dona, 'Caio Pontual').getByRole('button', { name: 'Pagamento: Dinheiro' }),
    ).toBeVisible();

    await linha(dona, 'Caio Pontual').getByText('Caio Pontual').click();
    const pacotes = dona.locator('app-pacotes-cliente');
    await pacotes.getByRole('button', { name: /Caixa . Pacotes/ }).click();
    await pacotes.getByText('Adicionar').click();
    await escolherUma(dona, 'Serviço', 'Barba');
    await dona.getByRole('textbox', { name: 'Quantidade de sessões' }).fill('2');
    await dona.getByRole('textbox', { name: 'Valor Total do Pacote' }).fill('70,00');
    await botao(dona, 'Dinheiro').click();
    // The price of one session is derived: 70,00 for 2 sessions gives 35,00. It is checked before
    // saving, while the form is still open.
    await expect(dona.getByRole('textbox', { name: 'Valor p/ Sessão' })).toHaveValue('35,00');
    await botao(dona, 'Salvar').click();
    await expect(pacotes).toContainText('Sessões Disponíveis: 2 de 2');
  });

  await test.step('in the evening the totals, the drawer and the payouts agree', async () => {
    // What was earned, what of it was paid, and what came in.
    await abrirAgenda(dona);
    // The professionals' shares: Ivo keeps 50% of 50, which is 25, and Lia keeps 60% of 40, which
    // is 24, together 49. Only Ivo's booking was paid, so the other columns show 25. The missed
    // appointment still counts as earned, the cancelled one does not.
    await expect(dona.getByRole('row', { name: 'Agendas 49,00 25,00 25,00' })).toBeVisible();
    await expect(dona.getByRole('row', { name: 'Entradas 70,00 70,00 70,00' })).toBeVisible();
    // Bookings and package together: 50 + 40 + 70 = 160 earned, and 50 + 70 = 120 paid and
    // received.
    await expect(dona.getByRole('row', { name: '160,00 120,00 120,00' })).toBeVisible();

    await botao(dona, 'Pgto Agendas').click();
    const extrato = dona.locator('app-extrato-pgto-agendas app-caixas-totais').first();
    // The \s after the currency sign also matches a no-break space, which a plain space in the
    // pattern would not.
    await expect(extrato).toContainText(/Total Liberado\s*R\$\s25,00/);
    await dona.getByRole('row', { name: /Caio Pontual/ }).click();
    await dona.getByRole('textbox', { name: 'Descrição do Pagamento' }).fill('Comissão');
    await botao(dona, 'Pagar Agora').click();
    await botao(dona, 'Sim').click();
    await expect(extrato).toContainText(/Total Pago\s*R\$\s25,00/);

    await abrirAgenda(dona);
    await expect(dona.getByRole('row', { name: 'Pagamentos 25,00 25,00 25,00' })).toBeVisible();
    // The 25 paid out to Ivo come off each column: 160 - 25 = 135, and 120 - 25 = 95.
    await expect(dona.getByRole('row', { name: '135,00 95,00 95,00' })).toBeVisible();
  });
});

/**
 * The menu's options are looked up on the page and not in the row, because the popover stands
 * outside of it.
 */
async function escolher(page: Page, nome: string, menu: RegExp, opcao: string | RegExp) {
  await linha(page, nome).getByRole('button', { name: menu }).click();
  await page.locator('ion-popover').getByText(opcao).click();
}

async function montar(page: Page): Promise<void> {
  const pessoas = {} as Record<Quem, string>;
  for (const quem of Object.keys(PESSOAS) as Quem[]) {
    const [telefone, nome] = PESSOAS[quem];
    pessoas[quem] = await criarPessoa(page, telefone, nome);
  }
  // Returns an object with a single path as its key, so that several can be spread into one call
  // of semear(). The commission is the shop's percentage; the professional gets the rest, so 40
  // leaves 60 to Lia.
  const agenda = (chave: string, nome: string, comissaoEstabelecimento: number) => ({
    [`${E}/agenda/${chave}`]: {
      id: chave,
      nome,
      ativa: true,
      mostrarValor: true,
      comissaoEstabelecimento,
      tamanhoAgenda: 30,
      atendimentosParalelos: 1,
    },
  });
  // The name serves as id as well, so it ends up in the document's path and must be unique in the
  // shop. Both agendas offer the service, and its half hour fills one slot of the 30 minutes set
  // in agenda().
  const servico = (nome: string, valor: number) => ({
    [`${E}/servicos/${nome}`]: {
      id: nome,
      nome,
      nomeCompleto: nome,
      valor,
      duracao: '00:30',
      agendas: ['ivo', 'lia'],
      ativo: true,
      publico: true,
      atendimentosSimultaneos: 1,
    },
  });
  // The demo's document is spread first and the shop's own fields after it; the other way round
  // the demo's id and name would win. admin is replaced as a whole, not merged.
  await semear(page, {
    // The look and the settings of the demo's barbershop, but nobody finds it by chance.
    [E]: {
      ...(await ler(page, `/estabelecimentos/${id('barbearia')}`)),
      id: LOJA,
      nome: 'Barbearia do Dia',
      // Without a short name: the address of the demo's own app leads to the demo.
      admin: { ativo: true },
      categorias: [],
      fusoHorario: FUSO,
    },
    [`${E}/administradores/${pessoas.dona}`]: { usuario: pessoas.dona, nome: PESSOAS.dona[1] },
    [`${E}/profissionais/${pessoas.ivo}`]: {
      usuario: pessoas.ivo,
      nome: PESSOAS.ivo[1],
      agendas: ['ivo'],
      permissoes: [
        PermissoesProfissional.agendaPodeAtualizarSituacaoHorarios,
        PermissoesProfissional.agendaPodeVisualizarSuaComissao,
      ],
    },
    ...agenda('ivo', 'Ivo', 50),
    ...agenda('lia', 'Lia', 40),
    ...servico('Corte', 50),
    ...servico('Barba', 40),
    [`${E}/horariosAtendimento/sempre`]: {
      id: 'sempre',
      dias: [0, 1, 2, 3, 4, 5, 6],
      inicio: '09:00',
      termino: '19:00',
      agendas: ['ivo', 'lia'],
      servicos: [],
      atendeServicos: null,
    },
  });
}

/** Signed in, on a phone or at the desk. */
async function abrir(browser: Browser, quem: Quem): Promise<Page> {
  // For customers this is false, and spreading false adds nothing, so they keep the settings that
  // outraPessoa() gives by itself. The time zone is set for both, to agree with the shop's
  // fusoHorario.
  const equipe = quem === 'dona' || quem === 'ivo';
  const page = await outraPessoa(browser, {
    ...(equipe && { ...devices['Desktop Chrome'], viewport: { width: 1280, height: 800 } }),
    timezoneId: FUSO,
  });
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, PESSOAS[quem][0]);
  // Waits until the sign-in has left the login page; a navigation before that could cut it short.
  await expect(page).not.toHaveURL(/login/);
  return page;
}

async function abrirAgenda(page: Page): Promise<void> {
  await page.goto(`${APP}/a`);
  await page.getByRole('link', { name: 'Agenda', exact: true }).last().click();
  await expect(page.getByRole('button', { name: 'Ivo', exact: true })).toBeVisible();
  // count() does not wait, so the line above first makes sure that the row of agendas is drawn. A
  // professional with a single agenda has no such button, and nothing is clicked.
  const todas = page.getByRole('button', { name: 'Todas' });
  if (await todas.count()) await todas.click();
}

async function agendar(page: Page, servico: string, agenda: string, horario: string) {
  await page.goto(`${APP}/a/agende-agora`);
  await page.getByRole('button', { name: servico, exact: true }).click();
  await page.getByRole('button', { name: agenda, exact: true }).click();
  // slice(8) keeps the day of a date written as year-month-day, so 2030-05-07 looks for a label
  // with ", 07 de " in it. The comma and the "de" keep the digits from matching elsewhere.
  await page.getByRole('button', { name: new RegExp(`, ${HOJE.slice(8)} de `) }).click();
  await page.getByRole('button', { name: horario, exact: true }).click();
  await page.getByRole('button', { name: 'Marcar Horário!' }).click();
  await page.getByRole('button', { name: 'Confirmar' }).click();
  // The customer ends on the list of his bookings; the later steps of the day start from there.
  await expect(page).toHaveURL(`${APP}/a/meus-horarios`);
}
