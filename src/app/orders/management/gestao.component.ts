/*
 * Sets up the screen on which the staff manages orders, around a form that holds the day, view and
 * area. On creation it starts watching the connection, loads dialogs and then views ahead of their
 * use, and listens for an order in the store that is waiting to be paid. Such an order moves the
 * form to a view that takes payments; if the person may open none, the order is cleared from the
 * store and an error is shown. The other methods open dialogs or reload the page.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { combineLatest, filter } from 'rxjs';
import { Conexao } from '../../core/data/conexao';
import { InternetState } from '../../core/device/internet.state';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { SituacoesPagamentoIcones } from '../../core/enums/financeiro';
import { SituacoesIcones } from '../../core/enums/pedido';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { VencimentoBoletoComponent } from '../../platform/widgets/vencimento-boleto.component';
import { PedidosService } from '../../restaurant/pedidos.service';
import { SetarPedidoPagamento } from '../../shell/states/pedidos.actions';
import { PedidosState } from '../../shell/states/pedidos.state';
import { GestaoExecucaoPedidosComponent } from '../kitchen/gestao-execucao-pedidos.component';
import { abrirHorarios, abrirPedido, prepararDialogos } from '../modals';
import { GestaoNfceComponent } from '../nfce/gestao-nfce.component';
import { GestaoCaixaComponent } from '../panel/gestao-caixa.component';
import { GestaoPainelComponent } from '../panel/gestao-painel.component';
import { ContaPagamento } from '../payment/conta-pagamento';
import { EnvioPagamento } from '../payment/envio-pagamento';
import { GestaoPagamentoComponent } from '../payment/gestao-pagamento.component';
import { FormularioGestao } from './formulario-gestao';

/**
 * Only these two payment icons join those of the order situations in the list below.
 */
const { Pago, Pendente } = SituacoesPagamentoIcones;

/** Fetched in time: a view that is opened without a connection, or after the app was replaced, would stay away. */
const TELAS = [
  () => import('../panel/gestao-painel.component'),
  () => import('../kitchen/gestao-execucao-pedidos.component'),
  () => import('../payment/gestao-pagamento.component'),
  () => import('../panel/gestao-caixa.component'),
  () => import('../nfce/gestao-nfce.component'),
];

/**
 * The staff's desk for the orders of a day: counter, kitchen and till. Which orders stand on which list says
 * `panel/listas-gestao.rules.ts`, what can follow a situation `card/situacao-pedido.rules.ts`.
 */
@Component({
  selector: 'app-gestao',
  imports: [
    FormCampoDataComponent,
    FormCampoSegmentosComponent,
    GestaoCaixaComponent,
    GestaoExecucaoPedidosComponent,
    GestaoNfceComponent,
    GestaoPagamentoComponent,
    GestaoPainelComponent,
    IonButton,
    IonContent,
    IonIcon,
    NavCabecalhoComponent,
    NgTemplateOutlet,
    ReactiveFormsModule,
    UtilsClickDirective,
    UtilsListaComponent,
    VencimentoBoletoComponent,
  ],
  providers: [ContaPagamento, EnvioPagamento, FormularioGestao],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './gestao.component.html',
  styleUrl: './gestao.component.css',
})
export class GestaoComponent {
  private readonly modais = inject(ModaisService);
  /**
   * Comes from the providers of this component, so it is created with the screen and its
   * subscriptions end with it. Child components that inject it get the same instance.
   */
  protected readonly formulario = inject(FormularioGestao);

  protected readonly icones = [...Object.values(SituacoesIcones), Pago, Pendente];
  /**
   * A signal from the store, so the template follows the connection under OnPush without a
   * subscription of its own.
   */
  protected readonly offline = inject(Store).selectSignal(InternetState.offline);
  /**
   * Undefined until the service has answered.
   */
  protected readonly dias = toSignal(inject(PedidosService).consultarDatasComPedidos());

  constructor() {
    // Registers the icon under its name, by which an ion-icon can then ask for it.
    addIcons({ add });
    // Silence would look like "no new orders".
    inject(Conexao).vigiar().pipe(takeUntilDestroyed()).subscribe();
    // The views wait until the dialogs are ready, so the two groups do not load at the same time.
    // A constructor cannot await, and the screen does not depend on the outcome.
    void prepararDialogos(this.modais).then(() => this.modais.preparar(...TELAS));

    // An order that was handed over to be paid.
    const store = inject(Store);
    // Both are needed. The views are undefined until they are loaded, and irParaPagamento would
    // find none among them and turn the order away although the person may take payments. With an
    // order in the store and views still undefined the filter holds back; once they arrive, the
    // pair passes.
    combineLatest([store.select(PedidosState.pedidoPagamento), toObservable(this.formulario.telas)])
      .pipe(
        filter(([pedido, telas]) => !!pedido && !!telas),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        // True if the form already stood at the cash desk or could be moved to "pagamento" or,
        // failing that, "caixa". The order then stays in the store.
        if (this.formulario.irParaPagamento()) return;
        // Left in the store, the order would bring the error back at the next change of the views.
        // The null that this sends through the stream is stopped by the filter above.
        store.dispatch(new SetarPedidoPagamento(null));
        this.modais.mostrarErro(new Error('Você não tem permissão para registrar pagamentos!'));
      });
  }

  /**
   * Starts the whole app anew, so whatever is held only in memory is lost.
   */
  protected recarregar(): void {
    location.reload();
  }

  /**
   * No order is passed along, so the dialog receives null instead of one to correct. Its result is
   * not needed here.
   */
  protected novoPedido(): void {
    void abrirPedido(this.modais);
  }

  protected horarioAtendimento(): void {
    void abrirHorarios(this.modais);
  }
}
