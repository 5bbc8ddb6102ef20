/*
 * Sends three plain actions through a store that has the plugin but no states, and compares
 * everything written to the console.
 */
import { TestBed } from '@angular/core/testing';
import { provideStore, Store, withNgxsPlugin } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { LogAcoesPlugin } from './log-acoes.plugin';

const acao = (type: string, payload?: unknown) => ({ type, payload });

it('logs finished actions without their secrets', async () => {
  TestBed.configureTestingModule({
    providers: [provideStore([], withNgxsPlugin(LogAcoesPlugin))],
  });
  const store = TestBed.inject(Store);
  // Set up after the store exists, so that only the actions dispatched below are counted.
  const log = vi.spyOn(console, 'log').mockImplementation(() => undefined);
  await firstValueFrom(store.dispatch(acao('[Tela] Abrir', { id: 1, token: 'segredo' })));
  await firstValueFrom(store.dispatch(acao('[Conta] Login com Token', 'segredo')));
  await firstValueFrom(store.dispatch(acao('[Conta] Sair')));
  // A secret field is cut out of the first payload; the second is dropped whole because its type
  // contains "Token"; a missing payload is written as an empty text.
  expect(log.mock.calls).toEqual([
    ['[Tela] Abrir', { id: 1 }],
    ['[Conta] Login com Token', ''],
    ['[Conta] Sair', ''],
  ]);
  log.mockRestore();
});
