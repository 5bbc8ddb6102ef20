/*
 * Shows one person's part of the bill in a modal and hands back how it is paid, or leaves the
 * payment open. The items that come in give the total and the form of payment; the fields of the
 * form are read into a signal, and from both one computed value derives the discount and the
 * change. A press on a button notes whether the orders are done too and submits the form. Saving
 * then asks once more and closes the modal with that computed value, which the caller uses to book
 * the payment.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { map, startWith } from 'rxjs';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import {
  type BandeirasCartao,
  OpcoesBandeirasCartao,
  SituacoesPagamento,
} from '../../core/enums/financeiro';
import { SituacoesPedido } from '../../core/enums/pedido';
import { restoReais, somarReais } from '../../core/format/money';
import { formatarValor } from '../../core/format/numbers';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { FormasPagamentoService } from '../../finance/formas-pagamento.service';
import type { Pagamento } from '../../finance/pagamento.model';
import type { PagamentoPedido } from '../../finance/plano-pagamento.model';
import {
  CamposPagamentoComponent,
  grupoPagamento,
} from '../../finance/widgets/campos-pagamento.component';
import { InfoFidelizacaoComponent } from '../../finance/widgets/info-fidelizacao/info-fidelizacao.component';
import { escolha, valoresGravados } from '../../forms/escolha';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { exigir } from '../../forms/regras-campos';
import type { Pedido } from '../../restaurant/pedido.model';
import { ItemPedidoComponent } from '../widgets/item-pedido/item-pedido.component';

/** What one person pays, and the orders that it belongs to by their ids. */
export interface PagamentoConta {
  /**
   * By the id of the order, which is what `pedido` of a payment holds.
   */
  pedidos: Record<string, Pedido>;
  itensPagamento: PagamentoPedido[];
}

/**
 * What the modal is closed with. The amounts are in reais, unlike the cents in which the bill is
 * divided.
 */
export interface PagamentoConfirmado {
  total: number;
  /** What was charged. */
  valor: number;
  /**
   * `total` less `valor`; EnvioPagamento applies it to the payments before it books them.
   */
  desconto: number;
  /**
   * Null as long as no cash amount has been typed.
   */
  troco: number | null;
  bandeiraCartao: BandeirasCartao | null;
  pgto: Pagamento | null;
  /** The orders are done as well. */
  realizados: boolean;
}

const { CartaoDebito, CartaoCredito, Dinheiro, Pacote } = SituacoesPagamento;

/** One person's payment is checked: what is charged, the change, how it was paid. Nothing is stored here. */
@Component({
  selector: 'app-gestao-modal-pagamento',
  imports: [
    CamposPagamentoComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    IMPORTS_FORMULARIO,
    InfoFidelizacaoComponent,
    IonButton,
    ItemPedidoComponent,
    NavModalComponent,
    UtilsFormatarValorPipe,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './gestao-modal-pagamento.component.html',
  styleUrl: './gestao-modal-pagamento.component.css',
})
export class GestaoModalPagamentoComponent {
  static readonly classeModal = 'app-gestao-modal-pagamento';

  readonly pedidos = input.required<PagamentoConta['pedidos']>();
  readonly itensPagamento = input.required<PagamentoConta['itensPagamento']>();
  readonly fechar = input.required<FecharModal<PagamentoConfirmado>>();

  private readonly modais = inject(ModaisService);
  private readonly envio = viewChild.required(FormFormularioDirective);

  /**
   * An empty `valorCobrado` means that the whole total is charged. Its limits are missing here
   * because they depend on the inputs, which are not set yet at this point; the effect in the
   * constructor adds them.
   */
  protected readonly formulario = new FormGroup({
    valorCobrado: new FormControl<number | null>(null),
    valorDinheiro: new FormControl<number | null>(null, Validators.min(0)),
    bandeiraCartao: escolha<BandeirasCartao>(),
    pgto: grupoPagamento(),
  });
  protected readonly opcoesBandeiras = OpcoesBandeirasCartao;

  /**
   * The first item speaks for all, since one person pays in one way. The list must not be empty:
   * EnvioPagamento gives up before it opens the modal when there is nothing to pay.
   */
  protected readonly situacao = computed(() => this.itensPagamento()[0].formaPagamento);
  protected readonly emDinheiro = computed(() => this.situacao() === Dinheiro);
  private readonly situacoes = toSignal(
    inject(FormasPagamentoService).obterOpcoesSituacaoPagamento([Pacote]),
  );
  /**
   * Undefined until the options have arrived, or when none of them matches.
   */
  protected readonly formas = computed(
    () => this.situacoes()?.find(({ valor }) => valor === this.situacao())?.extras?.formasPagamento,
  );
  /**
   * Undefined until the answer is there, which counts as not enabled.
   */
  private readonly comNfce = toSignal(
    inject(PermissoesService).funcionalidadeHabilitada(Funcionalidades.pedidosEmissaoNFCe),
  );
  /** A tax invoice names it. */
  protected readonly comBandeira = computed(
    () => !!this.comNfce() && [CartaoDebito, CartaoCredito].some((uma) => uma === this.situacao()),
  );
  /**
   * One order that is not done is enough, and an order missing from `pedidos` counts as not done.
   */
  protected readonly porRealizar = computed(() =>
    this.itensPagamento().some(
      ({ pedido }) => this.pedidos()[pedido]?.situacao !== SituacoesPedido.Realizado,
    ),
  );

  protected readonly total = computed(() =>
    somarReais(this.itensPagamento().map(({ valor }) => valor)),
  );
  /**
   * The form is no signal, so its changes are turned into one for the computed values below.
   * `startWith` gives a first value at once, without which `requireSync` would throw; what is
   * emitted is ignored, as the whole form is read anew.
   */
  private readonly campos = toSignal(
    this.formulario.valueChanges.pipe(
      startWith(null),
      map(() => valoresGravados(this.formulario)),
    ),
    { requireSync: true },
  );
  /**
   * With a total of 50, 45 charged and 60 handed over in cash, the discount is 5 and the change
   * 15. The change is counted from what is charged, not from the total.
   */
  protected readonly valores = computed(() => {
    const { valorCobrado, valorDinheiro, bandeiraCartao, pgto } = this.campos() as {
      valorCobrado: number | null;
      valorDinheiro: number | null;
      bandeiraCartao: BandeirasCartao | null;
      pgto: Pagamento;
    };
    const total = this.total();
    // Only an empty field falls back to the total: a typed 0 stays 0 and makes the whole amount a
    // discount.
    const valor = valorCobrado ?? total;
    return {
      total,
      valor,
      desconto: restoReais(total, valor),
      troco: typeof valorDinheiro === 'number' ? restoReais(valorDinheiro, valor) : null,
      bandeiraCartao,
      pgto,
    };
  });
  /**
   * Keeps the choice from the press on the button until `salvar`, which gets no argument.
   */
  private realizados = false;

  constructor() {
    // Runs again when the total or the need for a card brand changes. The upper limit keeps the
    // discount from going below zero. Setting validators replaces the earlier ones but checks
    // nothing by itself, hence the update after it. It is untracked because the update makes the
    // form emit, and signals read on the way must not become dependencies of this effect.
    effect(() => {
      const [total, comBandeira] = [this.total(), this.comBandeira()];
      const { valorCobrado, bandeiraCartao } = this.formulario.controls;
      untracked(() => {
        valorCobrado.setValidators([Validators.min(0), Validators.max(total)]);
        valorCobrado.updateValueAndValidity();
        exigir(bandeiraCartao, comBandeira);
      });
    });
  }

  protected itens({ itens }: PagamentoPedido) {
    return Object.entries(itens).map(([id, valor]) => ({ id, valor }));
  }

  /** The form is checked first. */
  protected confirmar(realizados: boolean): void {
    // Noted before the submit, so that `salvar` finds the choice of this press.
    this.realizados = realizados;
    this.envio().triggerSubmit();
  }

  protected async salvar(): Promise<void> {
    // Taken before the question is asked: what is handed back is exactly what was confirmed, even
    // if the form changes in the meantime.
    const valores = this.valores();
    const emReais = (valor: number) => `R$ ${formatarValor(valor, 'valor')}`;
    const desconto = valores.desconto ? ` com desconto de ${emReais(valores.desconto)}` : '';
    const confirmado = await this.modais.confirmacao(
      `Você tem certeza que deseja confirmar esse pagamento de ${emReais(valores.valor)}${desconto}?`,
    );
    // After a no the modal stays open with everything that was typed.
    if (!confirmado) return;
    // EnvioPagamento books only on this role together with data; anything else makes it drop the
    // payment.
    await this.fechar()({ role: 'confirmar', data: { ...valores, realizados: this.realizados } });
  }
}
