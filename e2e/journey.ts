import {
  test as base,
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  type Page,
} from '@playwright/test';

/** Another journey may book, order or pay meanwhile, of which the staff is told. */
const AVISOS = /Novo (agendamento|pedido|comprovante de pagamento)|Agendamento cancelado/;

/** An uncaught error on any of its pages fails the journey. */
function falharComErros(context: BrowserContext): void {
  context.on('weberror', (aviso) => {
    throw aviso.error();
  });
}

/** Puts aside what the staff is told of while it does something else. */
async function ignorarAvisos(page: Page, name: RegExp): Promise<void> {
  const aviso = page.getByRole('alertdialog', { name }).first();
  const ignorar = () =>
    aviso
      .getByRole('button', { name: 'Ignorar' })
      // Also while a list of choices lies over it.
      .dispatchEvent('click', undefined, { timeout: 1_000 })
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

export const test = base.extend<{ appProprio: string; avisos: RegExp }>({
  /** What is put aside; a journey that looks at notices says which not. */
  avisos: [AVISOS, { option: true }],
  context: async ({ context }, use) => {
    falharComErros(context);
    await use(context);
  },
  page: async ({ page, avisos }, use) => {
    await ignorarAvisos(page, avisos);
    await use(page);
  },
  /** Where the barbershop's own app is, which knows no other establishment. */
  appProprio: async ({ baseURL }, use) => use(baseURL!.replace('localhost', 'barbearia.localhost')),
});
