import type { IngredienteItem, ItemPedido } from './pedido.model';

/** "Grande", or each group of a composite choice: "Massa: Talharim, Molho: Pesto". */
export function textoVariacao(variacao: ItemPedido['variacao']): string {
  if (!variacao || typeof variacao === 'string') return variacao ?? '';
  return Object.entries(variacao)
    .map(([grupo, valor]) => `${grupo}: ${valor}`)
    .join(', ');
}

type Porcoes = Pick<IngredienteItem, 'nome' | 'quantidade'>;
type Lista = readonly Porcoes[] | null | undefined;

/** "(2x) " before what there is more than one of. */
export const marcaQuantidade = (quantidade?: number | null): string =>
  (quantidade ?? 0) > 1 ? `(${quantidade}x) ` : '';

const comMarca = ({ nome, quantidade }: Porcoes): string => marcaQuantidade(quantidade) + nome;

/** The portions beyond the standard one, then what was chosen on top. */
export const itensExtra = (ingredientes: Lista, upgrades: Lista): string[] => [
  ...(ingredientes ?? [])
    .filter(({ quantidade }) => quantidade > 1)
    .map(({ nome, quantidade }) => comMarca({ nome, quantidade: quantidade - 1 })),
  ...(upgrades ?? []).map(comMarca),
];

export const itensRemovidos = (ingredientes: Lista): string[] =>
  (ingredientes ?? []).filter(({ quantidade }) => !quantidade).map(({ nome }) => nome);
