/*
 * Builds the back end and serves it on one port. The stores are opened first, then come identity
 * and the handlers that need both; the demo and a first pass of the clock follow, and only then
 * does the server listen. A request goes to the first handler whose pattern fits its path, and
 * what that throws becomes a JSON error. Closing goes the other way: timer, connections, then
 * stores.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { access, isPublicFile, maySend } from './access';
import { makeDemo } from './demo/demo';
import { openStores } from './documents/stores';
import { keepLastAccess } from './domain/registration';
import { functions } from './domain/functions';
import { followClock } from './domain/passing-time';
import { routes } from './domain/routes';
import { triggers } from './domain/triggers';
import { createDocumentsWire, DOCUMENTS_PATHS } from './wire/documents';
import { createFiles, type Files } from './wire/files';
import { createFunctions } from './wire/functions';
import { allowOrigin, HttpError, sendJson, type Handler } from './wire/http';
import { createIdentity, type Identity } from './wire/identity';
import { createRest } from './wire/rest';
import { createSms } from './wire/sms-code';
import { createTesting } from './wire/testing';
import { createWebApp } from './wire/web-app';

/** The project of the demo and of calls that name none. */
export const DEFAULT_PROJECT = 'tarvo-local';

export interface Settings {
  /** 0 takes any free port. */
  port: number;
  /**
   * Also given to the demo as its address, and shown in the server's url unless it stands for all
   * interfaces.
   */
  host: string;
  dataFolder: string;
  smsCode: string;
  /** The built app. */
  appFolder: string;
  log: (line: string) => void;
  /** Fills an empty data folder with demo establishments. */
  demo?: boolean;
  /** One more project beside the app's. */
  project?: string;
  /** Lets tests put documents and people into projects of their own, past the access rules. */
  testing?: boolean;
}

/**
 * The parts are the very ones the handlers work with, so whoever holds them sees the same
 * documents as the requests do.
 */
export interface Server {
  url: string;
  identity: Identity;
  files: Files;
  stores: Awaited<ReturnType<typeof openStores>>;
  close(): Promise<void>;
}

export async function startServer(settings: Settings): Promise<Server> {
  const { port, host, dataFolder, smsCode, appFolder, log } = settings;
  // With testing on, any project name is accepted; otherwise just the default one and the one from
  // the settings.
  const isOurs = (project: string) =>
    settings.testing || project === DEFAULT_PROJECT || project === settings.project;
  const stores = await openStores(join(dataFolder, 'documents'), triggers, isOurs);
  const documents = (project: string) => stores.get(project).documents;
  const sms = createSms(smsCode, log);
  const identity = createIdentity({ documents, isProject: stores.has, sms, seen: keepLastAccess });
  const { session } = identity;
  const common = { documents, identity, defaultProject: DEFAULT_PROJECT };

  const documentsWire = createDocumentsWire({
    stores,
    access,
    // A token counts only for the project it was issued in. One that is unknown or belongs to
    // another project gives "expired", while a call without a token gives null, so the two can be
    // told apart.
    session(project, token) {
      const holder = session(token);
      if (holder?.project === project) return holder;
      return token ? 'expired' : null;
    },
  });
  const files = await createFiles({
    folder: join(dataFolder, 'files'),
    session,
    isPublic: isPublicFile,
    // Without a session nothing may be stored. With one, the rule is asked against the documents
    // of the holder's own project.
    mayStore(token, name) {
      const holder = session(token);
      return holder !== null && maySend(name, holder, documents(holder.project));
    },
  });
  const gateway = createFunctions({ ...common, isProject: stores.has, functions, sms });
  const rest = createRest({ ...common, files, routes });
  const webApp = createWebApp({ folder: appFolder, documents: documents(DEFAULT_PROJECT) });

  // Done before the server listens, so the first request already finds the demo.
  if (settings.demo) {
    const project = DEFAULT_PROJECT;
    const { documents: db, damaged } = stores.get(project);
    await makeDemo({ project, db, identity, sms, address: host, files }, damaged);
  }
  const everyMinute = followClock(documents(DEFAULT_PROJECT));
  // Runs once now rather than a minute after the start. A failure is logged and doesn't keep the
  // server from starting.
  await everyMinute().catch(console.error);

  // The order matters, as the first match wins: the public address of an establishment also fits
  // the pattern of the REST API and must stand before it. The last pattern fits every path, so a
  // handler is always found.
  const handlers: [path: RegExp, handler: Handler][] = [
    [DOCUMENTS_PATHS, documentsWire],
    [/^\/(identitytoolkit|securetoken)\.googleapis\.com\//, identity.handle],
    [/^\/v0\/b\//, files.handle],
    [/^\/([\w-]+\/){0,2}executarFuncao$/, gateway],
    ...(settings.testing ? [[/^\/testing\//, createTesting(common)] as [RegExp, Handler]] : []),
    [/^(\/api)?\/lojas\/[^/]+$/, openEstablishment],
    [/^\/api\//, rest],
    [/^/, webApp],
  ];

  async function answer(req: IncomingMessage, res: ServerResponse): Promise<void> {
    // Comes before anything is sent, as headers cannot be added afterwards; refusals and errors
    // pass through here too.
    allowOrigin(req, res);
    if (req.method === 'OPTIONS') {
      res.writeHead(204).end();
      return;
    }
    let name = 'Request';
    try {
      const url = readUrl(req);
      const [path, handler] = handlers.find(([pattern]) => pattern.test(url.pathname))!;
      // Not the address itself: it may hold a token.
      name = `${req.method} ${path.source}`;
      await handler(req, res, url);
    } catch (error) {
      const known = error instanceof HttpError;
      // A client that went away in the middle is no fault.
      if (!known && !req.destroyed) console.error(`${name} failed:`, error);
      // The status is already on its way and cannot become an error. Cutting the connection keeps
      // the client from taking half an answer for a whole one.
      if (res.headersSent) return void res.destroy();
      // Only the message of an HttpError reaches the client; anything else is logged above and
      // answered in general terms.
      const [status, message] = known ? [error.status, error.message] : [500, 'Internal error'];
      sendJson(res, status, { error: { code: status, message } });
    }
  }

  const server = createServer((req, res) => void answer(req, res));
  // Listening clients hold their requests open; an upload over a slow line takes its time.
  server.requestTimeout = 0;
  server.keepAliveTimeout = 30_000;
  try {
    // A port that is taken is reported by an event and not by an exception, so it is turned into a
    // rejection here.
    await new Promise<void>((done, failed) => {
      server.once('error', failed).listen(port, host, done);
    });
  } catch (error) {
    // The stores are open by now and would stay so, since the caller gets no server to close.
    await stores.close();
    throw error;
  }
  const minutes = setInterval(() => void everyMinute().catch(console.error), 60_000);
  // With port 0 the real one is known only after listening.
  const { port: actualPort } = server.address() as AddressInfo;
  const shownHost = ['0.0.0.0', '::'].includes(host) ? '127.0.0.1' : host;

  return {
    url: `http://${shownHost.includes(':') ? `[${shownHost}]` : shownHost}:${actualPort}`,
    identity,
    files,
    stores,
    async close() {
      // The timer goes first, so that no new pass starts on closing stores. close alone would wait
      // for the requests that listening clients hold open, so their connections are ended; the
      // stores close once no connection is left.
      clearInterval(minutes);
      const closed = new Promise((done) => server.close(done));
      server.closeAllConnections();
      await closed;
      await stores.close();
    },
  };
}

/** An establishment's public address leads into the app. */
const openEstablishment: Handler = (_, res, url) => {
  // Takes the last part of the path: /api/lojas/navalha leads to /navalha.
  const [name] = url.pathname.split('/').slice(-1);
  res.writeHead(302, { Location: `/${name}` }).end();
};

/**
 * Host and path come from the client and may not form a valid address; that is answered with 400
 * instead of 500.
 */
function readUrl(req: IncomingMessage): URL {
  try {
    return new URL(`http://${req.headers.host ?? 'localhost'}${req.url}`);
  } catch {
    throw new HttpError(400, 'Malformed address');
  }
}
