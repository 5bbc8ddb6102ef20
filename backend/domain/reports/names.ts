/*
 * Turns ids into the names that reports show, with empty text for a missing id or a record without
 * a name. Records of the establishment and users, which are kept at the top level, go through the
 * same cache, which lives as long as its Names object.
 */
import type { Documents } from '../../types';
import * as read from '../reading';

const named = read.record({ nome: read.text, nomeCompleto: read.text });

/** Each once, as one text. */
export const listed = (texts: (string | undefined)[]): string =>
  [...new Set(texts)].filter(Boolean).join(', ');

/** Names of an establishment's records, each read once an answer: `names.of('clientes', id)`. */
export class Names {
  /** By collection. */
  private readonly known = new Map<string, Map<string, string>>();

  constructor(
    private readonly e: string,
    private readonly db: Documents,
  ) {}

  of(collection: string, id: string | null | undefined): string {
    return id ? this.read(collection, id, `/estabelecimentos/${this.e}`) : '';
  }

  list(collection: string, ids: readonly string[] = []): string {
    return ids
      .map((id) => this.of(collection, id))
      .filter(Boolean)
      .join(', ');
  }

  /** Of whoever wrote a record. */
  person(id: string | null | undefined): string {
    return id ? this.read('usuarios', id) : '';
  }

  private read(collection: string, id: string, below = ''): string {
    const names = this.known.get(collection) ?? new Map<string, string>();
    this.known.set(collection, names);
    const known = names.get(id);
    // Tested against undefined because an empty name is cached too and should not be read again.
    if (known !== undefined) return known;
    const { nomeCompleto, nome } = named(this.db.get(`${below}/${collection}/${id}`));
    // The full name wins over the short one if a record has both.
    const name = nomeCompleto || nome || '';
    names.set(id, name);
    return name;
  }
}
