/*
 * Checks the three ways comLimite can end under a 50 ms limit: the promise's own value, or the
 * stand-by value after lateness or rejection.
 */
import { comLimite } from './com-limite';

describe('comLimite', () => {
  const daquiA = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms, 'valor'));

  it.each([
    ['in time', () => daquiA(0), 'valor'],
    ['too late', () => daquiA(200), 'reserva'],
    ['failed', () => Promise.reject(new Error('offline')), 'reserva'],
  ])('%s', async (_, promessa, resultado) => {
    expect(await comLimite(promessa(), 50, 'reserva')).toBe(resultado);
  });
});
