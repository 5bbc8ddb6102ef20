import { ehRegistro } from './copiar';
import { iguais } from './diff-objetos';

/** Pictures and rows have an id, pairs that somebody wrote their first half. */
const chaveDe = (item: unknown): unknown =>
  ehRegistro(item) ? (item['id'] ?? item['valor']) : undefined;

/**
 * A list that two people have changed at one time, with what each of them added and without what each of them removed.
 * An entry that both have changed is as in `minha`. Null when the entries cannot be told apart.
 *
 * @param antes the list that `minha` was made from
 * @param agora the same list as it is stored by now
 */
export function juntarListas<T>(
  minha: readonly T[],
  antes: readonly T[],
  agora: readonly T[],
): T[] | null {
  if ([...antes, ...agora].some((item) => chaveDe(item) === undefined)) return null;
  const em = (lista: readonly T[], item: T) =>
    lista.find((outro) => chaveDe(outro) === chaveDe(item));
  const mantidas = minha.flatMap((item) => {
    const intacta = iguais(item, em(antes, item));
    return intacta ? (em(agora, item) ?? []) : item;
  });
  const novas = agora.filter((item) => !em(antes, item) && !em(minha, item));
  return [...mantidas, ...novas];
}
