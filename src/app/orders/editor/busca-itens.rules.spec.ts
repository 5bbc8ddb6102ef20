/*
 * Checks with a small nested menu how a typed text is decided: as a code, as a name, or as nothing
 * at all.
 */
import { describe, expect, it } from 'vitest';
import type { NoCardapio, NoItem } from '../../restaurant/cardapio-publicado.model';
import { buscarItens, itensDoCardapio } from './busca-itens.rules';

const item = (valor: string, label: string, codigo?: string) =>
  ({ valor, label, extras: { tipo: 'item', publico: true, codigo } }) as NoItem;
const categoria = (valor: string, filhos: NoCardapio[]) =>
  ({ valor, label: valor, filhos, extras: { tipo: 'categoria', publica: true } }) as NoCardapio;

/**
 * Flattened, the order is v1, v2, s, m. Both wines have the code 12, so the first one wins, while
 * m has 12 only in its name.
 */
const itens = itensDoCardapio([
  categoria('bebidas', [
    categoria('vinhos', [item('v1', 'Vinho da casa', '12'), item('v2', 'Vinho da reserva', '12')]),
    categoria('sucos', [item('s', 'Suco de uva', '7')]),
  ]),
  categoria('massas', [item('m', 'Ravióli 12 queijos')]),
]);

describe('the search for an item', () => {
  // The columns are the title, the text, whether Enter was pressed, the ids offered and the id
  // added. The text '12 ' equals no code and so falls through to the names, where it finds m.
  it.each([
    ['nothing typed', '', false, null, undefined],
    ['a code adds the first item that has it', '12', false, [], 'v1'],
    ['with a blank it is no code', '12 ', false, ['m'], undefined],
    ['a name offers', 'vinho', false, ['v1', 'v2'], undefined],
    ['Enter means the first one', 'vinho', true, null, 'v1'],
    ['mistyped', 'raviolli', false, ['m'], undefined],
    ['nothing found', 'xyzw', true, [], undefined],
    ['a blank alone finds nothing', ' ', true, [], undefined],
  ])('%s', (_, texto, enter, achados, adicionar) => {
    const busca = buscarItens(texto, itens, enter);
    // Null and an empty list must stay apart: null shows the categories, an empty list shows no
    // rows.
    expect(busca.achados?.map(({ valor }) => valor) ?? null).toEqual(achados);
    expect(busca.adicionar?.valor).toBe(adicionar);
  });
});
