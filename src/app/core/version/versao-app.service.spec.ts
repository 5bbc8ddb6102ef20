/*
 * Drives the update check through three page loads in a row against one seeded record, then the
 * download calls without a phone app.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, toArray } from 'rxjs';
import { ambienteDeTeste, semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { LocalStorage } from '../device/local-storage';
import { VersaoAppService } from './versao-app.service';

const ambiente = ambienteDeTeste();

beforeEach(() => new LocalStorage().clear());

it('reloads an outdated page once, then asks the user to do it', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => undefined);
  // Without the key web in atual and without validade, the record counts as outdated but not
  // expired.
  const registro = { versao: '0.17.5', atual: { android: true } };
  await semear(ambiente, { '/versoesAplicativo/0.17.5': registro });
  // A new injector each time, so the service forgets everything: what the first pass stored turns
  // the later ones into a request.
  for (const feito of ['recarrega', 'pede', 'pede']) {
    TestBed.resetTestingModule();
    const { modais } = montarNucleo({ ambiente });
    const versaoApp = TestBed.inject(VersaoAppService);
    const abrirPagina = vi.fn();
    // A stub on the instance, since a real reload would end the test.
    Object.assign(versaoApp, { abrirPagina });
    await versaoApp.verificarSugerirAtualizacao();
    expect(abrirPagina).toHaveBeenCalledTimes(feito === 'recarrega' ? 1 : 0);
    expect(modais.alertas).toHaveLength(feito === 'pede' ? 1 : 0);
  }
});

it('has nothing to download in a browser', async () => {
  montarNucleo();
  const versaoApp = TestBed.inject(VersaoAppService);
  // One value and then the end, so toArray gives a single 100.
  expect(await firstValueFrom(versaoApp.deployDownloadUpdate().pipe(toArray()))).toEqual([100]);
  expect(await versaoApp.deployCheckForUpdate()).toBeNull();
  expect(await versaoApp.deployExtractUpdate()).toBe(false);
  expect(await versaoApp.deployVersoesArmazenadas()).toBe(0);
});
