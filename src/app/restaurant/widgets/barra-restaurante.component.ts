/*
 * Shows the bar with up to three tabs and sends the user to the page behind the one tapped. Its
 * data comes as one stream that joins the establishment, the size of the order in progress, the
 * labels and two switches, and the values in it are handed back to the methods here as arguments.
 * The current tab is read from the address, not remembered: anything that is neither menu nor
 * orders counts as home. Opening a tab dispatches a navigation with a level, which keeps the tabs
 * in their place in the history.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { bookmarks, bookmarksOutline, home, homeOutline, list, listOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { FormUtils } from '../../core/utils/form-utils';
import { CadastroState } from '../../shell/states/cadastro.state';
import { EstabelecimentosState } from '../../shell/states/estabelecimentos.state';
import { produtosPedido } from '../itens-pedido.rules';
import { PedidosService } from '../pedidos.service';
import { RestaurantesService } from '../restaurantes.service';

type Id = string | null | undefined;
type Tab = 'inicio' | 'cardapio' | 'pedidos';

interface Visao {
  labelCardapio?: string | null;
  labelPedidos?: string | null;
  itensPedido?: number | null;
  revisao?: boolean | null;
}

interface Aba {
  tab: Tab;
  icone: string;
  label?: string | null;
  /** In the order in progress. */
  itens?: number | null;
}

/** Leads between the home, the menu and the customer's orders. */
@Component({
  selector: 'app-barra-restaurante',
  imports: [AsyncPipe, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './barra-restaurante.component.html',
  styleUrl: './barra-restaurante.component.css',
})
export class BarraRestauranteComponent {
  private readonly store = inject(Store);
  private readonly pedidos = inject(PedidosService);
  private readonly restaurantes = inject(RestaurantesService);

  /**
   * The number on the orders tab counts the entries that remain as products, not their quantities:
   * two glasses in one entry count once.
   */
  protected readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      e: this.pedidos.estabelecimento$,
      itensPedido: this.pedidos
        .obterPedidoAndamento()
        .pipe(map((pedido) => produtosPedido(pedido?.itens).length)),
      labelCardapio: this.restaurantes.obterLabelCardapio(),
      labelPedidos: this.restaurantes.obterLabelPedidos(),
      agendamentos: inject(PermissoesService).funcionalidadeHabilitada(
        Funcionalidades.agendamentos,
      ),
      revisao: this.store.select(CadastroState.revisaoApple),
    },
    false,
  );
  /** Which of the pages is shown. */
  protected readonly atual$ = this.store
    .select(NavegacaoState.telaAtual)
    .pipe(map((tela) => /\/r\/(cardapio|pedidos)(\/|$)/.exec(tela)?.[1] ?? 'inicio'));

  /**
   * The icons are addressed by name, so they must be registered before the bar can draw them.
   */
  constructor() {
    addIcons({ bookmarks, bookmarksOutline, home, homeOutline, list, listOutline });
  }

  /** The orders are no business of who reviews the app for a store. */
  protected abas({ labelCardapio, labelPedidos, itensPedido, revisao }: Visao): Aba[] {
    const abas: Aba[] = [
      { tab: 'inicio', icone: 'home', label: 'Início' },
      { tab: 'cardapio', icone: 'bookmarks', label: labelCardapio },
      { tab: 'pedidos', icone: 'list', label: labelPedidos, itens: itensPedido },
    ];
    // Cuts by position, so the orders tab has to stay last in the list above.
    return revisao ? abas.slice(0, 2) : abas;
  }

  /** One tab takes the place of the other in the history: back leads home. */
  protected abrir(evento: Event, e: Id, tab: Tab, agendamentos?: boolean | null): void {
    // Comes before the check of the id, so the tap goes no further even when there is no
    // establishment to open.
    evento.stopImmediatePropagation();
    if (!e) return;
    // In the open app the directory stays below.
    const base = this.store.selectSnapshot(EstabelecimentosState.estabelecimentoAplicativo) ? 1 : 2;
    const inicio = tab === 'inicio';
    // With scheduling enabled the home is another page, outside the restaurant's own addresses;
    // the other two tabs are not affected.
    const caminho = inicio && agendamentos ? `/e/${e}/a` : `/e/${e}/r/${tab}`;
    // In the establishment's own app home is level 1 and the other tabs 2; in the open app they
    // are 2 and 3. Menu and orders share a level, which is why one replaces the other.
    this.store.dispatch(new NavegarPara({ caminho, nivel: inicio ? base : base + 1 }));
  }
}
