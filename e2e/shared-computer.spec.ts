/*
 * Signs in as the demo owner, loads a page with many telephone numbers and signs out again, to
 * check that none of them stays in the browser's storage. The numbers are searched for in a text
 * dump of localStorage, sessionStorage and IndexedDB, before and after.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { abrirApp, pularLocalizacao } from './abrir-app';
import { CODIGO } from './entrar-com-telefone';
import { botao } from './formulario';
import { test } from './journey';

const RAFAEL = '51999000010';

for (const metodo of ['Autenticar', 'Autenticar (2)'])
  test(`who signed in by "${metodo}" leaves nothing on the device that was read`, async ({
    page,
  }) => {
    await abrirApp(page);
    await page.getByRole('link', { name: 'Faça login' }).click();
    await botao(page, 'Entrar c/ Telefone').click();
    await page.getByRole('textbox', { name: 'Celular' }).fill(RAFAEL);
    // Exact, because 'Autenticar' is also the start of 'Autenticar (2)'.
    await page.getByRole('button', { name: metodo, exact: true }).click();
    await page.getByPlaceholder('000000').fill(CODIGO);
    await botao(page, 'Confirmar').click();
    await expect(page.getByText('Rafael Prado')).toBeVisible();

    await page.goto(`/e/${id('barbearia')}/clientes`);
    await expect(page.getByText(/\(51\) 9/).first()).toBeVisible();
    const telefones = async () => (await guardado(page)).match(/\+55\d{10,11}/g) ?? [];
    // More than five must be stored first; otherwise the empty list at the end would prove
    // nothing.
    await expect.poll(async () => (await telefones()).length).toBeGreaterThan(5);

    await page.goto('/cadastro/sair');
    await page.getByRole('main').getByRole('button', { name: 'Sair / Deslogar' }).click();
    await page.waitForEvent('load');
    await pularLocalizacao(page);
    expect(await telefones()).toEqual([]);
  });

/** Whatever the browser keeps for the app, as text. */
const guardado = (page: Page): Promise<string> =>
  page.evaluate(async () => {
    // Turns the events of an IndexedDB request into a promise.
    const aguardar = <T>(pedido: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        pedido.onsuccess = () => resolve(pedido.result);
        pedido.onerror = () => reject(pedido.error);
      });
    const achados: unknown[] = [{ ...localStorage }, { ...sessionStorage }];
    for (const { name } of await indexedDB.databases()) {
      const banco = await aguardar(indexedDB.open(name!));
      for (const tabela of banco.objectStoreNames) {
        const registros = banco.transaction(tabela).objectStore(tabela);
        // Keys are read as well as values, since a number may be part of either. The second
        // request starts right after the answer to the first, while the transaction is still
        // active.
        achados.push(await aguardar(registros.getAllKeys()), await aguardar(registros.getAll()));
      }
      banco.close();
    }
    return JSON.stringify(achados);
  });
