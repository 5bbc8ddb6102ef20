/*
 * Draws the order as a card of rows with a total, and below it either a cashback button or the
 * loyalty points. Data comes down through `dados`; the one thing written back is the
 * `usarCashback` control, which a click negates. The button's look and the struck-through total
 * follow `dados().valorPago`, not the control, so they change once the parent passes in new data.
 * A cashback of 0 hides the button just as a missing one does, and the points take its place if
 * there are any.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { addIcons } from 'ionicons';
import { add, cashOutline, createOutline, paperPlaneOutline } from 'ionicons/icons';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { InfoFidelizacaoComponent } from '../../finance/widgets/info-fidelizacao/info-fidelizacao.component';
import { ItemPedidoComponent } from '../../orders/widgets/item-pedido/item-pedido.component';
import { linhasPedido } from '../itens-pedido.rules';
import { ehTaxaEntrega, restoPedido } from '../precos.rules';
import type { VisaoCarrinho } from './dados-carrinho';

/** What is in the order, what it costs, and what it earns or is paid with. */
@Component({
  selector: 'app-secao-itens',
  imports: [
    InfoFidelizacaoComponent,
    IonButton,
    IonIcon,
    IonItem,
    ItemPedidoComponent,
    NavLinkDirective,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let cardapio = '/e/' + dados().estabelecimento + '/r/cardapio';
    @let pedido = dados().escolhas;
    <header>
      <h2>Itens do seu pedido</h2>
      <ion-button fill="clear" size="small" [navLink]="cardapio">
        <ion-icon slot="start" name="add" aria-hidden="true" />
        Adicionar
      </ion-button>
    </header>
    <div class="cartao">
      @for (item of linhasPedido(pedido?.itens); track item.id; let i = $index) {
        @if (ehTaxaEntrega(item)) {
          <ion-item>
            <app-item-pedido [index]="i + 1" [itemPedido]="item" />
            @if (!item.valor) {
              Grátis
            }
            <ion-icon slot="end" name="paper-plane-outline" aria-hidden="true" />
          </ion-item>
        } @else {
          <ion-item
            button
            [detail]="false"
            [navLink]="'/e/' + dados().estabelecimento + '/r/pedido/editar/' + item.id"
          >
            <app-item-pedido [index]="i + 1" [itemPedido]="item" />
            <ion-icon slot="end" name="create-outline" aria-label="Editar" />
          </ion-item>
        }
      }
      <p class="total" [class.riscado]="dados().valorPago">
        Total <strong>{{ pedido?.valor | utilsFormatarValor: 'valor' : 'R$ ' }}</strong>
      </p>
    </div>
    <ion-button expand="block" size="large" fill="outline" [navLink]="cardapio">
      Adicionar mais itens
    </ion-button>
    @if (dados().cashback; as cashback) {
      <ion-button
        class="cashback"
        expand="block"
        color="success"
        [fill]="dados().valorPago ? 'outline' : 'solid'"
        (click)="usarCashback().setValue(!usarCashback().value)"
      >
        <ion-icon slot="start" name="cash-outline" aria-hidden="true" />
        {{ dados().valorPago ? 'Cashback aplicado!' : 'Quero usar meu cashback!' }}
        <span slot="end">{{ cashback | utilsFormatarValor: 'valor' : 'R$ ' }}</span>
      </ion-button>
      @if (dados().valorPago) {
        <p class="total">
          Resto a pagar:
          <strong>{{ restoPedido(pedido!) | utilsFormatarValor: 'valor' : 'R$ ' }}</strong>
        </p>
      }
    } @else if (dados().pontos) {
      <app-info-fidelizacao [info]="pedido?.fidelizacao" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: 8px;
    }
    header,
    .total {
      display: flex;
      align-items: center;
      justify-content: space-between;
      margin: 0;
    }
    h2 {
      margin: 0;
      font-size: 1.0625rem;
      font-weight: 600;
    }
    .cartao {
      overflow: hidden;
      background: var(--ion-card-background);
      border: 1px solid var(--ion-border-color);
      border-radius: var(--raio);
    }
    app-item-pedido {
      flex: 1;
      padding-block: 8px;
    }
    ion-item ion-icon {
      color: var(--ion-color-medium);
      font-size: 20px;
    }
    .total {
      padding: 12px 16px;
      font-variant-numeric: tabular-nums;
    }
    .total strong {
      font-size: 1.125rem;
    }
    .riscado strong {
      color: var(--ion-color-medium);
      font-weight: 400;
      text-decoration: line-through;
    }
    .cashback span {
      margin-inline-start: auto;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class SecaoItensComponent {
  /**
   * `escolhas` may be missing, so the template reads it with `?.`. The exception is
   * `restoPedido(pedido!)`, reached while `cashback` and `valorPago` are both set: whoever builds
   * this object has to supply the order along with them. Pass a new object for a change, as
   * altering the old one in place doesn't notify the signal.
   */
  readonly dados = input.required<VisaoCarrinho>();
  /**
   * Shared with the parent and changed in place: `setValue` tells whoever listens to its
   * `valueChanges`. The value is read at the moment of the click, so two quick clicks cancel each
   * other out.
   */
  readonly usarCashback = input.required<FormControl<boolean>>();

  /**
   * Template expressions reach class members but not imports, hence these three fields. Rows are
   * tracked by `item.id`, so ids must be unique in the list.
   */
  protected readonly linhasPedido = linhasPedido;
  /**
   * Tells two kinds of row apart: a delivery fee has no link to the edit page, and reads 'Grátis'
   * when its `valor` is 0 or empty.
   */
  protected readonly ehTaxaEntrega = ehTaxaEntrega;
  protected readonly restoPedido = restoPedido;

  constructor() {
    // Registers the icons under the names the template asks for, `cashOutline` as `cash-outline`.
    // An icon added to the template has to be added here too, or it isn't found by its name.
    addIcons({ add, cashOutline, createOutline, paperPlaneOutline });
  }
}
