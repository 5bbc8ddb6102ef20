import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { add, checkmark, trashOutline } from 'ionicons/icons';
import { filter, firstValueFrom, take, type Subscription } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { ErroRequisicao } from '../../core/data/request';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { NavegarPara, VoltarParaTelaAnterior } from '../../core/navigation/navegacao.actions';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { CampoInformativosAgendamentoComponent } from '../../scheduling/widgets/campo-informativos-agendamento/campo-informativos-agendamento.component';
import { TermosServicosComponent } from '../../scheduling/widgets/termos-servicos.component';
import { avisoPedidoMudou, faltasEstoque } from '../itens-pedido.rules';
import type { Pedido } from '../pedido.model';
import { motivoSemPedidos } from '../pedido.rules';
import { PedidosService } from '../pedidos.service';
import { restoPedido } from '../precos.rules';
import { CampoTrocoComponent } from '../widgets/campo-troco.component';
import { CamposRetiradaComponent } from '../widgets/campos-retirada/campos-retirada.component';
import { avisosCarrinho, mudouAoConcluir } from './carrinho.rules';
import { DadosCarrinho, type VisaoCarrinho } from './dados-carrinho';
import { SecaoClienteCarrinhoComponent } from './secao-cliente-carrinho.component';
import { SecaoDatasComponent } from './secao-datas.component';
import { SecaoItensComponent } from './secao-itens.component';
import { SecaoVisitanteComponent } from './secao-visitante.component';

/** Seconds. The order may still arrive afterwards. */
const LIMITE_CONCLUSAO = 30;
/** What was chosen last still changes the fee. */
const ANTES_DE_SALVAR = 500;

const CADASTRADO_SEM_LOGIN =
  'Seu pedido foi cadastrado com sucesso, porém esta Aguardando Confirmação, entraremos em contato através de seu Whatsapp para confirmar sua identificação e lhe manter atualizado sobre seu pedido, ou se preferir faça o login com este mesmo número de telefone e acompanhe seu pedido através do aplicativo!';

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
  providers: [DadosCarrinho],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './pedido-carrinho.component.html',
  styleUrl: './pedido-carrinho.component.css',
})
export class PedidoCarrinhoComponent {
  private readonly clientes = inject(ClientesService);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);
  private readonly store = inject(Store);
  private readonly comLoading = comLoading();
  private readonly destroyRef = inject(DestroyRef);
  private readonly dados = inject(DadosCarrinho);

  protected readonly formulario = this.dados.formulario;
  protected readonly usarCashback = this.dados.usarCashback;
  protected readonly dados$ = this.dados.dados$;
  protected readonly avisosCarrinho = avisosCarrinho;
  protected readonly restoPedido = restoPedido;

  private perguntando = false;
  private semResposta?: Subscription;

  constructor() {
    addIcons({ add, checkmark, trashOutline });
  }

  protected salvarAlteracoes(): void {
    void this.dados.salvar();
  }

  protected async excluir(): Promise<void> {
    const sim = await this.modais.confirmacao(
      'Você tem certeza que deseja excluir este pedido?',
      'Atenção',
    );
    if (!sim) return;
    this.dados.enviando = true;
    const excluido = await this.comLoading('Excluindo...', () =>
      this.pedidos.excluirPedidoAndamento(),
    );
    this.dados.enviando = !!excluido;
    if (excluido) this.store.dispatch(new VoltarParaTelaAnterior());
  }

  protected async concluir(visao: VisaoCarrinho): Promise<void> {
    if (this.perguntando || this.comLoading.ocupado()) return;
    const motivo = motivoSemPedidos(visao.config, visao.foraHorario);
    if (motivo) return this.modais.alerta(motivo);
    this.perguntando = true;
    const sim =
      visao.equipe ||
      (await this.modais.confirmacao(
        'Você tem certeza que deseja Concluir este Pedido?',
        'Atenção',
      ));
    this.perguntando = false;
    if (!sim) return;

    this.semResposta?.unsubscribe();
    const concluido = await this.comLoading('Concluíndo pedido...', () => this.enviar(visao), {
      limite: LIMITE_CONCLUSAO,
      aoFalhar: (erro) => this.explicarFalha(erro, visao),
    });
    if (concluido) await this.abrirPedidos(visao);
  }

  /** False when the cart could not be saved, or has changed: then the customer looks at it first. */
  private async enviar({ cardapio }: VisaoCarrinho): Promise<boolean> {
    await new Promise((resolve) => setTimeout(resolve, ANTES_DE_SALVAR));
    const visto = this.dados.lerPedido();
    const salvo = await this.dados.salvar(true);
    if (!salvo) return false;
    const { sumiram, valorMudou } = mudouAoConcluir(visto, salvo);
    const faltas = cardapio ? faltasEstoque(salvo.itens, cardapio) : [];
    if (sumiram || valorMudou) throw new Error(avisoPedidoMudou(salvo.valor, sumiram));
    if (faltas.length) throw new Error(faltas.join('\n'));

    this.dados.enviando = true;
    await this.pedidos.concluirPedido();
    await this.guardarRespostas(salvo);
    return true;
  }

  /** The order has been taken: whatever fails now must not look as if it hadn't. */
  private async guardarRespostas({ cliente, informativos }: Pedido): Promise<void> {
    await this.clientes
      .atualizarCamposCadastroClienteInformativos(cliente, informativos)
      .catch((erro) => console.error('guardarRespostas', erro));
  }

  private explicarFalha(erro: unknown, visao: VisaoCarrinho): void {
    this.dados.enviando = false;
    this.formulario.controls.clienteNaoCadastrado.controls.captcha.reset();
    this.modais.mostrarErro(erro);
    if (!(erro instanceof ErroRequisicao) || visao.visitante) return;
    // It may have been taken all the same: then the server has emptied the cart.
    this.semResposta = this.pedidos
      .obterPedidoAndamento()
      .pipe(
        filter((carrinho) => !carrinho),
        take(1),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => this.abrirPedidos(visao));
  }

  private async abrirPedidos({
    estabelecimento: e,
    equipe,
    visitante,
  }: VisaoCarrinho): Promise<void> {
    const destino = equipe ? `/e/${e}/r/gestao` : `/e/${e}/r/pedidos`;
    const caminho = visitante ? '/cadastro/login' : destino;
    await firstValueFrom(this.store.dispatch(new NavegarPara({ caminho, nivel: -1 })));
    if (visitante) await this.modais.alerta(CADASTRADO_SEM_LOGIN, 'Pedido Cadastrado');
  }
}
