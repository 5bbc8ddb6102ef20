import type { Page } from '@playwright/test';
import { DEFAULT_PROJECT } from '../backend/server';

type Dados = Record<string, unknown>;

/** Puts documents by their path past the app and its rights; null deletes one. */
export async function semear(page: Page, documents: Record<string, Dados | null>): Promise<void> {
  await preparar(page, { documents });
}

/** A document as it is stored. */
export async function ler(page: Page, caminho: string): Promise<Dados | null> {
  const { read } = await preparar<{ read: (Dados | null)[] }>(page, { read: [caminho] });
  return read[0];
}

/** All documents of a collection. */
export async function listar(page: Page, caminho: string): Promise<Dados[]> {
  const { read } = await preparar<{ read: Dados[][] }>(page, { read: [caminho] });
  return read[0];
}

/** Signs up somebody of the test's own, to sign in with the phone number. */
export async function criarPessoa(page: Page, telefone: string, nome: string): Promise<string> {
  const { uid } = await preparar<{ uid: string }>(page, { phone: `+55${telefone}` });
  const id = `pessoa${telefone}`;
  await semear(page, {
    [`/permissoes/${id}`]: { usuario: id },
    [`/contas/${uid}`]: { usuario: id },
    [`/usuarios/${id}`]: {
      id,
      nome,
      telefone: `+55${telefone}`,
      diaMesAniversario: '01/02',
      termosUso: { dataAceitacao: '2099-01-01T00:00:00.000Z' },
    },
  });
  return id;
}

async function preparar<T>(page: Page, data: Dados): Promise<T> {
  const resposta = await page.request.post(`/testing/${DEFAULT_PROJECT}`, { data });
  if (!resposta.ok()) throw new Error(await resposta.text());
  return resposta.json();
}
