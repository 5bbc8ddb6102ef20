import { Injectable, Injector, inject } from '@angular/core';
import { deleteApp, initializeApp, type FirebaseApp } from 'firebase/app';
import {
  FacebookAuthProvider,
  PhoneAuthProvider,
  browserLocalPersistence,
  browserPopupRedirectResolver,
  connectAuthEmulator,
  indexedDBLocalPersistence,
  initializeAuth,
  onAuthStateChanged,
  onIdTokenChanged,
  signInWithCredential,
  signInWithCustomToken,
  signInWithPhoneNumber,
  signInWithPopup,
  signOut,
  type ApplicationVerifier,
  type Auth,
  type AuthCredential,
  type User,
} from 'firebase/auth';
import { Observable, ReplaySubject, Subject, firstValueFrom, of, switchMap, take } from 'rxjs';
import { Conexao } from '../data/conexao';
import { canalEntreAbas } from '../device/canal-entre-abas';
import { ModaisService } from '../dialogs/modais.service';
import { AMBIENTE, FN_CUSTOM_TOKEN } from '../tokens';
import type { ProjetoFirebase } from './auth.actions';
import { LoginNativoService } from './login-nativo.service';
import { pedirCodigoSms } from './pedir-codigo-sms';

/** A phone sign-in that waits for its code. */
export interface ConfirmacaoTelefone {
  /** The field of `AuthState` that gets the identity. */
  campo?: 'usuario' | 'atualizar';
  validarCodigo(codigo: string): Promise<User | null>;
  /** Who was signed in without typing the code. */
  autoVerificacao$: Observable<User | null>;
}

const LIMITE_CONFIRMACAO = 3_000;
const VALIDADE_SAIDA = 5_000;

export const CODIGO_INVALIDO = 'codigo-invalido';

export const LOGIN_SEM_CONEXAO =
  'Não foi possível realizar a autenticação, verifique se você está conectado a Internet!';

const mensagensErro: Record<string, string> = {
  'auth/captcha-check-failed': 'A verificação de segurança falhou, tente novamente!',
  'auth/code-expired': 'O código expirou, solicite um novo código!',
  'auth/invalid-phone-number': 'Número de telefone inválido!',
  'auth/network-request-failed': LOGIN_SEM_CONEXAO,
  'auth/quota-exceeded': 'Muitas tentativas, aguarde alguns minutos e tente novamente!',
  'auth/session-expired': 'O código expirou, solicite um novo código!',
  'auth/timeout': LOGIN_SEM_CONEXAO,
  'auth/too-many-requests': 'Muitas tentativas, aguarde alguns minutos e tente novamente!',
  'auth/user-disabled': 'Este usuário foi desativado!',
};

/**
 * The identity clients. The main one belongs to the app's own project; a white-label app verifies phone numbers in a
 * second project, whose identity the server exchanges for one of the main project.
 */
@Injectable({ providedIn: 'root' })
export class AuthService {
  private readonly ambiente = inject(AMBIENTE);
  private readonly conexao = inject(Conexao);
  private readonly injector = inject(Injector);
  private readonly modais = inject(ModaisService);
  private readonly nativo = inject(LoginNativoService);

  private readonly principal$ = new ReplaySubject<Auth>(1);
  private auth2: Auth | null = null;
  private readonly saidas = canalEntreAbas('saidas');
  private readonly entradas = canalEntreAbas('entradas');

  /** The main user at every change: signed in or out, here or in another tab, or with a new token. */
  readonly mudancas$ = this.principal$.pipe(
    switchMap((auth) => new Observable<User | null>((leitor) => onIdTokenChanged(auth, leitor))),
  );

  private readonly entrou = new Subject<User>();
  /** Who has signed in with another tab, while nobody was here. */
  readonly entrouEmOutraAba$ = this.entrou.asObservable();

  /** Every other operation waits until this has read the sign-in kept on the device. */
  async inicializar(app: FirebaseApp): Promise<void> {
    const auth = this.criarAuth(app);
    const soltar = limitarConfirmacao(() => this.conexao.perder());
    try {
      await auth.authStateReady();
    } catch (erro) {
      console.error('AuthService.inicializar', erro);
    }
    soltar();
    this.saidas.onmessage = ({ data }) => void this.acompanharSaida(auth, data);
    this.entradas.onmessage = ({ data }) => void this.acompanharEntrada(auth, data);
    onAuthStateChanged(auth, (user) => user && this.entradas.postMessage(user.uid));
    this.principal$.next(auth);
  }

  /** The main identity client, for the captcha. */
  obterAuth(): Promise<Auth> {
    return firstValueFrom(this.principal$);
  }

  async setarAuth(projeto: ProjetoFirebase): Promise<void> {
    const anterior = this.auth2;
    this.auth2 = null;
    if (anterior) {
      await deleteApp(anterior.app);
    }
    if (projeto.projectId !== this.ambiente.firebase.projectId) {
      this.auth2 = this.criarAuth(initializeApp(projeto, projeto.projectId));
    }
  }

  /** Renews the main user's identity token and gives it; null when nobody is signed in. */
  async atualizarAutenticacao(): Promise<string | null> {
    const { currentUser } = await this.obterAuth();
    return currentUser ? currentUser.getIdToken(true) : null;
  }

  async obterUsuarioLogin(): Promise<User | null> {
    return (await this.obterAuth()).currentUser;
  }

  async loginFacebookWeb(): Promise<User | null> {
    const auth = await this.obterAuth();
    await signInWithPopup(auth, new FacebookAuthProvider(), browserPopupRedirectResolver);
    return auth.currentUser;
  }

  async loginFacebook(): Promise<User | null> {
    return this.loginComCredencial(FacebookAuthProvider.credential(await this.nativo.facebook()));
  }

  async loginApple(): Promise<User | null> {
    return this.trocarToken(await this.nativo.apple());
  }

  async loginTelefoneWeb(
    numero: string,
    captcha: ApplicationVerifier | null | undefined,
  ): Promise<ConfirmacaoTelefone> {
    const auth = await this.obterAuth();
    const confirmacao = await traduzirErro(
      signInWithPhoneNumber(auth, numero, captcha ?? undefined),
    );
    return {
      autoVerificacao$: of(null),
      validarCodigo: (codigo) =>
        this.validarCodigo(async () => {
          await confirmacao.confirm(codigo);
          return auth.currentUser;
        }),
    };
  }

  async loginTelefone(numero: string): Promise<ConfirmacaoTelefone> {
    const { idVerificacao, autoVerificacao$ } = await this.nativo.telefone(numero);
    return {
      autoVerificacao$: autoVerificacao$.pipe(
        take(1),
        switchMap((token) => this.trocarToken(token)),
      ),
      validarCodigo: (codigo) =>
        this.validarCodigo(() =>
          this.loginComCredencial(PhoneAuthProvider.credential(idVerificacao, codigo), this.auth2),
        ),
    };
  }

  async loginComToken(token: string): Promise<User | null> {
    const auth = await this.obterAuth();
    await signInWithCustomToken(auth, token);
    return auth.currentUser;
  }

  async deslogar(): Promise<User | null> {
    const auth = await this.obterAuth();
    const uid = auth.currentUser?.uid;
    await signOut(auth);
    this.saidas.postMessage({ uid, quando: Date.now() } satisfies Saida);
    return auth.currentUser;
  }

  /** A sign-in on a second client is exchanged for one on the main client. */
  async loginComCredencial(
    credencial: AuthCredential,
    outro: Auth | null = null,
  ): Promise<User | null> {
    const principal = await this.obterAuth();
    const { user } = await signInWithCredential(outro ?? principal, credencial);
    if (!outro || outro === principal) return principal.currentUser;
    try {
      return await this.trocarToken(await user.getIdToken());
    } finally {
      // It would stay on the device when the person signs out.
      await signOut(outro);
    }
  }

  /** Asks for the code sent by SMS; ends without a value when the user gives up. Leaving the stream closes the prompt. */
  solicitarCodigoConfirmacaoSms(digitado?: string): Observable<string> {
    return pedirCodigoSms(this.modais, digitado);
  }

  /** Shows an overlay while the work lasts. The work fails for reasons of its own only. */
  async comAviso<T>(mensagem: string, trabalho: () => Promise<T>): Promise<T> {
    const loading = await this.modais.loading(mensagem, 0).catch(() => null);
    try {
      return await trabalho();
    } finally {
      await loading?.dismiss().catch(() => false);
    }
  }

  /**
   * The client notices by itself, but late: a token renewed here meanwhile would sign the person in again everywhere.
   * What reaches a tab that slept is out of date, as the person may be back.
   */
  private async acompanharSaida(auth: Auth, { uid, quando }: Saida): Promise<void> {
    if (auth.currentUser?.uid === uid && Date.now() - quando < VALIDADE_SAIDA) await signOut(auth);
  }

  /**
   * One of the app's tabs reads the database for all. Left to itself, its client finds a sign-in of another tab in the
   * store only now and then, and until then the new person's reads are denied.
   */
  private async acompanharEntrada(auth: Auth, uid: string): Promise<void> {
    const { currentUser: antes } = auth;
    if (antes?.uid === uid) return;
    await (auth as unknown as { _onStorageEvent(): Promise<void> })._onStorageEvent();
    if (!antes && auth.currentUser) this.entrou.next(auth.currentUser);
  }

  private validarCodigo(entrar: () => Promise<User | null>): Promise<User | null> {
    return traduzirErro(this.comAviso('Validando código...', entrar));
  }

  /** Turns an identity of another project, or of the phone, into one of the main project. */
  private async trocarToken(idToken: string): Promise<User | null> {
    // Looked up when needed: what the shell provides here needs this service in turn.
    const fnCustomToken = this.injector.get(FN_CUSTOM_TOKEN);
    return this.loginComToken(await firstValueFrom(fnCustomToken(idToken)));
  }

  private criarAuth(app: FirebaseApp): Auth {
    const auth = initializeAuth(app, {
      persistence: [indexedDBLocalPersistence, browserLocalPersistence],
    });
    auth.languageCode = 'pt-BR';
    if (this.ambiente.emulador) {
      connectAuthEmulator(auth, this.ambiente.emulador, { disableWarnings: true });
      auth.settings.appVerificationDisabledForTesting = true;
    }
    return auth;
  }
}

interface Saida {
  uid: string | undefined;
  quando: number;
}

/**
 * At its start the client asks the server whether the kept sign-in still holds, and until then the database shows nothing,
 * not even what the device keeps. Left to itself, the client gives a slow network a minute for that; without an answer
 * the sign-in stays as it was.
 */
function limitarConfirmacao(aoFaltarResposta: () => void): () => void {
  const { fetch } = globalThis;
  globalThis.fetch = async (endereco, opcoes) => {
    if (!/\/(accounts:lookup|token)\?/.test(String(endereco))) return fetch(endereco, opcoes);
    try {
      const signal = AbortSignal.timeout(LIMITE_CONFIRMACAO);
      return await fetch(endereco, { ...opcoes, signal });
    } catch (erro) {
      aoFaltarResposta();
      throw erro;
    }
  };
  return () => (globalThis.fetch = fetch);
}

async function traduzirErro<T>(operacao: Promise<T>): Promise<T> {
  try {
    return await operacao;
  } catch (erro) {
    const codigo = (erro as { code?: string } | null)?.code ?? '';
    if (codigo === 'auth/invalid-verification-code') {
      throw new Error(CODIGO_INVALIDO);
    }
    throw codigo in mensagensErro ? new Error(mensagensErro[codigo]) : erro;
  }
}
