import { ErroNegocio } from '../domain/call';
import type { Data, Documents, Session } from '../types';
import type { Files } from './files';
import { HttpError, readJson, sendJson, sendLongJson, type Handler } from './http';
import type { Identity } from './identity';

/** What an answer is made of: the path's named segments, the POST's body, the caller. */
export interface RestCall {
  path: Record<string, string>;
  body: Data;
  db: Documents;
  /** Never null on a route that asks for a token. */
  session: Session;
  files: Pick<Files, 'embed'>;
}

export interface Route {
  method: 'GET' | 'POST';
  /**
   * Below the API's address; `:name` takes one segment. The caller is known by the identity token in
   * `:token`, else in the body's `token`.
   */
  path: string;
  /** Answers callers who are not signed in. */
  open?: boolean;
  answer(call: RestCall): unknown;
}

/** An answer that is no plain JSON: a picture, or a file to be kept under its name. */
export class Content {
  constructor(
    readonly type: string,
    readonly text: string,
    readonly fileName?: string,
  ) {}
}

export function createRest(options: {
  routes: Route[];
  documents: (project: string) => Documents;
  identity: Identity;
  files: Files;
  defaultProject: string;
}): Handler {
  const { documents, identity, files, defaultProject } = options;
  const routes = options.routes.map((route) => ({ ...route, segments: route.path.split('/') }));

  function find(method: string | undefined, pathname: string) {
    const given = pathname.replace(/^\/api/, '').split('/');
    for (const route of routes) {
      if (route.method !== method || route.segments.length !== given.length) continue;
      const path: Record<string, string> = {};
      const fits = route.segments.every((segment, i) => {
        if (!segment.startsWith(':')) return segment === given[i];
        path[segment.slice(1)] = decodeSegment(given[i]);
        return given[i] !== '';
      });
      if (fits) return { route, path };
    }
    throw new HttpError(404, 'Endereço desconhecido');
  }

  return async (req, res, url) => {
    // The path may hold an identity token: only the route's pattern is ever printed.
    let name = '';
    try {
      const { route, path } = find(req.method, url.pathname);
      name = `${route.method} ${route.path}`;
      const body = route.method === 'POST' ? await readJson(req) : {};
      const session = identity.session(path['token'] ?? (body['token'] as string) ?? null);
      if (!session && !route.open) throw new HttpError(401, 'Seu acesso expirou, entre novamente!');
      const db = documents(session?.project ?? defaultProject);
      const answer = await route.answer({ path, body, db, session: session as Session, files });
      if (answer instanceof Content) {
        // Nothing in it may run as a page of this address.
        const headers = {
          'Content-Type': answer.type,
          'Content-Security-Policy': "script-src 'none'",
          // Across origins a browser ignores the name that the link gives.
          ...(answer.fileName && {
            'Content-Disposition': `attachment; filename="${answer.fileName}"`,
          }),
        };
        res.writeHead(200, headers).end(answer.text);
      } else await sendLongJson(res, answer ?? null);
    } catch (error) {
      if (error instanceof HttpError) sendJson(res, error.status, { error: error.message });
      else if (error instanceof ErroNegocio) sendJson(res, 400, { error: error.message });
      else {
        console.error(`${name} failed:`, error);
        sendJson(res, 500, { error: 'Não foi possível concluir a operação, tente novamente!' });
      }
    }
  };
}

/** Segments become parts of documents' paths: none may hold several. */
function decodeSegment(text: string): string {
  try {
    const decoded = decodeURIComponent(text);
    if (!decoded.includes('/')) return decoded;
  } catch {
    // Answered as any other malformed address.
  }
  throw new HttpError(400, 'O endereço está malformado');
}
