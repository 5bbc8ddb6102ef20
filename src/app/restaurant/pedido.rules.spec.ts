/*
 * Checks three order rules without any service: the question before deleting, whether a situation
 * may still change, and when an order is expected. The rules get plain objects with just the
 * fields that they read.
 */
import { expect, it } from 'vitest';
import { SituacoesPedido } from '../core/enums/pedido';
import { momentoPrevisto, motivoSemMudanca, perguntaExcluir } from './pedido.rules';

it('warns that what came for a deleted order leaves the cash, but not for cashback', () => {
  // Of 30 paid, 5 was cashback, so 25 leaves the cash; below, 5 less 5 leaves nothing to mention.
  expect(perguntaExcluir({ valorPago: 30, fidelizacao: { pontos: -5 } })).toContain('caixa');
  expect(perguntaExcluir({ valorPago: 5, fidelizacao: { pontos: -5 } })).not.toContain('caixa');
});

const { AguardandoConfirmacao, Cancelado, Confirmado, Realizado, SaiuEntrega } = SituacoesPedido;

it.each([
  { vista: AguardandoConfirmacao, guardada: Confirmado, nova: SaiuEntrega, muda: true },
  { vista: Confirmado, guardada: SaiuEntrega, nova: Realizado, muda: true },
  // A new forecast is no reason to cook it again.
  { vista: Confirmado, guardada: SaiuEntrega, nova: Confirmado, muda: false },
  { vista: Confirmado, guardada: Realizado, nova: Cancelado, muda: false },
  { vista: Cancelado, guardada: Cancelado, nova: Confirmado, muda: true },
])('seen as $vista, $guardada by now: becomes $nova, $muda', ({ vista, guardada, nova, muda }) => {
  // The rule answers with a message when the change is refused, so null means that it may go on.
  expect(motivoSemMudanca(vista, guardada, nova) === null).toBe(muda);
});

it('expects an order as it was promised, else for when the customer ordered it', () => {
  const pedido = { data: '2026-03-02', horario: '15:00' };
  const promessa = new Date('2026-03-02T18:30:00Z') as never;
  expect(momentoPrevisto({ ...pedido, dataPrevisaoEntrega: promessa })).toBe(promessa);
  // Without a promise the text is put together from day and time, and carries no time zone.
  expect(momentoPrevisto(pedido)).toBe('2026-03-02T15:00:00');
  expect(momentoPrevisto({ data: '2026-03-02' })).toBeNull();
});
