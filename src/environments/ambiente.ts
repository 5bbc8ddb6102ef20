import type { Ambiente } from '../app/core/ambiente';

/** The production build's settings: the values of your Firebase project and servers go here. */
export const ambiente: Ambiente = {
  production: true,
  api: null,
  app: { versao: '0.17.5' },
  empresa: { email: '' },
  firebase: { apiKey: '', projectId: '' },
};
