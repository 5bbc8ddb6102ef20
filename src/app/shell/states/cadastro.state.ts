/*
 * Keeps the signed-in person's profile in step between the server, the device and the screens, and
 * carries a sign-up from its first identity to the finished profile. What `SetarUsuario` brings is
 * decisive; a profile read from the device at start only bridges the wait for it. The sign-up
 * actions keep an identity and open the next step, and the last one joins what was collected into
 * one profile. Signing out, whether asked for here or noticed afterwards, closes the database,
 * clears the device's storage and starts the app again; `saindo` keeps the second way from running
 * inside the first.
 */
import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Action, Selector, State, Store, type NgxsOnInit, type StateContext } from '@ngxs/store';
import { filter, firstValueFrom, timer } from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { LocalStorage } from '../../core/device/local-storage';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { ReportarOcorrencia } from '../../core/errors/reportar-erros.actions';
import { AnexosService } from '../../core/files/anexos.service';
import { ImagensService } from '../../core/files/imagens.service';
import { CHAVE_FILA, UploadArquivoState } from '../../core/files/upload-arquivo.state';
import * as identidade from '../../core/identity/auth.actions';
import { AuthService } from '../../core/identity/auth.service';
import { AuthState } from '../../core/identity/auth.state';
import type { AceitacaoTermos, Cadastro } from '../../core/identity/cadastro.model';
import { PermissoesService } from '../../core/identity/permissoes.service';
import type { Usuario } from '../../core/identity/usuario.model';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { comLimite } from '../../core/utils/com-limite';
import { CadastroService } from '../../core/identity/cadastro.service';
import { voltarAoApp, voltarSeCadastrado } from '../account/voltar-ao-app';
import { recarregarApp } from '../recarregar-app';
import {
  AtualizarCadastro,
  ConcluirCadastro,
  Deslogar,
  ExcluirCadastro,
  IniciarCadastro,
  LoginTelefone,
  RealizarRetentativaLogin,
  SalvarApple,
  SalvarFacebook,
  SalvarTelefone,
  SalvouAnexo,
  SalvouImagem,
  SetarFlagRevisaoApple,
  SetarUsuario,
  SolicitarAceitacaoTermosUso,
} from './cadastro.actions';

export interface CadastroStateModel {
  /** True until it is known whether anybody is signed in. */
  carregando: boolean;
  /** An app store's reviewers look at this copy. On an iPhone it counts as true until that is known. */
  revisaoApple: boolean;
  /**
   * Undefined until the device was read or the server answered; null for nobody.
   */
  usuario?: Cadastro | null;
  /** The identities that a sign-up has collected. */
  telefone?: Usuario;
  facebook?: Usuario;
  apple?: Usuario;
  /**
   * Set before the dialog about the terms opens, so that further requests find it.
   */
  solicitouAceitacao?: boolean;
}

type Contexto = StateContext<CadastroStateModel>;

const CHAVE_USUARIO = 'usuario';
/** The same profile for the phone's own shell. */
const CHAVE_NATIVA = 'cadastro';
const CHAVE_TOKEN = 'fire-token';
const CHAVE_TENTATIVAS = 'fire-tentativas';

/** Nobody was asked about files that are still to be sent, and somebody may be about to sign in. */
const NAO_LIDO = [CHAVE_FILA, CHAVE_TOKEN, CHAVE_TENTATIVAS];

/**
 * The fourth attempt that fails drops the token instead of being counted.
 */
const MAX_TENTATIVAS = 4;
const ESPERA_TENTATIVA = 5_000;
const ESPERA_RECARREGAR = 700;
/**
 * Bounds the wait for the notifications' clean-up, so that a dead connection can't hold up the
 * sign-out.
 */
const LIMITE_AVISOS = 5_000;

const CODIGO_ERRADO = 'Código informado incorreto, informe o último código que você recebeu!';
const TELEFONE_FALTANDO = 'Confirme o seu telefone antes de concluir o cadastro!';
const ARQUIVOS_PENDENTES =
  'Ainda há arquivos que não foram enviados. Se você sair agora, eles serão perdidos. Deseja sair mesmo assim?';

/** The signed-in person's profile, and a sign-up in progress. Who is signed in is the business of `AuthState`. */
@State<CadastroStateModel>({
  name: 'CadastroState',
  defaults: { carregando: true, revisaoApple: Capacitor.getPlatform() === 'ios' },
})
@Injectable()
export class CadastroState implements NgxsOnInit {
  private readonly store = inject(Store);
  private readonly localStorage = inject(LocalStorage);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly auth = inject(AuthService);
  private readonly cadastro = inject(CadastroService);
  private readonly imagens = inject(ImagensService);
  private readonly anexos = inject(AnexosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly modais = inject(ModaisService);
  private readonly comLoading = comLoading();

  /** Kept for the whole sign-up, so that sending it again makes no second profile. */
  private idNovoCadastro?: string;
  /**
   * Set at the start of `sair`. A null profile that arrives from then on is expected, and must not
   * make `setarUsuario` clear and reload as well.
   */
  private saindo = false;

  @Selector()
  static carregando({ carregando }: CadastroStateModel): boolean {
    return carregando;
  }

  @Selector()
  static revisaoApple({ revisaoApple }: CadastroStateModel): boolean {
    return revisaoApple;
  }

  @Selector()
  static usuario({ usuario }: CadastroStateModel): Cadastro | null {
    return usuario ?? null;
  }

  /**
   * True also for a profile that was only found on the device; `carregando` tells whether it has
   * been confirmed.
   */
  @Selector()
  static logado({ usuario }: CadastroStateModel): boolean {
    return !!usuario;
  }

  @Selector()
  static facebook({ facebook }: CadastroStateModel): Usuario | undefined {
    return facebook;
  }

  /** A profile found on the device is shown, but counts only once the server's has come. */
  async ngxsOnInit(ctx: Contexto): Promise<void> {
    // For the page around the app, or the phone's shell, to sign the person in.
    Object.assign(globalThis, {
      fnTarvoHelper: (token: string) => ctx.dispatch(new identidade.LoginComToken(token)),
    });
    // A device that can't be read counts as one without a profile, so a failed read doesn't leave
    // the app loading.
    const usuario = await this.lerUsuarioGuardado().catch((erro) => {
      console.error('CadastroState', erro);
      return null;
    });
    // The server may have been quicker.
    if (ctx.getState().carregando) ctx.patchState({ usuario, carregando: !!usuario });
  }

  @Action(SetarUsuario)
  async setarUsuario(ctx: Contexto, { payload }: SetarUsuario): Promise<void> {
    const usuario = payload.usuario ?? null;
    // Taken before the patch replaces it, as it may be the only sign that somebody was signed in.
    const { usuario: anterior } = ctx.getState();
    ctx.patchState({ usuario, carregando: false });
    // Has to come before the write below, which replaces the kept profile. The device is asked
    // only when neither the new nor the former profile exists: with Ana kept there, nothing in the
    // state yet and null from the server, this gives Ana, and the null counts as a sign-out.
    const guardado = usuario ?? anterior ?? (await this.lerUsuarioGuardado());
    // Null is written too, so that the next start doesn't show somebody who has left.
    await this.localStorage.set(CHAVE_USUARIO, usuario);
    if (Capacitor.isNativePlatform()) await this.localStorage.set(CHAVE_NATIVA, { usuario });

    // Signed out in another tab, or by the server, also while the app was closed: what the screens here still show, and the
    // device keeps, is that person's.
    const saiu = !usuario && !!guardado && !this.store.selectSnapshot(AuthState.usuario);
    // A null profile while `AuthState` still holds an identity doesn't get here: somebody in the
    // middle of a sign-up has the one without the other. The database is closed and the storage
    // cleared before the reload, or the new run would find the former person's data.
    if (saiu && !this.saindo) {
      await this.bancoDados.encerrar();
      await this.localStorage.clear(NAO_LIDO);
      await this.recarregar();
    }
  }

  @Action(SetarFlagRevisaoApple)
  setarFlagRevisaoApple(ctx: Contexto, { payload }: SetarFlagRevisaoApple): void {
    if (ctx.getState().revisaoApple !== payload) ctx.patchState({ revisaoApple: payload });
  }

  @Action(IniciarCadastro)
  iniciarCadastro(ctx: Contexto, { payload }: IniciarCadastro) {
    // The identity's `tipo` is also the name of the field that keeps it.
    if (payload) ctx.patchState({ [payload.tipo]: payload });
    // Only a phone leads straight to the last step. Any other identity, or none, goes to the
    // phone's step first, because a profile can't be concluded without one.
    return this.abrirEtapa(ctx, payload?.tipo === 'telefone' ? 'concluir' : 'telefone');
  }

  @Action(LoginTelefone)
  async loginTelefone(ctx: Contexto, { payload: { telefone } }: LoginTelefone): Promise<void> {
    // `executar` gives null when the sending failed, so true is what lets the loop below begin.
    const enviado = await this.executar('LoginTelefone', 'Solicitando envio SMS...', async () => {
      await firstValueFrom(this.bancoDados.executarFuncao('enviarSmsVerificacao', { telefone }));
      return true;
    });
    while (enviado) {
      // Without the default, a prompt that completes with no value would reject; this way it
      // counts as cancelled.
      const codigo = await firstValueFrom(this.auth.solicitarCodigoConfirmacaoSms(), {
        defaultValue: null,
      });
      if (!codigo) return;
      const params = { telefone, codigo };
      // The token is wrapped because two kinds of null have to be told apart: a null `resposta` is
      // a call that failed, which was already shown and ends the action, while a null `token` is a
      // wrong code, which may be tried again.
      const resposta = await this.executar(
        'LoginTelefone',
        'Validando código SMS...',
        async () => ({
          token: await firstValueFrom(
            this.bancoDados.executarFuncao<string | null>('validarCodigoSmsVerificacao', params),
          ),
        }),
      );
      if (!resposta) return;
      if (resposta.token) {
        await firstValueFrom(ctx.dispatch(new identidade.LoginComToken(resposta.token)));
        return;
      }
      // The next round asks for the code again but sends no new one. The loop ends with a token, a
      // cancelled prompt or a failed call.
      await this.modais.alerta(CODIGO_ERRADO, 'Atenção');
    }
  }

  @Action(SalvarTelefone)
  async salvarTelefone(ctx: Contexto, { payload }: SalvarTelefone): Promise<void> {
    const { store, permissoes, comLoading } = this;
    // Only an explicit false lets the sign-up go on; with any other answer the identity isn't kept
    // and no step is opened.
    if ((await voltarSeCadastrado(store, permissoes, comLoading)) !== false) return;
    ctx.patchState({ telefone: payload });
    await firstValueFrom(this.abrirEtapa(ctx, 'concluir'));
  }

  @Action(SalvarFacebook)
  salvarFacebook(ctx: Contexto, { payload }: SalvarFacebook) {
    ctx.patchState({ facebook: payload });
    // Goes to the last step even when no phone was collected; `concluirCadastro` then sends the
    // person to the phone's step.
    return this.abrirEtapa(ctx, 'concluir');
  }

  @Action(SalvarApple)
  salvarApple(ctx: Contexto, { payload }: SalvarApple) {
    ctx.patchState({ apple: payload });
    return this.abrirEtapa(ctx, 'concluir');
  }

  @Action(ConcluirCadastro)
  async concluirCadastro(ctx: Contexto, { payload }: ConcluirCadastro): Promise<void> {
    // Checked ahead of the overlay, because a missing phone leads to another step and not just to
    // a message.
    const telefone = this.identidade(ctx, 'telefone');
    if (!telefone) {
      this.falhar('ConcluirCadastro', new Error(TELEFONE_FALTANDO));
      await firstValueFrom(this.abrirEtapa(ctx, 'telefone'));
      return;
    }
    await this.executar('ConcluirCadastro', 'Concluíndo...', async () => {
      // These two are optional. Without a Facebook identity the profile is sent without
      // `idContaFacebook` and `email`, not with empty ones.
      const facebook = this.identidade(ctx, 'facebook');
      const apple = this.identidade(ctx, 'apple');

      const { nome, foto, diaMesAniversario, anoNascimento, termosUso = null } = payload;
      this.idNovoCadastro ??= this.bancoDados.gerarNovoId();
      await this.cadastro.salvarCadastro({
        usuario: {
          id: this.idNovoCadastro,
          nome,
          foto,
          diaMesAniversario,
          anoNascimento,
          termosUso,
          idContaTelefone: telefone.id,
          telefone: telefone.telefone,
          ...(facebook && { idContaFacebook: facebook.id, email: facebook.email }),
        },
        telefone,
        facebook,
        apple,
      });
      // What the device kept of this person is that there was no profile.
      const perfil = await firstValueFrom(
        this.permissoes.obterUsuarioLogin(false).pipe(filter((lido) => !!lido?.id)),
      );
      // The filter has waited for a profile with an id, so it can't be null here. This still runs
      // under the overlay, and a failure on the way back is shown like one of the saving.
      await voltarAoApp(this.store, perfil!);
    });
  }

  @Action(AtualizarCadastro)
  async atualizarCadastro(_: Contexto, { payload }: AtualizarCadastro): Promise<void> {
    try {
      await this.cadastro.atualizarCadastro(payload);
    } catch (erro) {
      // Reported but not shown, unlike in `falhar`: throwing it on leaves the message to the
      // screen that dispatched the action.
      this.reportar('AtualizarCadastro', erro);
      throw erro;
    }
  }

  @Action(SolicitarAceitacaoTermosUso)
  async solicitarAceitacaoTermosUso(
    ctx: Contexto,
    { payload: { termos } }: SolicitarAceitacaoTermosUso,
  ): Promise<void> {
    const { solicitouAceitacao, usuario } = ctx.getState();
    if (solicitouAceitacao) return;
    // Comes before the dialog is awaited: a second request that arrives while it is open already
    // returns above.
    ctx.patchState({ solicitouAceitacao: true });
    try {
      const { role, data } = await this.modais.abrirModal<AceitacaoTermos>(
        () =>
          import('../account/modal-aceitacao-termos/modal-aceitacao-termos.component').then(
            (m) => m.ModalAceitacaoTermosComponent,
          ),
        { termos, usuario },
      );
      if (role !== 'salvar') return;
      // `executar` deals with its own failures. The catch below is for a dialog that could not be
      // loaded or opened.
      await this.executar('SolicitarAceitacaoTermosUso', 'Salvando...', () =>
        this.cadastro.salvarAceitacaoTermosUso({ termosUso: data! }),
      );
    } catch (erro) {
      this.falhar('SolicitarAceitacaoTermosUso', erro);
    }
  }

  /** The queue keeps a file whose record could not be written: these two fail towards it. */
  @Action(SalvouImagem)
  salvouImagem(_: Contexto, { payload }: SalvouImagem): Promise<unknown> {
    const { id, caminho, url, mimeType, doc, extras } = payload;
    // When missing, the key is left out of the record instead of being passed as undefined.
    const bucketAmazonS3 = extras?.bucketAmazonS3;
    return this.imagens.salvouImagem({
      id,
      caminho,
      url,
      mimeType,
      doc,
      ...(bucketAmazonS3 && { bucketAmazonS3 }),
    });
  }

  @Action(SalvouAnexo)
  salvouAnexo(_: Contexto, { payload }: SalvouAnexo): Promise<unknown> {
    const { id, caminho, url, doc, mimeType } = payload;
    return this.anexos.salvouAnexo({ id, caminho, url, doc, mimeType });
  }

  @Action(RealizarRetentativaLogin)
  async realizarRetentativaLogin(ctx: Contexto): Promise<void> {
    // Before this has settled, `logado` would say no for somebody whose session is still being
    // restored.
    await firstValueFrom(this.store.select(AuthState.carregando).pipe(filter((sim) => !sim)));
    // A function, because it is asked twice: before the attempt and again after the pause.
    const logado = () => !!this.store.selectSnapshot(AuthState.usuario);
    const token = await this.localStorage.get<string>(CHAVE_TOKEN);
    if (!token || logado()) return;

    // Counts the attempt that is about to start: nothing kept gives 0 + 1 = 1.
    const tentativas = ((await this.localStorage.get<number>(CHAVE_TENTATIVAS)) ?? 0) + 1;
    await firstValueFrom(ctx.dispatch(new identidade.LoginComToken(token)));
    // Whether it worked is read from `AuthState` after this pause, not from the result of the
    // dispatch.
    await firstValueFrom(timer(ESPERA_TENTATIVA));
    // Failed attempts 1 to 3 keep their number and the token for the next run. On the fourth, 4 <
    // 4 is false, and both are removed, just as after a success.
    if (!logado() && tentativas < MAX_TENTATIVAS) {
      await this.localStorage.set(CHAVE_TENTATIVAS, tentativas);
      ctx.dispatch(
        new ReportarOcorrencia({
          local: 'CadastroState.realizarRetentativaLogin',
          erro: new Error(`Número de tentativas ${tentativas}!`),
        }),
      );
    } else {
      await this.localStorage.remove(CHAVE_TOKEN);
      await this.localStorage.remove(CHAVE_TENTATIVAS);
    }
    // Happens after a success and a failure alike. The token decides whether the next run tries
    // again.
    await this.recarregar();
  }

  @Action(ExcluirCadastro)
  async excluirCadastro(ctx: Contexto): Promise<void> {
    // Has to come first: when it throws, `sair` is not reached and the person stays signed in with
    // everything on the device.
    await this.cadastro.excluirCadastro();
    // No id is passed, unlike in `deslogar`: the profile has been deleted by now.
    await this.sair(ctx);
  }

  @Action(Deslogar)
  async deslogar(ctx: Contexto): Promise<void> {
    const pendentes = this.store.selectSnapshot(UploadArquivoState.arquivos).length > 0;
    if (pendentes && !(await this.modais.confirmacao(ARQUIVOS_PENDENTES, 'Atenção'))) return;
    // The id is read while the state still holds the profile.
    await this.sair(ctx, ctx.getState().usuario?.id);
  }

  private async sair(ctx: Contexto, usuario?: string): Promise<void> {
    this.saindo = true;
    // While the person is still signed in: afterwards the server refuses it. Without a connection it has to be left.
    const avisos = import('../account/esquecer-notificacoes').then((m) =>
      m.esquecerNotificacoes(this.store, this.bancoDados, usuario),
    );
    await comLimite(avisos, LIMITE_AVISOS, null);

    await this.bancoDados.encerrar();
    // Clears without exceptions, unlike `setarUsuario`: the person was asked about waiting files
    // or has deleted the account, and a kept token must not sign them in again.
    await this.localStorage.clear();
    await firstValueFrom(ctx.dispatch(new identidade.Deslogar()));
    // Not awaited, so the action completes for whoever dispatched it before the page goes away 700
    // ms later.
    setTimeout(() => void this.recarregar(), ESPERA_RECARREGAR);
  }

  /**
   * The tests replace this method on the prototype, so a reload in this class has to go through
   * it.
   */
  protected recarregar(): Promise<void> {
    return recarregarApp();
  }

  private async lerUsuarioGuardado(): Promise<Cadastro | null> {
    const usuario = await this.localStorage.get<Cadastro>(CHAVE_USUARIO);
    // In the browser the first key is all there is. In the phone app the shell's copy steps in
    // when that key is empty; it is wrapped as `{ usuario }`, the way `setarUsuario` writes it.
    if (usuario || !Capacitor.isNativePlatform()) return usuario;
    const nativo = await this.localStorage.get<{ usuario?: Cadastro }>(CHAVE_NATIVA);
    return nativo?.usuario ?? null;
  }

  /**
   * One that the sign-up has collected. Who took long over it holds a token that has expired meanwhile; who loaded the
   * page anew has only the identity that is signed in.
   */
  private identidade(ctx: Contexto, tipo: 'telefone' | 'facebook' | 'apple'): Usuario | undefined {
    const colhida = ctx.getState()[tipo];
    const atual = this.store.selectSnapshot(AuthState.usuario);
    // A collected identity gives way to the signed-in one when both have the same id, since that
    // one holds the fresh token. If "a" was collected and "b" is signed in, the collected "a" is
    // returned. With nothing collected the signed-in one serves only if it is of the type asked
    // for; otherwise the result is undefined.
    const serve = colhida ? atual?.id === colhida.id : atual?.tipo === tipo;
    return serve ? atual! : colhida;
  }

  /**
   * Gives back the dispatch, which the handlers return or await, so that their own action ends
   * only after the navigation.
   */
  private abrirEtapa(ctx: Contexto, etapa: 'telefone' | 'concluir') {
    return ctx.dispatch(new NavegarPara({ caminho: `/cadastro/${etapa}`, nivel: -1 }));
  }

  /** Under an overlay; null when it failed, which is shown and reported. */
  private executar<T>(acao: string, mensagem: string, trabalho: () => Promise<T>) {
    return this.comLoading(mensagem, trabalho, { aoFalhar: (erro) => this.falhar(acao, erro) });
  }

  private falhar(acao: string, erro: unknown): void {
    this.modais.mostrarErro(erro);
    this.reportar(acao, erro);
  }

  /**
   * Sends the message of an `Error`, or the value itself when it has none: `new Error('x')` goes
   * out as 'x', a plain string unchanged. It isn't waited for, so reporting delays nobody.
   */
  private reportar(acao: string, erro: unknown): void {
    this.store.dispatch(
      new ReportarOcorrencia({
        local: `CadastroState.Acoes.${acao}`,
        erro: (erro as Error | null)?.message ?? erro,
      }),
    );
  }
}
