import { Pace } from '../domain/pace';

/** A list of a long answer that becomes text item by item, so that the items need no memory until the last one is there. */
export class WrittenList {
  readonly pieces: Buffer[] = [];

  add(item: object): void {
    this.pieces.push(Buffer.from((this.pieces.length ? ',' : '[') + JSON.stringify(item)));
  }
}

export async function longJson(value: unknown): Promise<Buffer[]> {
  const pieces: Buffer[] = [];
  await new Pace().each(jsonPieces(value), (piece) => pieces.push(Buffer.from(piece)));
  return pieces;
}

/** Cut where the answer is a list, or a record of lists. */
function* jsonPieces(value: unknown, top = true): Generator<string | Buffer> {
  if (value instanceof WrittenList) {
    yield* value.pieces;
    yield value.pieces.length ? ']' : '[]';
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
