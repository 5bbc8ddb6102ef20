/*
 * Draws one item of the menu with its quantity, price and variations, and tells the parent when it
 * is to be added. The two form controls hold what the person sets; `valor` follows the variation,
 * and `adicionarItem` puts it all into one line and emits it. Pressing the name asks for the modal
 * with further choices, pressing the cart adds the item as it stands. Both do nothing until
 * `habilitado` is true.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
  output,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { cartOutline } from 'ionicons/icons';
import { map, timer } from 'rxjs';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { somarReais } from '../../core/format/money';
import { FormCampoQuantidadeComponent } from '../../forms/form-campo-quantidade/form-campo-quantidade.component';
import type { NoItem } from '../../restaurant/cardapio-publicado.model';
import type { VariacaoEscolhida } from '../../restaurant/cardapio.model';
import type { NovoItem } from '../../restaurant/itens-pedido.rules';
import { faixaPrecos } from '../../restaurant/precos-cardapio.rules';
import { valorVariacao } from '../../restaurant/precos.rules';
import { CampoVariacoesComponent } from '../../restaurant/widgets/campo-variacoes.component';
import { itemSimples } from './busca-itens.rules';

/** A row that moves into the place of another must not take the press that was meant for that one. */
const ESPERA_CLIQUE = 600;

/**
 * Carries the menu entry beside the line built from it, so the parent needs no second lookup to
 * open the modal for it.
 */
export interface ItemAdicionado {
  opcao: NoItem;
  item: NovoItem;
  /** The person wants to choose its ingredients and whatever else it offers. */
  modalAdicao: boolean;
}

/** One item of the menu, to be added with one press. */
@Component({
  selector: 'app-adicionar-item-interno',
  imports: [
    BotaoIconeDirective,
    CampoVariacoesComponent,
    FormCampoQuantidadeComponent,
    IonButton,
    ReactiveFormsModule,
    UtilsClickDirective,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let item = opcaoItem();
    @let estoque = item.extras.quantidadeEstoque;
    <button type="button" class="info" delay="500" (utilsClick)="adicionarItem(true)">
      @if (exibirCategoria()) {
        <em>{{ item.extras.nomeCategoria }}</em>
      }
      <strong [class.privado]="!item.extras.publico">{{ item.label }}</strong>
      @if (estoque) {
        <small> <b>Disponível:</b> {{ estoque }} {{ estoque > 1 ? 'unidades' : 'unidade' }} </small>
      }
    </button>
    <div class="compra">
      <form-campo-quantidade class="compacto" [formControl]="cQuantidade" [valorMinimo]="1" />
      @if (comPreco()) {
        <span>{{ valor() | utilsFormatarValor: 'valor' : 'R$ ' }}</span>
      }
      <ion-button
        icone="cart-outline"
        fill="outline"
        delay="500"
        [nome]="'Adicionar ' + item.label"
        [disabled]="!habilitado()"
        (utilsClick)="adicionarItem()"
      />
    </div>
    @if (item.extras.variacoes; as variacoes) {
      <app-campo-variacoes small [formControl]="cVariacao" [opcoes]="variacoes" />
    }
  `,
  styleUrl: './adicionar-item-interno.component.css',
})
export class AdicionarItemInternoComponent {
  readonly opcaoItem = input.required<NoItem>();
  readonly exibirCategoria = input(true, { transform: booleanAttribute });
  readonly adicionar = output<ItemAdicionado>();

  protected readonly cVariacao = new FormControl<VariacaoEscolhida | null>(null);
  protected readonly cQuantidade = new FormControl(1, { nonNullable: true });

  /**
   * Mirrors the control as a signal, because `valor` would not be computed again on a change of
   * the control's plain `value`.
   */
  private readonly variacao = toSignal(this.cVariacao.valueChanges, { initialValue: null });
  /** Some cost only what their flavours do. */
  protected readonly comPreco = computed(() => !!faixaPrecos(this.opcaoItem().extras));
  /** Of one unit. */
  protected readonly valor = computed(() => {
    // The item's own price plus that of the chosen variation: 30 and 5 make 35. The quantity is
    // left out, so the price shown stays the same when it changes.
    const { valor, variacoes } = this.opcaoItem().extras;
    return somarReais([valor, variacoes && valorVariacao(variacoes, this.variacao())]);
  });
  /**
   * Undefined until the timer fires, which the button and the guard in `adicionarItem` both take
   * as no. The 600 ms count from the creation of this row, and the value stays true afterwards.
   */
  protected readonly habilitado = toSignal(timer(ESPERA_CLIQUE).pipe(map(() => true)));

  constructor() {
    addIcons({ cartOutline });
  }

  protected adicionarItem(modalAdicao = false): void {
    // The button with the name is not disabled in the template, so this check is what holds back
    // its early presses.
    if (!this.habilitado()) return;
    const opcao = this.opcaoItem();
    // The spread comes first so that the person's choices replace whatever `itemSimples` sets for
    // the same fields. `valor` remains the price of one unit: three units at 35 go out as
    // `quantidade` 3 and `valor` 35.
    const item = {
      ...itemSimples(opcao),
      variacao: this.cVariacao.value,
      quantidade: this.cQuantidade.value,
      valor: this.valor(),
    };
    this.adicionar.emit({ opcao, item, modalAdicao });
  }
}
