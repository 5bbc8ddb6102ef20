/** What the forms of records, assessments and care entries decide alike. */

/** A new record is one's own. A stored one belongs to its author, and to those who may edit all. */
export function podeEditarRegistro(
  registro: { id?: string | null; autor?: string | null },
  usuario: string | null | undefined,
  podeEditarTodos: boolean,
): boolean {
  return !registro.id || podeEditarTodos || (!!usuario && registro.autor === usuario);
}

/** Templates chosen one after the other stand below each other. */
export const acrescentarModelo = (
  texto: string | null | undefined,
  modelo: string | null | undefined,
): string => [texto, modelo].filter(Boolean).join('\n');
