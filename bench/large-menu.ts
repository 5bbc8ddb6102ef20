/*
 * Builds a record of documents in memory and stores nothing; the caller writes it. Ingredients
 * come first, then each category followed by its 100 items, tied together by ids such as `c2` and
 * `i0`, so the ids must stay in step across the three collections.
 */
import type { Data } from '../backend/types';

const CATEGORIES = 4;
const ITEMS = 100;
const INGREDIENTS = ['Muçarela', 'Tomate', 'Manjericão', 'Cebola', 'Azeitonas', 'Orégano'];

/** Documents by path: 400 items, before those that the restaurant has. `picture` gives the address of each one's. */
export function largeMenu(
  restaurant: string,
  picture: (number: number) => string,
): Record<string, Data> {
  const menu: Record<string, Data> = {};
  const add = (collection: string, id: string, value: Data) => {
    menu[`${restaurant}/cardapio/${collection}/${id}`] = { id, ...value };
  };
  const foto = (number: number) => ({ url: picture(number) });
  // The position becomes the id: `Tomate` is `i1`, which the items below name by the same index.
  INGREDIENTS.forEach((nome, i) => add('ingredientes', `i${i}`, { nome }));
  for (let c = 0; c < CATEGORIES; c++) {
    add('categorias', `c${c}`, {
      nome: `Pratos ${c + 1}`,
      ordem: c - 100,
      idCategoriaPai: null,
      publica: true,
      ativa: true,
      foto: foto(c),
    });
    for (let i = 0; i < ITEMS; i++) {
      // For c = 2 and i = 5 the id is `c2i5`, the price 35 and the picture number 205.
      add('itens', `c${c}i${i}`, {
        nome: `Prato da casa número ${i + 1}`,
        descricao: 'Feito na hora, com o que há de melhor na feira.',
        categoria: `c${c}`,
        ordem: i,
        valor: 30 + i,
        publico: true,
        ativo: true,
        foto: foto(c * ITEMS + i),
        ingredientes: INGREDIENTS.map((_, n) => ({ id: `i${n}`, min: 0, max: 2, valor: 3 })),
      });
    }
  }
  return menu;
}
