/*
 * Puts a menu item together and writes it to the open order, or changes or removes one that is
 * there. The id in the route decides which: with it an item of the cart is edited, without it a
 * new one is added. MontagemItem, provided by this component, holds the choices, and the computed
 * signals derive total, points and stock notice from it. The order arrives through dados$, which
 * also hands the cart's item over for editing. Saving reads rules, hours and order again, checks
 * them, stores the order and then navigates.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, viewChild } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Store } from '@ngxs/store';
import { firstValueFrom, tap } from 'rxjs';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { centavos, reais } from '../../core/format/money';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { comLimite } from '../../core/utils/com-limite';
import { FormUtils } from '../../core/utils/form-utils';
import { InfoFidelizacaoComponent } from '../../finance/widgets/info-fidelizacao/info-fidelizacao.component';
import { CadastroState } from '../../shell/states/cadastro.state';
import { HorariosService } from '../horarios.service';
import { faltasEstoque, removerItem, temProdutos } from '../itens-pedido.rules';
import type { Pedido } from '../pedido.model';
import { motivoSemPedidos } from '../pedido.rules';
import { PedidosService } from '../pedidos.service';
import { pontosItem, SEM_PRECO } from '../precos.rules';
import { RestaurantesService } from '../restaurantes.service';
import { FormularioItemComponent } from './formulario-item.component';
import { MontagemItem } from './montagem-item';
import { PrecosItemComponent } from './precos-item.component';

const PAUSA_VISAO = 50;
/** A device that never read the opening hours has none without a connection; sending the cart asks for them again. */
const ESPERA_HORARIOS = 1_000;
/**
 * One object serves each new cart, so whatever changes it in place would change the next cart too.
 */
const NOVO_PEDIDO: Partial<Pedido> = { areas: [], itens: {} };
const FORA_DO_PEDIDO = 'Este item não está mais no seu pedido em aberto!';
const FORA_DO_CARDAPIO = 'Este item não está mais disponível!';

/** A customer puts an item of the menu together for the cart, or changes one that is there already. */
@Component({
  selector: 'app-adicionar-item',
  imports: [
    AsyncPipe,
    FormularioItemComponent,
    InfoFidelizacaoComponent,
    IonButton,
    IonContent,
    IonFooter,
    NavCabecalhoComponent,
    PrecosItemComponent,
    UtilsClickDirective,
  ],
  providers: [MontagemItem],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './adicionar-item.component.html',
  styleUrl: './adicionar-item.component.css',
})
export class AdicionarItemComponent {
  private readonly horarios = inject(HorariosService);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);
  private readonly restaurantes = inject(RestaurantesService);
  private readonly store = inject(Store);
  /**
   * A snapshot: id and item stay as they were when the component was created.
   */
  private readonly parametros = inject(ActivatedRoute).snapshot.params;
  private readonly comLoading = comLoading();

  protected readonly montagem = inject(MontagemItem);
  protected readonly formulario = viewChild(FormularioItemComponent);
  protected readonly motivoSemPedidos = motivoSemPedidos;
  /** Of an item in the cart. */
  protected readonly id?: string = this.parametros['id'];

  private readonly config$ = this.restaurantes.obterRegrasPedido();
  private readonly foraHorario$ = this.horarios.foraHorarioPedidos();
  /**
   * The tap is what fills in an item from the cart, so this happens only while dados$ is
   * subscribed.
   */
  protected readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      config: this.config$,
      foraHorario: this.foraHorario$,
      revisao: this.store.select(CadastroState.revisaoApple),
      pedido: this.pedidos.obterPedidoAndamento().pipe(tap((pedido) => this.receber(pedido))),
    },
    true,
    PAUSA_VISAO,
  );

  /**
   * Multiplied in cents and converted back, as decimal fractions are not exact in floating point:
   * 12.90 times 3 is 1290 × 3 = 3870, so 38.70.
   */
  protected readonly total = computed(() => {
    const { quantidade } = this.montagem.valores();
    return reais(centavos(this.montagem.montado()?.valor) * quantidade);
  });
  protected readonly semPreco = computed(() =>
    this.montagem.montado()?.semPreco ? SEM_PRECO : null,
  );
  /** Told before anybody chooses anything; what is in the cart already can still be changed there. */
  protected readonly esgotado = computed(() => {
    // Asks the stock rule about a made-up order with this item as its single entry. When nothing
    // is lacking, at(0) gives undefined rather than null. The menu is taken as loaded once no()
    // has a value.
    const { no, cardapio } = this.montagem;
    const item = no()?.valor;
    return item && !this.id
      ? faltasEstoque({ [item]: { id: item, item } }, cardapio()!).at(0)
      : null;
  });
  /**
   * No points without a rule, or when the rule has both funcionario and apenasCliente set; either
   * one alone still gives points. adicionarItem passes the same value on to the stored item.
   */
  protected readonly pontos = computed(() => {
    const { pontuacao, valores, montado, no } = this.montagem;
    const regra = pontuacao();
    if (!regra || (regra.funcionario && regra.apenasCliente)) return null;
    return pontosItem(valores().quantidade, montado()?.valor, no(), regra.percentual);
  });

  /**
   * Only the menu item is known at this point; the choices of an item in the cart follow when the
   * order arrives.
   */
  constructor() {
    this.montagem.item.set(this.parametros['item']);
  }

  protected async adicionarItem(): Promise<void> {
    await this.comLoading('Adicionando...', async () => {
      // Not as the screen has them: what has not arrived there yet would be taken for an empty cart.
      const [config, foraHorario, andamento] = await Promise.all([
        firstValueFrom(this.config$),
        comLimite(firstValueFrom(this.foraHorario$), ESPERA_HORARIOS, null),
        firstValueFrom(this.pedidos.obterPedidoAndamento()),
      ]);
      // Hours that did not arrive in time are null here. Each error thrown from here to the save
      // leaves the stored order as it was.
      const motivo = motivoSemPedidos(config, foraHorario);
      if (motivo) throw new Error(motivo);

      const atual = andamento ?? NOVO_PEDIDO;
      // Ordered from another window: under its old id it would not be ordered again.
      if (this.id && !atual.itens?.[this.id]) throw new Error(FORA_DO_PEDIDO);
      const item = this.montagem.produzir(this.montagem.montado()?.valor ?? 0, this.pontos());
      const pedido = await this.pedidos.adicionarItemPedido(atual, item);
      const cardapio = this.montagem.cardapio()!;
      // Shortages the cart had before do not block this item. With A lacking before and A and B
      // after, B is reported; with only A both times, the order is saved.
      const faltavam = faltasEstoque(atual.itens, cardapio);
      const falta = faltasEstoque(pedido.itens, cardapio).find((uma) => !faltavam.includes(uma));
      if (falta) throw new Error(falta);

      // lido is the order as read above, null if there was none, and not the NOVO_PEDIDO that
      // stands in for it. Without a saved order the customer stays on this screen.
      const salvo = await this.pedidos.salvarPedidoAndamento(pedido, { lido: andamento });
      if (!salvo) return;
      // The ids this action answers for: the edited one and those the cart did not have. If a was
      // there and b is added, only b is looked for in the saved order.
      const novos = Object.keys(pedido.itens ?? {}).filter(
        (id) => id === this.id || !atual.itens?.[id],
      );
      // This comes after the save, so the order is already stored without the item when the error
      // is thrown.
      if (novos.some((id) => !salvo.itens?.[id])) throw new Error(FORA_DO_CARDAPIO);

      const e = await firstValueFrom(this.pedidos.estabelecimento$);
      await this.navegar({ caminho: `/e/${e}/r/pedido`, nivel: -1 });
    });
  }

  protected async excluir(): Promise<void> {
    const pergunta = 'Você tem certeza que deseja excluir esta ítem do seu pedido?';
    if (!(await this.modais.confirmacao(pergunta))) return;
    await this.comLoading('Removendo...', async () => {
      // Read after the question is answered, since the cart may have changed while it was open. An
      // order that is gone needs no save and counts as empty.
      const atual = await firstValueFrom(this.pedidos.obterPedidoAndamento());
      const pedido = atual && removerItem(atual, this.id!);
      if (pedido && !(await this.pedidos.salvarPedidoAndamento(pedido, { lido: atual }))) return;
      // The cart has nothing left to show.
      const vazio = !pedido || !temProdutos(pedido);
      // Counts from the end of the history: with pages a, b, c, d, a cart that still has products
      // leads to c, and an empty one to b. If the history is too short for that, its first entry
      // is used.
      const historico = this.store.selectSnapshot(NavegacaoState.historico);
      await this.navegar({ caminho: historico.at(vazio ? -3 : -2) ?? historico[0] });
    });
  }

  /** Once: what is in the cart must not overwrite what is being chosen. */
  private receber(pedido: Pedido | null): void {
    // An item that is not in the cart is passed over in silence; adicionarItem reports it on
    // saving.
    const item = pedido?.itens?.[this.id ?? ''];
    if (item && !this.montagem.original()) this.montagem.editar(item);
  }

  /**
   * Resolves once the dispatch has completed, so the loading callbacks that await it last until
   * then.
   */
  private navegar(para: NavegarPara['payload']): Promise<unknown> {
    return firstValueFrom(this.store.dispatch(new NavegarPara(para)));
  }
}
