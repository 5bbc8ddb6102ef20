/*
 * Starts a real server on a free local port and points the Firebase client at it as if it were the
 * emulators. Tests reach it through that client, through plain HTTP calls, or directly through its
 * stores. The folder and the port outlive a restart, and stop must be called at the end to remove
 * the folder.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { deleteApp, initializeApp } from 'firebase/app';
import { connectAuthEmulator, getAuth } from 'firebase/auth';
import { connectStorageEmulator, getStorage } from 'firebase/storage';
import type { Data } from '../types';
import { startServer, type Server, type Settings } from '../server';

/**
 * Given to the server as its SMS code, and exported so that a test can enter it.
 */
export const CODE = '246810';

/** A back end on a data folder of its own, with a client that is signed in by nobody. */
export async function startTestServer(settings: Partial<Settings> = {}) {
  const dataFolder = mkdtempSync(join(tmpdir(), 'tarvo-test-'));
  const project = 'teste-node';
  // Shared by the first start and restart. The caller's settings come last, so they win over
  // these.
  const start = (port: number) =>
    startServer({
      port,
      project,
      dataFolder,
      host: '127.0.0.1',
      smsCode: CODE,
      appFolder: join(dataFolder, 'app'),
      log: () => undefined,
      ...settings,
    });
  // Port 0 lets the system choose a free one. It is read back from the url below, so that restart
  // can use the same and the clients' addresses stay right.
  let server: Server = await start(0);
  const { url } = server;
  const { hostname, port } = new URL(url);

  // The url serves as the app's name, which keeps apart the apps of several servers in one
  // process.
  const app = initializeApp({ apiKey: project, projectId: project, storageBucket: project }, url);
  const auth = getAuth(app);
  connectAuthEmulator(auth, url, { disableWarnings: true });
  const storage = getStorage(app);
  connectStorageEmulator(storage, hostname, Number(port));

  // A string is sent as it is, so a test can also send a body that isn't valid JSON. The answer
  // itself must be JSON.
  async function post(path: string, body: unknown, token?: string | null) {
    const headers = { 'Content-Type': 'application/json' };
    const answer = await fetch(url + path, {
      method: 'POST',
      headers: token ? { ...headers, Authorization: `Bearer ${token}` } : headers,
      body: typeof body === 'string' ? body : JSON.stringify(body),
    });
    return { status: answer.status, body: (await answer.json()) as Data };
  }

  /** A sign-in call of the identity client. */
  const identity = (method: string, body: unknown) =>
    post(`/identitytoolkit.googleapis.com/v1/accounts:${method}?key=${project}`, body);

  let people = 0;
  /** Somebody with a profile, and with the given roles at the establishments. */
  async function person(estabelecimentos: Data = {}, administradorGeral = false) {
    // The counter makes each number unique: the first person's ends in 1001, the next in 1002.
    const uid = await server.identity.accountByPhone(project, `+55519111${1000 + ++people}`);
    const id = `pessoa${people}`;
    await server.stores.get(project).documents.commit([
      { set: `/usuarios/${id}`, value: { id, nome: `Pessoa ${people}` } },
      { set: `/contas/${uid}`, value: { id: uid, usuario: id } },
      { set: `/permissoes/${id}`, value: { usuario: id, administradorGeral, estabelecimentos } },
    ]);
    // The custom token only serves to sign in; the ID token received for it is what post sends
    // along.
    const token = server.identity.customToken(project, uid);
    const { body } = await identity('signInWithCustomToken', { token });
    return { id, token: String(body['idToken']) };
  }

  return {
    url,
    project,
    auth,
    storage,
    dataFolder,
    post,
    // A getter, because restart puts another server in the variable and a plain property would
    // keep the closed one.
    get server() {
      return server;
    },
    get db() {
      return server.stores.get(project).documents;
    },
    identity,
    person,
    call: (funcao: string, params: Data = {}, token?: string | null) =>
      post(`/${project}/executarFuncao`, { data: { funcao, params } }, token),
    /** @param meanwhile what becomes of its files while it is down */
    async restart(meanwhile?: () => void) {
      // The server must be down before its files are touched, and they must be ready before it
      // reads them again.
      await server.close();
      meanwhile?.();
      server = await start(Number(port));
    },
    // The folder goes last, when the server that uses it is closed.
    async stop() {
      await deleteApp(app);
      await server.close();
      rmSync(dataFolder, { recursive: true, force: true });
    },
  };
}

export type TestServer = Awaited<ReturnType<typeof startTestServer>>;
