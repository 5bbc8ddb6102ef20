/*
 * Restarts the regional settings on one browser storage and checks what each start finds. The fake
 * device clock runs an hour ahead, so the first start has to measure the offset and the second has
 * to read it back from LocalStorage. The table then drives country and date language from the
 * browser's language alone.
 */
import { TestBed } from '@angular/core/testing';
import { montarNucleo } from '../../../testing/nucleo';
import { LocalStorage } from '../device/local-storage';
import { I18nAppService } from './i18n-app.service';

const HORA = 3_600_000;

/** The app starts, on what earlier starts left on the device. */
function iniciar(): I18nAppService {
  TestBed.resetTestingModule();
  montarNucleo();
  return TestBed.inject(I18nAppService);
}

beforeEach(() => new LocalStorage().clear());
afterEach(() => vi.useRealTimers());

it('follows the server clock, also at the next start without a network', async () => {
  // Read before the fake clock is installed, so it stays the true time to compare with.
  const agora = Date.now();
  // The device is an hour ahead.
  vi.useFakeTimers({ toFake: ['Date'], now: agora + HORA, shouldAdvanceTime: true });
  const online = iniciar();
  await online.setarDiferencaHorarioServidor();
  expect(Math.abs(online.DIFERENCA_HORARIO + HORA)).toBeLessThan(2000);

  const offline = iniciar();
  // No server is asked here: loading the language also loads the stored offset.
  await offline.setarIdiomaLocalizacao();
  expect(offline.DIFERENCA_HORARIO).toBe(online.DIFERENCA_HORARIO);
  expect(Math.abs(offline.obterHorarioAtual().getTime() - agora)).toBeLessThan(5000);
});

it.each([
  ['it-IT', '+39', 'it'],
  ['es-ES', '+55', 'es'],
  ['pt-BR', '+55', 'pt-BR'],
  ['', '+55', 'pt-BR'],
])('speaks to a device in "%s"', async (idioma, pais, locale) => {
  vi.spyOn(navigator, 'language', 'get').mockReturnValue(idioma);
  const i18n = iniciar();
  await i18n.setarIdiomaLocalizacao();
  await i18n.setarOpPais();
  expect([i18n.OP_PAIS?.valor, i18n.LOCALE?.code]).toEqual([pais, locale]);
});
