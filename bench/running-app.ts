import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import type { Browser, Page } from '@playwright/test';
import { criarPessoa, semear } from '../e2e/dados';
import { entrarComTelefone } from '../e2e/entrar-com-telefone';
import { NODE_OPTIONS } from './node-options';

const server = spawn(process.execPath, [...NODE_OPTIONS, 'scripts/test-server.mjs'], {
  stdio: ['pipe', 'pipe', 'inherit'],
  // It takes records past the app's rights then.
  env: { ...process.env, NODE_ENV: 'test' },
});

/** Where the built app runs, with demo data that go with it. */
export const address = await new Promise<string>((found) => {
  createInterface(server.stdout).on('line', (line) => {
    const port = /http:\S+:(\d+)/.exec(line)?.[1];
    if (port) found(`http://localhost:${port}`);
  });
});

export async function stopApp(): Promise<void> {
  server.stdin.end();
  await once(server, 'exit');
}

/** The page of a new administrator of the establishment with that id, at a desk. */
export async function enterAsAdministrator(
  browser: Browser,
  e: string,
  phone: string,
): Promise<Page> {
  const page = await browser.newPage({
    baseURL: address,
    viewport: { width: 1280, height: 800 },
    locale: 'pt-BR',
  });
  const usuario = await criarPessoa(page, phone, 'Teste');
  await semear(page, { [`/estabelecimentos/${e}/administradores/${usuario}`]: { usuario } });
  await page.goto('/cadastro/login');
  await entrarComTelefone(page, phone);
  await page.waitForURL((url) => !url.pathname.includes('login'));
  return page;
}
