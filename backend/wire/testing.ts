import type { Data, Documents, Write } from '../types';
import { readBody, sendJson, type Handler } from './http';
import type { Identity } from './identity';

/**
 * What a test needs beside the app, past all rights: `POST /testing/{project}` with
 * - `documents`: a document by path, null to delete it; texts like "2026-01-31T12:00:00.000Z" become dates;
 * - `read`: paths; answers `{read: [...]}` with the documents, null for a missing one, and a list for a collection;
 * - `phone`: makes the identity of that number and answers `{uid, customToken}`.
 */
export function createTesting(options: {
  documents: (project: string) => Documents;
  identity: Identity;
}): Handler {
  const { documents, identity } = options;
  return async (req, res, url) => {
    const project = url.pathname.split('/')[2];
    const {
      documents: given,
      phone,
      read,
    } = revive(JSON.parse(await readBody(req, 50_000_000))) as {
      documents?: Record<string, Data | null>;
      phone?: string;
      read?: string[];
    };
    const writes = Object.entries(given ?? {}).map(([path, value]): Write =>
      value ? { set: path, value } : { delete: path },
    );
    if (writes.length) await documents(project).commit(writes);
    if (read) {
      const db = documents(project);
      const stored = (path: string) => (isCollection(path) ? db.list(path) : db.get(path));
      return sendJson(res, 200, { read: read.map(stored) });
    }
    if (!phone) return sendJson(res, 200, {});
    const uid = await identity.accountByPhone(project, phone);
    sendJson(res, 200, { uid, customToken: identity.customToken(project, uid) });
  };
}

const isCollection = (path: string): boolean => path.split('/').length % 2 === 0;

function revive(value: unknown): unknown {
  if (typeof value === 'string') {
    return /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/.test(value) ? new Date(value) : value;
  }
  if (Array.isArray(value)) return value.map(revive);
  if (value === null || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, revive(inner)]));
}
