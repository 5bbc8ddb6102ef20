/*
 * Walks through what a general administrator changes and what others then see of it: a city and a
 * category that reach the directory, a record that somebody deletes while an edit waits offline,
 * and new terms that a client has to accept. Each journey signs in through the same helper with a
 * telephone of its own, and prepares records with semear. Results are read back with ler or looked
 * up on a second page from outraPessoa.
 */
import { expect, type Page } from '@playwright/test';
import { abrirApp } from './abrir-app';
import { criarPessoa, ler, semear } from './dados';
import { entrarComTelefone } from './entrar-com-telefone';
import { salvar } from './formulario';
import { outraPessoa, test } from './journey';

/**
 * The permission is written before the sign-in, so the session starts with it. The last check
 * waits until the login address is left, as a goto before that could cut the sign-in short.
 */
async function entrarComoAdministradora(page: Page, telefone: string): Promise<void> {
  const usuario = await criarPessoa(page, telefone, 'Administradora');
  await semear(page, { [`/permissoes/${usuario}`]: { usuario, administradorGeral: true } });
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, telefone);
  await expect(page).not.toHaveURL(/login/);
}

test('a new city and a new category appear in the directory', async ({
  page,
  context,
  browser,
}) => {
  await context.grantPermissions(['geolocation']);
  // The same two numbers are expected in the saved city below.
  await context.setGeolocation({ latitude: -29.36, longitude: -50.81 });
  await entrarComoAdministradora(page, '51988000311');

  await page.goto('/admin/cidades');
  await page.getByRole('link', { name: 'Adicionar' }).click();
  await page.getByRole('textbox', { name: 'Nome' }).fill('Canela');
  await page.getByRole('button', { name: 'Minha Localização' }).click();
  await salvar(page);
  const cidade = page.getByRole('link', { name: 'Canela' });
  await cidade.click();
  // The click may return before the route has changed. Read too early, the last part of the
  // address would be 'cidades' instead of the id, such as 'abc' in /admin/cidades/abc.
  await expect(page).toHaveURL(/cidades\/\w+$/);
  const idCidade = new URL(page.url()).pathname.split('/').pop()!;

  await page.goto('/admin/categorias');
  await page.getByRole('link', { name: 'Adicionar' }).click();
  await page.getByRole('textbox', { name: 'Nome' }).fill('Floriculturas');
  await page.getByRole('textbox', { name: 'Cor Escura' }).fill('#14532d');
  await page.getByRole('textbox', { name: 'Cor Clara' }).fill('#dcfce7');
  await salvar(page);
  await page.getByRole('link', { name: 'Floriculturas' }).click();
  await expect(page).toHaveURL(/categorias\/\w+$/);
  const idCategoria = new URL(page.url()).pathname.split('/').pop()!;
  await expect
    .poll(() => ler(page, `/cidades/${idCidade}`))
    .toMatchObject({
      nome: 'Canela',
      localizacao: { latitude: -29.36, longitude: -50.81 },
    });

  // This record ties the new city to the new category; the visitor is expected to find only
  // categories that have an establishment in the chosen city.
  await semear(page, {
    '/estabelecimentos/floricultura': {
      id: 'floricultura',
      nome: 'Flor da Serra',
      cidades: [idCidade],
      categorias: [idCategoria],
      admin: { ativo: true },
    },
  });
  const visita = await outraPessoa(browser);
  await abrirApp(visita);
  await visita.getByRole('button', { name: 'Selecione sua cidade' }).click();
  await visita.getByRole('button', { name: 'Canela', exact: true }).click();
  await expect(visita.getByRole('button', { name: 'Floriculturas' })).toBeVisible();
  // Comes after the wait for 'Floriculturas', as a count of zero would also hold while the list is
  // still empty.
  await expect(visita.getByRole('button', { name: 'Barbearias' })).toHaveCount(0);
  await visita.close();
});

test('what was changed without a connection comes back when somebody deleted the record meanwhile', async ({
  page,
  context,
}) => {
  await entrarComoAdministradora(page, '51988000315');
  const cor = { clara: '#fef3c7', escura: '#92400e' };
  const documento = '/categorias/padarias';
  await semear(page, { [documento]: { id: 'padarias', nome: 'Padarias', cor } });
  await page.goto('/admin/categorias');
  await page.locator('a[href$="/padarias"]').click();
  const clara = page.getByRole('textbox', { name: 'Cor Clara' });
  await clara.fill('#fde68a');
  // The question brings all that leaving needs.
  await page.getByRole('button', { name: 'Voltar' }).last().click();
  await expect(page.getByRole('alertdialog')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('alertdialog')).toBeHidden();
  await context.setOffline(true);
  await salvar(page);

  // A null removes the record while the page, still offline, holds its own change to it.
  await semear(page, { [documento]: null });
  await context.setOffline(false);
  const aviso = page.getByRole('alertdialog', { name: 'Categoria' });
  await expect(aviso).toContainText('o registro não existe mais');
  // The late change must not bring the record back by itself. The answer 'Sim' leads back to the
  // form, with the colour typed offline and the name that was not touched.
  expect(await ler(page, documento)).toBeNull();
  await aviso.getByRole('button', { name: 'Sim' }).click();
  await expect(clara).toHaveValue('#fde68a');
  await expect(page.getByRole('textbox', { name: 'Nome' })).toHaveValue('Padarias');
  await salvar(page);
  await expect(page.getByRole('link', { name: 'Padarias' }).first()).toBeVisible();
});

test('changed terms ask everybody once', async ({ page, browser }) => {
  const cliente = await criarPessoa(page, '51988000313', 'Cliente');
  const perfil = await ler(page, `/usuarios/${cliente}`);
  // The profile is spread in, so that the acceptance is the only thing that changes.
  await semear(page, {
    [`/usuarios/${cliente}`]: {
      ...perfil,
      termosUso: { dataAceitacao: '2026-01-01T18:00:00.000Z' },
    },
  });
  const visita = await outraPessoa(browser);
  await visita.goto('/cadastro/login');
  await entrarComTelefone(visita, '51988000313');
  await expect(visita).not.toHaveURL(/login/);
  const aceitar = visita.getByRole('button', { name: 'Aceitar / Salvar' });
  // A check for something hidden passes at once, so the dialog first gets two seconds in which it
  // could wrongly appear.
  await visita.waitForTimeout(2_000);
  await expect(aceitar).toBeHidden();
  // The device keeps the terms of before.
  await visita.goto('about:blank');

  await entrarComoAdministradora(page, '51988000312');
  await page.goto('/admin/configuracoes');
  await page.getByRole('link', { name: 'Editar Termos e Condições de Uso' }).click();
  // Earlier than anybody else here has accepted them.
  await page.getByRole('button', { name: '01/01/26' }).click();
  // One day after the acceptance seeded above, 2026-01-01, so the client's consent is now older
  // than the terms.
  await page.locator('form-campo-calendario').getByText('02', { exact: true }).click();
  await page.getByRole('textbox', { name: 'Texto' }).fill('Os novos termos.');
  await salvar(page);
  await expect
    .poll(() => ler(page, '/configuracoes/termosUso'))
    .toMatchObject({
      texto: { html: '<p>Os novos termos.</p>' },
    });

  await visita.goto('/');
  await expect(visita.getByText('Os novos termos.')).toBeVisible();
  const concordo = visita.getByRole('checkbox', { name: /Eu li e concordo/ });
  await concordo.click();
  await expect(concordo).toBeChecked();
  await aceitar.click();
  await expect(aceitar).toBeHidden();
  // It is sent once the dialog has gone.
  await expect.poll(() => ler(page, `/usuarios/${cliente}`)).toHaveProperty('termosUso.device');
  // A second start shows that the acceptance was kept: the question must stay away.
  await abrirApp(visita);
  await visita.waitForTimeout(2_000);
  await expect(aceitar).toBeHidden();
  await visita.close();
});
