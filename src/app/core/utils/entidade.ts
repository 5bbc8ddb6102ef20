/**
 * Keyed records in the order in which their keys were first added. Plain values, as states keep them: each function
 * returns a new collection and leaves the one given as it was.
 */
export interface Entidade<T = unknown> {
  readonly ids: readonly string[];
  readonly entidades: Readonly<Record<string, T>>;
}

export const Entidade = <T>(): Entidade<T> => ({ ids: [], entidades: {} });

export const Mapa = <T>(
  valores: Readonly<Record<string, T>> | readonly (readonly [string, T])[],
): Readonly<Record<string, T>> =>
  Object.fromEntries(Array.isArray(valores) ? valores : Object.entries(valores));

export const popularLista = <T>(valores: readonly T[], lista: readonly T[] = []): readonly T[] => [
  ...lista,
  ...valores,
];

export function popularEntidade<T extends object>(
  registros: readonly T[],
  chave: keyof T,
  entidade: Entidade<T> = Entidade(),
): Entidade<T> {
  const novos = registros.map((registro) => [String(registro[chave]), registro] as const);
  return {
    ids: [...new Set([...entidade.ids, ...novos.map(([id]) => id)])],
    entidades: Object.fromEntries([...Object.entries(entidade.entidades), ...novos]),
  };
}

export const obterValoresEntidade = <T>({ ids, entidades }: Entidade<T>): T[] =>
  ids.map((id) => entidades[id]);

export const adicionarValorEntidade = <T>(
  { ids, entidades }: Entidade<T>,
  registro: T,
  chave: string,
): Entidade<T> => ({
  ids: ids.includes(chave) ? ids : [...ids, chave],
  entidades: { ...entidades, [chave]: registro },
});

export function removerValorEntidade<T>(
  { ids, entidades }: Entidade<T>,
  chave: string,
): Entidade<T> {
  const { [chave]: _removido, ...restantes } = entidades;
  return { ids: ids.filter((id) => id !== chave), entidades: restantes };
}

/** A copy of one's own to change. */
export const entidadeJs = <T>({
  ids,
  entidades,
}: Entidade<T>): { ids: string[]; entidades: Record<string, T> } => ({
  ids: [...ids],
  entidades: { ...entidades },
});

/** Takes back what was stored: only records of listed keys, either field may be missing. */
export function entidadeImmutable<T>(plano?: Partial<Entidade<T>> | null): Entidade<T> {
  const entidades = plano?.entidades ?? {};
  const ids = [...new Set(plano?.ids)];
  return { ids, entidades: Object.fromEntries(ids.map((id) => [id, entidades[id]])) };
}
