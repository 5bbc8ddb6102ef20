/*
 * Checks the version rules with fixed dates, so that the outcome doesn't depend on the day of the
 * run.
 */
import type { VersaoAplicativo } from './versao-aplicativo.model';
import { codigoVersao, deveAtualizar, nrCodigoVersao, sistemaDoNavegador } from './versao.rules';

const agora = new Date('2026-03-10T12:00:00Z');
/**
 * One day either side of agora; agora itself also serves as validade, to test the limit, which is
 * inclusive.
 */
const ontem = new Date('2026-03-09T12:00:00Z');
const amanha = new Date('2026-03-11T12:00:00Z');

it.each<[caso: string, atual: VersaoAplicativo['atual'], validade: Date | null, sugere: boolean]>([
  ['current on this platform', { web: true }, null, false],
  ['current elsewhere only', { android: true }, null, true],
  ['current nowhere', undefined, null, true],
  ['outdated but still valid', {}, amanha, true],
  ['valid until this very moment', {}, agora, true],
  ['expired: blocked, not offered', {}, ontem, false],
])('offers an update: %s', (_caso, atual, validade, sugere) => {
  expect(deveAtualizar({ versao: '0.17.5', atual }, 'web', validade, agora)).toBe(sugere);
});

// An iPad says "CPU OS" without "iPhone" before it, so it falls through to web with an empty
// version.
it.each([
  ['Mozilla/5.0 (Linux; Android 14; Pixel 8)', 'android', '14'],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 16_5 like Mac OS X)', 'ios', '16_5'],
  ['Mozilla/5.0 (iPad; CPU OS 16_5 like Mac OS X)', 'web', ''],
  ['Mozilla/5.0 (X11; Linux x86_64) Chrome/156.0', 'web', ''],
])('knows the system of %s', (userAgent, plataforma, versao) => {
  expect(sistemaDoNavegador(userAgent)).toEqual({ plataforma, versao });
});

it('compares versions as numbers', () => {
  // The parts 0, 17 and 5 become 00, 17 and 05.
  expect(codigoVersao('0.17.5')).toBe('001705');
  expect(codigoVersao(null)).toBe('');
  // 10210 against 10209; compared as text, "1.2.10" would come before "1.2.9".
  expect(nrCodigoVersao('1.2.10')).toBeGreaterThan(nrCodigoVersao('1.2.9'));
});
