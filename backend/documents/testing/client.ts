import { type FirebaseApp, initializeApp } from 'firebase/app';
import type * as Sdk from 'firebase/firestore';
import { XmlHttpRequest } from './xml-http-request';

// Node would get a build of the client that speaks another protocol; the browser's lacks only this class here.
(globalThis as Record<string, unknown>)['XMLHttpRequest'] ??= XmlHttpRequest;
const build = '../../../node_modules/@firebase/firestore/dist/index.esm.js';
export const sdk = (await import(
  /* @vite-ignore */ new URL(build, import.meta.url).href
)) as typeof Sdk;
// It complains of every lost connection and every refused transaction, which are what tests want to see.
sdk.setLogLevel('silent');

export interface Client {
  app: FirebaseApp;
  db: Sdk.Firestore;
}

let clients = 0;

/** One more device. The token is handed to the server as it is. */
export function connect(port: number, projectId: string, token = 'anybody'): Client {
  const app = initializeApp({ projectId, apiKey: 'local' }, `client-${++clients}`);
  const db = sdk.initializeFirestore(app, { localCache: sdk.memoryLocalCache() });
  sdk.connectFirestoreEmulator(db, '127.0.0.1', port, { mockUserToken: token });
  return { app, db };
}
