/*
 * Runs the sign-in actions through the store and `AuthService` against a local back end, then
 * checks what ended up in `AuthState` and which toasts were shown. A test begins with `montar`,
 * which waits until the kept sign-in has been read. Answers to the code prompt are queued in
 * `respostasAlerta` before the action that asks for them. To play another tab or the server, tests
 * post on the broadcast channels, edit the identity client's own IndexedDB store or call the
 * identity server directly.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER, filter, firstValueFrom } from 'rxjs';
import { ENDERECO, ambienteDeTeste, criarIdentidade } from '../../../testing/backend';
import { montarNucleo, type OpcoesNucleo } from '../../../testing/nucleo';
import {
  AtualizarAutenticacao,
  Deslogar,
  LoginComTelefone,
  LoginComToken,
  SetarAuthConfig,
  ValidarCodigoSms,
} from './auth.actions';
import { AuthService } from './auth.service';
import { AuthState } from './auth.state';
import { LoginNativoService } from './login-nativo.service';

const numero = '+5511988887777';
/** What the captcha field gives; the local back end asks for no proof. */
const captcha = { type: 'recaptcha', verify: async () => 'captcha', _reset: () => undefined };
const CODIGO_ERRADO = 'Código de verificação inválido, informe o último código recebido via SMS!';

/**
 * What the prompt gives when it is confirmed, with the code under the name of its field.
 */
const digitar = (codigo: string) => ({ role: 'confirmar', data: { values: { codigo } } });

/**
 * Resolves only once `carregando` is false. An action dispatched earlier could have its result
 * overwritten by the identity that `iniciar` reads from the device.
 */
async function montar(opcoes?: OpcoesNucleo) {
  const nucleo = montarNucleo(opcoes);
  const { store } = nucleo;
  await firstValueFrom(
    store.select(AuthState.carregando).pipe(filter((carregando) => !carregando)),
  );
  return {
    ...nucleo,
    // A refused sign-in completes as well, since the actions catch their errors; tests must look
    // at the state and the toasts.
    executar: (acao: object) => firstValueFrom(store.dispatch(acao)),
    usuario: () => store.selectSnapshot(AuthState.usuario),
  };
}

it('asks for the SMS code until it is right', async () => {
  const { executar, modais, usuario } = await montar();
  // Five digits are turned away for their length, `000000` comes back as `CODIGO_INVALIDO` and
  // opens the prompt again, and the third answer signs in. Both refusals leave a toast, in this
  // order.
  modais.respostasAlerta.push(digitar('12345'), digitar('000000'), digitar('123456'));
  await executar(new LoginComTelefone({ numero, captcha }));
  expect(modais.toasts).toEqual([
    'O código informado deve possuir 6 dígitos numéricos!',
    CODIGO_ERRADO,
  ]);
  expect(usuario()).toMatchObject({
    tipo: 'telefone',
    telefone: numero,
    token: expect.any(String),
  });

  // Giving up ends the prompt without a code, so nothing is written. `toBe` below demands the very
  // same object, which a rewritten identity would not be.
  modais.respostasAlerta.push({ role: 'cancelar' });
  const antes = usuario();
  await executar(new LoginComTelefone({ numero: '+5511988886666', captcha }));
  expect(usuario()).toBe(antes);
});

it('asks for the same code again when the network was gone', async () => {
  const { executar, modais, usuario } = await montar();
  modais.respostasAlerta.push(digitar('123456'), digitar('123456'));
  const fetch = vi.spyOn(globalThis, 'fetch');
  // Two answers are left only when the first prompt opens, so the one failing request is the check
  // of the first code. Failing earlier would hit the request that sends the SMS.
  modais.alertCustom = ((original) => async (opcoes) => {
    if (modais.respostasAlerta.length === 2) fetch.mockRejectedValueOnce(new TypeError('offline'));
    return original(opcoes);
  })(modais.alertCustom);
  await executar(new LoginComTelefone({ numero, captcha }));
  expect(modais.toasts).toEqual([expect.stringContaining('conectado a Internet')]);
  expect(usuario()).toMatchObject({ telefone: numero });
});

it('says why the code could not be sent', async () => {
  const { executar, modais, usuario } = await montar();
  // The number is refused before any prompt opens, so no answer is queued.
  await executar(new LoginComTelefone({ numero: '+55', captcha }));
  expect(modais.toasts).toEqual(['Número de telefone inválido!']);
  expect(usuario()).toBeNull();
});

it('takes the code from a screen of its own, for the profile only when asked so', async () => {
  const { executar, modais, store, usuario } = await montar();
  // With `etapas` the action ends once the code is sent. `ValidarCodigoSms` carries nothing but
  // the code, so the target field is remembered from here.
  await executar(new LoginComTelefone({ numero, captcha, etapas: true, atualizar: true }));
  await executar(new ValidarCodigoSms('000000'));
  expect(modais.toasts).toEqual([CODIGO_ERRADO]);
  // The wrong code did not use up the confirmation: the second attempt needs no new SMS.
  await executar(new ValidarCodigoSms('123456'));
  expect(store.selectSnapshot(AuthState.atualizar)).toMatchObject({ telefone: numero });
  // The client does have a signed-in user by now, but `acompanhar` ignores its changes while
  // `usuario` is null.
  expect(usuario()).toBeNull();
});

it('signs nobody out for a code that was not asked for', async () => {
  const { entrar, executar, modais, usuario } = await montar();
  await entrar();
  const antes = usuario();
  await executar(new ValidarCodigoSms('123456'));
  expect(usuario()).toBe(antes);
  expect(modais.toasts).toEqual(['Solicite um novo código!']);
});

it('keeps who signed in with a token across restarts, until he signs out', async () => {
  const primeiro = await montar();
  const { ambiente } = primeiro;
  const { uid, customToken } = await criarIdentidade(ambiente, numero);
  await primeiro.executar(new LoginComToken('errado'));
  expect(primeiro.usuario()).toBeNull();
  await primeiro.executar(new LoginComToken(customToken));
  expect(primeiro.usuario()?.id).toBe(uid);

  // A restart: new services over the same `ambiente`, so the identity has to come from what the
  // client stored.
  TestBed.resetTestingModule();
  // The client keeps its stored user when the network fails; a refusal by the server would remove
  // it.
  const rede = vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  expect((await montar({ ambiente })).usuario()?.id).toBe(uid);
  rede.mockRestore();

  TestBed.resetTestingModule();
  const segundo = await montar({ ambiente });
  expect(segundo.usuario()).toMatchObject({ id: uid, telefone: numero });
  await segundo.executar(new Deslogar());
  expect(segundo.usuario()).toBeNull();

  TestBed.resetTestingModule();
  expect((await montar({ ambiente })).usuario()).toBeNull();
});

it('is signed out at once by another tab, but not by old news or for somebody else', async () => {
  const { ambiente, executar, usuario } = await montar();
  const { uid, customToken } = await criarIdentidade(ambiente, numero);
  await executar(new LoginComToken(customToken));
  const outraAba = new BroadcastChannel('saidas');
  // Right person, but 60 s old, beyond the 5 s of `VALIDADE_SAIDA`. The next message is fresh but
  // names somebody else.
  outraAba.postMessage({ uid, quando: Date.now() - 60_000 });
  outraAba.postMessage({ uid: 'outro', quando: Date.now() });
  // Messages arrive in their order: the service has had both when this one is back.
  const depois = new BroadcastChannel('saidas');
  // A channel does not hear its own messages, hence the second one. The service ignores `fim` too.
  await new Promise((chegou) => {
    depois.onmessage = chegou;
    outraAba.postMessage({ uid: 'fim', quando: 0 });
  });
  expect(usuario()?.id).toBe(uid);

  // Both conditions hold now: the client signs out, and `acompanhar` clears `usuario` when it
  // hears of it.
  outraAba.postMessage({ uid, quando: Date.now() });
  await vi.waitFor(() => expect(usuario()).toBeNull());
  outraAba.close();
  depois.close();
});

it('renews the token, and signs out whose account is gone', async () => {
  const { ambiente, entrar, executar, store, usuario } = await montar();
  const cliente = TestBed.inject(AuthService);
  // The time of issue, in whole seconds, is all that tells two tokens apart.
  const umSegundo = () => new Promise((resolve) => setTimeout(resolve, 1100));
  await entrar();
  const primeiro = usuario()!;

  // The client renews tokens by itself: readers would start again with each.
  await umSegundo();
  // Called on the service, not as an action: the client has a new token, but the one in the state
  // is not near its end and stays.
  await cliente.atualizarAutenticacao();
  expect(usuario()).toBe(primeiro);
  await executar(new AtualizarAutenticacao());
  const segundo = usuario()!;
  expect(segundo).toMatchObject({ id: primeiro.id });
  expect(segundo.token).not.toBe(primeiro.token);

  // One that ran out while the device slept is replaced at once.
  const estado = store.snapshot();
  // `exp` counts seconds, so 1 lies just after the start of 1970 and the next token change must
  // replace the identity.
  const vencido = { ...segundo, permissoes: { exp: 1 } };
  store.reset({ ...estado, AuthState: { ...estado.AuthState, usuario: vencido } });
  await umSegundo();
  await cliente.atualizarAutenticacao();
  await vi.waitFor(() => expect(usuario()?.token).not.toBe(segundo.token));

  // With the account deleted, the renewal below fails and the action writes nothing. The client
  // then drops its user, and `acompanhar` turns that into null, a little later than the action
  // ends.
  await chamarIdentidade('accounts:delete', ambiente.firebase.projectId, {
    idToken: usuario()?.token,
  });
  await executar(new AtualizarAutenticacao());
  await vi.waitFor(() => expect(usuario()).toBeNull());
});

it('knows at once who signed in with another tab, whose reads may go through this one', async () => {
  // The client's own look at the store, now and then.
  vi.useFakeTimers({ toFake: ['setInterval'] });
  const { entrar, executar, usuario } = await montar();
  await entrar();
  const { id } = usuario()!;
  // The records are copied while signed in and put back after signing out, which leaves the store
  // as another tab's sign-in would.
  const login = await usarLoginGuardado('readonly', (loja) => loja.getAll());
  await executar(new Deslogar());
  await usarLoginGuardado('readwrite', (loja) => login.map((um) => loja.put(um)));

  const cliente = await TestBed.inject(AuthService).obterAuth();
  // The client has not noticed the records yet, so what follows is due to the message.
  expect(cliente.currentUser).toBeNull();
  const outraAba = new BroadcastChannel('entradas');
  outraAba.postMessage(id);
  await vi.waitFor(() => expect(cliente.currentUser?.uid).toBe(id));
  // `acompanhar` does nothing while nobody is signed in; this identity arrives through
  // `entrouEmOutraAba$`.
  await vi.waitFor(() => expect(usuario()?.id).toBe(id));
  outraAba.close();
  vi.useRealTimers();
});

it('follows another tab that signs out', async () => {
  const { entrar, usuario } = await montar();
  await entrar();
  expect(usuario()).not.toBeNull();
  // No message is sent here: the client has to find the emptied store by its own polling.
  await usarLoginGuardado('readwrite', (loja) => loja.clear());
  await vi.waitFor(() => expect(usuario()).toBeNull());
});

it("verifies a tenant's phone numbers in the tenant's project, for an identity of the main one", async () => {
  const tenant = ambienteDeTeste().firebase;
  // Plays the native shell: sends the SMS from the tenant's project and never verifies by itself.
  const telefone = async (phoneNumber: string) => {
    const envio = await chamarIdentidade('accounts:sendVerificationCode', tenant.projectId, {
      phoneNumber,
    });
    return { idVerificacao: envio.sessionInfo, autoVerificacao$: NEVER };
  };
  const { ambiente, executar } = await montar({
    providers: [{ provide: LoginNativoService, useValue: { telefone } }],
  });
  // A second client is opened only because this `projectId` differs from the main one.
  await executar(new SetarAuthConfig(tenant));
  // Called directly, since the action would take the web path outside a native shell.
  const confirmacao = await TestBed.inject(AuthService).loginTelefone(numero);
  await expect(confirmacao.validarCodigo('000000')).rejects.toThrow('codigo-invalido');
  const user = await confirmacao.validarCodigo('123456');
  // The uid is the one the main project has for this number, which shows that the tenant's
  // identity was exchanged.
  expect(user?.uid).toBe((await criarIdentidade(ambiente, numero)).uid);
});

async function chamarIdentidade(chamada: string, projeto: string, body: object) {
  const url = `${ENDERECO}/identitytoolkit.googleapis.com/v1/${chamada}?key=${projeto}`;
  const resposta = await fetch(url, { method: 'POST', body: JSON.stringify(body) });
  expect(resposta.ok).toBe(true);
  return resposta.json();
}

/** All tabs share the identity client's store. */
async function usarLoginGuardado(
  modo: IDBTransactionMode,
  usar: (loja: IDBObjectStore) => unknown,
): Promise<unknown[]> {
  // Opened without a version, which takes the database as it is. The identity client must have
  // created it before, or the object store below would be missing.
  const banco = await new Promise<IDBDatabase>((resolve, reject) => {
    const pedido = indexedDB.open('firebaseLocalStorageDb');
    pedido.onsuccess = () => resolve(pedido.result);
    pedido.onerror = () => reject(pedido.error);
  });
  const transacao = banco.transaction('firebaseLocalStorage', modo);
  const pedido = usar(transacao.objectStore('firebaseLocalStorage'));
  // Waits for the whole transaction, not just the request, so that writes are committed before
  // anybody looks for them.
  await new Promise((resolve) => (transacao.oncomplete = resolve));
  banco.close();
  // Meaningful for `getAll` alone; callers that write ignore it.
  return (pedido as IDBRequest<unknown[]>).result;
}
