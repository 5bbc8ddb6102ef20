/*
 * Runs the same check over every edit screen listed in the tables of the areas. For each area it
 * creates a person, seeds what the records refer to, signs in and hands each Tela to conferir.
 * That stores a full record, changes one field, has the save refused and then accepted, and
 * compares the whole document each time. The right to write is switched on and off between those
 * steps by administrar, which the test builds and passes on.
 */
import { expect, type Page } from '@playwright/test';
import { criarPessoa, ler, semear } from './dados';
import { ADMINISTRACAO, DA_ADMINISTRACAO } from './edit-screens/admin';
import { APLICATIVO, ESTABELECIMENTOS } from './edit-screens/establishments';
import { CLIENTES, TELEFONE } from './edit-screens/clients';
import { FINANCEIRO } from './edit-screens/finance';
import { DA_PLATAFORMA, PLATAFORMA } from './edit-screens/platform';
import { CARDAPIO, DO_RESTAURANTE, RESTAURANTE } from './edit-screens/restaurant';
import { AGENDAMENTOS, DA_LOJA } from './edit-screens/scheduling';
import type { Tela } from './edit-screens/tela';
import { entrarComTelefone } from './entrar-com-telefone';
import { test } from './journey';
import { semEsperas } from './relogio';

type Documentos = Record<string, Record<string, unknown>>;
/**
 * Each area signs in with a telephone of its own, so withdrawing the rights of one person does not
 * touch another area. The last element is seeded once, before the first screen.
 */
const AREAS: [area: string, telefone: string, telas: Tela[], antes?: Documentos][] = [
  ['finance', '51988000001', FINANCEIRO],
  ['scheduling', '51988000002', AGENDAMENTOS, DA_LOJA],
  ['admin', '51988000003', ADMINISTRACAO, DA_ADMINISTRACAO],
  ['clients', TELEFONE, CLIENTES],
  ['establishments', '51988000005', ESTABELECIMENTOS],
  ['the restaurant', '51988000008', RESTAURANTE, DO_RESTAURANTE],
  ['the menu', '51988000007', CARDAPIO, DO_RESTAURANTE],
  ["an establishment's app", '51988000004', APLICATIVO],
  ['the platform', '51988000020', PLATAFORMA, DA_PLATAFORMA],
];

/**
 * Takes the segment after /e/: "/admin/e/lojaeditada/sobre" gives "/estabelecimentos/lojaeditada".
 * A path without /e/ makes it throw, so such a screen needs an absolute documento and, when it is
 * the first of its area, plataforma.
 */
const estabelecimentoDe = ({ caminho }: Tela) =>
  `/estabelecimentos/${caminho.split('/e/')[1].split('/')[0]}`;

for (const [area, telefone, telas, antes = {}] of AREAS) {
  test(`edit screens of ${area} lose nothing that was typed and write nothing else`, async ({
    page,
  }) => {
    const usuario = await criarPessoa(page, telefone, 'Teste');
    // The first screen decides for the whole area: either the person administers the platform, or
    // just the establishment in that screen's path. Screens of two establishments in one area
    // would leave the second without rights.
    const administrar = (sim: boolean) =>
      semear(
        page,
        telas[0].plataforma
          ? { [`/permissoes/${usuario}`]: { usuario, administradorGeral: sim } }
          : {
              [`${estabelecimentoDe(telas[0])}/administradores/${usuario}`]: sim
                ? { usuario }
                : null,
            },
      );
    await semear(page, antes);
    await administrar(true);
    // When the server answers nothing for a while, a save counts as kept on the device, and the screen leaves.
    await semEsperas(page, 'setInterval', 2_000);
    await page.goto('/cadastro/login');
    await entrarComTelefone(page, telefone);
    await expect(page).not.toHaveURL(/login/);

    for (const tela of telas) {
      await test.step(tela.caminho, () => conferir(page, tela, administrar));
    }
  });
}

async function conferir(page: Page, tela: Tela, administrar: (sim: boolean) => Promise<void>) {
  const { caminho, documento, registro, campo, texto, grava, recusa, semSalvar } = tela;
  // An absolute documento is used as it stands. A relative one goes below the establishment, and
  // an empty one is dropped by the filter, which leaves the establishment's own document without a
  // trailing slash.
  const doc = documento.startsWith('/')
    ? documento
    : [estabelecimentoDe(tela), documento].filter(Boolean).join('/');
  // The id comes from the last segment of the path, but registro is spread after it and may
  // override it, even with undefined, which toEqual treats like a missing key.
  const stored = { id: doc.split('/').pop(), ...registro };
  await semear(page, { [doc]: stored });
  const entrada = page.getByRole('textbox', { name: campo }).last();
  const salvar = page.getByRole('button', { name: 'Salvar' }).last();
  await page.goto(caminho);
  await expect(salvar).toBeEnabled();
  await entrada.fill(texto);

  // Leaving asks; closed without an answer, the question changes nothing.
  await page.getByRole('button', { name: 'Voltar' }).last().click();
  await expect(page.getByText('Você deseja salvar as alterações realizadas?')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('alertdialog')).toBeHidden();
  await expect(entrada).toHaveValue(texto);

  // Refused: the screen stays with what was typed.
  await administrar(false);
  if (semSalvar) {
    await expect(salvar).toBeHidden();
  } else {
    await salvar.click();
    await expect(page.getByText(recusa ?? 'Você não tem permissão').last()).toBeVisible();
    await page.getByRole('button', { name: 'Fechar' }).click();
  }
  await expect(entrada).toHaveValue(texto);
  // What is stored must be untouched by the refused save, fields unknown to the screen included.
  await expect.poll(() => ler(page, doc)).toEqual(stored);

  await administrar(true);
  // Repeats click and check together, since the returned right may take a moment to reach the
  // screen. The short limits keep one failed try from using up the time of the next.
  await expect(async () => {
    // The screen may have left a moment after the last try.
    if (page.url().endsWith(caminho)) await salvar.click({ timeout: 1_000 });
    await expect(page).not.toHaveURL(caminho, { timeout: 1_500 });
  }).toPass();
  // The merge is shallow: a nested object in grava replaces the stored one as a whole, so it must
  // be given complete.
  await expect.poll(() => ler(page, doc)).toEqual({ ...stored, ...grava });

  // Loads the screen afresh, so that the value shown comes from what was saved and not from the
  // form.
  await page.goto(caminho);
  await expect(page.getByRole('textbox', { name: campo }).last()).toHaveValue(texto);
}
