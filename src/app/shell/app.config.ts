/*
 * Gathers the providers the app is started with: the framework first, then the store and the
 * start-up work, then the values behind the tokens of the core. Those tokens are tied here to
 * selectors, actions and components of the shell, so code that injects one reads shell state
 * without importing the shell's classes. Angular starts the two initializers in the order given,
 * without waiting for one before starting the next, and creates the root component once both have
 * settled.
 */
import {
  type ApplicationConfig,
  inject,
  provideAppInitializer,
  provideZonelessChangeDetection,
} from '@angular/core';
import { REMOVE_STYLES_ON_COMPONENT_DESTROY } from '@angular/platform-browser';
import {
  provideRouter,
  RouteReuseStrategy,
  withDisabledInitialNavigation,
  withPreloading,
} from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { provideStore, withNgxsPlugin } from '@ngxs/store';
import { ambiente } from '../../environments/ambiente';
import { provideCore } from '../core/core.providers';
import { BancoDadosService } from '../core/data/banco-dados.service';
import type { ResultadoUpload } from '../core/files/upload-arquivo.actions';
import { I18nAppService } from '../core/time/i18n-app.service';
import {
  BLOQUEAR_BD_SELECTOR,
  CABECALHO_ACOES,
  CARREGANDO_SELECTOR,
  ESTABELECIMENTO_SELECTOR,
  FN_CUSTOM_TOKEN,
  FN_REPORTAR_ERROS,
  FN_SELETOR_LOCALIZACAO,
  FN_UPLOAD_ANEXO,
  FN_UPLOAD_IMAGEM,
  I18N,
  LOGADO_SELECTOR,
  OBTER_DOC_FN,
  TELA_INICIAL,
  TELA_LOGIN,
  USUARIO_SELECTOR,
} from '../core/tokens';
import { LogAcoesPlugin } from '../core/utils/log-acoes.plugin';
import { BtnCadastroComponent } from './account-button/btn-cadastro.component';
import { ROTAS_APP } from './app.routes';
import { BtnNotificacoesComponent } from './notifications/btn-notificacoes/btn-notificacoes.component';
import { CarregarAdiante } from './start-up/carregar-adiante';
import { criarCustomTokenFn } from './start-up/custom-token-fn';
import { inicializarAplicativo } from './start-up/inicializar-aplicativo';
import { buscarRegistros } from './start-up/primeira-tela';
import { provideIonic } from './start-up/provide-ionic';
import { criarReportarErrosFn } from './start-up/reportar-erros-fn';
import { SalvouAnexo, SalvouImagem } from './states/cadastro.actions';
import { CadastroState } from './states/cadastro.state';
import { ClientesState } from './states/clientes.state';
import { EstabelecimentosState } from './states/estabelecimentos.state';
import { NotificacoesState } from './states/notificacoes.state';
import { PedidosState } from './states/pedidos.state';
import { VersaoAplicativoState } from './states/versao-aplicativo.state';

/**
 * The selectors given to the tokens below belong to CadastroState, VersaoAplicativoState and
 * EstabelecimentosState. These three must therefore be registered at the root: without them a
 * token would select from a slice that the store does not have.
 */
const ESTADOS_RAIZ = [
  CadastroState,
  NotificacoesState,
  EstabelecimentosState,
  ClientesState,
  VersaoAplicativoState,
  PedidosState,
];

/**
 * Where two entries provide the same token, Angular takes the later one, so the place of an entry
 * before or after provideCore can matter. In production the spread in provideStore adds nothing,
 * and actions pass without LogAcoesPlugin.
 */
export const appConfig: ApplicationConfig = {
  providers: [
    provideZonelessChangeDetection(),
    // Every change to the styles has the whole page styled anew: a screen that opens again finds its own.
    { provide: REMOVE_STYLES_ON_COMPONENT_DESTROY, useValue: false },
    provideIonic({
      // One look on every phone: the screens are made and tried in this one.
      mode: 'md',
      backButtonText: 'Voltar',
      swipeBackEnabled: false,
      useSetInputAPI: true,
      animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
    }),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    // The root component opens the first screen, so that every screen enters through the navigation state.
    provideRouter(ROTAS_APP, withDisabledInitialNavigation(), withPreloading(CarregarAdiante)),
    provideStore(
      ESTADOS_RAIZ,
      { developmentMode: !ambiente.production },
      ...(ambiente.production ? [] : [withNgxsPlugin(LogAcoesPlugin)]),
    ),
    provideAppInitializer(buscarRegistros),
    provideAppInitializer(inicializarAplicativo),

    { provide: TELA_LOGIN, useValue: '/cadastro/login' },
    { provide: TELA_INICIAL, useValue: '/' },
    { provide: CARREGANDO_SELECTOR, useValue: CadastroState.carregando },
    { provide: LOGADO_SELECTOR, useValue: CadastroState.logado },
    { provide: USUARIO_SELECTOR, useValue: CadastroState.usuario },
    { provide: BLOQUEAR_BD_SELECTOR, useValue: VersaoAplicativoState.bloquearAlteracoes },
    { provide: ESTABELECIMENTO_SELECTOR, useValue: EstabelecimentosState.estabelecimento },
    { provide: FN_SELETOR_LOCALIZACAO, useValue: EstabelecimentosState.localicacao },
    { provide: FN_CUSTOM_TOKEN, useFactory: criarCustomTokenFn },
    { provide: FN_REPORTAR_ERROS, useFactory: criarReportarErrosFn },
    {
      provide: FN_UPLOAD_IMAGEM,
      // The value is the function itself, not an action: whoever injects the token calls it with
      // the result of an upload and gets a new SalvouImagem, which still has to be dispatched.
      useValue: (resultado: ResultadoUpload) => new SalvouImagem(resultado),
    },
    {
      provide: FN_UPLOAD_ANEXO,
      // Same contract as for the image; the store tells the two uploads apart by the class of the
      // action alone.
      useValue: (resultado: ResultadoUpload) => new SalvouAnexo(resultado),
    },
    { provide: CABECALHO_ACOES, useValue: [BtnNotificacoesComponent, BtnCadastroComponent] },
    { provide: I18N, useExisting: I18nAppService },
    {
      provide: OBTER_DOC_FN,
      useFactory: () => {
        // Injected while the factory runs and kept for later: the returned function is called
        // outside an injection context, where inject would throw.
        const bancoDados = inject(BancoDadosService);
        // A missing cache is passed on as undefined, which leaves the default to obterDoc.
        return (caminho: string, cache?: boolean) => bancoDados.obterDoc(caminho, cache);
      },
    },
    provideCore(ambiente),
  ],
};
