import type { Opcao } from '../utils/opcao.model';

/** Texts by member value, read with whatever a document holds: an unknown value has none. */
export type Tabela = Readonly<Partial<Record<string | number, string>>>;

export interface DetalhesOpcoes<V, E extends object> {
  /** Labels that differ from the value. */
  labels?: Tabela;
  avatares?: Tabela;
  extras?: (valor: V) => E;
}

/** The options of an enumeration, in the order of its members. */
export function opcoesEnum<
  V extends string | number,
  E extends object = NonNullable<Opcao['extras']>,
>(
  enumeracao: Readonly<Record<string, V>>,
  { labels, avatares, extras }: DetalhesOpcoes<V, E> = {},
): Opcao<V, E>[] {
  return Object.values(enumeracao).map((valor) => ({
    valor,
    label: labels?.[valor] ?? `${valor}`,
    ...(avatares && { avatar: avatares[valor] }),
    ...(extras && { extras: extras(valor) }),
  }));
}
