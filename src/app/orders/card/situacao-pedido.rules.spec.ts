/*
 * Checks which choices an order's menu offers and in what order, and the time that results from
 * promised minutes.
 */
import { expect, it } from 'vitest';
import { FormaRetirada } from '../../core/enums/pedido';
import { dataPrevista, opcoesSituacao } from './situacao-pedido.rules';

const CONFIRMADO = [15, 30, 45, 60].map((minutos) => `Confirmado (Previsão ${minutos} min)`);
/**
 * Puts the forecast behind the label in brackets, as the popover shows it, so that the entries for
 * Confirmado can be told apart.
 */
const textos = (...pedido: Parameters<typeof opcoesSituacao>) =>
  opcoesSituacao(...pedido).map(({ label, extras }) =>
    extras?.['previsao'] ? `${label} (${extras['previsao']})` : label,
  );

it('offers what suits the order and the establishment', () => {
  expect(textos({ formaRetirada: FormaRetirada.Mesa, emDestaque: true }, false)).toEqual([
    'Cancelado',
    'Confirmado',
    ...CONFIRMADO,
    'Confirmado (Outra previsão)',
    'Realizado',
    'Remover Destaque',
    'Reimprimir tickets separados',
    'Reimprimir em apenas 1 ticket',
  ]);
  // `slice(7)` skips Cancelado and the six entries for Confirmado.
  expect(textos({ formaRetirada: FormaRetirada.TeleEntrega }, true).slice(7)).toEqual([
    'Saiu p/ Entrega',
    'Realizado',
    'Colocar em Destaque',
    'Reimprimir tickets separados',
    'Reimprimir em apenas 1 ticket',
    'Imprimir Vales / Fichas',
  ]);
});

it.each([
  [0, '12:00'],
  [90, '13:30'],
  [-5, undefined],
  [NaN, undefined],
  [undefined, undefined],
])('%s minutes from noon are %s', (minutos, esperado) => {
  // ISO text is in UTC, so the expected hours hold in any time zone. A null date ends as undefined
  // through the optional chain.
  const agora = new Date('2027-01-15T12:00:00Z');
  expect(dataPrevista(minutos, agora)?.toISOString().slice(11, 16)).toBe(esperado);
});
