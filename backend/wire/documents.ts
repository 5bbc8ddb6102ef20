/*
 * Answers the HTTP requests of the document database's client. Requests to the stream addresses go
 * to Channels, which calls back for a ListenStream or WriteStream; a POST to a call address goes
 * through answerCall. Both ways find the store by the project in the address and use a Guard that
 * is given the caller's token. Errors thrown while a request is handled meet in one catch, which
 * gives the known kinds the form the client understands.
 */
import type { Access } from '../types';
import { aggregate } from '../documents/query';
import type { Store } from '../documents/store';
import { DocumentsError, invalid } from '../documents/value';
import { Guard, type SessionOf, errorBody } from './documents-guard';
import {
  type Json,
  encodeDocument,
  list,
  parseAggregation,
  parseName,
  parseQuery,
  record,
} from './documents-protocol';
import { ListenStream, WriteStream } from './documents-streams';
import { type Handler, HttpError, bearer, readJson, sendJson } from './http';
import { CALL_LENGTH, DOCUMENTS } from './limits';
import { Channels } from './webchannel';

export interface DocumentsWireOptions {
  stores: { get(projectId: string): Store };
  access: Access;
  /** Who holds the token; null for nobody, and 'expired' makes the client fetch a new one. */
  session: SessionOf;
}

/** What belongs here: the streams, and the calls that the client makes outside them. */
export const DOCUMENTS_PATHS = /^\/(google\.firestore\.v1\.Firestore|v1\/projects)\//;
const STREAM = /^\/google\.firestore\.v1\.Firestore\/(Listen|Write)\/channel$/;
/**
 * For /v1/projects/teste/databases/(default)/documents/a/b:runQuery the groups are teste,
 * (default), /a/b and runQuery. The last colon divides path and method, and a call on the root has
 * no third group.
 */
const CALL = /^\/v1\/projects\/([^/]+)\/databases\/([^/]+)\/documents(\/.*)?:(\w+)$/;
/** As in the service. */
const MOST_SUMS = 5;

/** Serves the document database's client. */
export function createDocumentsWire({ stores, access, session }: DocumentsWireOptions): Handler {
  const channels = new Channels(({ stream, query, token }, channel) => {
    const [, projectId] = /^projects\/([^/]+)\//.exec(query.get('database') ?? '') ?? [];
    const store = stores.get(projectId ?? '');
    const guard = new Guard(store, access, session, token);
    return new (stream === 'Listen' ? ListenStream : WriteStream)(store, guard, channel);
  });

  return async (request, answer, url) => {
    try {
      // The await keeps a failed stream request inside this try, so it is answered below like a
      // failed call.
      if (STREAM.test(url.pathname)) return await channels.handle(request, answer, url);
      const call = CALL.exec(url.pathname);
      if (!call || request.method !== 'POST') throw new HttpError(404, 'Unknown call');
      const [, project, , parent = '', method] = call;
      const store = stores.get(decode(project));
      const guard = new Guard(store, access, session, bearer(request));
      const body = await readJson(request, CALL_LENGTH);
      guard.checkSession();
      sendJson(answer, 200, await answerCall(method, store, guard, decode(parent), body));
    } catch (error) {
      if (error instanceof DocumentsError) {
        const body = errorBody(error, 'http');
        sendJson(answer, body.error.code, body);
      } else if (error instanceof HttpError) {
        // Without this name the client takes it for a passing fault and tries again.
        const [code, status] = [error.status, 'INVALID_ARGUMENT'];
        sendJson(answer, code, { error: { code, status, message: error.message } });
      } else throw error;
    }
  };
}

/**
 * decodeURIComponent throws its own error on a broken escape such as %E0%A4%A; turned into a
 * DocumentsError, it is answered as a bad request and not passed on as a fault.
 */
function decode(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    throw invalid('The address is malformed');
  }
}

/** One-off reads and writes; the client uses them for transactions and for counting. */
async function answerCall(
  method: string,
  store: Store,
  guard: Guard,
  parent: string,
  body: Json,
): Promise<unknown> {
  const { root } = store;
  if (method === 'commit') {
    const { saved, answer } = guard.commit(body['writes']);
    // The answer exists before the write is saved, but the client must not hear of success until
    // then.
    await saved;
    return answer;
  }
  // Nothing is awaited from here until the result is built, so the results of one call show one
  // state of the store and carry the same time.
  const readTime = store.time;
  let result: unknown;
  if (method === 'batchGet') {
    const documents = list(body['documents'], 'documents', DOCUMENTS);
    result = [...new Set(documents)].map((name) => {
      // The check comes before the lookup, so a refused name fails the whole call without telling
      // whether the document exists.
      const path = parseName(name, root);
      guard.checkRead(path);
      const doc = store.get(path);
      return doc ? { found: encodeDocument(doc, root), readTime } : { missing: name, readTime };
    });
  } else if (method === 'runQuery') {
    const query = parseQuery(root + parent, body['structuredQuery'], root);
    guard.checkQuery(query);
    const documents = store
      .find(query)
      .map((doc) => ({ document: encodeDocument(doc, root), readTime }));
    result = documents.length ? documents : [{ readTime }];
  } else if (method === 'runAggregationQuery') {
    const { structuredQuery, aggregations } = record(
      body['structuredAggregationQuery'],
      'structuredAggregationQuery',
    );
    const query = parseQuery(root + parent, structuredQuery, root);
    guard.checkQuery(query);
    const wanted = list(aggregations, 'aggregations', MOST_SUMS);
    const docs = store.find(query);
    const values = wanted.map(parseAggregation).map((one) => [one.alias, aggregate(docs, one)]);
    result = [{ result: { aggregateFields: Object.fromEntries(values) }, readTime }];
  } else throw new DocumentsError('UNIMPLEMENTED', `Unknown method ${method}`);
  // The finished result waits here, and if this fails the client gets an error instead.
  await store.readable();
  return result;
}
