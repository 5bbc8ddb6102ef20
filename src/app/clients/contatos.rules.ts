import type { Opcao } from '../core/utils/opcao.model';

/** A contact of the phone's own address book. */
export interface Contato {
  nome: string;
  numero: string;
}

export const CONTATOS_POR_PAGINA = 50;

/**
 * The contacts that can become clients: with a mobile number in its stored form, each number once, and none that a
 * client already has.
 */
export function contatosNovos(
  contatos: readonly Contato[] | null | undefined,
  telefonesClientes: ReadonlySet<string | null | undefined>,
  normalizar: (numero: string) => string | null,
): Contato[] {
  const porNumero = new Map<string, Contato>();
  for (const contato of contatos ?? []) {
    const numero = normalizar(contato.numero);
    if (numero && !porNumero.has(numero) && !telefonesClientes.has(numero)) {
      porNumero.set(numero, { ...contato, numero });
    }
  }
  return [...porNumero.values()];
}

/** One choice a page; its value is the position of the page's first contact. */
export function opcoesPaginacao(total: number): Opcao<number>[] {
  return Array.from({ length: Math.ceil(total / CONTATOS_POR_PAGINA) }, (_, i) => ({
    valor: i * CONTATOS_POR_PAGINA,
    label: `Pág. ${i + 1}`,
  }));
}

export const paginaContatos = <T>(contatos: readonly T[], inicio: number | null | undefined): T[] =>
  contatos.slice(inicio ?? 0, (inicio ?? 0) + CONTATOS_POR_PAGINA);
