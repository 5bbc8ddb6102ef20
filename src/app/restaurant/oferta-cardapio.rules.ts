import type { Cardapio } from './cardapio-publicado.model';

/** Ids of the categories whose flavours nobody can choose, as none of their items takes any. */
export function categoriasSemSabores(cardapio: Cardapio): string[] {
  const nos = [...cardapio.values()];
  const comSabores = nos.map(({ extras }) =>
    extras.tipo === 'item' && extras.sabores ? extras.categoria : null,
  );
  return nos.flatMap(({ valor, extras }) =>
    extras.tipo === 'categoria' && extras.sabores?.length && !comSabores.includes(valor)
      ? valor
      : [],
  );
}

/** Ids of the combos that can be chosen somewhere. */
export const combosNoCardapio = (cardapio: Cardapio): string[] =>
  [...cardapio.values()].flatMap(({ extras }) => (extras.combos ?? []).map(({ valor }) => valor));
