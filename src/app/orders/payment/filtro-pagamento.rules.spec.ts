import { expect, it } from 'vitest';
import type { Pedido } from '../../restaurant/pedido.model';
import { filtrarRegistros, filtroDoPedido } from './filtro-pagamento.rules';

const registro = (id: string, pedido: Partial<Pedido>) => ({
  id,
  pedido: pedido as Pedido,
  item: { id },
});
const registros = [
  registro('a', { numero: 5, mesa: 'm1', cliente: 'ana' }),
  registro('b', { numero: 5, mesa: 'm1', cliente: 'ana' }),
  registro('c', { numero: 11, mesa: 'm2', clienteNaoCadastrado: { nome: 'Bia ' } }),
  registro('d', { numero: 12, clienteNaoCadastrado: { nome: 'bia' } }),
];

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
