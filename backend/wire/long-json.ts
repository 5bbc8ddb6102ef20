import { Pace } from '../domain/pace';

/** In letters: large enough for few pieces, small enough to be made between two other answers. */
const PIECE = 2 ** 16;

/**
 * A list of a long answer that becomes text item by item, so that the items need no memory until the last one is there.
 * Text and not bytes: of these a few answers make the server look through its whole memory.
 */
export class WrittenList {
  private readonly written: string[] = [];
  private text = '[';

  add(item: object): void {
    if (this.text !== '[') this.text += ',';
    this.text += JSON.stringify(item);
    if (this.text.length < PIECE) return;
    this.written.push(this.text);
    this.text = '';
  }

  *pieces(): Generator<string> {
    yield* this.written;
    yield `${this.text}]`;
  }
}

export async function longJson(value: unknown): Promise<{ pieces: string[]; bytes: number }> {
  const pieces: string[] = [];
  let bytes = 0;
  await new Pace().each(jsonPieces(value), (piece) => {
    pieces.push(piece);
    bytes += Buffer.byteLength(piece);
  });
  return { pieces, bytes };
}

/** Cut where the answer is a list, or a record of lists. */
function* jsonPieces(value: unknown, top = true): Generator<string> {
  if (value instanceof WrittenList) {
    yield* value.pieces();
  } else if (Array.isArray(value) && value.length) {
    const step = Math.ceil(value.length / 1000);
    for (let i = 0; i < value.length; i += step) {
      yield (i ? ',' : '[') + JSON.stringify(value.slice(i, i + step)).slice(1, -1);
    }
    yield ']';
  } else if (top && value?.constructor === Object) {
    let before = '{';
    for (const [name, inner] of Object.entries(value)) {
      if (inner === undefined) continue;
      yield `${before}${JSON.stringify(name)}:`;
      yield* jsonPieces(inner, false);
      before = ',';
    }
    yield before === '{' ? '{}' : '}';
  } else yield JSON.stringify(value) ?? 'null';
}
