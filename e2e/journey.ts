import {
  test as base,
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  type Page,
} from '@playwright/test';

/** Another journey may order or send a proof meanwhile, of which the whole staff is told. */
const AVISOS = /Novo (pedido|comprovante de pagamento)/;

/** An uncaught error on any of its pages fails the journey. */
function falharComErros(context: BrowserContext): void {
  context.on('weberror', (aviso) => {
    throw aviso.error();
  });
}

/** Puts aside what the staff is told of while it does something else. */
export async function ignorarAvisos(page: Page, name: RegExp): Promise<void> {
  const aviso = page.getByRole('alertdialog', { name }).first();
  const ignorar = () =>
    aviso
      .getByRole('button', { name: 'Ignorar' })
      .click({ timeout: 1_000 })
      .catch(() => undefined);
  await page.addLocatorHandler(aviso, ignorar, { noWaitAfter: true });
}

/** Somebody else, in a browser of their own. */
export async function outraPessoa(browser: Browser, opcoes?: BrowserContextOptions): Promise<Page> {
  const context = await browser.newContext(opcoes);
  falharComErros(context);
  const page = await context.newPage();
  await ignorarAvisos(page, AVISOS);
  return page;
}

export const test = base.extend<{ appProprio: string }>({
  context: async ({ context }, use) => {
    falharComErros(context);
    await use(context);
  },
  page: async ({ page }, use) => {
    await ignorarAvisos(page, AVISOS);
    await use(page);
  },
  /** Where the barbershop's own app is, which knows no other establishment. */
  appProprio: async ({ baseURL }, use) => use(baseURL!.replace('localhost', 'barbearia.localhost')),
});
