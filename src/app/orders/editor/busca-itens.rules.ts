import { buscarRegistros } from '../../core/format/search';
import type { NoCardapio, NoItem } from '../../restaurant/cardapio-publicado.model';
import type { NovoItem } from '../../restaurant/itens-pedido.rules';

const LIMITE = 5;

export interface BuscaItens {
  /** Null while nothing is searched: then the categories are shown. */
  achados: NoItem[] | null;
  /** What the search has already decided on. */
  adicionar?: NoItem;
}

/** All that is sold, in the menu's order. */
export const itensDoCardapio = (nos: readonly NoCardapio[] | null | undefined): NoItem[] =>
  (nos ?? []).flatMap((no) =>
    no.extras.tipo === 'item' ? [no as NoItem] : itensDoCardapio(no.filhos),
  );

/**
 * A code adds its item, as a code reader types it. A name offers what resembles it.
 *
 * @param enter the person pressed Enter and means the first one
 */
export function buscarItens(texto: string, itens: readonly NoItem[], enter: boolean): BuscaItens {
  if (!texto) return { achados: null };
  const porCodigo = itens.find(({ extras }) => extras.codigo === texto);
  if (porCodigo) return { achados: [], adicionar: porCodigo };
  const achados = texto.trim() ? buscarRegistros(texto, itens, ['label'], LIMITE) : [];
  return enter && achados.length ? { achados: null, adicionar: achados[0] } : { achados };
}

/** An item as it comes, for one press. */
export const itemSimples = ({ valor: item, label: nome, extras }: NoItem): NovoItem => ({
  id: null,
  item,
  nome,
  categoria: extras.categoria,
  nomeCategoria: extras.nomeCategoria,
  area: extras.area ?? null,
  valor: extras.valor ?? 0,
  quantidade: 1,
});
