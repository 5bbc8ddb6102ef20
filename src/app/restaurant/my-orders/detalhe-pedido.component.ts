/*
 * Follows a single sent order whose id comes from the address. The id leads to the order, the
 * order to its customer, and everything the template needs is gathered in `dados$`, so that it has
 * one stream to subscribe to. Since these are live streams, a change of the address or of the
 * order reaches the page without a reload. Staff can open the order for correction from here, and
 * the page is left if it gets deleted there.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { chatbubblesOutline } from 'ionicons/icons';
import { distinctUntilChanged, map, switchMap } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { InfoClienteComponent } from '../../clients/widgets/info-cliente.component';
import { ModaisService } from '../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { SituacoesPagamento, SituacoesPagamentoCores } from '../../core/enums/financeiro';
import { SituacoesCores } from '../../core/enums/pedido';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { VoltarParaTelaAnterior } from '../../core/navigation/navegacao.actions';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { compartilhar } from '../../core/utils/fluxos';
import { FormUtils } from '../../core/utils/form-utils';
import { InfoPagamentoComponent } from '../../finance/widgets/info-pagamento.component';
import { abrirPedido } from '../../orders/modals';
import { InfoItensPedidoComponent } from '../../orders/widgets/info-itens-pedido.component';
import { InfoInformativosAgendamentoComponent } from '../../scheduling/widgets/info-informativos-agendamento.component';
import type { Pedido } from '../pedido.model';
import { SITUACOES_BLOQUEIO } from '../pedido.rules';
import { PedidosService } from '../pedidos.service';
import { EntregaPedidoComponent } from './entrega-pedido.component';
import { TotaisPedidoComponent } from './totais-pedido.component';

const PAUSA = 50;

/** One order that was sent, as the customer follows it. */
@Component({
  selector: 'app-detalhe',
  imports: [
    AsyncPipe,
    BotaoIconeDirective,
    EntregaPedidoComponent,
    InfoClienteComponent,
    InfoInformativosAgendamentoComponent,
    InfoItensPedidoComponent,
    InfoPagamentoComponent,
    IonButton,
    IonCard,
    IonContent,
    NavCabecalhoComponent,
    NavLinkDirective,
    TotaisPedidoComponent,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './detalhe-pedido.component.html',
  styleUrls: ['../../core/display/detail-page.css', './detalhe-pedido.component.css'],
})
export class DetalhePedidoComponent {
  private readonly clientes = inject(ClientesService);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);
  private readonly store = inject(Store);

  /**
   * Read as a stream and not from the snapshot: the router can keep this component while only the
   * id in the address changes.
   */
  private readonly id$ = inject(ActivatedRoute).paramMap.pipe(
    map((parametros) => parametros.get('id')),
  );
  /**
   * `switchMap` lets go of the former order when the id changes, so a late answer for it can't
   * replace the new one. The result goes through `compartilhar` because `dados$` uses it in
   * several entries.
   */
  private readonly pedido$ = this.id$.pipe(
    switchMap((id) => this.pedidos.obterPedido(id)),
    compartilhar(),
  );

  /**
   * `carregado` turns true with the first emission of the order, even an empty one, which lets the
   * template tell "still loading" from "no such order". `negado` follows the id and not the order,
   * so it can speak when no order arrives. For `cliente`, `distinctUntilChanged` keeps each update
   * of the order, such as a new situation, from looking the same customer up again; an order
   * without one passes undefined on to `obterCliente`.
   */
  protected readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      e: this.pedidos.estabelecimento$,
      pedido: this.pedido$,
      carregado: this.pedido$.pipe(map(() => true)),
      negado: this.id$.pipe(switchMap((id) => this.pedidos.pedidoNegado(id))),
      cliente: this.pedido$.pipe(
        map((pedido) => pedido?.cliente),
        distinctUntilChanged(),
        switchMap((cliente) => this.clientes.obterCliente(cliente)),
      ),
      podeAtualizar: inject(ProfissionaisService).possuiPermissao(
        PermissoesProfissional.restaurantesPodeAtualizarPedido,
      ),
    },
    true,
    PAUSA,
  );

  protected readonly cores = SituacoesCores;
  protected readonly coresPagamento = SituacoesPagamentoCores;

  /**
   * Ionicons finds an icon by name only after it has been registered, so this has to happen before
   * the template is rendered.
   */
  constructor() {
    addIcons({ chatbubblesOutline });
  }

  /**
   * Goes by `quitado` alone: an order paid in part, or one without the field, counts as pending.
   */
  protected pagamento({ quitado }: Pedido): string {
    return quitado ? SituacoesPagamento.Pago : SituacoesPagamento.Pendente;
  }

  /**
   * Open means that the situation is not among `SITUACOES_BLOQUEIO`; a situation added to that
   * list closes orders here as well.
   */
  protected emAberto({ situacao }: Pedido): boolean {
    return !SITUACOES_BLOQUEIO.includes(situacao);
  }

  /**
   * Waits until the dialog is closed and looks at its role only. After any role but "excluir" the
   * page stays, and changes to the order arrive through `pedido$`.
   */
  protected async corrigir(pedido: Pedido): Promise<void> {
    const { role } = await abrirPedido(this.modais, pedido);
    // Nothing is left to be shown.
    if (role === 'excluir') this.store.dispatch(new VoltarParaTelaAnterior());
  }
}
