/*
 * Loads one client's account and leads to the place where its open items are paid. The client
 * comes from the route or, without one there, from the signed-in user; that id drives the query
 * whose answer the template shows. The payment action reads the same answer to see which kinds of
 * record are open, asks only when there is a real choice, and then opens the payment dialog or
 * moves to the restaurant panel. Fields are initialised in order, so the id must be declared
 * before the query.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { cashOutline, refresh } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { CabecalhoClienteComponent } from '../../clients/widgets/cabecalho-cliente.component';
import { consultar } from '../../core/data/consultar';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { SetarPedidoPagamento } from '../../shell/states/pedidos.actions';
import { ConsultasFinanceirasService } from '../consultas-financeiras.service';
import { abrirFinanceiro } from '../modals';
import { LinhaContaComponent } from './linha-conta.component';

/**
 * These texts are both the options of the action sheet and the values compared with its answer, so
 * label and comparison must keep sharing the constants.
 */
const AGENDAMENTOS = 'Agendamentos/Lançamentos';
const PEDIDOS = 'Pedidos';

/** A client's account: what is open and what is paid, by month. Customers see their own. */
@Component({
  selector: 'app-financeiro',
  imports: [
    CabecalhoClienteComponent,
    ConteudoAccordionComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonSpinner,
    LinhaContaComponent,
    NavCabecalhoComponent,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './financeiro.component.html',
  styleUrl: './financeiro.component.css',
})
export class FinanceiroComponent {
  private readonly consultas = inject(ConsultasFinanceirasService);
  private readonly modais = inject(ModaisService);
  private readonly permissoes = inject(PermissoesService);
  private readonly store = inject(Store);

  /** Without one in the address, the signed-in person's own account is shown. */
  protected readonly cliente = inject(ActivatedRoute).snapshot.paramMap.get('cliente');
  /**
   * Both branches give a signal, so the query need not know where the id came from. The route is
   * read once as a snapshot, so that id stays fixed for the component's life; the user's id is
   * undefined until the stream emits.
   */
  private readonly idCliente = this.cliente
    ? signal(this.cliente)
    : toSignal(this.permissoes.idUsuario$);

  /**
   * False until the permission is known, so nothing meant for administrators shows too early. The
   * signal below has no initial value and starts undefined.
   */
  protected readonly administrador = toSignal(
    this.permissoes.possuiPermissaoEstabelecimento(true),
    { initialValue: false },
  );
  protected readonly profissional = toSignal(this.permissoes.possuiPermissaoEstabelecimento());
  protected readonly consulta = consultar(this.idCliente, (id) =>
    this.consultas.consultarDadosCliente(id),
  );

  constructor() {
    addIcons({ cashOutline, refresh });
  }

  /** Bookings and entries are paid in a dialog, orders in the panel of the restaurant. */
  protected async atualizarSituacaoPagamento(): Promise<void> {
    const cliente = this.idCliente();
    // The user's id may not have arrived yet, and both ways of paying need a client.
    if (!cliente) return;
    const abertos = (this.consulta.resposta().dados?.itensEmAberto ?? []).flatMap(
      ({ registros }) => registros,
    );
    // One booking and one order make both flags true and bring up the question. Two orders go
    // straight to PEDIDOS. With nothing open, or no answer loaded yet, both flags are false and
    // the choice falls to AGENDAMENTOS, so the dialog still opens.
    const pedidos = abertos.some(({ tipo }) => tipo === 'pedido');
    const outros = abertos.some(({ tipo }) => tipo !== 'pedido');
    const escolha =
      pedidos && outros
        ? await this.modais.mostrarActionSheet([AGENDAMENTOS, PEDIDOS], 'Registrar o Pagamento de:')
        : pedidos
          ? PEDIDOS
          : AGENDAMENTOS;
    if (escolha === AGENDAMENTOS) await abrirFinanceiro(this.modais, { cliente });
    if (escolha === PEDIDOS) {
      const e = await firstValueFrom(this.permissoes.estabelecimento$);
      // The navigation action must finish before the client is handed over; if it fails, the await
      // throws and no client is set for payment.
      await firstValueFrom(this.store.dispatch(new NavegarPara({ caminho: `/e/${e}/r/gestao` })));
      this.store.dispatch(new SetarPedidoPagamento({ cliente }));
    }
  }
}
