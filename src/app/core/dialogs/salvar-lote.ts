/**
 * Saves records one after another and goes on when one fails. A save that gives null was not saved, as everywhere.
 *
 * @returns the records that were not saved
 */
export async function salvarLote<T>(
  registros: readonly T[],
  salvar: (registro: T) => Promise<unknown>,
  aoAvancar?: (feitos: number, total: number) => void,
): Promise<T[]> {
  const naoSalvos: T[] = [];
  for (const [i, registro] of registros.entries()) {
    try {
      if ((await salvar(registro)) === null) naoSalvos.push(registro);
    } catch (erro) {
      console.error('salvarLote', erro);
      naoSalvos.push(registro);
    }
    aoAvancar?.(i + 1, registros.length);
  }
  return naoSalvos;
}

/** What to tell the user afterwards; "" when everything was saved. */
export function avisoNaoSalvos(naoSalvos: number, total: number): string {
  if (!naoSalvos) return '';
  return total === 1
    ? 'O registro não foi salvo!'
    : `${naoSalvos} de ${total} registros não foram salvos!`;
}
