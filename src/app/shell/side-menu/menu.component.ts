/*
 * Shows the side menu for the current person and establishment. Streams of permissions, features
 * and store values are combined into one view, which becomes a signal; the pure function
 * entradasMenu turns that view into groups of entries whenever it changes. What is offered is thus
 * decided in menu.rules, and this class only gathers the facts. Besides that it closes the menu
 * and releases the pinned establishment.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { MenuController } from '@ionic/angular/menu-controller';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { combineLatest, firstValueFrom, fromEvent, map, switchMap } from 'rxjs';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { FN_REPORTAR_ERROS } from '../../core/tokens';
import { combineLatestObj } from '../../core/utils/combine-latest-obj';
import { perfilCarregado } from '../account/perfil-carregado';
import { SetarEstabelecimentoTarvo } from '../states/estabelecimentos.actions';
import { EstabelecimentosState } from '../states/estabelecimentos.state';
import * as icones from './menu.icons';
import { entradasMenu, type VisaoMenu } from './menu.rules';

/** What each person may open. */
@Component({
  selector: 'app-menu',
  imports: [
    IonContent,
    IonHeader,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    IonTitle,
    IonToolbar,
    NavLinkDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './menu.component.html',
  styleUrl: './menu.component.css',
})
export class MenuComponent {
  private readonly store = inject(Store);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);
  private readonly estabelecimentos = inject(EstabelecimentosService);

  /**
   * Ionic's controller finds the menu element on the page, so the class needs no reference to it.
   */
  private readonly menu = inject(MenuController);
  protected readonly telaAtual = this.store.selectSignal(NavegacaoState.telaAtual);
  /**
   * Has to stay below the injected services: fields are set in order, and criarVisao reads them at
   * once. The signal ends its subscription together with the component.
   */
  private readonly visao = toSignal(this.criarVisao());
  /**
   * Before the first view arrives the signal is undefined. The empty object then yields just
   * Início and Sobre o Aplicativo, with neither Login nor Sair, because logado is not known yet.
   */
  protected readonly grupos = computed(() => entradasMenu(this.visao() ?? {}));

  constructor() {
    // Icons are looked up by name at run time. The rules append -outline to each name, so an icon
    // newly used there must also be exported by menu.icons.
    addIcons(icones);
  }

  /** Closes the menu where it lies over the screen; beside the screen it stays. */
  protected async fechar(): Promise<void> {
    const menu = await this.menu.get();
    // Without a menu on the page there is nothing to close.
    if (!menu) return;
    // One that is still opening can't be closed yet.
    const abrindo = menu.classList.contains('show-menu') && !(await menu.isOpen());
    // Ionic sets the class when the opening starts and reports the menu as open only when the
    // animation has ended; the two together mark the time in between. One event is awaited and the
    // listener is then dropped.
    if (abrindo) await firstValueFrom(fromEvent(menu, 'ionDidOpen'));
    // Has no effect on a menu that is already closed.
    await menu.close();
  }

  /** Lets go of the pinned establishment; the app starts again as the directory. */
  protected verOutrosEstabelecimentos(): void {
    // Null clears the pin. The matching entry, Outros Estabelecimentos, has no path and is offered
    // only while tarvo is set.
    this.store.dispatch(new SetarEstabelecimentoTarvo(null));
  }

  /**
   * Needs an injection context, since it calls inject itself; as a field initialiser's helper it
   * has one. The satisfies clause demands a source for each field of VisaoMenu, so a field added
   * there without one here doesn't compile.
   */
  private criarVisao() {
    const { permissoes, profissionais, store } = this;
    // When the establishment changes, switchMap drops the previous one, so a late answer can't
    // bring back its state or its label.
    const atual$ = permissoes.estabelecimento$.pipe(
      switchMap((id) => this.estabelecimentos.obterEstabelecimento(id)),
    );
    // Most values go through unchanged and are weighed in the rules. A missing establishment or
    // admin record makes ativo false rather than unknown. The extract is settled here: it needs
    // the feature and the right, so true and false give false.
    return combineLatestObj(
      {
        estabelecimento: permissoes.estabelecimento$,
        ativo: atual$.pipe(map((atual) => !!atual?.admin?.ativo)),
        labelBtnMeusHorarios: atual$.pipe(
          map((atual) => atual?.agendamentos?.labelBtnMeusHorarios),
        ),
        estabelecimentoAplicativo: store.select(EstabelecimentosState.estabelecimentoAplicativo),
        tarvo: store.select(EstabelecimentosState.estabelecimentoTarvo),
        logado: perfilCarregado().pipe(map(Boolean)),
        administradorGeral: permissoes.possuiPermissaoAdministradorGeral(),
        administradorEstabelecimento: permissoes.possuiPermissaoEstabelecimento(true),
        profissionalEstabelecimento: permissoes.possuiPermissaoProfissionalEstabelecimento(),
        agendamentos: permissoes.funcionalidadeHabilitada(Funcionalidades.agendamentos),
        restaurantes: permissoes.funcionalidadeHabilitada(Funcionalidades.restaurantes),
        comandas: permissoes.funcionalidadeHabilitada(Funcionalidades.comandas),
        meusPets: permissoes.funcionalidadeHabilitada(Funcionalidades.petshop),
        financeiroEnvioComprovantes: permissoes.funcionalidadeHabilitada(
          Funcionalidades.financeiroEnvioComprovantes,
        ),
        entradasSaidaProfissional: profissionais.possuiPermissao(
          PermissoesProfissional.financeiroEntradasSaidasListagem,
        ),
        financeiroValidarComprovantes: profissionais.possuiPermissao(
          PermissoesProfissional.financeiroValidarComprovantes,
        ),
        notificacoesPodeVisualizarRelatorio: profissionais.possuiPermissao(
          PermissoesProfissional.notificacoesPodeVisualizarRelatorio,
        ),
        restaurantesPodeEditarConfiguracoes: profissionais.possuiPermissao(
          PermissoesProfissional.restaurantesPodeEditarConfiguracoes,
        ),
        extratoPgtoAgendas: combineLatest([
          permissoes.funcionalidadeHabilitada(Funcionalidades.financeiroExtratoPgtoAgendas),
          profissionais.possuiPermissao(PermissoesProfissional.financeiroExtratoPgtoAgendas),
        ]).pipe(map(([ligado, permitido]) => ligado && permitido)),
      } satisfies { [K in keyof Required<VisaoMenu>]: unknown },
      { pausa: 200, aoFalhar: inject(FN_REPORTAR_ERROS) },
    );
  }
}
