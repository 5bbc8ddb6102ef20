/*
 * Checks the filter rules on four items, a to d, that belong to three orders. The listing cases
 * join the ids that come through into one string, so 'ab' means that a and b are listed, in that
 * order.
 */
import { expect, it } from 'vitest';
import type { Pedido } from '../../restaurant/pedido.model';
import {
  filtrarRegistros,
  filtroDoPedido,
  manterNaMesa,
  numeroRepetido,
} from './filtro-pagamento.rules';

/**
 * Items with the same number share an order, because its id is made from the number; an id given
 * in `pedido` is spread later and wins.
 */
const registro = (id: string, pedido: Partial<Pedido>) => ({
  id,
  pedido: { id: `pedido ${pedido.numero}`, ...pedido } as Pedido,
  item: { id },
});
const registros = [
  registro('a', { numero: 5, mesa: 'm1', cliente: 'ana' }),
  registro('b', { numero: 5, mesa: 'm1', cliente: 'ana' }),
  registro('c', { numero: 11, mesa: 'm2', clienteNaoCadastrado: { nome: 'Bia ' } }),
  registro('d', { numero: 12, clienteNaoCadastrado: { nome: 'bia' } }),
];

// Of ' 12 , nº 5,, x' only 12 and 5 are left: other characters are stripped and empty parts
// dropped, which lists a, b and d.
it.each([
  ['everything', {}, 'abcd'],
  ['a table', { mesa: 'm1' }, 'ab'],
  ['a client at another table', { mesa: 'm2', cliente: 'ana' }, ''],
  ['numbers', { pedidos: ' 12 , nº 5,, x' }, 'abd'],
])('lists %s', (_, filtro, esperado) => {
  const vazio = { mesa: null, cliente: null, pedidos: null };
  const listados = filtrarRegistros(registros, { ...vazio, ...filtro });
  expect(listados.map(({ id }) => id).join('')).toBe(esperado);
});

// None of the items has the day 'x', so that guest's name finds nothing and the order's own number
// 5 decides.
it.each([
  ['client and table', { numero: 5, mesa: 'm1', cliente: 'ana' }, 'ab'],
  ['a client alone', { cliente: 'ana' }, 'ab'],
  ['a guest by name', { numero: 12, clienteNaoCadastrado: { nome: 'BIA' } }, 'cd'],
  ['a guest of another day', { numero: 5, data: 'x', clienteNaoCadastrado: { nome: 'Bia' } }, 'ab'],
  ['only the order', { numero: 11 }, 'c'],
])('takes over an order by %s', (_, pedido, esperado) => {
  const listados = filtrarRegistros(registros, filtroDoPedido(pedido, registros));
  expect(listados.map(({ id }) => id).join('')).toBe(esperado);
});

it('leaves an order that a waiter moves on the bill of the table where it was chosen', () => {
  const mudados = registros.map((um) => ({ ...um, pedido: { ...um.pedido, mesa: 'm9' } }));
  const naMesa = (mesa: string, escolhidos: typeof registros) =>
    filtrarRegistros(manterNaMesa(mudados, escolhidos, mesa), {
      mesa,
      cliente: null,
      pedidos: null,
    })
      .map(({ id }) => id)
      .join('');
  // Only a is chosen, yet b stays as well: the table is kept for the whole order.
  expect(naMesa('m1', registros.slice(0, 1))).toBe('ab');
  expect(naMesa('m1', [])).toBe('');
  // Whoever then turns to its new table finds it there.
  expect(naMesa('m9', registros.slice(0, 1))).toBe('abcd');
});

it('has orders of two days with the same number chosen one by one', () => {
  // Its own id makes four orders with three different numbers.
  const deOntem = registro('o', { id: 'ontem', numero: 5 });
  expect(numeroRepetido(registros, { pedidos: '5' })).toBe(false);
  expect(numeroRepetido([...registros, deOntem], { pedidos: '5' })).toBe(true);
  expect(numeroRepetido([...registros, deOntem], { pedidos: null })).toBe(false);
});
