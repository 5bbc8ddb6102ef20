/*
 * Runs corrections of an order with one stored pizza through `podeGravarPedido`, each for two
 * members: one who only corrects orders, whose result the row gives, and one who also sets values.
 */
import { PermissoesProfissional } from '../core/enums/profissional';
import type { ItemPedido, Pedido } from './pedido.model';
import { podeGravarPedido } from './permissoes-pedido.rules';

const {
  restaurantesPodeAtualizarPedido: corrigir,
  restaurantesPodeAtualizarValoresPedido: valores,
} = PermissoesProfissional;

/** Ordered at 10,00; the menu asks 12,00 by now. */
const PIZZA: ItemPedido = { id: '1', item: 'pizza', valor: 10 };
/**
 * Without `vinho`, the lookup gives null, which lets a new item pass at whatever price.
 */
const CARDAPIO: Record<string, number> = { pizza: 12, suco: 5 };

// Two pizzas at 10 make 20, so a total of 15 is refused although the unit price stayed.
it.each<[string, Partial<ItemPedido>[], boolean]>([
  ['more of it at its old price', [{ ...PIZZA, quantidade: 2, total: 20 }], true],
  ['at the price of today', [{ ...PIZZA, valor: 12 }], true],
  ['cheaper', [{ ...PIZZA, valor: 9 }], false],
  ['cheaper as a whole', [{ ...PIZZA, quantidade: 2, total: 15 }], false],
  ['another dish', [{ id: '1', item: 'suco', valor: 5 }], true],
  ['another one for nothing', [PIZZA, { id: '2', item: 'suco', valor: 0 }], false],
  ['what the menu no longer has', [PIZZA, { id: '2', item: 'vinho', valor: 1 }], true],
  ['a part of a combo', [PIZZA, { id: '2', item: 'suco', valor: 0, itemCombo: '1' }], true],
])('who corrects orders but sets no prices: %s', (_, itens, pode) => {
  // Keyed by id, a row's item `1` replaces the stored pizza: the juice is then measured against
  // the menu's 5, not the old 10.
  const depois = { itens: Object.fromEntries(itens.map((um) => [um.id, um])) } as Partial<Pedido>;
  const gravar = (permissoes: string[]) =>
    podeGravarPedido(
      { administrador: false, agendas: [], permissoes },
      { itens: { 1: PIZZA } },
      depois,
      () => 0,
      ({ item }) => CARDAPIO[item!] ?? null,
    );
  expect(gravar([corrigir])).toBe(pode);
  // The second permission skips the price comparison, so even the refused rows pass.
  expect(gravar([corrigir, valores])).toBe(true);
});
