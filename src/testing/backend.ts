import type { Ambiente } from '../app/core/ambiente';

/** Where the test run starts its back end. */
export const ENDERECO = 'http://127.0.0.1:4499';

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
