/** A choice as pickers show it and forms hold it; `valor` alone is what gets stored. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- each list has extras of its own; name them with `E`
export interface Opcao<V = unknown, E extends object = Record<string, any>> {
  valor: V;
  label: string;
  /** Shown instead of `label` where the chosen option stands alone, without its parent. */
  labelCompleto?: string | null;
  avatar?: string | { url?: string | null } | null;
  extras?: E | null;
  /** Options with children form a tree. */
  filhos?: Opcao<V, E>[] | null;
}
