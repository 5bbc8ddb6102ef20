import type { CategoriaCardapio, LinhaIngrediente } from '../../restaurant/cardapio.model';

/** A category that holds items itself, not other categories. */
export interface GrupoCardapio {
  /** Id of the category. */
  valor: string;
  /** Its name, after that of the category above it. */
  label: string;
  /** In percent; its own, or that of the nearest category above that has one. */
  desconto?: number | null;
  publica?: boolean;
  ativa?: boolean;
  /** It has got categories below it since: the menu shows those, and no items or flavours of its own. */
  comFilhas?: boolean;
}

/** The groups of the menu in the order in which it shows them, with the given ones that should only hold categories. */
export function montarGrupos(
  categorias: CategoriaCardapio[],
  comRegistros: readonly string[] = [],
): GrupoCardapio[] {
  const abaixoDe = (pai: string | null) =>
    categorias.filter(({ idCategoriaPai }) => (idCategoriaPai || null) === pai);
  const descer = (pai: string | null, prefixo: string, herdado?: number | null): GrupoCardapio[] =>
    abaixoDe(pai).flatMap(({ id, nome, publica, ativa, ...categoria }) => {
      const desconto = categoria.desconto ?? herdado;
      const grupo = { valor: id, label: prefixo + nome, desconto, publica, ativa };
      if (!abaixoDe(id).length) return grupo;
      const filhas = descer(id, `${nome} - `, desconto);
      return comRegistros.includes(id) ? [{ ...grupo, comFilhas: true }, ...filhas] : filhas;
    });
  return descer(null, '');
}

/** Without ingredients that there are no longer. */
export function nomesIngredientes(
  linhas: LinhaIngrediente[] | null | undefined,
  ingredientes: { id: string; nome: string }[],
): string {
  return (linhas ?? [])
    .flatMap(({ id }) => ingredientes.find((ingrediente) => ingrediente.id === id)?.nome ?? [])
    .join(', ');
}
