import { ehRegistro } from '../core/utils/copiar';
import { iguais } from '../core/utils/diff-objetos';
import { isNull } from '../core/utils/opcoes';
import { valoresSimples } from './valores-simples';

/** A field of a stored record on its way through the form. */
interface Campo {
  guardado: unknown;
  /** What the control was given. */
  tomado: unknown;
  /** What it made of that, before anybody touched it. */
  mostrado: unknown;
}

/**
 * A control drops what its options no longer hold, such as an agenda that was taken out of use. Nobody asked for that,
 * so it comes back: the whole field where nobody changed it, else what of it was never on the screen.
 */
export function comForaDeOferta(valor: unknown, { guardado, tomado, mostrado }: Campo): unknown {
  if (guardado === undefined || isNull(tomado) || iguais(tomado, mostrado)) return valor;
  if (iguais(mostrado, valoresSimples(valor))) return guardado;
  if ([valor, guardado, tomado].every(ehRegistro)) {
    const em = (registro: unknown, campo: string) => (registro as Record<string, unknown>)?.[campo];
    return Object.fromEntries(
      Object.entries(valor as object).map(([campo, interno]) => [
        campo,
        comForaDeOferta(interno, {
          guardado: em(guardado, campo),
          tomado: em(tomado, campo),
          mostrado: em(mostrado, campo) ?? null,
        }),
      ]),
    );
  }
  if (!ehListaDeIds(valor) || !ehListaDeIds(guardado)) return valor;
  const [antes, depois] = [tomado, mostrado ?? []] as unknown[][];
  return manterForaDeOferta(valor, guardado, (id) => antes.includes(id) && !depois.includes(id));
}

/** The chosen ids, with the stored ones that are not on offer where they stood. Who empties the field gives up these, too. */
export function manterForaDeOferta(
  escolhidos: string[] | null,
  guardados: readonly string[] | null | undefined,
  foraDeOferta: (id: string) => boolean,
): string[] | null {
  const fora = guardados?.filter(foraDeOferta) ?? [];
  const esvaziado = !escolhidos?.length && fora.length !== guardados?.length;
  if (!guardados || !fora.length || esvaziado) return escolhidos;
  const lista = [...(escolhidos ?? [])];
  for (const id of fora) {
    const anterior = guardados[guardados.indexOf(id) - 1];
    if (!lista.includes(id)) lista.splice(lista.indexOf(anterior) + 1, 0, id);
  }
  return lista;
}

const ehListaDeIds = (valor: unknown): valor is string[] =>
  Array.isArray(valor) && valor.every((id) => typeof id === 'string');
