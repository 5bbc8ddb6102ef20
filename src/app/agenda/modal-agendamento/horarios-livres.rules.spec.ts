/*
 * Checks which duration a chosen end gives, and which end a typed start gets.
 */
import { duracaoPara, periodoDigitado } from './horarios-livres.rules';

const corte = { valor: 'corte', label: 'Corte', extras: { duracao: '00:45' } };

it('takes the duration of the services with their own end, else the time until then', () => {
  const extras = { termino: '10:30', duracao: '00:45' };
  const opcao = { valor: '10:00', label: '10:00', extras } as never;
  // The slot's own end: its 00:45 wins over the 30 minutes between the two times.
  expect(duracaoPara('10:00', '10:30', opcao)).toBe('00:45');
  expect(duracaoPara('10:00', '11:30', opcao)).toBe('01:30');
  expect(periodoDigitado('10:07', [corte])).toEqual({ inicio: '10:07', termino: '10:52' });
});
