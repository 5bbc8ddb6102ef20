/*
 * Serves the files of one folder to GET and HEAD, and the index page where a browser asks for a
 * path that is no file. Files are read from disk at each request; the tag is made from what was
 * read, after a tenant was written in. That tag decides whether a 304 is enough and is also the
 * key under which compressed bodies are shared between requests.
 */
import { createHash } from 'node:crypto';
import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { extname, join, normalize, sep } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { Documents } from '../types';
import { HttpError, type Handler } from './http';

/**
 * An extension that is not listed goes out as application/octet-stream, and with nosniff browsers
 * refuse to run that as a script: new kinds of files need an entry.
 */
const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.map': 'application/json',
  '.wasm': 'application/wasm',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
};
/**
 * Pictures, fonts and sound are left out because their formats are compressed already.
 */
const COMPRESSED = /^(text\/|application\/(json|manifest|wasm)|image\/svg)/;
/** The build puts a hash of the content into these names; a word of eight letters is none. */
const HASHED = /-(?![a-z]{8}\.)[\w-]{8}\.(js|css)$/;

/** Where the page keeps room for the establishment it belongs to. */
const PLACE = '<!-- estabelecimento -->';

const brotli = promisify(brotliCompress);
const zip = promisify(gzip);

/** The built app. Routes of the app answer with its page, for a tenant's host with the tenant written into it. */
export function createWebApp(options: { folder: string; documents: Documents }): Handler {
  const { folder, documents } = options;
  /** Compressed contents by encoding and tag. */
  const compressed = new Map<string, Promise<Buffer>>();

  async function read(pathname: string): Promise<{ path: string; content: Buffer } | null> {
    const path = normalize(join(folder, pathname));
    // The separator matters: a neighbour such as app-old also begins with app. The folder has to
    // be given in normalized form without a separator at its end, or nothing fits.
    if (!path.startsWith(folder + sep)) return null;
    const found = await stat(path).catch(() => null);
    return found?.isFile() ? { path, content: await readFile(path) } : null;
  }

  function compress(encoding: string, tag: string, content: Buffer): Promise<Buffer> {
    // The tag stands for the content, so a changed file gets a new key and each tenant's page its
    // own.
    const key = `${encoding} ${tag}`;
    const known = compressed.get(key);
    if (known) return known;
    // Of former builds nothing is kept for ever.
    if (compressed.size > 1000) compressed.clear();
    const made =
      encoding === 'br'
        ? brotli(content, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } })
        : zip(content);
    // The promise is kept, not its result: requests that come during the compression wait for the
    // same one.
    compressed.set(key, made);
    return made;
  }

  async function page(req: IncomingMessage) {
    const index = await read('/index.html');
    if (!index) throw new HttpError(404, 'The app is not built yet: run "npm start".');
    // Navalha.localhost:4200 gives navalha; plain localhost, or a name with a further point in it,
    // gives none and gets the page as built.
    const name = /^([\w-]+)\.localhost(:\d+)?$/i.exec(req.headers.host ?? '')?.[1].toLowerCase();
    const [tenant] = name
      ? documents.list<{ id: string }>('/estabelecimentos', ['admin.nome', '==', name])
      : [];
    if (!tenant) return index;
    const id = JSON.stringify(tenant.id).replaceAll('<', '\\u003c');
    const script = `<script>window.ESTABELECIMENTO=${id}</script>`;
    // A function, because in a replacement text signs like $& in the id would be expanded.
    const content = index.content.toString('utf8').replace(PLACE, () => script);
    return { path: index.path, content: Buffer.from(content) };
  }

  return async (req, res, url) => {
    if (req.method !== 'GET' && req.method !== 'HEAD') throw new HttpError(404, 'Unknown address');
    let pathname: string;
    try {
      // Decoded once and before the folder check, so that %2e%2e is judged as the two dots it
      // means.
      pathname = decodeURIComponent(url.pathname);
    } catch {
      throw new HttpError(400, 'Malformed address');
    }
    if (pathname.includes('\0')) throw new HttpError(400, 'Malformed address');
    // Asked for by its name, the index page must also go through page(), or a tenant would be
    // missing from it.
    const isPage = pathname === '/' || pathname === '/index.html';
    const file = isPage ? null : await read(pathname);
    // A browser asks for a page with this header; a missing script or picture stays missing.
    if (!isPage && !file && !req.headers.accept?.includes('text/html')) {
      throw new HttpError(404, 'Unknown address');
    }
    const { path, content } = file ?? (await page(req));
    const type = TYPES[extname(path)] ?? 'application/octet-stream';
    // Hashed before compression: brotli and gzip answers share the tag, and Vary keeps them apart
    // in caches.
    const tag = createHash('sha1').update(content).digest('base64url');
    res.setHeader('ETag', `"${tag}"`);
    res.setHeader('Vary', 'Accept-Encoding');
    res.setHeader('X-Content-Type-Options', 'nosniff');
    // A year for names that change with their content. With no-cache a browser may keep the rest
    // but asks each time, mostly to get a 304.
    res.setHeader(
      'Cache-Control',
      file && HASHED.test(path) ? 'public, max-age=31536000, immutable' : 'no-cache',
    );
    if (req.headers['if-none-match'] === `"${tag}"`) return void res.writeHead(304).end();

    const accepted = String(req.headers['accept-encoding'] ?? '');
    const encoding =
      COMPRESSED.test(type) && /\b(br|gzip)\b/.exec(accepted) && content.length > 1000;
    // For "gzip, br" this gives br; without either, or up to 1000 bytes, the content goes out as
    // it is.
    const chosen = encoding ? (/\bbr\b/.test(accepted) ? 'br' : 'gzip') : null;
    const body = chosen ? await compress(chosen, tag, content) : content;
    if (chosen) res.setHeader('Content-Encoding', chosen);
    // The length is that of the body as sent, in bytes; HEAD gets the same headers without the
    // body.
    res.writeHead(200, { 'Content-Type': type, 'Content-Length': body.length });
    res.end(req.method === 'HEAD' ? undefined : body);
  };
}
