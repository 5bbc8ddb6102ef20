/*
 * Runs the dialog in which an order is created or corrected. The three providers are created per
 * dialog, so its child sections work on the same form, items and client. The opened order goes
 * into the form first; a save then settles payments on removed items, builds the record, stores
 * it, updates the client's file and closes. A refused question or an empty save result leaves the
 * dialog open with its edits.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  type OnInit,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmark, pencilOutline, trashOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { comLoading } from '../../core/dialogs/com-loading';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { SituacoesPedido } from '../../core/enums/pedido';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { InfoFidelizacaoComponent } from '../../finance/widgets/info-fidelizacao/info-fidelizacao.component';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoHorarioComponent } from '../../forms/form-campo-horario/form-campo-horario.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { temProdutos } from '../../restaurant/itens-pedido.rules';
import type { Pedido } from '../../restaurant/pedido.model';
import { avisoComprovanteAlheio } from '../../finance/comprovante.rules';
import { perguntaExcluir } from '../../restaurant/pedido.rules';
import { PedidosService } from '../../restaurant/pedidos.service';
import { ehTaxaEntrega, restoPedido, valorTotal } from '../../restaurant/precos.rules';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { CampoTrocoComponent } from '../../restaurant/widgets/campo-troco.component';
import { CamposRetiradaComponent } from '../../restaurant/widgets/campos-retirada/campos-retirada.component';
import { CampoInformativosAgendamentoComponent } from '../../scheduling/widgets/campo-informativos-agendamento/campo-informativos-agendamento.component';
import { ItemPedidoComponent } from '../widgets/item-pedido/item-pedido.component';
import { AreaCardapioComponent } from './area-cardapio.component';
import { ClientePedido } from './cliente-pedido';
import { FormularioPedido } from './formulario-pedido';
import { ProdutosPedido } from './produtos-pedido';
import { SecaoClientePedidoComponent } from './secao-cliente-pedido.component';

/**
 * The staff writes down an order, or corrects one. Its parts share one form, and each knows only those before it: items,
 * client, way of handing over.
 */
@Component({
  selector: 'app-modal-pedido',
  imports: [
    AreaCardapioComponent,
    BotaoIconeDirective,
    CampoInformativosAgendamentoComponent,
    CampoTrocoComponent,
    CamposRetiradaComponent,
    FormCampoDataComponent,
    FormCampoHorarioComponent,
    FormCampoMarcarComponent,
    FormCampoTextoComponent,
    IMPORTS_FORMULARIO,
    InfoFidelizacaoComponent,
    IonButton,
    IonIcon,
    ItemPedidoComponent,
    NavModalComponent,
    SecaoClientePedidoComponent,
    UtilsClickDirective,
    UtilsFormatarValorPipe,
  ],
  providers: [FormularioPedido, ProdutosPedido, ClientePedido],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './modal-pedido.component.html',
  styleUrl: './modal-pedido.component.css',
})
export class ModalPedidoComponent implements OnInit {
  static readonly classeModal = 'modal-pedido';

  /**
   * An order without an id counts as new, even with some fields filled in; null or undefined opens
   * an empty one.
   */
  readonly pedido = input<Partial<Pedido> | null>();
  readonly fechar = input.required<FecharModal<never>>();

  private readonly bancoDados = inject(BancoDadosService);
  private readonly clientes = inject(ClientesService);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);
  private readonly profissionais = inject(ProfissionaisService);
  /**
   * Holds the function that the imported factory of the same name returns; gravar and excluir rely
   * on it handing back the result of their callback.
   */
  private readonly comLoading = comLoading();

  protected readonly form = inject(FormularioPedido);
  protected readonly produtos = inject(ProdutosPedido);
  protected readonly cliente = inject(ClientePedido);
  /**
   * Undefined until the settings arrive; a new order saved before that notifies nobody.
   */
  private readonly config = toSignal(inject(RestaurantesService).obterConfiguracoes());
  /**
   * Can be read only once the view has been created, so not in the constructor or in ngOnInit.
   */
  private readonly envio = viewChild.required(FormFormularioDirective);

  protected readonly podeExcluir = toSignal(
    this.profissionais.possuiPermissao(PermissoesProfissional.restaurantesPodeExcluirPedido),
  );
  /**
   * Keeps agendas with a commission on orders: 10 stays, 0 or a missing value is dropped.
   */
  protected readonly agendas = toSignal(
    this.profissionais
      .obterOpcoesAgenda()
      .pipe(map((agendas) => agendas.filter(({ extras }) => (extras?.comissaoPedidos ?? 0) > 0))),
  );
  /** Of an order that is paid in part. */
  protected readonly resto = computed(() => {
    // The paid amount comes from the order as it was opened, everything else from the current
    // edits, so the remainder follows the form. With nothing paid, null or 0, it is 0 without a
    // calculation.
    const { valorPago } = this.form.inicial();
    return valorPago ? restoPedido({ ...this.form.pedido(), valorPago }) : 0;
  });
  protected readonly vazio = computed(() => !temProdutos(this.form.pedido()));
  /**
   * Templates reach only members of the class, so the imported rules are repeated as fields.
   */
  protected readonly ehTaxaEntrega = ehTaxaEntrega;
  protected readonly valorTotal = valorTotal;

  /**
   * Carries the argument of salvar across the submit to montar. Every call of salvar overwrites
   * it, so a submit that stopped at validation leaves nothing behind for the next.
   */
  private realizado = false;

  constructor() {
    addIcons({ checkmark, pencilOutline, trashOutline });
  }

  ngOnInit(): void {
    // Inputs have no value yet in the constructor, so the form is filled here, before the first
    // rendering.
    this.form.abrir(this.pedido() ?? {});
  }

  protected async fecharModal(): Promise<void> {
    const pergunta = 'Você tem certeza que deseja fechar sem salvar as alterações?';
    if (this.form.mudanca() && !(await this.modais.confirmacao(pergunta))) return;
    await this.fechar()({ role: 'fechar' });
  }

  /** The form is checked first. */
  protected salvar(realizado: boolean): void {
    // Set before the submit is triggered, because montar reads it while the order is being saved.
    this.realizado = realizado;
    this.envio().triggerSubmit();
  }

  protected async gravar(): Promise<void> {
    // Comes first because it may ask about removed items that are already paid. Null means that
    // the person would rather keep one, so nothing is saved. Otherwise the result carries the
    // agreed payments, and the steps below compare with it.
    const aberto = await this.produtos.aberto();
    if (!aberto) return;
    const pedido = this.montar();
    // Null and undefined are the same missing client, so an order that stays without one raises no
    // warning. From 'ana' to null or to 'bia' is a change; a new order, having no id, never counts
    // as one.
    const outroCliente = !!aberto.id && (aberto.cliente ?? null) !== (pedido.cliente ?? null);
    const aviso = outroCliente && avisoComprovanteAlheio(aberto);
    if (aviso && !(await this.modais.confirmacao(`${aviso} Deseja salvar mesmo assim?`))) return;
    const salvo = await this.comLoading('Salvando pedido...', async () => {
      // An empty result skips the client's file and, below, the closing of the dialog, so the
      // edits stay on screen.
      const gravado = await this.pedidos.salvarPedido(pedido, aberto);
      // The order stands, whatever becomes of the client's file.
      if (gravado)
        await this.atualizarFicha(gravado).catch((erro) => this.modais.mostrarErro(erro));
      return gravado;
    });
    if (!salvo) return;
    // Only a new order is announced. The call is not awaited: the order is stored by now, so a
    // failed notification is logged and cannot hold the dialog open.
    if (!aberto.id && this.config()?.notificarProfissionaisInternamente) {
      this.pedidos
        .enviarNotificacaoProfissionais({ id: salvo.id! })
        .catch((erro) => console.warn('enviarNotificacaoProfissionais', erro));
    }
    await this.fechar()({ role: 'salvar' });
  }

  protected async excluir(): Promise<void> {
    // Expects a dialog that was opened with a stored order. The input is used, not the form, so
    // unsaved edits play no part in the question or the deletion.
    const pedido = this.pedido() as Pedido;
    if (!(await this.modais.confirmacao(perguntaExcluir(pedido)))) return;
    const excluido = await this.comLoading('Excluíndo pedido...', () =>
      this.pedidos.excluirPedido(pedido),
    );
    if (excluido) await this.fechar()({ role: 'excluir' });
  }

  /**
   * Later spreads win, so answers, id and status replace what the form says. A spread whose
   * condition fails adds no key: a plain save sets no status here. An order that was Realizado
   * before keeps its date, since dataSituacao is written only on the change to that status.
   */
  private montar() {
    const { id, situacao } = this.form.inicial();
    const { Realizado } = SituacoesPedido;
    return {
      ...this.form.pedido(),
      informativos: this.cliente.respostas(),
      ...(id && { id }),
      ...(this.realizado && { situacao: Realizado }),
      ...(this.realizado &&
        situacao !== Realizado && { dataSituacao: this.bancoDados.dataServidor() }),
    };
  }

  private atualizarFicha({ cliente, informativos }: Pick<Pedido, 'cliente' | 'informativos'>) {
    const { id, ...aberto } = this.form.inicial();
    // Earlier answers count only if the stored order had the same client: opened for 'ana' and
    // saved for 'bia', antigas is null. Without the check of id, two missing clients on a new
    // order would compare as equal.
    const antigas = id && aberto.cliente === cliente ? aberto.informativos : null;
    return this.clientes.atualizarCamposCadastroClienteInformativos(cliente, informativos, antigas);
  }
}
