import { NgComponentOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  Injector,
  signal,
  type Type,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonButton } from '@ionic/angular/ion-button';
import { IonMenu } from '@ionic/angular/ion-menu';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonSplitPane } from '@ionic/angular/ion-split-pane';
import { Store } from '@ngxs/store';
import { firstValueFrom, from, fromEvent, map, switchMap, timer } from 'rxjs';
import { ModaisService } from '../core/dialogs/modais.service';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { AbrirEnderecoUrl } from '../core/navigation/navegacao.actions';
import { NavegacaoState } from '../core/navigation/navegacao.state';
import { AMBIENTE } from '../core/tokens';
import { design } from './jobs/design.job';
import { runJobs } from './jobs/run-jobs';
import { setarUsuarioCadastro } from './jobs/setar-usuario-cadastro.job';
import { menuAoLado } from './side-menu/menu.rules';
import { primeiraNavegacao } from './start-up/primeira-navegacao';
import { EstabelecimentosState } from './states/estabelecimentos.state';
import { VersaoAplicativoState } from './states/versao-aplicativo.state';

const TELA_LARGA = matchMedia('(min-width: 1000px)');
/** In which the first screen gets its data before anything else loads; as long as the start took where it is slow. */
const pausaInicio = () => timer(Math.max(1_000, performance.now()));

/** The frame of every screen, there for the whole life of the app. */
@Component({
  selector: 'app-root',
  imports: [IonApp, IonButton, IonMenu, IonRouterOutlet, IonSplitPane, NgComponentOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './app.component.html',
  styleUrl: './app.component.css',
})
export class AppComponent {
  private readonly store = inject(Store);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly modais = inject(ModaisService);

  /** Name of a test environment. */
  protected readonly ambiente = inject(AMBIENTE).app.ambiente;
  private readonly navegacao = inject(Router).currentNavigation;
  private readonly perguntando = this.store.selectSignal(NavegacaoState.modal);
  /** The next screen is still loading, and not held up by a question to the user; or a dialog is. */
  protected readonly carregando = computed(
    () => (!!this.navegacao() && !this.perguntando()) || this.modais.aCaminho() > 0,
  );
  /** The installed version has expired. */
  protected readonly appBloqueado = this.store.selectSignal(
    VersaoAplicativoState.bloquearAlteracoes,
  );
  /** Of a desk, where the next screen is there at once: an animation only holds it up. */
  protected readonly telaLarga = toSignal(
    fromEvent<MediaQueryListEvent>(TELA_LARGA, 'change').pipe(map(({ matches }) => matches)),
    { initialValue: TELA_LARGA.matches },
  );
  /** From which width the menu stays open beside the screen, or never. */
  protected readonly sideMenu = toSignal(
    this.store
      .select(NavegacaoState.telaAtual)
      .pipe(map((tela) => (menuAoLado(tela) ? TELA_LARGA.media : false))),
    { initialValue: false },
  );

  /** The first screen is there; until then its place says that something is coming. */
  protected readonly abriu = signal(false);
  /** Null until it has been loaded: where nobody sees it yet, after the first screen. */
  protected readonly menu = signal<Type<unknown> | null>(null);
  protected readonly menuFalhou = signal(false);

  constructor() {
    const primeiraTela = primeiraNavegacao().then(() => firstValueFrom(pausaInicio()));
    if (TELA_LARGA.matches) void this.carregarMenu();
    else void primeiraTela.then(() => this.carregarMenu());
    const injector = inject(Injector);
    const outros = () =>
      from(primeiraTela).pipe(
        switchMap(() => import('./jobs/background-jobs')),
        switchMap(({ BACKGROUND_JOBS }) => runJobs(injector, BACKGROUND_JOBS)),
      );
    // The first screen waits for the first two; all others load after it.
    runJobs(injector, { setarUsuarioCadastro, design, outros })
      .pipe(takeUntilDestroyed())
      .subscribe();
  }

  protected async carregarMenu(): Promise<void> {
    try {
      const { MenuComponent } = await import('./side-menu/menu.component');
      this.menu.set(MenuComponent);
    } catch {
      this.menuFalhou.set(true);
      window.addEventListener('online', () => void this.carregarMenu(), { once: true });
    }
  }

  protected async abrirLojaAplicativos(): Promise<void> {
    const atual = this.store.selectSnapshot(EstabelecimentosState.estabelecimento);
    const url = await this.estabelecimentos.obterLinkLojasEstabelecimento(atual ?? '');
    this.store.dispatch(new AbrirEnderecoUrl({ url }));
  }
}
