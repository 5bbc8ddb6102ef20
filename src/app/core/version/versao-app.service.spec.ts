import { provideZonelessChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngxs/store';
import { firstValueFrom, toArray } from 'rxjs';
import { ambienteDeTeste, semear } from '../../../testing/backend';
import { BancoDadosService } from '../data/banco-dados.service';
import { CACHE_EM_MEMORIA } from '../data/firebase';
import { InternetState } from '../device/internet.state';
import { LocalStorage } from '../device/local-storage';
import { ModaisService } from '../dialogs/modais.service';
import { I18nAppService } from '../time/i18n-app.service';
import { AMBIENTE, BLOQUEAR_BD_SELECTOR, I18N, OBTER_DOC_FN, USUARIO_SELECTOR } from '../tokens';
import { VersaoAppService } from './versao-app.service';

const HORA = 3_600_000;
const ambiente = ambienteDeTeste();
const alerta = vi.fn(async () => undefined);

function iniciar() {
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provideZonelessChangeDetection(),
      { provide: AMBIENTE, useValue: ambiente },
      { provide: CACHE_EM_MEMORIA, useValue: true },
      { provide: ModaisService, useValue: { alerta } },
      { provide: USUARIO_SELECTOR, useValue: () => null },
      { provide: BLOQUEAR_BD_SELECTOR, useValue: () => false },
      { provide: I18N, useExisting: I18nAppService },
      {
        provide: OBTER_DOC_FN,
        useFactory: (bd: BancoDadosService) => bd.obterDoc.bind(bd),
        deps: [BancoDadosService],
      },
      provideStore([InternetState]),
    ],
  });
  return TestBed;
}

beforeEach(() => new LocalStorage().clear());
afterEach(() => vi.useRealTimers());

it('reloads an outdated page once, then asks the user to do it', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => undefined);
  const registro = { versao: '0.17.5', atual: { android: true } };
  await semear(ambiente, { '/versoesAplicativo/0.17.5': registro });
  for (const vezes of [0, 1, 2]) {
    const versaoApp = iniciar().inject(VersaoAppService);
    const abrirPagina = vi.fn();
    Object.assign(versaoApp, { abrirPagina });
    await versaoApp.verificarSugerirAtualizacao();
    expect(abrirPagina).toHaveBeenCalledTimes(vezes === 0 ? 1 : 0);
    expect(alerta).toHaveBeenCalledTimes(vezes);
  }
});

it('has nothing to download in a browser', async () => {
  const versaoApp = iniciar().inject(VersaoAppService);
  expect(await firstValueFrom(versaoApp.deployDownloadUpdate().pipe(toArray()))).toEqual([100]);
  expect(await versaoApp.deployCheckForUpdate()).toBeNull();
  expect(await versaoApp.deployExtractUpdate()).toBe(false);
  expect(await versaoApp.deployVersoesArmazenadas()).toBe(0);
});

it('follows the server clock, also at the next start without a network', async () => {
  const agora = Date.now();
  // The device is an hour ahead.
  vi.useFakeTimers({ toFake: ['Date'], now: agora + HORA, shouldAdvanceTime: true });
  const online = iniciar().inject(I18nAppService);
  await online.setarDiferencaHorarioServidor();
  expect(Math.abs(online.DIFERENCA_HORARIO + HORA)).toBeLessThan(2000);

  const offline = iniciar().inject(I18nAppService);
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
  const i18n = iniciar().inject(I18nAppService);
  await i18n.setarIdiomaLocalizacao();
  await i18n.setarOpPais();
  expect([i18n.OP_PAIS?.valor, i18n.LOCALE?.code]).toEqual([pais, locale]);
});
