/*
 * Takes the platform's administrator through setting up one establishment: its people, a service,
 * a holiday and its notifications. One sign-in serves all steps, which run in order on the same
 * page and share the two people and the establishment seeded at the start; a step that needs
 * further records stores them just before it opens its screen. Results are mostly read back from
 * the database, by polling where a write may arrive after the form has closed. The last step looks
 * at the outgoing write instead.
 */
import { expect, type Page } from '@playwright/test';
import { criarPessoa, ler, semear } from './dados';
import { entrarComTelefone } from './entrar-com-telefone';
import { test } from './journey';

/** An establishment of its own: others book at those of the demo. */
const LOJA = 'lojaDaEquipe';
/**
 * Prefix of the database paths of the establishment; ADMIN below is the prefix of its screens.
 */
const E = `/estabelecimentos/${LOJA}`;
const ADMIN = `/admin/e/${LOJA}`;

test('the platform names an administrator and sets up the team, a holiday and what clients are told', async ({
  page,
}) => {
  const geral = await criarPessoa(page, '51988000401', 'Helena');
  const dona = await criarPessoa(page, '51988000402', 'Dona Clara');
  // The holiday step lives on these dates: holidays on 1 and 3 May, bookings a and b on the free 2
  // May, of which b has a payment, and c on 1 May. Moving a date here changes what that step must
  // expect.
  await semear(page, {
    [`/permissoes/${geral}`]: { usuario: geral, administradorGeral: true },
    [E]: {
      id: LOJA,
      nome: 'Loja',
      funcionalidades: ['Agendamentos - Agenda'],
      admin: { ativo: true },
    },
    [`${E}/agenda/ana`]: { id: 'ana', nome: 'Ana', ativa: true },
    [`${E}/clientes/${dona}`]: {
      usuario: dona,
      nome: 'Dona Clara',
      dataUltimoAcesso: '2026-01-01T00:00:00.000Z',
    },
    [`${E}/agendamentos/a`]: { id: 'a', data: '2031-05-02', inicio: '09:00', agendas: ['ana'] },
    [`${E}/agendamentos/b`]: {
      id: 'b',
      data: '2031-05-02',
      inicio: '10:00',
      agendas: ['ana'],
      situacaoPagamento: 'Pix',
    },
    [`${E}/agendamentos/c`]: { id: 'c', data: '2031-05-01', inicio: '10:00', agendas: ['ana'] },
    [`${E}/feriados/2031-05-01`]: { data: '2031-05-01', nome: 'Trabalho' },
    [`${E}/feriados/2031-05-03`]: { data: '2031-05-03', nome: 'Padroeira' },
  });
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, '51988000401');
  // Leaving the login screen shows that the session exists; the steps open protected addresses
  // directly and would be turned away without it.
  await expect(page).not.toHaveURL(/login/);

  await test.step('an administrator is one of the clients', async () => {
    await page.goto(`${ADMIN}/administradores/adicionar`);
    // Dona Clara can be found here because she is seeded among the clients of the establishment.
    await escolherPessoa(page, 'Dona Clara');
    await expect(page.getByRole('textbox', { name: 'Nome' })).toHaveValue('Dona Clara');
    await salvar(page);
    await expect
      .poll(() => ler(page, `${E}/administradores/${dona}`))
      .toMatchObject({ nome: 'Dona Clara' });
    // Naming an administrator is recorded twice: in the list of the establishment and in the
    // person's own permissions, there by establishment.
    await expect
      .poll(() => ler(page, `/permissoes/${dona}`))
      .toMatchObject({
        estabelecimentos: { [LOJA]: { administrador: true } },
      });
  });

  await test.step('a professional has agendas and permissions', async () => {
    await page.goto(`${ADMIN}/profissionais/adicionar`);
    await escolherPessoa(page, 'Dona Clara');
    await page.getByRole('button', { name: 'Ana' }).click();
    // The label pressed is also the very value that is stored among the permissions.
    await page.getByText('Financeiro - Cancelar/Desfazer Pagamento').click();
    await salvar(page);
    await expect
      .poll(() => ler(page, `${E}/profissionais/${dona}`))
      .toMatchObject({
        usuario: dona,
        nome: 'Dona Clara',
        agendas: ['ana'],
        permissoes: ['Financeiro - Cancelar/Desfazer Pagamento'],
      });
  });

  await test.step('a service is not taken out of use unaware of the packages that clients still have', async () => {
    await semear(page, {
      [`${E}/servicos/banho`]: { id: 'banho', nome: 'Banho', agendas: ['ana'], ativo: true },
      [`${E}/lancamentos/pacote`]: {
        id: 'pacote',
        tipo: 'Pacote',
        cliente: dona,
        pacote: { servico: 'banho', sessoes: 5, sessoesSaldo: 3 },
      },
    });
    await page.goto(`${ADMIN}/a/servicos/banho`);
    await page.getByRole('button', { name: 'Desativar' }).click();
    // The seeded package has 3 of its 5 sessions left, which brings up this question. Agreeing
    // takes the service out of use all the same.
    await expect(page.getByText('Ainda há clientes com saldo em pacotes')).toBeVisible();
    await page.getByRole('button', { name: 'Sim' }).click();
    await expect.poll(() => ler(page, `${E}/servicos/banho`)).toMatchObject({ ativo: false });
  });

  await test.step('a holiday that moves replaces no other, and takes the bookings of its new day away', async () => {
    await page.goto(`${ADMIN}/feriados/2031-05-01`);
    // The button of the date bears the date chosen at present, so each change looks for the one
    // that the change before it left.
    await page.getByRole('button', { name: /01\/05\/31/ }).click();
    await page.getByRole('button', { name: /03 de maio/i }).click();
    await expect(page.getByRole('button', { name: /03\/05\/31/ })).toBeVisible();
    // Pressed directly and not through salvar, which expects to leave the screen: here a refusal
    // has to appear on it.
    await page.getByRole('button', { name: 'Salvar' }).last().click();
    await expect(page.getByText('Já existe um feriado nesta data: "Padroeira"!')).toBeVisible();
    await page.getByRole('button', { name: 'Fechar' }).click();

    // The refused date is still in the form, so the button now reads 03/05/31.
    await page.getByRole('button', { name: /03\/05\/31/ }).click();
    await page.getByRole('button', { name: /02 de maio/i }).click();
    await expect(page.getByRole('button', { name: /02\/05\/31/ })).toBeVisible();
    await page.getByRole('button', { name: 'Salvar' }).last().click();
    // The two are a and b; the payment of b adds the second sentence. The booking c is on the old
    // day and does not count.
    await expect(page.getByText('Existem 2 agendamentos nesta data')).toContainText(
      'Já existe pagamento registrado para um dos agendamentos!',
    );
    await page.getByRole('button', { name: 'Sim' }).click();
    await expect(page).not.toHaveURL(/feriados/);
    await expect
      .poll(() => ler(page, `${E}/feriados/2031-05-02`))
      .toMatchObject({ nome: 'Trabalho' });
    // The move removes the record of the old day as well as both bookings. These are read once,
    // without polling, so they must be gone by the time the new holiday is found. The second
    // argument names the path when a check fails.
    for (const gone of ['feriados/2031-05-01', 'agendamentos/a', 'agendamentos/b']) {
      expect(await ler(page, `${E}/${gone}`), gone).toBeNull();
    }
    // This booking is on the day that the holiday has left, so it has to survive.
    expect(await ler(page, `${E}/agendamentos/c`)).not.toBeNull();
  });

  await test.step('a rule that lost its clients does not go to all of them unasked', async () => {
    const regra = '/notificacoes/info/configuracoes/aniversario';
    await semear(page, {
      [regra]: {
        id: 'aniversario',
        estabelecimento: LOJA,
        nome: 'Aniversário',
        metodo: 'Aplicativo',
        horario: { inicio: '09:00', termino: '18:00' },
        clientes: [dona],
        tiposNotificacao: ['Felicitação p/ Aniversariante'],
        tipos: [],
      },
    });
    await page.goto(`${ADMIN}/configuracaoNotificacoes/aniversario`);
    // Its clients are marked by now, too.
    await expect(page.getByRole('textbox', { name: 'Nome' })).toHaveValue('Aniversário');
    // The filter has to leave out the only client, whose last visit is seeded as 1 January 2026;
    // the step counts on that being more than three months ago.
    await page.locator('ion-segment-button', { hasText: 'Últimos 3 meses' }).click();
    await expect(page.getByText('Nenhum cliente econtrado')).toBeVisible();
    await page.getByRole('button', { name: 'Salvar' }).last().click();
    await expect(page.getByText('Nada está marcado em "Clientes"')).toBeVisible();
    // Declining must leave the stored rule with its one client, although none is marked in the
    // form.
    await page.getByRole('button', { name: 'Não' }).click();
    await expect.poll(() => ler(page, regra)).toMatchObject({ clientes: [dona] });
  });

  await test.step('a copied message to all has to be approved anew', async () => {
    const tipo = 'Notificação Avulsa';
    const aprovada = { tipo, notificacao: { titulo: 'Oi', conteudo: 'Promoção' }, aprovada: true };
    await semear(page, {
      '/notificacoes/info/configuracoes/avulsa': {
        id: 'avulsa',
        estabelecimento: LOJA,
        nome: 'Promoção',
        metodo: 'Whatsapp',
        horario: { inicio: '09:00', termino: '18:00' },
        tiposNotificacao: [tipo],
        tipos: [{ ...aprovada, dataEnvio: '2031-05-02T12:00:00.000Z' }],
      },
    });
    // The id at the end of the address names the rule that is copied.
    await page.goto(`${ADMIN}/configuracaoNotificacoes/adicionar/avulsa`);
    const titulo = page.getByRole('textbox', { name: 'Título da Notificação' });
    // The seeded title shows that the original has arrived; a title typed sooner could be
    // overwritten by it.
    await expect(titulo).toHaveValue('Oi');
    await titulo.fill('Olá');
    await page.getByRole('textbox', { name: 'Nome' }).fill('Cópia');
    // Listening begins before the form is saved, or the request could be missed. The body is
    // percent-encoded, so the new name "Cópia" has to be looked for as C%C3%B3pia.
    const gravada = page.waitForRequest(
      (request) =>
        request.url().includes('/Write/') && !!request.postData()?.includes('C%C3%B3pia'),
    );
    await salvar(page);
    const dados = decodeURIComponent((await gravada).postData()!);
    // The original was seeded as approved, so a false here cannot have been copied along.
    expect(dados).toContain('"aprovada":{"booleanValue":false}');
    expect(dados).toContain('Olá');
  });
});

async function escolherPessoa(page: Page, nome: string) {
  await page.getByRole('button', { name: /Buscar cliente|Usuário/ }).click();
  await page.getByRole('button', { name: nome }).click();
}

/**
 * Saves a form that closes when it succeeds. The address is noted before the press, and leaving it
 * is the sign of success; where a question or a refusal comes up instead, this would wait in vain.
 */
async function salvar(page: Page) {
  const endereco = page.url();
  await page.getByRole('button', { name: 'Salvar' }).last().click();
  await expect(page).not.toHaveURL(endereco);
}
