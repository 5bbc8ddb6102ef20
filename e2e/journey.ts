import { test as base, type BrowserContext, type Page } from '@playwright/test';

/** An uncaught error on any of its pages fails the journey. */
export function falharComErros(context: BrowserContext): void {
  context.on('weberror', (aviso) => {
    throw aviso.error();
  });
}

/** Another journey may order or send a proof meanwhile, of which the whole staff is told. */
const DE_OUTROS = /Novo (pedido|comprovante de pagamento)/;

/** Puts aside what the staff is told of while it does something else. */
export async function ignorarAvisos(page: Page, name = DE_OUTROS): Promise<void> {
  const aviso = page.getByRole('alertdialog', { name }).first();
  const ignorar = () =>
    aviso
      .getByRole('button', { name: 'Ignorar' })
      .click({ timeout: 1_000 })
      .catch(() => undefined);
  await page.addLocatorHandler(aviso, ignorar, { noWaitAfter: true });
}

export const test = base.extend<{ appProprio: string }>({
  context: async ({ context }, use) => {
    falharComErros(context);
    await use(context);
  },
  page: async ({ page }, use) => {
    await ignorarAvisos(page);
    await use(page);
  },
  /** Where the barbershop's own app is, which knows no other establishment. */
  appProprio: async ({ baseURL }, use) => use(baseURL!.replace('localhost', 'barbearia.localhost')),
});
