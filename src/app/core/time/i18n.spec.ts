/*
 * Moves a real browser between time zones and checks that dates follow the establishment's zone,
 * not the device's. The zone override has to come before setarTimeZone, which reads the device's
 * zone at each call. The last two tests need no injector and check the zone labels and the offset
 * guard on a plain I18n.
 */
import { TestBed } from '@angular/core/testing';
import { cdp } from 'vitest/browser';
import { FormatarDados } from '../format/formatar-dados';
import { I18N } from '../tokens';
import { I18n } from './i18n';

/** Puts the browser into a zone, as if the device were there. */
function viajar(timezoneId: string): Promise<unknown> {
  const navegador = cdp() as unknown as { send(comando: string, dados: object): Promise<unknown> };
  return navegador.send('Emulation.setTimezoneOverride', { timezoneId });
}

describe('I18n on a device in Manaus', () => {
  let i18n: I18n;
  let formatarDados: FormatarDados;

  beforeEach(async () => {
    await viajar('America/Manaus');
    // The token resolves to the same instance the test changes, so the zone set below is the one
    // its consumers see.
    TestBed.configureTestingModule({ providers: [{ provide: I18N, useExisting: I18n }] });
    i18n = TestBed.inject(I18n);
    formatarDados = TestBed.inject(FormatarDados);
    i18n.setarTimeZone('America/Sao_Paulo');
    await i18n.setarIdiomaLocalizacao();
  });
  afterEach(() => viajar(''));

  // São Paulo is three hours behind UTC in July 2024, so 09:00 is 12:00Z; in December 2018 summer
  // time makes it two, so 11:00Z.
  it.each([
    ['2024-07-01 09:00', '2024-07-01T12:00:00.000Z'],
    ['2018-12-01 09:00', '2018-12-01T11:00:00.000Z'],
  ])('reads and shows %s as the establishment in São Paulo means it', (texto, instante) => {
    expect(new Date(instante).getTimezoneOffset()).toBe(240);
    expect(formatarDados.parseDate(texto)?.toISOString()).toBe(instante);
    expect(formatarDados.formatarData(new Date(instante), 'yyyy-MM-dd HH:mm')).toBe(texto);
  });

  it('knows the zone of the device and takes only zones on offer', async () => {
    expect(i18n.TIMEZONE_BROWSER).toBe('America/Manaus');
    // Manaus is one hour behind São Paulo.
    expect(formatarDados.offsetHorario()).toBe(-1);
    i18n.setarTimeZone('Europe/Paris');
    expect(i18n.TIMEZONE).toBe('America/Sao_Paulo');
    // UTC is not on offer, so the device's zone becomes the first entry with offset 0,
    // Europe/London.
    await viajar('UTC');
    i18n.setarTimeZone('Asia/Tokyo');
    expect([i18n.TIMEZONE, i18n.TIMEZONE_BROWSER]).toEqual(['Asia/Tokyo', 'Europe/London']);
  });
});

it('offers each zone with its standard hour', () => {
  // The table counts minutes behind UTC, so the sign turns: -720 becomes +12 hours, 60 becomes -1.
  const rotulos = Object.fromEntries(
    new I18n().obterOpcoesTimeZones().map(({ valor, label }) => [valor, label]),
  );
  expect(rotulos).toMatchObject({
    'Pacific/Nauru': 'GMT+12:00',
    'Europe/London': 'GMT',
    'Atlantic/Madeira': 'GMT-01:00',
    'America/Sao_Paulo': 'GMT-03:00',
  });
});

it('corrects the clock by a known difference only', () => {
  const i18n = new I18n();
  i18n.DIFERENCA_HORARIO = 3_600_000;
  expect(i18n.obterHorarioAtual().getTime() - Date.now()).toBeGreaterThan(3_590_000);
  i18n.DIFERENCA_HORARIO = NaN;
  expect(Math.abs(i18n.obterHorarioAtual().getTime() - Date.now())).toBeLessThan(5000);
});
