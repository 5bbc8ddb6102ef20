/*
 * Shows the payment form, the cash with its change and, if asked for, the address of an order's
 * delivery. Without teleEntrega nothing is shown. The change is computed from the price, what was
 * paid before the cash and the cash itself, so it stays the same once the cash has been booked.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
} from '@angular/core';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { GeoEnderecoComponent } from '../../media/maps/geo-endereco/geo-endereco.component';
import type { Pedido } from '../../restaurant/pedido.model';
import { restoPedido, troco } from '../../restaurant/precos.rules';

/** How a delivery is paid, with the change to bring along, and where it goes. */
@Component({
  selector: 'app-info-tele-entrega',
  imports: [GeoEnderecoComponent, UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (pedido().teleEntrega; as entrega) {
      @if (entrega.formaPagamento) {
        <div><strong>Forma Pagamento:</strong> {{ entrega.formaPagamento }}</div>
      }
      @if (entrega.valorDinheiro) {
        <div>
          <strong>Valor em Dinheiro:</strong>
          {{ entrega.valorDinheiro | utilsFormatarValor: 'valor' : 'R$ ' }} (Troco:
          {{ troco() | utilsFormatarValor: 'valor' : 'R$ ' }})
        </div>
      }
      @if (mostrarEndereco() && entrega.endereco) {
        <geo-endereco simplificado [endereco]="entrega.endereco" />
      }
    }
  `,
  styles: ':host { display: block; }',
})
export class InfoTeleEntregaComponent {
  /**
   * Just the fields that are read here are asked for, so part of an order will do.
   */
  readonly pedido =
    input.required<Pick<Pedido, 'fidelizacao' | 'teleEntrega' | 'valor' | 'valorPago'>>();
  readonly mostrarEndereco = input(false, { transform: booleanAttribute });

  protected readonly troco = computed(() => {
    const { fidelizacao, teleEntrega, valor, valorPago } = this.pedido();
    // Once all is paid, this very cash counts as paid, too: before it there was only cashback.
    const cashback = Math.max(0, -(fidelizacao?.pontos ?? 0));
    // With a price of 52.50, 10 paid and 50 in cash, 42.50 is open and the change is 7.50. Once
    // 52.50 counts as paid, nothing is open; the 10 then comes from -10 points, and the change is
    // 7.50 again.
    const antes = restoPedido({ valor, valorPago }) > 0 ? valorPago : cashback;
    return troco({ valor, valorPago: antes }, teleEntrega?.valorDinheiro);
  });
}
