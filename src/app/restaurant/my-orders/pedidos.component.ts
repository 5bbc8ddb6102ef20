/*
 * Collects a customer's orders from three sources: the one in progress, the tab of unpaid and
 * expected ones, and the history of what was paid. All but the establishment's own data hangs on
 * the user's id or on the order in progress, and `switchMap` starts the queries over when the user
 * changes. The tab is null unless both of its lists are there, and is sorted as a fresh array, so
 * the lists it is made of keep their order. `historico$` stays outside `dados$`, so the rest of
 * the page need not wait for it; months without orders remain in it with an empty list.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { combineLatest, map, switchMap } from 'rxjs';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { somarReais } from '../../core/format/money';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { compararPor } from '../../core/utils/comparar';
import { compartilhar } from '../../core/utils/fluxos';
import { FormUtils } from '../../core/utils/form-utils';
import { ConsultasFinanceirasService } from '../../finance/consultas-financeiras.service';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { CadastroState } from '../../shell/states/cadastro.state';
import { PedidosService } from '../pedidos.service';
import { restoPedido } from '../precos.rules';
import { RestaurantesService } from '../restaurantes.service';
import { InfoPedidoComponent } from '../widgets/info-pedido.component';
import { CartaoPedidoComponent } from './cartao-pedido.component';

const PAUSA = 50;

/** The customer's orders here: the one in progress, those that are not paid yet, and the paid ones by month. */
@Component({
  selector: 'app-pedidos',
  imports: [
    AsyncPipe,
    CartaoPedidoComponent,
    ConteudoAccordionComponent,
    InfoPedidoComponent,
    IonButton,
    IonContent,
    IonIcon,
    NavCabecalhoComponent,
    NavLinkDirective,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './pedidos.component.html',
  styleUrl: './pedidos.component.css',
})
export class PedidosComponent {
  private readonly consultas = inject(ConsultasFinanceirasService);
  private readonly pedidos = inject(PedidosService);
  private readonly restaurantes = inject(RestaurantesService);

  private readonly usuario$ = inject(PermissoesService).idUsuario$;
  /**
   * The `false` asks for the orders not paid yet. They are used twice, as part of the tab and for
   * its total, hence `compartilhar`.
   */
  private readonly aPagar$ = this.usuario$.pipe(
    switchMap((usuario) => this.pedidos.obterPedidosCliente(usuario, false)),
    compartilhar(),
  );
  /** With what is paid already, and on its way. */
  private readonly comanda$ = combineLatest([
    this.aPagar$,
    this.usuario$.pipe(switchMap((usuario) => this.pedidos.obterPedidosEsperados(usuario))),
  ]).pipe(
    map(([aPagar, pagos]) =>
      aPagar && pagos ? [...aPagar, ...pagos].sort(compararPor('dataCadastro')) : null,
    ),
    compartilhar(),
  );

  /**
   * Used for the card and again in `carregado`, which waits for it.
   */
  private readonly pedidoAndamento$ = this.pedidos.obterPedidoAndamento();

  /**
   * `totalComanda` adds up what remains of the unpaid orders alone: with rests of 30 and 12, and a
   * paid order of 50 still on its way, the tab lists three orders and the total is 42. While the
   * list is null the total is null too, not zero. `carregado` becomes true once the tab and the
   * order in progress have both emitted, whatever their values are.
   */
  protected readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      e: this.pedidos.estabelecimento$,
      revisao: inject(Store).select(CadastroState.revisaoApple),
      pedidoAndamento: this.pedidoAndamento$,
      pedidosComanda: this.comanda$,
      // Together: what comes later would push the rest down under somebody's finger.
      carregado: combineLatest([this.comanda$, this.pedidoAndamento$]).pipe(map(() => true)),
      totalComanda: this.aPagar$.pipe(
        map((pedidos) => pedidos && somarReais(pedidos.map(restoPedido))),
      ),
      labelPedidos: this.restaurantes.obterLabelPedidos(),
      labelNovoPedido: this.restaurantes.obterLabelNovoPedido(),
    },
    true,
    PAUSA,
  );

  /** Months with the orders among what was paid in them. */
  protected readonly historico$ = this.usuario$.pipe(
    switchMap((usuario) => this.consultas.consultarDadosCliente(usuario)),
    map((situacao) =>
      (situacao?.itensPagos ?? []).map(({ mes, registros }) => ({
        mes,
        pedidos: registros.filter(({ tipo }) => tipo === 'pedido'),
      })),
    ),
  );

  /**
   * The icon must be registered before the template refers to it by name.
   */
  constructor() {
    addIcons({ add });
  }
}
