/*
 * Runs the navigation state against a real router, Ionic outlet and store, with two signals and a
 * replaceable leave guard standing in for the rest of the app. Actions are dispatched and awaited,
 * then the stored history is compared with the router's address, since the state changes the first
 * before the second and must bring them together again when a move fails. The other tests watch
 * what such a move leaves behind: dialogs, kept pages, opened windows and the reaction to the
 * phone button.
 */
import { Location } from '@angular/common';
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router, RouteReuseStrategy } from '@angular/router';
import { Capacitor } from '@capacitor/core';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { Platform } from '@ionic/angular/platform';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideStore, Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { CARREGANDO_SELECTOR, LOGADO_SELECTOR } from '../tokens';
import {
  AbrirEnderecoUrl,
  ModalAdicionado,
  ModalRemovido,
  NavegarPara,
  NavegarParaTelaLogin,
  VoltarParaTelaAnterior,
} from './navegacao.actions';
import { NavegacaoGuard } from './navegacao.guard';
import { NavegacaoState } from './navegacao.state';

const carregando = signal(false);
/**
 * Shared by the whole module, so a value set in one test would reach the next if the setup did not
 * reset it.
 */
const logado = signal(false);

@Component({
  template: `<input />`,
  host: { class: 'ion-page' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class TelaComponent {}

@Component({
  imports: [IonRouterOutlet],
  template: `<ion-router-outlet />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class RaizComponent {}

describe('NavegacaoState', () => {
  let store: Store;
  let router: Router;
  let sair: () => boolean | Promise<boolean>;
  let pagina: HTMLElement;

  // The default makes a dispatch that completes without a value resolve to null, where
  // firstValueFrom would otherwise reject.
  const enviar = (acao: object) => firstValueFrom(store.dispatch(acao), { defaultValue: null });
  const navegar = (caminho: string, nivel?: number) => enviar(new NavegarPara({ caminho, nivel }));
  const historico = () => store.selectSnapshot(NavegacaoState.historico).join(' ');
  // The router reports escaped addresses while the history holds plain ones, so they are decoded
  // before the two are compared.
  const endereco = () => decodeURIComponent(router.url);

  beforeEach(() => {
    vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    // The state listens to the phone button only on a native platform and decides this while it
    // starts, so the answer must be in place before the store is injected.
    vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
    sair = () => true;
    logado.set(false);
    // The arrow reads `sair` at each call, so a test can replace the answer after the routes have
    // been set up.
    const guardas = {
      canActivate: [NavegacaoGuard],
      canDeactivate: [NavegacaoGuard, () => sair()],
    };
    // Order matters, as the first matching route wins: `:tela` takes any single segment that the
    // named routes above it leave over. Two segments, as in /nao/existe, match nothing.
    TestBed.configureTestingModule({
      providers: [
        provideIonicAngular({ animated: false }),
        provideStore([NavegacaoState]),
        { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
        { provide: CARREGANDO_SELECTOR, useValue: () => carregando() },
        { provide: LOGADO_SELECTOR, useValue: () => logado() },
        provideRouter([
          { path: 'fechada', component: TelaComponent, canActivate: [() => false] },
          { path: 'quebrada', loadComponent: () => Promise.reject(new Error('offline')) },
          { path: 'conta', component: TelaComponent, data: { logado: true }, ...guardas },
          { path: 'login', component: TelaComponent, data: { logado: false }, ...guardas },
          { path: ':tela', component: TelaComponent, ...guardas },
          { path: '', pathMatch: 'full', component: TelaComponent, ...guardas },
        ]),
      ],
    });
    store = TestBed.inject(Store);
    router = TestBed.inject(Router);
    const fixture = TestBed.createComponent(RaizComponent);
    fixture.autoDetectChanges();
    pagina = fixture.nativeElement;
  });

  // Toasts are looked up in the whole document, so one left over would be found by the next test
  // in place of its own.
  afterEach(() => document.querySelectorAll('ion-toast').forEach((aviso) => aviso.remove()));

  it('moves the router and keeps the history', async () => {
    // The level 1 is needed: the history may already end in "/", and without it the request would
    // count as the current screen and never reach the router.
    await navegar('/', 1);
    await navegar('/a');
    const indo = navegar('/olá mundo');
    // At once: a link looks there for where it led.
    expect(historico()).toBe('/ /a /olá mundo');
    await indo;
    expect([historico(), endereco()]).toEqual(['/ /a /olá mundo', '/olá mundo']);
    await enviar(new VoltarParaTelaAnterior());
    expect([historico(), endereco()]).toEqual(['/ /a', '/a']);
    // Without a level of its own the login action uses 1, which drops all entries below. With one
    // entry left, the next step back returns before it touches the router.
    await enviar(new NavegarParaTelaLogin());
    expect([historico(), endereco()]).toEqual(['/login', '/login']);
    await enviar(new VoltarParaTelaAnterior());
    expect([historico(), endereco()]).toEqual(['/login', '/login']);
  });

  // Four ways to fail: a guard says no, the component does not load, no route matches, and the
  // route's data asks for a signed-in person.
  it.each(['/fechada', '/quebrada', '/nao/existe', '/conta'])(
    'takes %s back when it does not open, and goes on',
    async (caminho) => {
      await navegar('/', 1);
      await navegar('/a');
      await navegar('/b');
      await navegar(caminho);
      // The path was stored as a fourth entry before the router moved; the page agreed to be left
      // or was never asked, so only that last entry is taken off again.
      expect([historico(), endereco()]).toEqual(['/ /a /b', '/b']);
      // A replaced entry is lost: redirects rely on it.
      await navegar(caminho, -1);
      // Level -1 had put the path in the place of /b, giving "/ /a" and the path; taking off the
      // last entry leaves two.
      expect(historico()).toBe('/ /a');
      await navegar('/c');
      expect([historico(), endereco()]).toEqual(['/ /a /c', '/c']);
    },
  );

  // The stubbed fetch alone makes the difference: a rejected request leads to the toast, an HTML
  // answer to the alert.
  it.each([
    ['when the network is gone', 'ion-toast', () => Promise.reject(new TypeError('offline'))],
    ['when the app has been replaced', 'ion-alert', async () => new Response('<html></html>')],
  ])('says why a screen did not open %s', async (_, dialogo, resposta) => {
    vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(false);
    vi.spyOn(globalThis, 'fetch').mockImplementation(resposta);
    const programa = document.createElement('script');
    Object.assign(programa, { type: 'module', src: 'data:text/javascript,' });
    document.head.prepend(programa);
    await navegar('/quebrada');
    // The state does not wait for the explanation, so the dialog may appear only after the
    // navigation has resolved.
    const aviso = await vi.waitUntil(() => document.querySelector(dialogo));
    aviso.remove();
    programa.remove();
  });

  it('does not blame the connection for an address that does not exist', async () => {
    await navegar('/nao/existe');
    const aviso = await vi.waitUntil(() => document.querySelector('ion-toast'));
    // The router's code 4002 selects this text; any other failure would speak of the Internet
    // connection.
    expect(aviso.message).toBe('Este endereço não existe!');
  });

  it('runs one at a time, however long a question holds the first', async () => {
    await navegar('/', 1);
    await navegar('/a');
    let responder: ((sim: boolean) => void) | undefined;
    sair = () => new Promise((resolve) => (responder = resolve));
    const primeira = navegar('/b');
    const segunda = navegar('/c');
    const repetida = navegar('/c');
    // Only once the guard has been asked is there a question to hold open; answering earlier would
    // call an undefined `responder`.
    await vi.waitUntil(() => responder);
    await new Promise((resolve) => setTimeout(resolve, 400));
    // The first move has stored /b but not reached it, and /c shows nowhere: the second waits for
    // the first to end.
    expect([historico(), endereco()]).toEqual(['/ /a /b', '/a']);

    // Must come before the answer, because the queued move asks the guard again as soon as the
    // first one is done.
    sair = () => true;
    responder!(false);
    await primeira;
    expect([historico(), endereco()]).toEqual(['/ /a', '/a']);
    await Promise.all([segunda, repetida]);
    // There is one /c although it was requested twice: a path that is already last in the history
    // gives no move.
    expect([historico(), endereco()]).toEqual(['/ /a /c', '/c']);
  });

  it('stays where it was when going back is refused', async () => {
    await navegar('/', 1);
    await navegar('/a');
    sair = () => false;
    await enviar(new VoltarParaTelaAnterior());
    // The shorter history was stored first; as the router still stands at /a and not at "/", the
    // former one is put back.
    expect([historico(), endereco()]).toEqual(['/ /a', '/a']);
  });

  // Each row cuts the history differently, so the whole former one must return. Level 2 stores "/
  // /c", and merely taking off the last entry would leave "/" instead of "/ /a /b".
  it.each([['/c'], ['/c', 1], ['/c', 2], ['/c', -1], ['/a']] as [string, number?][])(
    'stays where it was when the page is not left: towards %s, level %s',
    async (caminho, nivel) => {
      await navegar('/', 1);
      await navegar('/a');
      await navegar('/b');
      sair = () => false;
      await navegar(caminho, nivel);
      expect([historico(), endereco()]).toEqual(['/ /a /b', '/b']);
      sair = () => true;
      // Going back must still work after the refusal, so the restored entries have to fit what the
      // router can reach.
      await enviar(new VoltarParaTelaAnterior());
      expect([historico(), endereco()]).toEqual(['/ /a', '/a']);
    },
  );

  it('lets neither the browser buttons nor another address change the screen', async () => {
    await navegar('/', 1);
    await navegar('/a');
    // Asked directly, the router moves without a new history, and the guard lets only the
    // history's current screen open.
    expect(await router.navigateByUrl('/b')).toBe(false);
    TestBed.inject(Location).back();
    await new Promise((resolve) => setTimeout(resolve, 100));
    expect([historico(), endereco()]).toEqual(['/ /a', '/a']);
  });

  it('opens a screen only to those whom its data allows', async () => {
    await navegar('/', 1);
    await navegar('/conta');
    expect(endereco()).toBe('/');
    logado.set(true);
    await navegar('/login');
    expect(endereco()).toBe('/');
    await navegar('/conta');
    expect(endereco()).toBe('/conta');
  });

  it('opens a screen anew once the history has dropped it, and as it was on the way back', async () => {
    let campo: HTMLInputElement | undefined;
    /** The field of the next screen, once that stands there alone. */
    const proximo = () =>
      vi.waitFor(() => {
        // Covered pages stay in the document but hidden. Requiring one visible field, other than
        // the last one returned, waits until the transition is over.
        const campos = pagina.querySelectorAll<HTMLInputElement>(
          '.ion-page:not(.ion-page-hidden) input',
        );
        expect(campos).toHaveLength(1);
        expect(campos[0]).not.toBe(campo);
        return (campo = campos[0]);
      });
    await navegar('/', 1);
    (await proximo()).value = 'início';
    await navegar('/a');
    (await proximo()).value = 'digitado';
    // Level 2 keeps one entry, so the history becomes "/ /b". The page of /a is still alive then,
    // because pages are released by the history before the move; the next move lets go of it.
    await navegar('/b', 2);
    await proximo();
    await navegar('/a');
    expect((await proximo()).value).toBe('');
    await navegar('/');
    expect((await proximo()).value).toBe('início');
    await vi.waitFor(() => expect(pagina.querySelectorAll('input').length).toBe(1));
  });

  it('opens no address that would run in the page', async () => {
    const abrir = vi.spyOn(window, 'open').mockReturnValue(null);
    await enviar(new AbrirEnderecoUrl({ url: ' javascript:alert(1)' }));
    expect(abrir).not.toHaveBeenCalled();
    await enviar(new AbrirEnderecoUrl({ url: 'tel:+5511999998888' }));
    expect(abrir).toHaveBeenCalledOnce();
  });

  it('goes back with the phone button, not under a dialog, and warns on the first screen', async () => {
    const tocar = () => {
      type Registrar = (prioridade: number, acao: (proxima: () => void) => void) => void;
      // Plays the platform's event and runs just the handler of priority 1, the one the state
      // registers, so nothing else can move the screen.
      const register: Registrar = (prioridade, acao) => prioridade === 1 && acao(() => undefined);
      TestBed.inject(Platform).backButton.next({ register } as never);
    };
    // Longer than the 50 ms for which presses are gathered, so a press that had an effect would
    // show by then.
    const umInstante = () => new Promise((resolve) => setTimeout(resolve, 100));
    await navegar('/', 1);
    await navegar('/a');

    store.dispatch(new ModalAdicionado());
    tocar();
    await umInstante();
    expect(historico()).toBe('/ /a');
    store.dispatch(new ModalRemovido());
    // A bouncing press counts once.
    tocar();
    tocar();
    await vi.waitFor(() => expect(historico()).toBe('/'));
    await umInstante();
    // Had both presses counted, the second would have met the first screen and brought up the
    // warning.
    expect(document.querySelector('ion-toast')).toBeNull();

    tocar();
    const aviso = await vi.waitUntil(() => document.querySelector('ion-toast'));
    expect(aviso.message).toBe('Pressione novamente para fechar o app');
    aviso.remove();
  });
});
