/*
 * Drives MessagingState through a real store, with subjects and mocks in place of the push
 * channel, so that each test decides when a token or a message arrives. `iniciar` builds a new
 * injector and store, while `celular` and the stored topics outlive it; the last test uses this to
 * play a restart.
 */
import { provideZonelessChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideStore, Store } from '@ngxs/store';
import { firstValueFrom, Subject } from 'rxjs';
import { FirestoreService } from '../data/firestore.service';
import { LocalStorage } from '../device/local-storage';
import {
  AdicionarTopico,
  DesabilitarNotificacoes,
  HabilitarNotificacoes,
  RemoverNotificacoes,
  RemoverTodosTopicos,
} from './messaging.actions';
import { MessagingState } from './messaging.state';
import { PUSH } from './push.service';

/** Stands in for the phone: what the plug-in would tell. */
const celular = {
  preparar: vi.fn(async () => true),
  token$: new Subject<string | null>(),
  mensagens$: new Subject<unknown>(),
  encerrar: vi.fn(async () => undefined),
  topicos: { assinar: vi.fn(async () => undefined), cancelar: vi.fn(async () => undefined) },
};

function iniciar() {
  // The reset allows a second call within one test, since TestBed cannot be configured again once
  // something was injected.
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provideZonelessChangeDetection(),
      { provide: PUSH, useValue: celular },
      { provide: FirestoreService, useValue: { jsonParse: JSON.parse } },
      provideStore([MessagingState]),
    ],
  });
  const store = TestBed.inject(Store);
  return {
    // Rejects when an action fails, which the topics test relies on.
    executar: (...acoes: object[]) => firstValueFrom(store.dispatch(acoes)),
    mensagens: () => store.selectSnapshot(MessagingState.mensagens),
    topicos: () => store.selectSnapshot(MessagingState.topicos),
    token: () => store.selectSnapshot(MessagingState.token),
  };
}

const avisos = vi.spyOn(console, 'warn').mockImplementation(() => undefined);

it('counts each message once, however often notifications are enabled, and none after disabling', async () => {
  const { executar, mensagens, token } = iniciar();
  // Three enablings, two of them overlapping, must leave a single subscription: the one message
  // below may appear only once.
  await Promise.all([executar(new HabilitarNotificacoes()), executar(new HabilitarNotificacoes())]);
  await executar(new HabilitarNotificacoes());
  celular.token$.next('abc');
  celular.mensagens$.next({ json: '{"id":"1"}' });
  expect(token()).toBe('abc');
  expect(mensagens()).toEqual([{ id: '1' }]);

  // The first two carry no `json` text, the third fails in the parser. Each warns once, and the
  // stream goes on, as the message with id 2 shows.
  for (const invalida of [undefined, {}, { json: '{' }]) celular.mensagens$.next(invalida);
  expect(mensagens()).toHaveLength(1);
  expect(avisos).toHaveBeenCalledTimes(3);

  // An equal copy is another object, so it removes nothing; the object taken from the state does.
  await executar(new RemoverNotificacoes([{ id: '1' }]));
  expect(mensagens()).toHaveLength(1);
  celular.mensagens$.next({ json: '{"id":"2"}' });
  await executar(new RemoverNotificacoes([mensagens()[0]]));
  expect(mensagens()).toEqual([{ id: '2' }]);

  await executar(new DesabilitarNotificacoes());
  celular.mensagens$.next({ json: '{"id":"3"}' });
  expect([token(), mensagens()]).toEqual([null, []]);
});

it('does not listen when it was disabled while the question was open', async () => {
  const { executar, mensagens } = iniciar();
  let responder!: (aceita: boolean) => void;
  // Holds the answer back until `responder` is called, which leaves room for disabling in between.
  celular.preparar.mockReturnValueOnce(new Promise((resolve) => (responder = resolve)));
  const habilitado = executar(new HabilitarNotificacoes());
  // Closes the subscription that the pending enabling holds; the late `true` then finds it closed
  // and nothing is subscribed.
  await executar(new DesabilitarNotificacoes());
  responder(true);
  await habilitado;
  celular.mensagens$.next({ json: '{"id":"1"}' });
  expect(mensagens()).toEqual([]);
});

it('remembers its topics until the device has left every one of them', async () => {
  const primeira = iniciar();
  await primeira.executar(new AdicionarTopico('a'), new AdicionarTopico('b'));
  await primeira.executar(new AdicionarTopico('a'));

  const segunda = iniciar();
  // The store does not wait for the stored topics to be read, so the test has to.
  await vi.waitFor(() => expect(segunda.topicos()).toEqual(['a', 'b']));
  // Only the first of the two cancellations fails, yet both topics stay listed, so the next
  // attempt cancels both again.
  celular.topicos.cancelar.mockRejectedValueOnce(new Error('sem rede'));
  await expect(segunda.executar(new RemoverTodosTopicos())).rejects.toThrow('sem rede');
  expect(segunda.topicos()).toEqual(['a', 'b']);
  await segunda.executar(new RemoverTodosTopicos());
  expect(segunda.topicos()).toEqual([]);
  // An empty list leaves no key behind, rather than a stored `[]`.
  expect(await TestBed.inject(LocalStorage).get('messaging-topics')).toBeNull();
});
