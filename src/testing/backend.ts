import { inject } from 'vitest';
import type { Ambiente } from '../app/core/ambiente';

declare module 'vitest' {
  interface ProvidedContext {
    backend: string;
  }
}

/** Where this test run has started its back end. */
export const ENDERECO = inject('backend');

/** Settings with an empty project of their own, so that test files never meet. */
export function ambienteDeTeste(mudancas: Partial<Ambiente> = {}): Ambiente {
  const projeto = `teste-${crypto.randomUUID()}`;
  return {
    production: false,
    api: `${ENDERECO}/api`,
    dominio: ENDERECO,
    app: { versao: '0.17.5' },
    firebase: {
      apiKey: projeto,
      projectId: projeto,
      storageBucket: projeto,
      functionsURL: `${ENDERECO}/${projeto}`,
    },
    emulador: ENDERECO,
    ...mudancas,
  };
}

/** Puts documents by their path, past the access rules (null deletes one). Dates as `Date`. */
export async function semear(
  ambiente: Ambiente,
  documentos: Record<string, object | null>,
): Promise<void> {
  await preparar(ambiente, { documents: documentos });
}

/** Makes the identity of a phone number; `signInWithCustomToken` takes its token. */
export function criarIdentidade(
  ambiente: Ambiente,
  telefone: string,
): Promise<{ uid: string; customToken: string }> {
  return preparar(ambiente, { phone: telefone });
}

async function preparar<T>(ambiente: Ambiente, dados: object): Promise<T> {
  const resposta = await fetch(`${ENDERECO}/testing/${ambiente.firebase.projectId}`, {
    method: 'POST',
    body: JSON.stringify(dados),
  });
  if (!resposta.ok) throw new Error(await resposta.text());
  return resposta.json();
}
