import { createHash, randomBytes, randomUUID } from 'node:crypto';
import { createReadStream, existsSync } from 'node:fs';
import { mkdir, open, readdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import type { Session } from '../types';
import { Arrivals } from './arrivals';
import { bearer, HttpError, readBytes, readJson, sendJson, type Handler } from './http';
import { FILE_LENGTH, SMALL_FILE_LENGTH } from './limits';
import { parseMultipart } from './multipart';

/**
 * File storage as the storage client of the app expects it. A file lies on disk under the hash of its
 * bucket and name, its record beside it: so a name from outside never becomes a path.
 */

/** Shown in the browser; anything else (HTML, SVG...) would run scripts at the app's own address. */
const SHOWN =
  /^(image\/(png|jpe?g|gif|webp|avif|bmp|heic)|application\/pdf|(audio|video)\/[\w.+-]+|text\/plain)$/;

const PATH = /^\/v0\/b\/([\w.-]+)\/o(?:\/(.+))?$/;

interface FileRecord {
  bucket: string;
  name: string;
  contentType: string;
  size: number;
  /** Whoever has it may read the file, for as long as the file exists. */
  token: string;
  /** Who sent the file and alone may replace or delete it. */
  owner: string;
  time: string;
  customMetadata?: Record<string, string>;
}

/** A transfer that has begun; what arrived lies in the file of the same name. */
type Transfer = Pick<FileRecord, 'bucket' | 'name' | 'contentType' | 'owner' | 'customMetadata'> & {
  finished?: FileRecord;
};

export interface Files {
  handle: Handler;
  /** Stores a file of the back end's own and gives its address, which holds whatever port is used. */
  put(bucket: string, name: string, contentType: string, content: string): Promise<string>;
  /** A stored picture by its address, as a `data:` address for what may load nothing else. */
  embed(address: string): Promise<string | null>;
}

export async function createFiles(options: {
  folder: string;
  session: (token: string | null) => Session | null;
  /** Who may store a new file under a name; a stored one is changed by its owner alone. */
  mayStore: (token: string | null, name: string) => boolean;
  /** Other files are not kept by the browser, where the next person at a shared device would find them. */
  isPublic: (name: string) => boolean;
}): Promise<Files> {
  const { folder, session, mayStore, isPublic } = options;
  const transfers = join(folder, 'transfers');
  await mkdir(transfers, { recursive: true });
  await removeOld(transfers);
  const arrivals = new Arrivals();

  const pathOf = (bucket: string, name: string) =>
    join(folder, createHash('sha256').update(`${bucket}\n${name}`).digest('hex'));
  const find = (bucket: string, name: string) =>
    readRecord<FileRecord>(`${pathOf(bucket, name)}.json`);

  async function mayWrite(req: IncomingMessage, bucket: string, name: string): Promise<string> {
    const uid = session(bearer(req))?.uid;
    if (!uid) throw new HttpError(401, 'É preciso estar autenticado');
    const stored = await find(bucket, name);
    if (stored ? stored.owner !== uid : !mayStore(bearer(req), name)) {
      throw new HttpError(403, 'O arquivo é de outra pessoa');
    }
    return uid;
  }

  /** All others need the file's address, which stands in the records that they may read. */
  const isOwner = (req: IncomingMessage, { owner }: FileRecord) =>
    owner !== '' && session(bearer(req))?.uid === owner;

  /** Puts a complete file in its place: first the content, then the record that makes it visible. */
  async function store(content: string, transfer: Transfer): Promise<FileRecord> {
    const record: FileRecord = {
      ...transfer,
      size: (await stat(content)).size,
      token: randomUUID(),
      time: new Date().toISOString(),
    };
    const path = pathOf(transfer.bucket, transfer.name);
    await rename(content, path);
    await writeRecord(`${path}.json`, record);
    return record;
  }

  async function uploadSmall(req: IncomingMessage, res: ServerResponse, bucket: string, url: URL) {
    const body = await readBytes(req, SMALL_FILE_LENGTH);
    const { metadata, type, content } = parseMultipart(req.headers['content-type'] ?? '', body);
    const transfer = await describe(req, bucket, url, metadata, type);
    const path = join(transfers, newId());
    await writeFile(path, content, { flush: true });
    sendJson(res, 200, metadataOf(await store(path, transfer)));
  }

  async function describe(
    req: IncomingMessage,
    bucket: string,
    url: URL,
    metadata: Record<string, unknown>,
    type?: string,
  ): Promise<Transfer> {
    const name = url.searchParams.get('name') || metadata['name'];
    if (typeof name !== 'string' || !name) throw new HttpError(400, 'Falta o nome do arquivo');
    return {
      bucket,
      name,
      contentType: String(metadata['contentType'] ?? type ?? 'application/octet-stream'),
      owner: await mayWrite(req, bucket, name),
      customMetadata: metadata['metadata'] as Record<string, string> | undefined,
    };
  }

  async function startTransfer(
    req: IncomingMessage,
    res: ServerResponse,
    bucket: string,
    url: URL,
  ) {
    const total = Number(req.headers['x-goog-upload-header-content-length'] ?? 0);
    if (total > FILE_LENGTH) throw new HttpError(413, 'O arquivo é grande demais');
    const type = req.headers['x-goog-upload-header-content-type'];
    const transfer = await describe(req, bucket, url, await readJson(req), type?.toString());
    const id = newId();
    await writeFile(join(transfers, id), '');
    await writeRecord(join(transfers, `${id}.json`), transfer);
    const address = new URL(url);
    address.searchParams.set('upload_id', id);
    res.setHeader('X-Goog-Upload-URL', address.href);
    res.setHeader('X-Goog-Upload-Status', 'active');
    sendJson(res, 200, {});
  }

  async function continueTransfer(req: IncomingMessage, res: ServerResponse, id: string) {
    const path = join(transfers, id);
    const transfer = /^[0-9a-f]{32}$/.test(id) ? await readRecord<Transfer>(`${path}.json`) : null;
    if (!transfer || !(transfer.finished || existsSync(path))) {
      throw new HttpError(404, 'Este envio não existe');
    }
    const commands = String(req.headers['x-goog-upload-command'] ?? '').split(/, */);

    // The client may ask again for an end whose answer got lost.
    if (!transfer.finished && commands.includes('upload')) {
      await append(req, path, Number(req.headers['x-goog-upload-offset'] ?? 0));
    }
    if (!transfer.finished && commands.includes('finalize')) {
      await mayWrite(req, transfer.bucket, transfer.name);
      transfer.finished = await store(path, transfer);
      await writeRecord(`${path}.json`, transfer);
    }
    const { finished } = transfer;
    const received = finished?.size ?? (await stat(path)).size;
    res.setHeader('X-Goog-Upload-Status', finished ? 'final' : 'active');
    res.setHeader('X-Goog-Upload-Size-Received', received);
    sendJson(res, 200, finished ? metadataOf(finished) : {});
  }

  async function download(
    req: IncomingMessage,
    res: ServerResponse,
    record: FileRecord,
    token: string | null,
  ) {
    if (token !== record.token && !isOwner(req, record)) {
      throw new HttpError(403, 'O endereço do arquivo não vale mais');
    }
    const stored = await open(pathOf(record.bucket, record.name)).catch(() => null);
    if (!stored) throw new HttpError(404, 'O arquivo não existe');
    const { size } = await stored.stat();
    const shown = SHOWN.test(record.contentType);
    const fileName = encodeURIComponent(record.name.split('/').pop() ?? '');
    res.writeHead(200, {
      'Content-Type': shown ? record.contentType : safeHeader(record.contentType),
      'Content-Length': size,
      'Content-Disposition': `${shown ? 'inline' : 'attachment'}; filename*=UTF-8''${fileName}`,
      'X-Content-Type-Options': 'nosniff',
      // A replaced file gets another token, and so another address.
      'Cache-Control':
        token && isPublic(record.name) ? 'public, max-age=31536000, immutable' : 'no-store',
    });
    if (req.method === 'HEAD') {
      await stored.close();
      res.end();
      return;
    }
    // Closes the file also for who has gone before the first byte.
    await pipeline(createReadStream('', { fd: stored }), res).catch(() => undefined);
  }

  async function put(bucket: string, name: string, contentType: string, content: string) {
    const path = join(transfers, newId());
    await writeFile(path, content, { flush: true });
    const { token } = await store(path, { bucket, name, contentType, owner: '' });
    return `/v0/b/${bucket}/o/${encodeURIComponent(name)}?alt=media&token=${token}`;
  }

  async function embed(address: string) {
    // Only the path counts: it may have been stored at another port.
    const here = 'http://localhost';
    if (!URL.canParse(address, here)) return null;
    const { pathname, searchParams } = new URL(address, here);
    const [, bucket, name] = PATH.exec(pathname) ?? [];
    const record = name ? await find(bucket, decode(name)) : null;
    if (!record?.contentType.startsWith('image/')) return null;
    if (record.token !== searchParams.get('token')) return null;
    const content = await readFile(pathOf(bucket, record.name), 'base64').catch(() => null);
    return content && `data:${safeHeader(record.contentType)};base64,${content}`;
  }

  const handle: Handler = async (req, res, url) => {
    const [, bucket, name] = PATH.exec(url.pathname) ?? [];
    if (!bucket) throw new HttpError(404, 'Endereço desconhecido');
    if (!name) {
      if (req.method !== 'POST') throw new HttpError(405, 'Aqui só se enviam arquivos');
      const id = url.searchParams.get('upload_id');
      if (id) return arrivals.next(id, req, () => continueTransfer(req, res, id));
      const resumable = req.headers['x-goog-upload-protocol'] === 'resumable';
      return (resumable ? startTransfer : uploadSmall)(req, res, bucket, url);
    }
    const record = await find(bucket, decode(name));
    if (!record) throw new HttpError(404, 'O arquivo não existe');
    if (req.method === 'DELETE') {
      await mayWrite(req, bucket, record.name);
      const path = pathOf(bucket, record.name);
      await rm(`${path}.json`);
      await rm(path, { force: true });
      return void res.writeHead(204).end();
    }
    if (req.method !== 'GET' && req.method !== 'HEAD')
      throw new HttpError(405, 'Método não aceito');
    const token = url.searchParams.get('token');
    if (url.searchParams.get('alt') === 'media') return download(req, res, record, token);
    if (!isOwner(req, record)) throw new HttpError(403, 'O arquivo é de outra pessoa');
    sendJson(res, 200, metadataOf(record));
  };

  return { handle, put, embed };
}

/** Transfers that nobody continued for a week. */
async function removeOld(folder: string): Promise<void> {
  for (const name of await readdir(folder)) {
    const { mtimeMs } = await stat(join(folder, name));
    if (mtimeMs < Date.now() - 7 * 24 * 3_600_000) await rm(join(folder, name), { force: true });
  }
}

/** Writes from the given place on; what a broken connection delivered stays and is counted. */
async function append(req: IncomingMessage, path: string, offset: number): Promise<void> {
  const file = await open(path, 'r+');
  try {
    if (!(offset >= 0 && offset <= (await file.stat()).size)) {
      throw new HttpError(400, 'O envio não continua onde parou');
    }
    await file.truncate(offset);
    let position = offset;
    for await (const chunk of req as AsyncIterable<Buffer>) {
      if (position + chunk.length > FILE_LENGTH)
        throw new HttpError(413, 'O arquivo é grande demais');
      // A nearly full disk takes a part of it.
      for (let done = 0; done < chunk.length;)
        done += (await file.write(chunk, done, chunk.length - done, position + done)).bytesWritten;
      position += chunk.length;
    }
    await file.sync();
  } finally {
    await file.close();
  }
}

function metadataOf({ bucket, name, contentType, size, token, time, customMetadata }: FileRecord) {
  return {
    bucket,
    name,
    contentType,
    size: String(size),
    downloadTokens: token,
    generation: String(Date.parse(time)),
    metageneration: '1',
    timeCreated: time,
    updated: time,
    metadata: customMetadata,
  };
}

async function readRecord<T>(path: string): Promise<T | null> {
  const text = await readFile(path, 'utf8').catch(() => null);
  try {
    return text === null ? null : (JSON.parse(text) as T);
  } catch {
    // As if it was not there: then it can be sent again.
    console.error(`${path} is damaged`);
    return null;
  }
}

/** In one step, so that no half-written record is ever read. */
async function writeRecord(path: string, value: unknown): Promise<void> {
  const draft = `${path}.${newId()}`;
  await writeFile(draft, JSON.stringify(value), { flush: true });
  await rename(draft, path);
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    throw new HttpError(400, 'O endereço está malformado');
  }
}

const newId = () => randomBytes(16).toString('hex');
const safeHeader = (type: string) =>
  /^[\w.+-]+\/[\w.+-]+$/.test(type) ? type : 'application/octet-stream';
