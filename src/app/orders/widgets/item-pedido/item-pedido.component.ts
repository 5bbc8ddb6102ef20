import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import { SeparacaoItens } from '../../../core/enums/pedido';
import { restoReais } from '../../../core/format/money';
import type { ItemPedido } from '../../../restaurant/pedido.model';
import { ehTaxaEntrega, valorTotal } from '../../../restaurant/precos.rules';
import { RestaurantesService } from '../../../restaurant/restaurantes.service';
import { InfoComboComponent } from '../info-combo.component';
import { InfoIngredientesComponent } from '../info-ingredientes.component';
import { ItemVariacoesPipe } from './item-variacoes.pipe';

/**
 * One item of an order: what it is, what it costs and how much of that is paid.
 *
 *     <app-item-pedido [itemPedido]="item" [index]="1" />
 */
@Component({
  selector: 'app-item-pedido',
  imports: [
    InfoComboComponent,
    InfoIngredientesComponent,
    ItemVariacoesPipe,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './item-pedido.component.html',
  styleUrl: './item-pedido.component.css',
})
export class ItemPedidoComponent {
  readonly itemPedido = input.required<Partial<ItemPedido>>();
  /** Its place in the list, from 1. The delivery fee, which stands last, shows none. */
  readonly index = input<number | null>();
  /** Without ingredients and flavours. */
  readonly simplificado = input(false, { transform: booleanAttribute });
  /** Also the ingredients that the menu has in it anyway. */
  readonly mostrarIngredientes = input(true, { transform: booleanAttribute });
  readonly mostrarValor = input(true, { transform: booleanAttribute });
  /** What is being paid of it now. */
  readonly valorPagamento = input<number | null>(null);

  protected readonly ehTaxaEntrega = ehTaxaEntrega;

  private readonly config = toSignal(inject(RestaurantesService).obterConfiguracoes());
  protected readonly umSaborPorLinha = computed(
    () => this.config()?.separacaoSabores === SeparacaoItens.QuebraLinha,
  );

  protected readonly pagamento = computed(() => {
    const item = this.itemPedido();
    const valor = valorTotal(item);
    const resto = restoReais(valor, item.valorPago);
    const pago = typeof item.valorPago === 'number' && resto <= 0;
    const parcial = !pago && !!item.valorPago;
    return {
      combo: !!item.itemCombo,
      valor: !item.itemCombo && (pago || valor) ? valor : null,
      resto: parcial && !item.itemCombo ? resto : null,
      pago,
    };
  });
}
