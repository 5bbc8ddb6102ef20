import { comMudancas } from '../data/writes';
import { iguais } from '../utils/diff-objetos';
import type { Imagem } from './imagem.model';

/** Several pictures of a record, by whole numbers that give their order: "0", "1", ... in a new one. */
export type Galeria = Record<string, Imagem>;

/** Wide enough that two people who add a picture at the same moment do not take the same number. */
const PASSO = 1_000_000;

/**
 * The pictures as the record is to keep them; null when the last one is gone, or a new record has none. In a stored record
 * each keeps its number, and only what was added or removed is written: what somebody else adds at the same moment, or
 * without a connection, stays.
 *
 * @param registro as it is stored by now; none for a new one, and where the pictures take the place of all others
 */
export function galeriaDoRegistro(
  imagens: readonly Imagem[],
  registro?: { imagens?: Galeria | null } | null,
): Galeria | null {
  const guardada = registro?.imagens ?? {};
  const esvaziada = !imagens.length && !!registro?.imagens;
  // Without a bucket of its own, an establishment's records once kept lists.
  if (!registro || esvaziada || Array.isArray(guardada)) {
    return imagens.length ? Object.fromEntries(imagens.entries()) : null;
  }
  const numeros = new Map(Object.entries(guardada).map(([numero, { id }]) => [id, numero]));
  let ultimo = Math.max(-1, ...Object.keys(guardada).map(Number));
  const proximo = () => String((ultimo += 1 + Math.floor(Math.random() * PASSO)));
  const galeria: Galeria = Object.fromEntries(
    imagens.map((imagem) => [numeros.get(imagem.id) ?? proximo(), imagem]),
  );
  const todos = Object.keys({ ...guardada, ...galeria });
  return comMudancas(
    galeria,
    todos.filter((numero) => !iguais(galeria[numero], guardada[numero])),
  );
}
