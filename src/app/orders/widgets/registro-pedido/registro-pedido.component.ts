/*
 * Shows one order and hands the staff's actions on it to services. The order arrives ready or is
 * read by its id, and registro holds whichever applies. Situation, payment and messages are
 * computed from registro, while client, table and pickup place are looked up by the ids it
 * carries, first in the shared lists of dados. The action methods write to none of these signals,
 * so a change shows only once the order or the lists emit again.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  type Signal,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { chatbubblesOutline, pencil, eyeOutline, receipt } from 'ionicons/icons';
import { firstValueFrom, map, type Observable, of, switchMap } from 'rxjs';
import { InfoComandaComponent } from '../../../tabs/widgets/info-comanda.component';
import { ClientesService } from '../../../clients/clientes.service';
import { comLoading } from '../../../core/dialogs/com-loading';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { UtilsMascaraPipe } from '../../../core/display/utils-mascara.pipe';
import {
  SituacoesPagamento,
  SituacoesPagamentoCores,
  SituacoesPagamentoIcones,
} from '../../../core/enums/financeiro';
import { FormaRetirada, SituacoesCores, SituacoesIcones } from '../../../core/enums/pedido';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { NavegarPara } from '../../../core/navigation/navegacao.actions';
import { NavegacaoState } from '../../../core/navigation/navegacao.state';
import { ComprovantesService } from '../../../finance/comprovantes.service';
import { comprovanteAguardando } from '../../../finance/comprovante.rules';
import { GeoEnderecoComponent } from '../../../media/maps/geo-endereco/geo-endereco.component';
import { LocaisRetiradaService } from '../../../restaurant/locais-retirada.service';
import { MesasService } from '../../../restaurant/mesas.service';
import type { Pedido } from '../../../restaurant/pedido.model';
import { SITUACOES_BLOQUEIO } from '../../../restaurant/pedido.rules';
import { PedidosService } from '../../../restaurant/pedidos.service';
import { SetarPedidoPagamento } from '../../../shell/states/pedidos.actions';
import { CorrecoesPedidoService } from '../../card/correcoes-pedido.service';
import { DadosPedidosService } from '../../dados-pedidos.service';
import { abrirEntrega } from '../../modals';
import { SituacaoPedidoService } from '../../card/situacao-pedido.service';
import { ClienteRegistroComponent } from './cliente-registro.component';
import { ItensRegistroComponent } from './itens-registro.component';

/**
 * Undefined covers an order that is not read yet, null one that names no client, table or place.
 */
type Id = string | null | undefined;

/**
 * An order as the staff works with it: what it is, for whom, and all that can be done with it.
 *
 *     <app-registro-pedido [pedido]="pedido" />
 *     <app-registro-pedido [id]="id" />
 */
@Component({
  selector: 'app-registro-pedido',
  imports: [
    BotaoIconeDirective,
    ClienteRegistroComponent,
    GeoEnderecoComponent,
    InfoComandaComponent,
    IonIcon,
    ItensRegistroComponent,
    NavLinkDirective,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './registro-pedido.component.html',
  styleUrls: ['../../../core/display/acoes.css', './registro-pedido.component.css'],
})
export class RegistroPedidoComponent {
  /** One of a list; or `id`, of an order that is read and followed. */
  readonly pedido = input<Pedido | null>();
  /**
   * Used for what is shown only while pedido is empty: registro takes pedido first when both are
   * given.
   */
  readonly id = input<string | null>();
  /** Also the day of an order with a forecast. */
  readonly mostrarData = input(true, { transform: booleanAttribute });

  private readonly clientes = inject(ClientesService);
  private readonly comLoading = comLoading();
  private readonly comprovantes = inject(ComprovantesService);
  private readonly correcoes = inject(CorrecoesPedidoService);
  private readonly locais = inject(LocaisRetiradaService);
  private readonly mesas = inject(MesasService);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);
  private readonly situacoes = inject(SituacaoPedidoService);
  private readonly store = inject(Store);

  /**
   * Undefined until the first emission, so its readers use optional access and have to give a
   * sensible result without it.
   */
  protected readonly dados = toSignal(inject(DadosPedidosService).dados$);
  /**
   * Follows the id: switchMap drops the reading of the previous order when the id changes, and
   * without an id the result is null.
   */
  private readonly lido = toSignal(
    toObservable(this.id).pipe(switchMap((id) => (id ? this.pedidos.obterPedido(id) : of(null)))),
  );
  protected readonly registro = computed(() => this.pedido() ?? this.lido());

  protected readonly cliente = this.daListaOuSozinho(
    () => this.dados()?.clientes,
    () => this.registro()?.cliente,
    (id) => this.clientes.obterOpcaoCliente(id),
  );
  /**
   * The single reading is mapped to an object with a label, the part that it shares with the
   * options of the list, so both sources can be shown alike.
   */
  protected readonly mesa = this.daListaOuSozinho(
    () => this.dados()?.mesas,
    () => this.registro()?.mesa,
    (id) => this.mesas.obterMesa(id).pipe(map((mesa) => mesa && { label: mesa.nome })),
  );
  protected readonly local = this.daListaOuSozinho(
    () => this.dados()?.locais,
    () => this.registro()?.localRetirada,
    (id) => this.locais.obterLocalRetirada(id).pipe(map((local) => local && { label: local.nome })),
  );

  protected readonly situacao = computed(() => {
    const situacao = this.registro()?.situacao;
    // Until dados has arrived nobody counts as administrator, so an order in one of
    // SITUACOES_BLOQUEIO starts out as blocked and is released when an administrator's data comes.
    return {
      icone: SituacoesIcones[situacao ?? ''],
      cor: SituacoesCores[situacao ?? ''],
      bloqueada: !this.dados()?.administrador && SITUACOES_BLOQUEIO.includes(situacao),
    };
  });
  /**
   * A cancelled order that was not paid is still Pendente but counts as encerrado: quitado false
   * and cancelado true give the pending icon and colour with encerrado true. Without an order the
   * empty object leads to Pendente, not encerrado.
   */
  protected readonly pagamento = computed(() => {
    const { quitado, cancelado, pgto } = this.registro() ?? {};
    const situacao = quitado ? SituacoesPagamento.Pago : SituacoesPagamento.Pendente;
    return {
      situacao,
      icone: SituacoesPagamentoIcones[situacao],
      cor: SituacoesPagamentoCores[situacao],
      encerrado: !!quitado || !!cancelado,
      aguardando: comprovanteAguardando(pgto),
    };
  });
  /**
   * Three levels: 3 unread messages give danger and "Mensagens: 3 não lida(s)", messages with none
   * unread give primary, and an order without messages gives medium. The name carries the count,
   * so it does not depend on the colour alone.
   */
  protected readonly mensagens = computed(() => {
    const mensagens = this.registro()?.mensagens;
    const novas = mensagens?.novasParaEstabelecimento;
    return {
      cor: novas ? 'danger' : mensagens ? 'primary' : 'medium',
      nome: novas ? `Mensagens: ${novas} não lida(s)` : 'Mensagens',
    };
  });

  protected readonly naMesa = FormaRetirada.Mesa;

  constructor() {
    // Ionicons finds an icon by name only after it is registered, so this runs before the template
    // is drawn.
    addIcons({
      chatbubblesOutline,
      pencil,
      eyeOutline,
      receipt,
    });
  }

  protected atualizarInformacoesEntrega(pedido: Pedido): void {
    void abrirEntrega(this.modais, pedido);
  }

  protected async atualizarMesa({ id, mesa: atual }: Pedido): Promise<void> {
    const mesas = [...(this.dados()?.mesas?.values() ?? [])];
    // The id of the table travels as the role of its button, and the answer is used as that id
    // below. Before the lists have arrived there are no tables to offer.
    const mesa = await this.modais.mostrarActionSheet(
      mesas.map(({ valor, label }) => ({ text: label, role: valor })),
      'Selecione uma mesa:',
      'Mesa',
    );
    // Closing without a choice, or choosing the table the order already has, writes nothing.
    if (!mesa || mesa === atual) return;
    await this.comLoading('Atualizando mesa...', () => this.pedidos.atualizarPedido({ id, mesa }));
  }

  protected atualizarSituacao(evento: Event, pedido: Pedido): void {
    void this.situacoes.atualizarSituacao(evento, pedido);
  }

  /** A proof that waits is looked at first. The management of orders takes over what is to be paid. */
  protected async setarPedidoPagamento(pedido: Pedido): Promise<void> {
    // Returns here, so the order is not handed over for payment while its proof waits.
    if (this.pagamento().aguardando) return this.comprovantes.abrirValidacao();
    const caminho = `/e/${this.dados()?.e}/r/gestao`;
    // The navigation is awaited, so that the order is set after the move to the management screen
    // and not before it. With e "salao" the path is "/e/salao/r/gestao"; if that is the current
    // screen, the order is set at once.
    if (this.store.selectSnapshot(NavegacaoState.telaAtual) !== caminho) {
      await firstValueFrom(this.store.dispatch(new NavegarPara({ caminho })));
    }
    this.store.dispatch(new SetarPedidoPagamento(pedido));
  }

  protected corrigirPedido(pedido: Pedido): void {
    void this.correcoes.corrigirPedido(pedido, this.dados()?.config);
  }

  /** From the list that all cards share; what is not, or no longer, in it is read by itself. */
  private daListaOuSozinho<T>(
    lista: () => ReadonlyMap<string, T> | null | undefined,
    id: () => Id,
    obter: (id: string) => Observable<T | null>,
  ): Signal<T | null | undefined> {
    // Holds the id only when the list is there and lacks it. A list still loading gives undefined,
    // not false, so no single reading starts too early. With tables m1 and m2 listed, an order at
    // m7 gives "m7", and one at m1 gives null.
    const ausente = computed(() => {
      const atual = id();
      return atual && lista()?.has(atual) === false ? atual : null;
    });
    // When the id turns up in the list, ausente becomes null and switchMap ends the single
    // reading. toObservable and toSignal need an injection context, so this method may be called
    // only from field initializers or the constructor.
    const sozinho = toSignal(
      toObservable(ausente).pipe(switchMap((atual) => (atual ? obter(atual) : of(null)))),
    );
    // The list wins over the single reading, so a record that is in both follows the shared list.
    return computed(() => lista()?.get(id() ?? '') ?? sozinho());
  }
}
