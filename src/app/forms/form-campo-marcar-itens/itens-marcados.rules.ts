/** A record with what identifies it, and the header that stands above it when it is the first of its group. */
export interface ItemMarcavel<T> {
  id: unknown;
  registro: T;
  grupo?: unknown;
  cabecalho: boolean;
}

/** The rows in list order; records without an id are left out. */
export function listarItens<T extends object>(
  registros: readonly T[],
  campoId: string,
  fnCabecalho?: ((registro: T) => unknown) | null,
): ItemMarcavel<T>[] {
  const grupos = new Set<unknown>();
  return registros
    .filter((registro) => !vazio(lerId(registro, campoId)))
    .map((registro) => {
      const grupo = fnCabecalho?.(registro);
      const cabecalho = !!fnCabecalho && !grupos.has(grupo);
      grupos.add(grupo);
      return { id: lerId(registro, campoId), registro, grupo, cabecalho };
    });
}

/** The ids that a form's value names: by records, or as they are. */
export const idsDoValor = (valor: unknown, campoId: string): Set<unknown> =>
  new Set((Array.isArray(valor) ? valor : []).map((item: unknown) => lerId(item, campoId) ?? item));

export function registrosMarcados<T>(
  itens: readonly ItemMarcavel<T>[],
  marcados: ReadonlySet<unknown>,
): T[] | null {
  const registros = itens.filter(({ id }) => marcados.has(id)).map(({ registro }) => registro);
  return registros.length ? registros : null;
}

/** The set with these ids in it, or without them. */
export function alternar(
  marcados: ReadonlySet<unknown>,
  ids: readonly unknown[],
  marcar: boolean,
): Set<unknown> {
  const novos = new Set(marcados);
  for (const id of ids) {
    if (marcar) novos.add(id);
    else novos.delete(id);
  }
  return novos;
}

const lerId = (item: unknown, campoId: string): unknown =>
  (item as Record<string, unknown> | null | undefined)?.[campoId];

const vazio = (id: unknown): boolean => id === undefined || id === null || id === '';
