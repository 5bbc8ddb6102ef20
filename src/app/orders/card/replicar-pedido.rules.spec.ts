/*
 * Checks how an order is copied with new ids, how it is copied without them, and how the points of
 * a copy are capped. The first two tests share `PEDIDO`; the last builds its own menu and items.
 */
import { expect, it } from 'vitest';
import { FormaRetirada } from '../../core/enums/pedido';
import type { NoCardapio } from '../../restaurant/cardapio-publicado.model';
import type { Pedido } from '../../restaurant/pedido.model';
import { comPontosDeHoje, replicarPedido } from './replicar-pedido.rules';

/**
 * Item 20 is a part of item 10, while item 30 names a parent that is not there. The number, the
 * settled flag and the items' `valorPago` and `realizado` tell how this order went, and no copy
 * may have them.
 */
const PEDIDO: Pedido = {
  id: 'p',
  numero: 7,
  quitado: true,
  cliente: 'ana',
  formaRetirada: FormaRetirada.Mesa,
  mesa: '4',
  valor: 50,
  areas: ['cozinha'],
  itens: {
    20: { id: '20', nome: 'Refrigerante', itemCombo: '10', combo: 'c' },
    10: { id: '10', nome: 'Pizza', combo: 'c', valor: 50, valorPago: 50, realizado: true },
    30: { id: '30', nome: 'Solto', itemCombo: 'gone' },
  },
};

it('copies an order with new ids, and parts that belong to the copy of their combo', () => {
  // The counter gives 101, 102 and 103 in the order of the items, so 10 becomes 101 and its part
  // 20 becomes 102 with `itemCombo` '101'. The unknown parent 'gone' becomes null.
  let ultimo = 100;
  expect(replicarPedido(PEDIDO, () => String(++ultimo))).toEqual({
    cliente: 'ana',
    formaRetirada: FormaRetirada.Mesa,
    mesa: '4',
    valor: 50,
    areas: ['cozinha'],
    itens: {
      101: { id: '101', nome: 'Pizza', combo: 'c', valor: 50, itemCombo: null },
      102: { id: '102', nome: 'Refrigerante', combo: 'c', itemCombo: '101' },
      103: { id: '103', nome: 'Solto', itemCombo: null },
    },
  });
});

it('copies for whom and where to without the items', () => {
  expect(replicarPedido(PEDIDO)).toEqual({
    cliente: 'ana',
    formaRetirada: FormaRetirada.Mesa,
    mesa: '4',
  });
});

it('lets a copy earn no more than its items do today', () => {
  const no = (id: string, extras: object) =>
    [id, { valor: id, label: id, extras: { tipo: 'item', categoria: 'c', ...extras } }] as const;
  // Neither 'vendido' nor 'nenhum' is on this menu, so today they earn nothing.
  const cardapio = new Map([
    no('sopa', { valor: 40 }),
    no('bolo', { valor: 10, fidelizacao: { pontos: 3 } }),
  ]) as unknown as Map<string, NoCardapio>;
  const item = (id: string, valor: number, pontos: number | null, quantidade?: number) => ({
    id,
    item: id,
    nome: id,
    valor,
    quantidade,
    fidelizacao: pontos ? { pontos } : null,
  });
  const copia = {
    itens: {
      sopa: item('sopa', 50, 5, 2),
      bolo: item('bolo', 10, 2),
      vendido: item('vendido', 30, 3),
      nenhum: item('nenhum', 30, null),
    },
  };
  const regra = { funcionario: true, apenasCliente: false, cashback: true, percentual: 5 };
  const pontos = (...[quais]: [typeof regra | null]) =>
    Object.values(comPontosDeHoje(copia, cardapio, quais).itens!).map(
      ({ fidelizacao }) => fidelizacao?.pontos ?? null,
    );
  // For 'sopa' today's lower price counts: 2 × 40 is 80, and 5 percent of it is 4, less than the
  // stored 5. For 'bolo' the stored 2 is below today's 3 and stays. 'vendido' loses its 3 points,
  // and 'nenhum' had none.
  expect(pontos(regra)).toEqual([4, 2, null, null]);
  expect(pontos(null)).toEqual([null, null, null, null]);
});
