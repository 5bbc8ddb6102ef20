/*
 * Turns a POST into the call of one entry of `functions` and sends its result back as JSON. The
 * returned handler settles caller and project before it reads the body, then passes `params` and a
 * `call` record to `execute`, which finds the function and translates its failures into HTTP
 * errors. An `HttpError` from any of these steps becomes a JSON answer with `error.message`; other
 * errors go on to whoever called the handler.
 */
import { isInvalid } from '../documents/value';
import { ErroNegocio, type Call, type ServerFunction } from '../domain/call';
import type { Data, Documents, Sms } from '../types';
import { addressOf, bearer, HttpError, readJson, sendJson, type Handler } from './http';
import { FUNCTION_CALL_LENGTH } from './limits';
import type { Identity } from './identity';

/**
 * The gateway of the server functions: `POST .../executarFuncao`. The project stands in front of it
 * (`/{project}/executarFuncao`, `/{project}/{region}/executarFuncao`); without one it is the caller's own,
 * else the default one.
 */
export function createFunctions(options: {
  functions: Record<string, ServerFunction>;
  documents: (project: string) => Documents;
  isProject: (text: string) => boolean;
  identity: Identity;
  sms: Sms;
  defaultProject: string;
}): Handler {
  const { functions, documents, isProject, identity, sms, defaultProject } = options;

  async function execute(name: unknown, params: Data, call: Call): Promise<unknown> {
    // Own keys alone count, so an inherited name such as `toString` gets the 404 too.
    if (typeof name !== 'string' || !Object.hasOwn(functions, name)) {
      throw new HttpError(404, `A função "${String(name)}" não existe!`);
    }
    try {
      return await functions[name](params, call);
    } catch (error) {
      if (error instanceof ErroNegocio) throw new HttpError(400, error.message);
      if (isInvalid(error)) throw new HttpError(400, 'Os dados enviados não podem ser gravados!');
      // The cause goes to the log and the caller gets a general text, unlike the two cases above,
      // whose messages are meant for the user.
      console.error(`Function ${name} failed:`, error);
      throw new HttpError(500, 'Não foi possível concluir a operação, tente novamente!');
    }
  }

  return async (req, res, url) => {
    try {
      if (req.method !== 'POST') throw new HttpError(405, 'As funções são chamadas com POST!');
      const token = bearer(req);
      const session = identity.session(token);
      // A token that no longer holds is refused, not taken for an anonymous call. Without a token
      // the call goes on and the function sees `session` as null.
      if (token && !session) throw new HttpError(401, 'Seu acesso expirou, entre novamente!');
      // `/demo/region/executarFuncao` leaves `demo` and `region`, of which the first counts;
      // `/executarFuncao` leaves nothing, so `given` is undefined and the session's project comes
      // next.
      const given = url.pathname.split('/').slice(1, -1)[0];
      const project = given ?? session?.project ?? defaultProject;
      if (!isProject(project)) throw new HttpError(404, 'Este projeto não existe!');
      if (session && session.project !== project) {
        throw new HttpError(401, 'Seu acesso é de outro projeto!');
      }
      const data = ((await readJson(req, FUNCTION_CALL_LENGTH))['data'] ?? {}) as Data;
      const params = (data['params'] ?? {}) as Data;
      if (typeof data !== 'object' || typeof params !== 'object') {
        throw new HttpError(400, 'A chamada precisa de "data" com "funcao" e "params"!');
      }
      const db = documents(project);
      const call = { project, db, session, identity, sms, address: addressOf(req) };
      const result = await execute(data['funcao'], params, call);
      // JSON would drop an undefined `result`, so a function that returns nothing answers null.
      sendJson(res, 200, { result: result ?? null });
    } catch (error) {
      if (!(error instanceof HttpError)) throw error;
      sendJson(res, error.status, { error: { message: error.message } });
    }
  };
}
