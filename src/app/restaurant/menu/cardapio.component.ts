/*
 * Drives the menu page: it gathers the categories and the page's other data into one stream, keeps
 * the chosen category, and reacts to an item being picked. Picked items arrive through the store,
 * not through an event, and are handled only while this page is the current screen. An item then
 * leads to its own page or to the login, and stays in the store until adicionarItem clears it.
 * That is how a pick outlasts the detour through the login.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormsModule } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { cartOutline } from 'ionicons/icons';
import {
  combineLatest,
  delay,
  distinctUntilChanged,
  EMPTY,
  firstValueFrom,
  map,
  of,
  switchMap,
} from 'rxjs';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { compartilhar } from '../../core/utils/fluxos';
import { FormUtils } from '../../core/utils/form-utils';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { CadastroState } from '../../shell/states/cadastro.state';
import { AdicionarItemPedido } from '../../shell/states/pedidos.actions';
import { PedidosState } from '../../shell/states/pedidos.state';
import { CardapioService } from '../cardapio.service';
import type { NoItem } from '../cardapio-publicado.model';
import { PedidosService } from '../pedidos.service';
import { RestaurantesService } from '../restaurantes.service';
import { CardapioCategoriaComponent } from './cardapio-categoria.component';
import { categoriaDoTopo } from './itens-cardapio.rules';

/** The screen must not wait for the slowest of its sources. */
const PAUSA_VISAO = 10;
const ESPERA_BARRA = 50;

/** A customer looks through the menu and picks an item, which opens on a page of its own. */
@Component({
  selector: 'app-cardapio',
  imports: [
    AsyncPipe,
    BotaoIconeDirective,
    CardapioCategoriaComponent,
    FormCampoSegmentosComponent,
    FormsModule,
    IonButton,
    IonContent,
    IonToolbar,
    NavCabecalhoComponent,
    NavLinkDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './cardapio.component.html',
  styles: `
    .coluna {
      max-width: none;
    }
  `,
})
export class CardapioComponent {
  private readonly cardapio = inject(CardapioService);
  private readonly pedidos = inject(PedidosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly restaurantes = inject(RestaurantesService);
  private readonly store = inject(Store);

  /**
   * Undefined until the view is rendered, which is why escolher calls it with a question mark.
   */
  private readonly conteudo = viewChild(IonContent);
  /** Id of a category, as the address names it or as it was chosen. */
  protected readonly categoria = signal<string | undefined>(
    inject(ActivatedRoute).snapshot.params['categoria'],
  );
  protected readonly categoriaDoTopo = categoriaDoTopo;

  /** The staff sees what customers don't, where the establishment wants that. */
  private readonly categorias$ = this.permissoes.possuiPermissaoEstabelecimento().pipe(
    // The menu of customers waits for no settings.
    switchMap((equipe) => (equipe ? this.restaurantes.obterConfiguracoes() : of(null))),
    map((config) => !!config?.exibirItensPrivadosCardapioPublicoProfissional),
    distinctUntilChanged(),
    switchMap((tudo) => this.cardapio.obterCategoriasCardapio(!tudo)),
    map((categorias) => categorias.filter(({ filhos }) => filhos)),
    compartilhar(),
  );
  /**
   * The categories are used twice, the second time 50 ms later for the bar. Without an order under
   * way the address stays empty; with one in establishment "x" it is "/e/x/r/pedido".
   */
  protected readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      labelCardapio: this.restaurantes.obterLabelCardapio(),
      fechado: this.restaurantes.obterMotivoFechado(),
      categorias: this.categorias$,
      // The items come first: it keeps its place meanwhile.
      barra: this.categorias$.pipe(delay(ESPERA_BARRA)),
      urlPedidoAndamento: combineLatest([
        this.pedidos.estabelecimento$,
        this.pedidos.obterPedidoAndamento(),
      ]).pipe(map(([e, pedido]) => pedido && `/e/${e}/r/pedido`)),
      revisao: this.store.select(CadastroState.revisaoApple),
    },
    true,
    PAUSA_VISAO,
  );

  constructor() {
    addIcons({ cartOutline });
    // Taken once, while the page is being built, as the address that stands for this page. Later
    // screens are compared with it to tell whether the page is in front.
    const caminho = this.store.selectSnapshot(NavegacaoState.telaAtual);
    // Each return to the page subscribes to the store afresh, so the index starts at 0 again and
    // marks the item that was already there. Leaving switches to EMPTY, so a pick made on another
    // screen isn't acted on here. A null item is skipped, or clearing the store at the end of
    // adicionarItem would start it again.
    this.store
      .select(NavegacaoState.telaAtual)
      .pipe(
        map((tela) => tela === caminho),
        distinctUntilChanged(),
        // The first one was there before the page opened, or was come back to.
        switchMap((aberta) =>
          aberta
            ? this.store
                .select(PedidosState.adicionarItem)
                .pipe(map((item, i) => ({ item: item as NoItem | null, esperava: i === 0 })))
            : EMPTY,
        ),
        takeUntilDestroyed(),
      )
      .subscribe(({ item, esperava }) => item && void this.adicionarItem(item, esperava));
  }

  /**
   * An empty choice keeps the current category. Otherwise the page scrolls up, as the new category
   * would else appear at the old one's scroll position.
   */
  protected async escolher(categoria: Opcao<string> | null): Promise<void> {
    if (!categoria) return;
    this.categoria.set(categoria.valor);
    await this.conteudo()?.scrollToTop();
  }

  /** Who must sign in first finds the item waiting afterwards. */
  private async adicionarItem({ valor, extras }: NoItem, esperava: boolean): Promise<void> {
    // Turns the dispatch into a promise, so that the steps below can wait for the navigation to
    // finish before the item is cleared.
    const navegar = (caminho: string) =>
      firstValueFrom(this.store.dispatch(new NavegarPara({ caminho })));
    // Takes just the current value of each, side by side; a later sign-in isn't noticed here but
    // when the page is opened again.
    const [e, usuario, semCadastro] = await Promise.all([
      firstValueFrom(this.pedidos.estabelecimento$),
      firstValueFrom(this.permissoes.idUsuario$),
      firstValueFrom(this.pedidos.permiteRealizacaoPedidosSemCadastro()),
    ]);
    // Either a known user or an establishment that takes orders without registration is enough.
    // Item "i7" of category "c1" in establishment "x" opens "/e/x/r/pedido/adicionar/c1/i7".
    if (usuario || semCadastro) {
      await navegar(`/e/${e}/r/pedido/adicionar/${extras.categoria}/${valor}`);
    } else if (!esperava) {
      // Only a fresh pick leads to the login, and returning at once leaves the item in the store
      // for the way back. One that was already waiting while there is still no user falls through
      // and is dropped; otherwise whoever goes back without signing in would be sent to the login
      // over and over.
      await navegar('/cadastro/login');
      return;
    }
    // Reached after the item's page was opened or a waiting item was given up. Left in the store,
    // the item would open again on the next return to the menu.
    this.store.dispatch(new AdicionarItemPedido(null));
  }
}
