/** A document in which the server keeps a ready list of options, as a list or as its JSON text. */
export interface ServerOptions<O> {
  opcoes?: O[] | string | null;
}

/** An empty list while the server has not made one. */
export function parseServerOptions<O>(documento: ServerOptions<O> | null): O[] {
  const opcoes = documento?.opcoes;
  return (typeof opcoes === 'string' ? (JSON.parse(opcoes || '[]') as O[] | null) : opcoes) ?? [];
}
