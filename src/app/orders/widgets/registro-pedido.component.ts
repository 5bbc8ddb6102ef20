/*
 * Shows one order, found by its id, with its client, items, total and what is still to be paid.
 * The id input becomes a stream, the stream is switched to the order of that id, and the result
 * comes back as a signal that the template and the item list read. Nothing is rendered until the
 * first order arrives. When the service sends the order again, the view follows.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { switchMap } from 'rxjs';
import { InfoClienteComponent } from '../../clients/widgets/info-cliente.component';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { SituacoesCores } from '../../core/enums/pedido';
import { linhasPedido } from '../../restaurant/itens-pedido.rules';
import { PedidosService } from '../../restaurant/pedidos.service';
import { restoPedido, valorTotal } from '../../restaurant/precos.rules';

/** An order as it stands now: `<app-registro-pedido [id]="id" mostrarData />` */
@Component({
  selector: 'app-registro-pedido',
  imports: [InfoClienteComponent, UtilsFormatarDataPipe, UtilsFormatarValorPipe, UtilsMascaraPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (pedido(); as pedido) {
      <header>
        <strong>{{ pedido.numero | utilsMascara: 'pedido' }}</strong>
        @if (mostrarData()) {
          <span>{{ pedido.dataCadastro | utilsFormatarData: 'dd/MMM/yy HH:mm' }}</span>
        }
        <strong [class]="'situacao ion-color-' + cores[pedido.situacao ?? '']">
          {{ pedido.situacao }}
        </strong>
      </header>
      <app-info-cliente
        [cliente]="pedido.cliente"
        [clienteNaoCadastrado]="pedido.clienteNaoCadastrado"
      />
      <div>{{ pedido.formaRetirada }}</div>
      <ul>
        @for (item of itens(); track item.id) {
          <li>
            <span>{{ item.quantidade ?? 1 }} x {{ item.nome }}</span>
            {{ valorTotal(item) | utilsFormatarValor }}
          </li>
        }
        <li class="total">
          <span>Total</span>
          {{ pedido.valor | utilsFormatarValor: 'valor' : 'R$ ' }}
        </li>
        @if (restoPedido(pedido); as resto) {
          <li class="situacao ion-color-warning">
            <span>Pendente</span>
            {{ resto | utilsFormatarValor: 'valor' : 'R$ ' }}
          </li>
        }
      </ul>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: 12px 16px;
    }
    header {
      display: flex;
      gap: 12px;
    }
    header :last-child {
      margin-inline-start: auto;
    }
    .situacao {
      color: var(--ion-color-base);
    }
    ul {
      margin: 8px 0 0;
      padding: 0;
      list-style: none;
    }
    li {
      display: flex;
      justify-content: space-between;
      gap: 16px;
      font-variant-numeric: tabular-nums;
    }
    .total {
      font-weight: 600;
      border-top: 1px solid var(--ion-border-color);
    }
  `,
})
export class RegistroPedidoComponent {
  private readonly pedidos = inject(PedidosService);

  /**
   * Must be declared before pedido, whose initialiser turns this signal into a stream.
   */
  readonly id = input.required<string>();
  readonly mostrarData = input(false, { transform: booleanAttribute });

  /**
   * switchMap drops the stream of the former id, so a late answer for it cannot replace the new
   * order. Until the new one arrives, the signal still holds the former order. toObservable reads
   * the id in an effect, when the required input has been set; reading it right here would throw.
   * toSignal ends the subscription with the component.
   */
  protected readonly pedido = toSignal(
    toObservable(this.id).pipe(switchMap((id) => this.pedidos.obterPedido(id))),
  );
  /**
   * Runs before there is an order, too, and then passes undefined on.
   */
  protected readonly itens = computed(() => linhasPedido(this.pedido()?.itens));
  /**
   * The template looks up the colour by the order's situation, with an empty string as the key
   * where it has none.
   */
  protected readonly cores = SituacoesCores;
  /**
   * A template reaches just the members of its class, so imported functions need a field to be
   * called there.
   */
  protected readonly valorTotal = valorTotal;
  protected readonly restoPedido = restoPedido;
}
