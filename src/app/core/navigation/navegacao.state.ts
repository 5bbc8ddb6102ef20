import { inject, Injectable } from '@angular/core';
import { ActivationStart, GuardsCheckStart, Router } from '@angular/router';
import { Capacitor } from '@capacitor/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { Action, Selector, State, type NgxsOnInit, type StateContext } from '@ngxs/store';
import { debounceTime, Subject } from 'rxjs';
import { ModaisService } from '../dialogs/modais.service';
import { liberarToques } from '../display/janela-toques';
import { absorverSegundoToque } from '../display/segundo-toque';
import { TELA_INICIAL, TELA_LOGIN } from '../tokens';
import { FilaOperacoes } from './fila-operacoes';
import {
  AbrirEnderecoUrl,
  ModalAdicionado,
  ModalRemovido,
  NavegarPara,
  NavegarParaTelaInicial,
  NavegarParaTelaLogin,
  VoltarParaTelaAnterior,
} from './navegacao.actions';
import { NAVEGACAO, type NavegacaoModel } from './navegacao.model';
import {
  completarEndereco,
  decodificarCaminho,
  proximoHistorico,
  type Transicao,
} from './navegacao.rules';
import { soltarPaginasForaDoHistorico } from './paginas-cobertas';

type Contexto = StateContext<NavegacaoModel>;

const ESPERA_SEGUNDO_TOQUE = 3_000;
const SEM_TELA = 'Este endereço não existe!';
/** The router's own code for an address that none of its routes has. */
const SEM_ROTA = 4002;
const FALHA_ABRIR =
  'Não foi possível abrir a tela, verifique sua conexão com a Internet e tente novamente!';

/**
 * Every move from one screen to another goes through here. The new history is stored before the router moves, because
 * the route guard lets only the current screen open.
 */
@State<NavegacaoModel>({ name: NAVEGACAO, defaults: { historico: [], modais: 0 } })
@Injectable()
export class NavegacaoState implements NgxsOnInit {
  private readonly modais = inject(ModaisService);
  private readonly router = inject(Router);
  private readonly navController = inject(NavController);
  private readonly platform = inject(Platform);
  private readonly telaLogin = inject(TELA_LOGIN, { optional: true }) ?? '/login';
  private readonly telaInicial = inject(TELA_INICIAL, { optional: true }) ?? '/';

  private readonly fila = new FilaOperacoes();
  private fecharNoProximoToque = false;

  @Selector()
  static podeVoltar({ historico }: NavegacaoModel): boolean {
    return !!historico.at(-2);
  }

  @Selector()
  static telaLogin({ historico, telaLogin }: NavegacaoModel): boolean {
    return historico.at(-1) === telaLogin;
  }

  @Selector()
  static telaInicial({ historico, telaInicial }: NavegacaoModel): boolean {
    return historico.at(-1) === telaInicial;
  }

  @Selector()
  static telaAtual({ historico }: NavegacaoModel): string {
    return historico.at(-1) ?? '';
  }

  @Selector()
  static historico({ historico }: NavegacaoModel): string[] {
    return historico;
  }

  @Selector()
  static modal({ modais }: NavegacaoModel): boolean {
    return modais > 0;
  }

  ngxsOnInit(ctx: Contexto): void {
    const { telaLogin, telaInicial } = this;
    ctx.patchState({ telaLogin, telaInicial, historico: [telaInicial] });
    void this.platform.ready().then(() => {
      if (Capacitor.isNativePlatform()) this.ouvirBotaoVoltar(ctx);
    });
  }

  @Action(NavegarPara)
  navegarPara(ctx: Contexto, { payload: { caminho, nivel, desvio } }: NavegarPara): Promise<void> {
    return this.fila.executar(async () => {
      const anterior = ctx.getState().historico;
      const movimento = proximoHistorico(anterior, caminho, nivel);
      if (!movimento) {
        console.warn(`${anterior.at(-1)} === ${caminho}`);
        return;
      }
      // Without a question the history changes at once: a link looks there for where it led.
      if (this.modais.temEscrito() && !(await this.modais.podeDeixarTela())) return;
      const { transicao, historico } = movimento;
      soltarPaginasForaDoHistorico(this.navController, anterior);
      ctx.patchState({ historico });

      // The router also reports "not done" when it already stands at the address.
      const mudaEndereco = caminho === '/' || this.enderecoAtual() !== caminho;
      const recusouSair = this.ouvirSaida();
      const navegou = await this.navegarParaCaminho(transicao, caminho);
      const ficou = recusouSair();
      if (navegou || !mudaEndereco) return;
      if (ficou) ctx.patchState({ historico: anterior });
      else if (historico.length > 1) ctx.patchState({ historico: historico.slice(0, -1) });
    }, desvio);
  }

  @Action(VoltarParaTelaAnterior)
  voltarParaTelaAnterior(ctx: Contexto): Promise<void> {
    return this.fila.executar(async () => {
      const anterior = ctx.getState().historico;
      if (anterior.length < 2) return;
      if (this.modais.temEscrito() && !(await this.modais.podeDeixarTela())) return;

      const historico = anterior.slice(0, -1);
      const caminho = historico[historico.length - 1];
      soltarPaginasForaDoHistorico(this.navController, anterior);
      ctx.patchState({ historico });

      const navegou = await this.navegarParaCaminho('voltar', caminho);
      if (!navegou && this.enderecoAtual() !== caminho) {
        console.warn('voltarParaTelaAnterior', this.router.url, anterior);
        ctx.patchState({ historico: anterior });
      }
      liberarToques();
    });
  }

  @Action(NavegarParaTelaInicial)
  navegarParaTelaInicial(ctx: Contexto) {
    return ctx.dispatch(new NavegarPara({ caminho: this.telaInicial, nivel: 1 }));
  }

  @Action(NavegarParaTelaLogin)
  navegarParaTelaLogin(ctx: Contexto, { payload }: NavegarParaTelaLogin) {
    return ctx.dispatch(new NavegarPara({ caminho: this.telaLogin, nivel: payload.nivel || 1 }));
  }

  @Action(ModalAdicionado)
  modalAdicionado(ctx: Contexto): void {
    ctx.patchState({ modais: ctx.getState().modais + 1 });
  }

  @Action(ModalRemovido)
  modalRemovido(ctx: Contexto): void {
    ctx.patchState({ modais: ctx.getState().modais - 1 });
  }

  @Action(AbrirEnderecoUrl)
  abrirEnderecoUrl(_: Contexto, { payload }: AbrirEnderecoUrl): void {
    const url = completarEndereco(payload.url);
    // Addresses also come from what establishments typed; this one kind would run in our page.
    const link = Object.assign(document.createElement('a'), { href: url });
    if (link.protocol === 'javascript:') {
      console.warn('abrirEnderecoUrl', url);
      return;
    }
    // The native shell hands every foreign address to the system.
    window.open(url, '_system', 'noopener');
  }

  /**
   * Whoever stays with his changes, or has them saved first, is still where he was: from there the page closes by itself.
   * The router asks the page that is left first, and the next one only once that has agreed.
   *
   * @returns tells afterwards whether the page was not to be left
   */
  private ouvirSaida(): () => boolean {
    let recusou = false;
    const eventos = this.router.events.subscribe((evento) => {
      if (evento instanceof GuardsCheckStart) recusou = true;
      if (evento instanceof ActivationStart) recusou = false;
    });
    return () => {
      eventos.unsubscribe();
      return recusou;
    };
  }

  private enderecoAtual(): string {
    return decodificarCaminho(this.router.url);
  }

  private async navegarParaCaminho(transicao: Transicao, caminho: string): Promise<boolean> {
    try {
      switch (transicao) {
        case 'raiz':
          return !!(await this.navController.navigateRoot(caminho));
        case 'voltar':
          return !!(await this.navController.navigateBack(caminho));
        case 'avancar':
          return !!(await this.navController.navigateForward(caminho));
      }
    } catch (erro) {
      const { code, message } = erro as Error & { code?: number };
      console.warn('navegarParaCaminho', transicao, caminho, message);
      // A newer version of the app may have it.
      const mensagem = code === SEM_ROTA ? SEM_TELA : FALHA_ABRIR;
      void this.modais.explicarNaoCarregou(mensagem, caminho).catch(() => undefined);
      return false;
    } finally {
      absorverSegundoToque();
    }
  }

  /** Above the framework's own handler, which would move without the history; dialogs and the menu come before. */
  private ouvirBotaoVoltar(ctx: Contexto): void {
    const toques = new Subject<void>();
    this.platform.backButton.subscribeWithPriority(1, () => toques.next());
    toques.pipe(debounceTime(50)).subscribe(() => {
      const { modais, historico } = ctx.getState();
      if (modais !== 0) return;
      if (historico.length > 1) {
        ctx.dispatch(new VoltarParaTelaAnterior());
      } else {
        void this.sairDoApp();
      }
    });
  }

  private async sairDoApp(): Promise<void> {
    if (this.fecharNoProximoToque) {
      const { App } = await import('@capacitor/app');
      await App.exitApp();
      return;
    }
    this.fecharNoProximoToque = true;
    setTimeout(() => (this.fecharNoProximoToque = false), ESPERA_SEGUNDO_TOQUE);
    await this.modais.mostrarToast({
      message: 'Pressione novamente para fechar o app',
      duration: 2_000,
    });
  }
}
