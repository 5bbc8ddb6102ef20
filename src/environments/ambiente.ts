import { version } from '../../package.json';
import type { Ambiente } from '../app/core/ambiente';

/** The production build's settings: the values of your Firebase project and servers go here. */
export const ambiente: Ambiente = {
  production: true,
  api: null,
  app: { versao: version },
  empresa: { email: '' },
  firebase: { apiKey: '', projectId: '' },
};
