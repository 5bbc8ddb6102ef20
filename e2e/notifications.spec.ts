/*
 * Checks what a professional sees when customers book: a dialog, a count on the notification
 * button and a list of seen and unseen entries. The first test has the app open while the booking
 * comes in and follows the entry to the agenda; the second books three times before signing in and
 * marks them all at once. The bookings are made over HTTP by agendar, apart from the page under
 * test. The expected counts are exact, so they hold only while nothing else books with the two
 * agendas used here.
 */
import { expect, type APIRequestContext } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { addDays } from '../backend/domain/clock';
import { abrirAppLogado, CODIGO } from './entrar-com-telefone';
import { test } from './journey';

/** No other journey books with these two: their notifications are counted here. */
const DIEGO = {
  telefone: '51999000011',
  estabelecimento: id('barbearia'),
  agenda: id('agendaDiego'),
  servico: id('barbearia Barba'),
};
const JOAO = {
  telefone: '51999000031',
  estabelecimento: id('petshop'),
  agenda: id('agendaBanho'),
  servico: id('petshop Banho'),
};

test.use({ avisos: /Novo (pedido|comprovante de pagamento)/ });

test('a customer books, and the barber gets there from the bell', async ({ page, request }) => {
  // Signing in comes before the booking, because the dialog is expected to appear in an app that
  // is already open. The exact name 'Notificações' also proves a start from zero: with something
  // unseen the name carries a count and would not match.
  await abrirAppLogado(page, DIEGO.telefone);
  await expect(page.getByRole('button', { name: 'Notificações', exact: true })).toBeVisible();

  await agendar(request, '+5551999000101', DIEGO);
  const aviso = page.getByRole('alertdialog', { name: 'Novo agendamento' });
  await expect(aviso).toContainText('Pedro Martins - Barba');
  await aviso.getByRole('button', { name: 'Ignorar' }).click();

  await page.getByRole('button', { name: 'Notificações: 1 não vista' }).click();
  const linha = page.getByRole('listitem').filter({ hasText: 'Pedro Martins - Barba' });
  await expect(linha.getByLabel('Não vista')).toBeVisible();
  await linha.click();
  const { estabelecimento, agenda } = DIEGO;
  await expect(page).toHaveURL(
    `/e/${estabelecimento}/a/agenda/filtro/alteracoesClientes/${agenda}`,
  );

  // Ionic can keep pages that were left in the DOM, so the same button and row may exist twice;
  // last() takes the most recent one. The locator linha is evaluated anew at each use, which is
  // why it still works after the navigation.
  await page.getByRole('button', { name: 'Notificações', exact: true }).last().click();
  await expect(linha.last().getByLabel('Vista', { exact: true })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Visualizar Todas' })).toBeHidden();
});

test('several are marked as seen at once, and nobody is led away', async ({ page, request }) => {
  for (const cliente of ['+5551999000102', '+5551999000103', '+5551999000104']) {
    await agendar(request, cliente, JOAO);
  }
  await abrirAppLogado(page, JOAO.telefone);
  // A click needs exactly one match, so three earlier bookings must not bring up three such
  // buttons together.
  await page.getByRole('button', { name: 'Ignorar' }).click();
  await page.getByRole('button', { name: 'Notificações: 3 não vistas' }).click();
  await page.getByRole('button', { name: 'Visualizar Todas' }).click();
  await page.getByRole('button', { name: 'Sim' }).click();
  await expect(page.getByLabel('Vista', { exact: true })).toHaveCount(3);
  await expect(page).toHaveURL('/notificacoes');
});

/** As another phone does it: signs in and takes the first free time. */
async function agendar(request: APIRequestContext, telefone: string, com: typeof DIEGO) {
  // The path is the customer's own: ask for the code, validate it, exchange the custom token for
  // an ID token, then book with that as bearer. Each step needs the result of the one before.
  const { estabelecimento, agenda, servico } = com;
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

  // This is the UTC date, which in the Brazilian evening is already tomorrow. The tries start two
  // days ahead and cover seven days with five times each, 35 at most. Every try has its own id:
  // the phone ending in 0101, day 2 and 10:00 give jornada-0101-2-10.
  const hoje = new Date().toISOString().slice(0, 10);
  for (let dia = 2; dia < 9; dia++) {
    for (const valor of ['10:00', '11:00', '14:00', '15:00', '16:00']) {
      const { ok } = await chamar(
        'realizarAgendamento',
        {
          id: `jornada-${telefone.slice(-4)}-${dia}-${valor.slice(0, 2)}`,
          estabelecimento,
          data: addDays(hoje, dia),
          horario: { valor, extras: { agendas: [agenda] } },
          servicos: [{ valor: servico, extras: { agenda } }],
          termosServicos: { dataAceitacao: new Date().toISOString() },
        },
        entrada.corpo.idToken,
      );
      // Any refusal counts as a taken time and leads to the next one, so the error below can also
      // stem from another cause, such as a rejected token.
      if (ok) return;
    }
  }
  throw new Error('No free time was found.');
}
