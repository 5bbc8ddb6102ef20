import { expect, test, type APIRequestContext, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { addDays } from '../backend/domain/clock';
import { abrirApp } from './abrir-app';

const CODIGO = '123456';
const BARBEARIA = id('barbearia');
const AGENDA = id('agendaDiego');

test.beforeEach(({ page }) => {
  page.on('pageerror', (erro) => {
    throw erro;
  });
});

test('a customer books, and the barber gets there from the bell', async ({ page, request }) => {
  await entrar(page, '51999000011');
  await expect(page.getByRole('button', { name: 'Notificações', exact: true })).toBeVisible();

  await agendar(request, '+5551999000101');
  const aviso = page.getByRole('alertdialog', { name: 'Novo agendamento' });
  await expect(aviso).toContainText('Pedro Martins - Barba');
  await aviso.getByRole('button', { name: 'Ignorar' }).click();

  await page.getByRole('button', { name: 'Notificações: 1 não vista' }).click();
  const linha = page.getByRole('listitem').filter({ hasText: 'Pedro Martins - Barba' });
  await expect(linha.getByLabel('Não vista')).toBeVisible();
  await linha.click();
  await expect(page).toHaveURL(`/e/${BARBEARIA}/a/agenda/filtro/alteracoesClientes/${AGENDA}`);

  await page.getByRole('button', { name: 'Notificações', exact: true }).last().click();
  await expect(linha.last().getByLabel('Vista', { exact: true })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Visualizar Todas' })).toBeHidden();
});

test('several are marked as seen at once, and nobody is led away', async ({ page, request }) => {
  for (const cliente of ['+5551999000102', '+5551999000103', '+5551999000104']) {
    await agendar(request, cliente, 'agendaBruno');
  }
  await entrar(page, '51999000012');
  await page.getByRole('button', { name: 'Ignorar' }).click();
  // Another journey may cancel a booking of the same barber meanwhile.
  await page.getByRole('button', { name: /Notificações: [34] não vistas/ }).click();
  await page.getByRole('button', { name: 'Visualizar Todas' }).click();
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(page.getByLabel('Vista', { exact: true }).nth(2)).toBeVisible();
  await expect(page).toHaveURL('/notificacoes');
});

async function entrar(page: Page, celular: string): Promise<void> {
  await abrirApp(page);
  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('link', { name: 'Login', exact: true }).click();
  await page.getByRole('button', { name: 'Entrar c/ Telefone' }).click();
  await page.getByRole('textbox', { name: 'Celular' }).fill(celular);
  const codigo = page.getByPlaceholder('000000');
  // A form takes nothing in its first moments.
  await expect(async () => {
    await page.getByRole('button', { name: 'Autenticar', exact: true }).click();
    await expect(codigo).toBeVisible({ timeout: 4_000 });
  }).toPass();
  await codigo.fill(CODIGO);
  await page.getByRole('button', { name: 'Confirmar' }).click();
  await expect(page).toHaveURL('/');
}

/** As another phone does it: signs in and takes the first free time. */
async function agendar(request: APIRequestContext, telefone: string, agenda = 'agendaDiego') {
  const enviar = async (url: string, data: object, token?: string) => {
    const headers = token ? { Authorization: `Bearer ${token}` } : undefined;
    const resposta = await request.post(url, { data, headers });
    return { ok: resposta.ok(), corpo: await resposta.json() };
  };
  const chamar = (funcao: string, params: object, token?: string) =>
    enviar('/executarFuncao', { data: { funcao, params } }, token);

  await chamar('enviarSmsVerificacao', { telefone });
  const { corpo } = await chamar('validarCodigoSmsVerificacao', { telefone, codigo: CODIGO });
  const entrada = await enviar(
    '/identitytoolkit.googleapis.com/v1/accounts:signInWithCustomToken?key=tarvo-local',
    { token: corpo.result },
  );

  const hoje = new Date().toISOString().slice(0, 10);
  for (let dia = 2; dia < 9; dia++) {
    for (const valor of ['10:00', '11:00', '14:00', '15:00', '16:00']) {
      const { ok } = await chamar(
        'realizarAgendamento',
        {
          id: `jornada-${telefone.slice(-4)}-${dia}-${valor.slice(0, 2)}`,
          estabelecimento: BARBEARIA,
          data: addDays(hoje, dia),
          horario: { valor, extras: { agendas: [id(agenda)] } },
          servicos: [{ valor: id('barbearia Barba'), extras: { agenda: id(agenda) } }],
        },
        entrada.corpo.idToken,
      );
      if (ok) return;
    }
  }
  throw new Error('No free time was found.');
}
