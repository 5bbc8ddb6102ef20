/*
 * Hands the page's form and view data to the template and passes its clicks on. DadosCarrinho and
 * EnvioCarrinho are provided here, so they live and end with this page, and both work on the same
 * form and the same sending state. Saving goes straight to the first; deleting and sending go
 * through the second, which saves by way of the first before it sends.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { addIcons } from 'ionicons';
import { add, checkmark, trashOutline } from 'ionicons/icons';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { CampoInformativosAgendamentoComponent } from '../../scheduling/widgets/campo-informativos-agendamento/campo-informativos-agendamento.component';
import { TermosServicosComponent } from '../../scheduling/widgets/termos-servicos.component';
import { restoPedido } from '../precos.rules';
import { CampoTrocoComponent } from '../widgets/campo-troco.component';
import { CamposRetiradaComponent } from '../widgets/campos-retirada/campos-retirada.component';
import { avisosCarrinho } from './carrinho.rules';
import { DadosCarrinho, type VisaoCarrinho } from './dados-carrinho';
import { EnvioCarrinho } from './envio-carrinho';
import { SecaoClienteCarrinhoComponent } from './secao-cliente-carrinho.component';
import { SecaoDatasComponent } from './secao-datas.component';
import { SecaoItensComponent } from './secao-itens.component';
import { SecaoVisitanteComponent } from './secao-visitante.component';

/** The order in progress: what is in it, how it is handed over, and the button that sends it. */
@Component({
  selector: 'app-pedido-carrinho',
  imports: [
    AsyncPipe,
    CampoInformativosAgendamentoComponent,
    CamposRetiradaComponent,
    CampoTrocoComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonTextarea,
    NavCabecalhoComponent,
    NavLinkDirective,
    SecaoClienteCarrinhoComponent,
    SecaoDatasComponent,
    SecaoItensComponent,
    SecaoVisitanteComponent,
    TermosServicosComponent,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
    UtilsMascaraPipe,
  ],
  providers: [DadosCarrinho, EnvioCarrinho],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './pedido-carrinho.component.html',
  styleUrl: './pedido-carrinho.component.css',
})
export class PedidoCarrinhoComponent {
  /**
   * The same instance that EnvioCarrinho injects: its enviando flag and mudancaPorDizer are shared
   * between the two, so providing it again further down would split that state.
   */
  private readonly dados = inject(DadosCarrinho);
  private readonly envio = inject(EnvioCarrinho);

  protected readonly formulario = this.dados.formulario;
  protected readonly usarCashback = this.dados.usarCashback;
  protected readonly dados$ = this.dados.dados$;
  /**
   * A template reaches only members of its class, so the imported functions are held as fields.
   */
  protected readonly avisosCarrinho = avisosCarrinho;
  protected readonly restoPedido = restoPedido;

  constructor() {
    // Registered in the constructor so that the icons are known before the template first draws
    // them.
    addIcons({ add, checkmark, trashOutline });
  }

  protected salvarAlteracoes(): void {
    // Nobody waits for the result here. Sending does: it calls salvar with true and goes by the
    // order that comes back.
    void this.dados.salvar();
  }

  protected excluir(): Promise<void> {
    // Asks first, and changes nothing on a no. After a deletion enviando stays true while the page
    // goes back; if none took place it returns to false.
    return this.envio.excluir();
  }

  protected concluir(visao: VisaoCarrinho): Promise<void> {
    // Works with the view as it was at the click. A second click is ignored while the question is
    // open or the loading runs; staff are not asked. It then waits 500 ms, saves, checks the stock
    // and sends. If a signed-in customer's request fails but the cart turns out empty within 3000
    // ms, the order counts as taken.
    return this.envio.concluir(visao);
  }
}
