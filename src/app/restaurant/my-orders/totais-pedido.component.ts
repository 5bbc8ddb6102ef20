/*
 * Shows the money side of an order: its total, the loyalty points, and what is left to pay. The
 * sign of `pontos` matters: negative points are cashback that was spent and lower the total,
 * positive ones were earned and leave it alone. Everything derives from the one `pedido` input, so
 * the lines change together.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
} from '@angular/core';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { somarReais } from '../../core/format/money';
import { InfoFidelizacaoComponent } from '../../finance/widgets/info-fidelizacao/info-fidelizacao.component';
import type { Pedido } from '../pedido.model';
import { restoPedido } from '../precos.rules';

/** What an order costs, earns, and still has to be paid of it. */
@Component({
  selector: 'app-totais-pedido',
  imports: [InfoFidelizacaoComponent, UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <p>
      <strong>Total:</strong>&ngsp;
      <span [class.riscado]="riscado()">
        {{ pedido().valor | utilsFormatarValor: 'valor' : 'R$ ' }}
      </span>
    </p>
    @if (pontos()) {
      <app-info-fidelizacao [info]="pedido().fidelizacao">
        <ng-template #tplInfo let-info="info">
          <p>
            <strong>{{ info.label }}:</strong>&ngsp;<span>{{ info.pontos }}</span>
          </p>
        </ng-template>
      </app-info-fidelizacao>
    }
    @if (resto() <= 0 && pontos() < 0) {
      <p>
        <strong>Total:</strong>&ngsp;
        <span>{{ comCashback() | utilsFormatarValor: 'valor' : 'R$ ' }}</span>
      </p>
    }
    @if (pedido().valorPago && resto() > 0) {
      <p>
        <strong>Resto a pagar:</strong>&ngsp;
        <span>{{ resto() | utilsFormatarValor: 'valor' : 'R$ ' }}</span>
      </p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      display: flex;
      justify-content: space-between;
      gap: var(--espaco);
      margin: 0;
      padding-block: 2px;
      font-variant-numeric: tabular-nums;
    }
    .riscado {
      color: var(--ion-color-medium);
      text-decoration: line-through;
    }
  `,
})
export class TotaisPedidoComponent {
  /**
   * Narrowed to the fields that the sums need, so something that is not a full order can be passed
   * as well.
   */
  readonly pedido = input.required<Pick<Pedido, 'valor' | 'valorPago' | 'fidelizacao'>>();
  /** Whatever was paid strikes the total out, not cashback alone. */
  readonly riscarPago = input(false, { transform: booleanAttribute });

  /**
   * An order without loyalty data counts as 0 points, which hides their block.
   */
  protected readonly pontos = computed(() => this.pedido().fidelizacao?.pontos ?? 0);
  protected readonly resto = computed(() => restoPedido(this.pedido()));
  /**
   * Points are added with their sign: a `valor` of 50 with -10 points gives 40. The template shows
   * this second total only when points are negative and nothing remains to be paid.
   */
  protected readonly comCashback = computed(() => somarReais([this.pedido().valor, this.pontos()]));
  /**
   * Without a payment the total is never struck out. Once something is paid, -10 points are enough
   * to strike it; with 0 or more points it takes `riscarPago`.
   */
  protected readonly riscado = computed(
    () => !!this.pedido().valorPago && (this.riscarPago() || this.pontos() < 0),
  );
}
