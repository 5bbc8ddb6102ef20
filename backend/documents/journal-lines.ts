import { closeSync, openSync, readSync } from 'node:fs';
import { crc32 } from 'node:zlib';
import type { Doc } from './query';
import { type ShortFields, type ShortValues, shorten } from './short-values';

/** A commit's outcome: each changed document as it is now, or the path of one that is gone. */
export type Entry = Doc | string;

type ShortDoc = [path: string, fields: ShortFields, createTime: string, updateTime: string];
type ShortEntry = ShortDoc | [path: string];

const toShortEntry = (entry: Entry): ShortEntry =>
  typeof entry === 'string'
    ? [entry]
    : [entry.path, shorten(entry.fields), entry.createTime, entry.updateTime];

function fromShortEntry(entry: ShortEntry, values: ShortValues): Entry {
  if (entry.length === 1) return entry[0];
  const [path, fields, createTime, updateTime] = entry;
  return { path, fields: values.read(fields), createTime, updateTime };
}

/** So much is read or written at once: little enough that nobody notices the pause. */
const PIECE = 2 ** 18;

/** Checksum, blank, the entries as JSON. */
export function toLine(entries: Entry[]): string {
  const text = JSON.stringify(entries.map(toShortEntry));
  return `${crc32(text).toString(16).padStart(8, '0')} ${text}\n`;
}

/** Null for a line that is not as it was written. */
export function fromLine(line: Buffer, values: ShortValues): Entry[] | null {
  const text = line.subarray(9);
  if (line.length < 11 || crc32(text) !== parseInt(line.toString('latin1', 0, 8), 16)) return null;
  const entries: unknown = JSON.parse(text.toString());
  if (isOld(line)) return fromLine(Buffer.from(toLine(entries as Entry[]).trimEnd()), values);
  return (entries as ShortEntry[]).map((entry) => fromShortEntry(entry, values));
}

/** Whether it has the entries as they once were written: just as the memory has them. */
export const isOld = (line: Buffer): boolean => line[10] !== '['.charCodeAt(0);

/** One line a document, several lines a piece. */
export function* toPieces(docs: Iterable<Doc>): Generator<Buffer> {
  let lines: string[] = [];
  let length = 0;
  for (const doc of docs) {
    const line = toLine([doc]);
    lines.push(line);
    length += line.length;
    if (length < PIECE) continue;
    yield Buffer.from(lines.join(''));
    lines = [];
    length = 0;
  }
  yield Buffer.from(lines.join(''));
}

/** The file may be larger than the memory takes in one piece. `ended` is false for a last line without its end. */
export function* readLines(path: string): Generator<{ line: Buffer; ended: boolean }> {
  const file = openSync(path, 'r');
  try {
    let begun: Buffer[] = [];
    for (;;) {
      const buffer = Buffer.allocUnsafe(PIECE);
      const piece = buffer.subarray(0, readSync(file, buffer, 0, PIECE, null));
      if (!piece.length) break;
      let start = 0;
      for (let end; (end = piece.indexOf(10, start)) >= 0; start = end + 1) {
        const rest = piece.subarray(start, end);
        yield { line: begun.length ? Buffer.concat([...begun, rest]) : rest, ended: true };
        begun = [];
      }
      if (start < piece.length) begun.push(piece.subarray(start));
    }
    if (begun.length) yield { line: Buffer.concat(begun), ended: false };
  } finally {
    closeSync(file);
  }
}
