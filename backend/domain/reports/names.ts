import type { Documents } from '../../types';
import * as read from '../reading';

const named = read.record({ nome: read.text, nomeCompleto: read.text });

/** Each once, as one text. */
export const listed = (texts: (string | undefined)[]): string =>
  [...new Set(texts)].filter(Boolean).join(', ');

/** Names of an establishment's records, each read once an answer: `names.of('clientes', id)`. */
export class Names {
  private readonly known = new Map<string, string>();

  constructor(
    private readonly e: string,
    private readonly db: Documents,
  ) {}

  of(collection: string, id: string | null | undefined): string {
    return id ? this.read(`/estabelecimentos/${this.e}/${collection}/${id}`) : '';
  }

  list(collection: string, ids: readonly string[] = []): string {
    return ids
      .map((id) => this.of(collection, id))
      .filter(Boolean)
      .join(', ');
  }

  /** Of whoever wrote a record. */
  person(id: string | null | undefined): string {
    return id ? this.read(`/usuarios/${id}`) : '';
  }

  private read(document: string): string {
    const known = this.known.get(document);
    if (known !== undefined) return known;
    const { nomeCompleto, nome } = named(this.db.get(document));
    const name = nomeCompleto || nome || '';
    this.known.set(document, name);
    return name;
  }
}
