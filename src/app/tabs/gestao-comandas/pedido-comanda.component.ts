/*
 * Draws one order as a heading with time and number, followed by the names of its items. The input
 * goes unchanged to app-info-pedido, which hands the record back to the template nested in it; the
 * time is the expected delivery, or the registration time where that is null or undefined.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import type { Pedido } from '../../restaurant/pedido.model';
import { itensEmOrdem } from '../../restaurant/precos.rules';
import { InfoPedidoComponent } from '../../restaurant/widgets/info-pedido.component';

/** An order on a tab: when it is due, and its items. */
@Component({
  selector: 'app-pedido-comanda',
  imports: [InfoPedidoComponent, UtilsFormatarDataPipe, UtilsMascaraPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-info-pedido [pedido]="pedido()">
      <ng-template #tplInfo let-pedido="pedido">
        <strong>
          {{ pedido.dataPrevisaoEntrega ?? pedido.dataCadastro | utilsFormatarData: 'HH:mm' }} -
          Pedido {{ pedido.numero | utilsMascara: 'pedido' }}
        </strong>
        @for (item of itensEmOrdem(pedido.itens); track item.id) {
          <div>- {{ item.nome }}</div>
        }
      </ng-template>
    </app-info-pedido>
  `,
})
export class PedidoComandaComponent {
  /**
   * May be the record or a string; the template reads its fields only from the pedido that
   * app-info-pedido passes back.
   */
  readonly pedido = input.required<Pedido | string>();

  /**
   * A template reaches only members of its component, so the imported function is held in a field.
   */
  protected readonly itensEmOrdem = itensEmOrdem;
}
