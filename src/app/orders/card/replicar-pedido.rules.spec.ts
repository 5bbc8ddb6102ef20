import { expect, it } from 'vitest';
import { FormaRetirada } from '../../core/enums/pedido';
import type { Pedido } from '../../restaurant/pedido.model';
import { replicarPedido } from './replicar-pedido.rules';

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
