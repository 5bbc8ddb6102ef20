/*
 * Splits the body of a small upload at its boundary, as views into the same buffer, and answers
 * 400 unless exactly two parts come out.
 */
import { HttpError, parseJson } from './http';

/** The two parts of a small upload: a JSON record and the content. */
export function parseMultipart(header: string, body: Buffer) {
  const boundary = /boundary="?([^";]+)/.exec(header)?.[1];
  const parts: { head: string; content: Buffer }[] = [];
  if (boundary) {
    const mark = Buffer.from(`--${boundary}`);
    let start = body.indexOf(mark);
    for (let end; start >= 0; start = end) {
      end = body.indexOf(`\r\n--${boundary}`, start + mark.length);
      const content = body.indexOf('\r\n\r\n', start);
      // The closing mark has no other mark after it, so the loop ends there; a part without an
      // empty line after its head ends it too.
      if (end < 0 || content < 0 || content > end) break;
      const head = body.subarray(start, content).toString('latin1');
      parts.push({ head, content: body.subarray(content + 4, end) });
      // Skips the line break, so that the next round starts on the mark itself: it closes one part
      // and opens the next.
      end += 2;
    }
  }
  if (parts.length !== 2) throw new HttpError(400, 'O envio não tem as duas partes esperadas');
  try {
    return {
      metadata: (parseJson(parts[0].content.toString('utf8')) ?? {}) as Record<string, unknown>,
      type: /^content-type: *(.+)$/im.exec(parts[1].head)?.[1].trim(),
      content: parts[1].content,
    };
  } catch {
    throw new HttpError(400, 'A descrição do arquivo não é JSON válido');
  }
}
