/*
 * Checks which establishment the app starts with, from the phone package, the list on the page and
 * the pin in local storage.
 */
import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { montarNucleo } from '../../../testing/nucleo';
import { LocalStorage } from '../../core/device/local-storage';
import { PONTE_NATIVA } from '../../core/device/ponte-nativa';
import { inicializarAplicativo } from './inicializar-aplicativo';
import { EstabelecimentosState } from '../states/estabelecimentos.state';

const pagina = globalThis as Record<string, unknown>;

it.each([
  ["in an establishment's phone app, that one", true, 'salao', 'salao'],
  ['in the phone app of all establishments, the pinned one', true, 'base', 'clinica'],
  ['in a browser, the pinned one', false, 'salao', 'clinica'],
])('starts with the establishment: %s', async (_nome, nativo, packageName, esperado) => {
  // The start-up code finds this list on the global object, so it must be there before
  // inicializarAplicativo runs.
  pagina['ESTABELECIMENTOS'] = {
    salao: { pacote: 'salao', id: 'salao', projeto: '' },
    base: { pacote: 'base', id: '', projeto: '' },
  };
  const local = new LocalStorage();
  await local.clear();
  // Each case has the same pin, so salao in the first one shows that an establishment's own app
  // goes before it.
  await local.set('ESTABELECIMENTO_TARVO', 'clinica');
  // The app gets this very storage, with the pin already in it.
  const { store } = montarNucleo({
    estados: [EstabelecimentosState],
    providers: [
      { provide: PONTE_NATIVA, useValue: { getPackage: async () => ({ packageName }) } },
      { provide: LocalStorage, useValue: local },
    ],
  });
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(nativo);

  await TestBed.runInInjectionContext(inicializarAplicativo);
  expect(store.selectSnapshot(EstabelecimentosState.estabelecimentoAplicativo)).toBe(esperado);
  vi.restoreAllMocks();
  // The list is global and would otherwise outlive the case.
  delete pagina['ESTABELECIMENTOS'];
});
