import { test as base, type BrowserContext } from '@playwright/test';

/** An uncaught error on any of its pages fails the journey. */
export function falharComErros(context: BrowserContext): void {
  context.on('weberror', (aviso) => {
    throw aviso.error();
  });
}

export const test = base.extend<{ appProprio: string }>({
  context: async ({ context }, use) => {
    falharComErros(context);
    await use(context);
  },
  /** Where the barbershop's own app is, which knows no other establishment. */
  appProprio: async ({ baseURL }, use) => use(baseURL!.replace('localhost', 'barbearia.localhost')),
});
