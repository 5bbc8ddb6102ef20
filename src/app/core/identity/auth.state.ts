/*
 * Keeps in the store who is signed in and turns the sign-in actions into calls of `AuthService`.
 * `iniciar` first reads the sign-in kept on the device and only then follows changes made by other
 * tabs or by the client itself. Facebook, Apple, token and sign-out share `entrar`, which writes
 * whatever identity results. A phone sign-in either asks for the code in a prompt that repeats, or
 * keeps its confirmation until `ValidarCodigoSms` brings the code.
 */
import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Action, Selector, State, type NgxsOnInit, type StateContext } from '@ngxs/store';
import type { User } from 'firebase/auth';
import {
  EMPTY,
  catchError,
  concat,
  concatMap,
  defer,
  filter,
  firstValueFrom,
  merge,
  of,
  retry,
  take,
  takeUntil,
  tap,
  throwError,
  timer,
} from 'rxjs';
import { Conexao } from '../data/conexao';
import { ModaisService } from '../dialogs/modais.service';
import { ReportarOcorrencia } from '../errors/reportar-erros.actions';
import {
  AtualizarAutenticacao,
  Deslogar,
  LoginComApple,
  LoginComFacebook,
  LoginComTelefone,
  LoginComToken,
  SetarAuthConfig,
  ValidarCodigoSms,
  type OpcoesLogin,
  type ProjetoFirebase,
} from './auth.actions';
import {
  AuthService,
  CODIGO_INVALIDO,
  LOGIN_SEM_CONEXAO,
  type ConfirmacaoTelefone,
} from './auth.service';
import { LOGIN_CANCELADO } from './login-nativo.service';
import { criarUsuario, type Usuario } from './usuario.model';

export interface AuthStateModel {
  /** True until the sign-in kept on the device has been read. */
  carregando: boolean;
  /**
   * Null also before the kept sign-in has been read, so it means signed out only once `carregando`
   * is false.
   */
  usuario: Usuario | null;
  /** An identity obtained for the profile, beside the one that stays signed in here. */
  atualizar: Usuario | null;
  authConfig: ProjetoFirebase | null;
}

type Contexto = StateContext<AuthStateModel>;

/**
 * For errors that bring no message of their own.
 */
const FALHA_PADRAO =
  'Não foi possível realizar a autenticação, verifique se o número informado esta correto e que você esta conectado a Internet!';
const CODIGO_ERRADO = 'Código de verificação inválido, informe o último código recebido via SMS!';
/**
 * Limits the wait only when the screen has its own code field; with the prompt, the wait ends when
 * the prompt does.
 */
const ESPERA_AUTO_VERIFICACAO = 45_000;
/** A token that ends within this time is exchanged for the client's newer one. */
const FOLGA_TOKEN = 5 * 60_000;

/** The signed-in identity. No action fails towards its caller, who reads `usuario` afterwards. */
@State<AuthStateModel>({
  name: 'AuthState',
  defaults: { carregando: true, usuario: null, atualizar: null, authConfig: null },
})
@Injectable()
export class AuthState implements NgxsOnInit {
  private readonly auth = inject(AuthService);
  private readonly conexao = inject(Conexao);
  private readonly modais = inject(ModaisService);

  /** Not in the state, whose values are frozen. */
  private confirmacaoTelefone: ConfirmacaoTelefone | null = null;
  /** An action's own context writes nothing any more once the action has ended. */
  private contexto!: Contexto;

  @Selector()
  static carregando({ carregando }: AuthStateModel): boolean {
    return carregando;
  }

  @Selector()
  static usuario({ usuario }: AuthStateModel): Usuario | null {
    return usuario;
  }

  @Selector()
  static atualizar({ atualizar }: AuthStateModel): Usuario | null {
    return atualizar;
  }

  @Selector()
  static authConfig({ authConfig }: AuthStateModel): ProjetoFirebase | null {
    return authConfig;
  }

  /**
   * An empty token is given as null too.
   */
  @Selector()
  static token({ usuario }: AuthStateModel): string | null {
    return usuario?.token || null;
  }

  ngxsOnInit(ctx: Contexto): void {
    this.contexto = ctx;
    // Not awaited: the store starts with `carregando` true, and readers wait for that to change.
    void this.iniciar(ctx);
  }

  @Action(SetarAuthConfig)
  async setarAuthConfig(ctx: Contexto, { payload }: SetarAuthConfig): Promise<void> {
    // Written first, so the configuration stays in the state even when its client cannot be
    // opened.
    ctx.patchState({ authConfig: payload });
    try {
      // A copy, because the payload now belongs to the state, whose values are frozen.
      await this.auth.setarAuth({ ...payload });
    } catch (erro) {
      console.error('Acoes.SetarAuthConfig', erro);
    }
  }

  @Action(AtualizarAutenticacao)
  async atualizarAutenticacao(ctx: Contexto): Promise<void> {
    try {
      await this.auth.atualizarAutenticacao();
      // Reached only when the renewal worked; a failure leaves the old identity in place. The
      // write is unconditional, so readers get the new token even if the old one still served.
      ctx.patchState({ usuario: await criarUsuario(await this.auth.obterUsuarioLogin()) });
    } catch (erro) {
      console.error('Acoes.AtualizarAutenticacao', erro);
    }
  }

  @Action(LoginComFacebook)
  async loginComFacebook(ctx: Contexto, { payload }: LoginComFacebook): Promise<void> {
    await this.entrar(ctx, 'LoginComFacebook', payload, () =>
      this.auth.comAviso('Realizando login com Facebook...', () =>
        Capacitor.isNativePlatform() ? this.auth.loginFacebook() : this.auth.loginFacebookWeb(),
      ),
    );
  }

  @Action(LoginComApple)
  async loginComApple(ctx: Contexto, { payload }: LoginComApple): Promise<void> {
    await this.entrar(ctx, 'LoginComApple', payload, () =>
      this.auth.comAviso('Realizando login com Apple...', async () =>
        Capacitor.isNativePlatform() || ehIos() ? this.auth.loginApple() : null,
      ),
    );
  }

  @Action(LoginComToken)
  async loginComToken(ctx: Contexto, { payload }: LoginComToken): Promise<void> {
    await this.entrar(ctx, 'LoginComToken', {}, () => this.auth.loginComToken(payload));
  }

  @Action(Deslogar)
  async deslogar(ctx: Contexto): Promise<void> {
    // After signing out the client's current user is null, and `entrar` writes that like any other
    // result.
    await this.entrar(ctx, 'Deslogar', {}, () => this.auth.deslogar());
  }

  @Action(LoginComTelefone)
  async loginComTelefone(ctx: Contexto, { payload }: LoginComTelefone): Promise<void> {
    const { numero, captcha, etapas } = payload;
    const campo = campoDestino(payload);
    try {
      // The overlay covers only the sending of the code and is gone before the prompt opens.
      const confirmacao = await this.auth.comAviso('Aguarde...', () =>
        Capacitor.isNativePlatform()
          ? this.auth.loginTelefone(numero)
          : this.auth.loginTelefoneWeb(numero, captcha),
      );
      if (etapas) {
        // The action ends here, so the target field is stored with the confirmation, and a later
        // automatic verification writes through `contexto`. Another sign-in of this kind replaces
        // the confirmation.
        this.confirmacaoTelefone = { ...confirmacao, campo };
        this.aguardarAutoVerificacao(this.confirmacaoTelefone);
        return;
      }
      const user = await this.pedirCodigo(confirmacao);
      // Unlike `entrar`, giving up writes nothing: whoever was signed in stays.
      if (user) {
        ctx.patchState({ [campo]: await criarUsuario(user) });
      }
    } catch (erro) {
      this.mostrarFalha(ctx, erro);
    }
  }

  /** The second step of a phone sign-in whose screen has its own code field. */
  @Action(ValidarCodigoSms)
  async validarCodigoSms(ctx: Contexto, { payload }: ValidarCodigoSms): Promise<void> {
    // Not cleared by a wrong code, so the person can type again without a new SMS.
    const confirmacao = this.confirmacaoTelefone;
    // The page was loaded anew since the code was sent.
    if (!confirmacao) {
      this.mostrarToast('Solicite um novo código!', 'light');
      return;
    }
    try {
      await this.auth.comAviso('Aguarde...', async () => {
        const user = await confirmacao.validarCodigo(payload);
        // Written inside the work, so that the overlay closes only once the identity is in the
        // state.
        ctx.patchState({ [confirmacao.campo ?? 'usuario']: await criarUsuario(user) });
      });
    } catch (erro) {
      // A mistyped code is an everyday event and gets a toast only; other failures are reported as
      // well.
      if ((erro as Error | null)?.message === CODIGO_INVALIDO) {
        this.mostrarToast(CODIGO_ERRADO, 'light');
      } else {
        this.mostrarFalha(ctx, erro, 'light');
      }
    }
  }

  private async iniciar(ctx: Contexto): Promise<void> {
    try {
      // Waits until `AuthService.inicializar` has read the device.
      const user = await this.auth.obterUsuarioLogin();
      ctx.patchState({ usuario: await criarUsuario(user, this.conexao.online) });
    } catch (erro) {
      this.reportar(ctx, 'ngxsOnInit', erro);
    }
    // Also after a failure, or whoever waits for `carregando` would wait forever.
    ctx.patchState({ carregando: false });
    // Subscribed after the first identity is written. The client tells a new listener its present
    // user, so a change in between is not lost.
    this.auth.mudancas$.subscribe((user) => void this.acompanhar(ctx, user));
    this.auth.entrouEmOutraAba$.subscribe((user) => void this.entrarTambem(ctx, user));
  }

  /**
   * Follows what happens outside the actions: another tab signed out, the account is gone, or the client renewed a
   * token that ran out while the device slept. Everything else is left to the actions, and a token that still serves
   * is kept, since readers start again with a new one.
   */
  private async acompanhar(ctx: Contexto, user: User | null): Promise<void> {
    const { usuario } = ctx.getState();
    // While nobody is in the state, a new user of the client is left to the action that signed in
    // or to `entrarTambem`.
    if (!usuario) {
      return;
    }
    if (!user) {
      ctx.patchState({ usuario: null });
      return;
    }
    // `exp` is in seconds, the clock in milliseconds. With the 5 minutes of `FOLGA_TOKEN`, a token
    // that ends in 4 minutes is replaced and one that ends in 6 is kept. A missing `exp` counts as
    // 0, long past.
    const fim = Number(usuario.permissoes['exp'] ?? 0) * 1000;
    if (user.uid === usuario.id && fim < Date.now() + FOLGA_TOKEN) {
      const novo = await criarUsuario(user);
      // The state is read again because somebody may have signed out or changed while
      // `criarUsuario` ran; the old person must not come back.
      if (novo?.token && ctx.getState().usuario?.id === novo.id) {
        ctx.patchState({ usuario: novo });
      }
    }
  }

  private async entrarTambem(ctx: Contexto, user: User): Promise<void> {
    const usuario = await criarUsuario(user).catch(() => null);
    // Checked after the wait, so an action that signed in meanwhile wins. A failed conversion
    // gives null and leaves the state empty.
    if (!ctx.getState().usuario) ctx.patchState({ usuario });
  }

  /**
   * Runs one sign-in and writes its result, null included, to the field the options name. When
   * `login` throws, the field keeps its value and the error is reported without a toast.
   */
  private async entrar(
    ctx: Contexto,
    acao: string,
    opcoes: OpcoesLogin,
    login: () => Promise<User | null>,
  ): Promise<void> {
    try {
      ctx.patchState({ [campoDestino(opcoes)]: await criarUsuario(await login()) });
    } catch (erro) {
      // Closing the login window on purpose is no failure and is not reported.
      if (String((erro as { code?: unknown } | null)?.code) !== LOGIN_CANCELADO) {
        this.reportar(ctx, `Acoes.${acao}`, erro);
      }
    }
  }

  /** Who typed the right code, or was verified without one; null for who gave up. */
  private pedirCodigo(confirmacao: ConfirmacaoTelefone): Promise<User | null> {
    let digitado = '';
    // `defer` reads `digitado` anew at each retry, so the prompt is opened again with what was
    // typed last. After a wrong code that is an empty string, after a lost network the same code.
    const digitado$ = defer(() => this.auth.solicitarCodigoConfirmacaoSms(digitado)).pipe(
      tap((codigo) => (digitado = codigo)),
      concatMap((codigo) => confirmacao.validarCodigo(codigo)),
      retry({
        delay: (erro: Error) => {
          // Without the network the code is still good: nobody has to wait for another one.
          if (erro.message !== CODIGO_INVALIDO && erro.message !== LOGIN_SEM_CONEXAO) {
            return throwError(() => erro);
          }
          if (erro.message === CODIGO_INVALIDO) digitado = '';
          this.mostrarToast(erro.message === LOGIN_SEM_CONEXAO ? LOGIN_SEM_CONEXAO : CODIGO_ERRADO);
          // A value from `delay` makes `retry` subscribe again, while the error above ends the
          // stream and reaches `loginComTelefone`.
          return of(true);
        },
      }),
    );
    // The first result wins, and leaving the other stream closes an open prompt. The final null is
    // for who gives up: automatic verification may never emit, and the promise would stay pending.
    return firstValueFrom(merge(this.autoVerificacao(confirmacao), concat(digitado$, of(null))));
  }

  private aguardarAutoVerificacao(confirmacao: ConfirmacaoTelefone): void {
    // The action is over by now, so this runs unattended beside the code field. `campo` is set by
    // the caller.
    this.autoVerificacao(confirmacao)
      .pipe(
        takeUntil(timer(ESPERA_AUTO_VERIFICACAO)),
        concatMap((user) => criarUsuario(user)),
      )
      .subscribe((usuario) => this.contexto.patchState({ [confirmacao.campo!]: usuario }));
  }

  /** A failure here leaves the typed code. */
  private autoVerificacao({ autoVerificacao$ }: ConfirmacaoTelefone) {
    // On the web the stream is just null, which must not count as an answer in `pedirCodigo`,
    // hence the filter.
    return autoVerificacao$.pipe(
      filter((user) => !!user),
      take(1),
      catchError((erro) => {
        console.error('AuthState.autoVerificacao', erro);
        return EMPTY;
      }),
    );
  }

  private mostrarFalha(ctx: Contexto, erro: unknown, cor?: string): void {
    // Known client errors were already turned into readable text by `AuthService`, so their
    // message is shown as it is.
    const mensagem = (erro as Error | null)?.message || FALHA_PADRAO;
    this.mostrarToast(mensagem, cor);
    this.reportar(ctx, 'Acoes.LoginComTelefone', mensagem);
  }

  private mostrarToast(message: string, color?: string): void {
    // Not awaited, so the prompt can open again while the toast is still visible.
    void this.modais.avisar({ message, color, duration: 3000, position: 'top' });
  }

  private reportar(ctx: Contexto, local: string, erro: unknown): void {
    // Not awaited either: a sign-in does not wait for its report.
    ctx.dispatch(new ReportarOcorrencia({ local: `AuthState.${local}`, erro }));
  }
}

/**
 * The results are keys of `AuthStateModel`, used as computed names in `patchState`, and must
 * change together with it.
 */
const campoDestino = ({ atualizar }: OpcoesLogin) => (atualizar ? 'atualizar' : 'usuario');

const ehIos = () => /iPad|iPhone|iPod/.test(navigator.userAgent);
