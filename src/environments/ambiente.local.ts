import { version } from '../../package.json';
import type { Ambiente } from '../app/core/ambiente';

/** Settings of `npm start`, `npm run dev` and the journeys: the local back end at the page's own address. */
const origem = globalThis.location?.origin ?? 'http://127.0.0.1:4400';

export const ambiente: Ambiente = {
  production: false,
  api: `${origem}/api`,
  dominio: origem,
  app: { versao: version },
  empresa: { email: 'contato@tarvo.example' },
  firebase: {
    // The local back end takes the key for the project's id: sign-in calls carry no other.
    apiKey: 'tarvo-local',
    projectId: 'tarvo-local',
    storageBucket: 'tarvo-local',
    functionsURL: origem,
  },
  emulador: origem,
  chavePixPlataforma: '11222333000181',
};
