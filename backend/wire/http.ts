import type { IncomingMessage, ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { MESSAGE_DEPTH, MESSAGE_PARTS } from './limits';
import { longJson } from './long-json';

/** Answers one request; a thrown `HttpError` becomes the answer, anything else a 500. */
export type Handler = (req: IncomingMessage, res: ServerResponse, url: URL) => Promise<void> | void;

export class HttpError extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }
}

export class BodyTooLarge extends HttpError {
  constructor(limit: number) {
    super(413, `O conteúdo passa do limite de ${limit} bytes`);
  }
}

export async function readBody(req: IncomingMessage, limit = 10_000_000): Promise<string> {
  return (await readBytes(req, limit)).toString('utf8');
}

export async function readBytes(req: IncomingMessage, limit: number): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of req as AsyncIterable<Buffer>) {
    size += chunk.length;
    // What is over the limit is read to its end and dropped: a client still sending would not see the answer.
    if (size <= limit) chunks.push(chunk);
  }
  if (size > limit) throw new BodyTooLarge(limit);
  return Buffer.concat(chunks);
}

export async function readJson(
  req: IncomingMessage,
  limit = 1_000_000,
): Promise<Record<string, unknown>> {
  const text = await readBody(req, limit);
  try {
    const value = parseJson(text || '{}');
    if (value && typeof value === 'object' && !Array.isArray(value)) {
      return value as Record<string, unknown>;
    }
  } catch {
    // Falls through to the same answer as any other body that is no record.
  }
  throw new HttpError(400, 'O corpo da requisição não é um registro JSON válido');
}

/**
 * Refuses what is nested so deeply that code which walks through it would fail, and what has so many parts that reading it
 * would keep everybody waiting.
 */
export function parseJson(text: string): unknown {
  checkParts(text);
  return JSON.parse(text);
}

function checkParts(text: string): void {
  let depth = 0;
  let parts = 0;
  for (let i = 0; i < text.length; i++) {
    switch (text[i]) {
      case '"':
        i = endOfText(text, i);
        break;
      case '[':
      case '{':
        parts++;
        if (++depth > MESSAGE_DEPTH) throw new SyntaxError('Nested too deeply');
        break;
      case ']':
      case '}':
        depth--;
        break;
      case ',':
        parts++;
    }
    if (parts > MESSAGE_PARTS) throw new SyntaxError('Too many parts');
  }
}

/** Where the text that begins there ends; a quotation mark behind an odd number of backslashes belongs to it. */
function endOfText(json: string, start: number): number {
  for (let end = json.indexOf('"', start + 1); end > 0; end = json.indexOf('"', end + 1)) {
    let before = end - 1;
    while (json[before] === '\\') before--;
    if ((end - before) % 2) return end;
  }
  return json.length;
}

export function sendJson(res: ServerResponse, status: number, value: unknown): void {
  const text = JSON.stringify(value);
  res.writeHead(status, {
    'Content-Type': 'application/json; charset=utf-8',
    'Content-Length': Buffer.byteLength(text),
    'Cache-Control': 'no-store',
  });
  res.end(text);
}

/** The same for answers of many megabytes: others get theirs in between. */
export async function sendLongJson(res: ServerResponse, value: unknown): Promise<void> {
  const { pieces, bytes } = await longJson(value);
  res.writeHead(200, {
    'Content-Type': 'application/json; charset=utf-8',
    'Content-Length': bytes,
    'Cache-Control': 'no-store',
  });
  // Who has left meanwhile needs no answer.
  await pipeline(Readable.from(pieces), res).catch(() => undefined);
}

/** Where the request comes from. */
export const addressOf = (req: IncomingMessage): string => req.socket.remoteAddress ?? '';

/** The token of an `Authorization` header, whatever its scheme. */
export function bearer(req: IncomingMessage): string | null {
  return /^(?:Bearer|Firebase) (\S+)$/i.exec(req.headers.authorization ?? '')?.[1] ?? null;
}

/** The app may run at another address than the back end (live reload, test pages, a phone). */
export function allowOrigin(req: IncomingMessage, res: ServerResponse): void {
  const { origin } = req.headers;
  if (!origin) return;
  res.setHeader('Access-Control-Allow-Origin', origin);
  res.setHeader('Access-Control-Allow-Credentials', 'true');
  res.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, PATCH, DELETE');
  res.setHeader(
    'Access-Control-Allow-Headers',
    req.headers['access-control-request-headers'] ?? 'Authorization, Content-Type',
  );
  res.setHeader('Access-Control-Max-Age', '3600');
  res.setHeader(
    'Access-Control-Expose-Headers',
    'X-HTTP-Session-Id, X-Goog-Upload-URL, X-Goog-Upload-Status, X-Goog-Upload-Size-Received',
  );
  res.setHeader('Vary', 'Origin');
}
