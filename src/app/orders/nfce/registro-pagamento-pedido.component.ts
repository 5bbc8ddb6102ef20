/*
 * Shows one payment together with its order, whether the payment is handed in or read by its id.
 * Both ways meet in registro, whose order id then drives the reading of the order. The total and
 * the list of paid items are derived from these two. Nothing is drawn until the payment and its
 * order are both there.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { switchMap } from 'rxjs';
import { InfoClienteComponent } from '../../clients/widgets/info-cliente.component';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { somarReais } from '../../core/format/money';
import type { PagamentoRealizado } from '../../restaurant/pedido.model';
import { PedidosService } from '../../restaurant/pedidos.service';
import { ItemPedidoComponent } from '../widgets/item-pedido/item-pedido.component';

/**
 * One payment of an order, with what it paid.
 *
 *     <app-registro-pagamento-pedido [pagamento]="pagamento" />
 *     <app-registro-pagamento-pedido [id]="id" />
 */
@Component({
  selector: 'app-registro-pagamento-pedido',
  imports: [
    InfoClienteComponent,
    ItemPedidoComponent,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (registro(); as pagamento) {
      @if (pedido(); as pedido) {
        <div>
          <div>
            <strong>Pedido</strong> {{ pedido.numero | utilsMascara: 'pedido' }} ({{
              pedido.dataCadastro | utilsFormatarData: 'dd/MMM/yy HH:mm'
            }})
          </div>
          <app-info-cliente
            [cliente]="pedido.cliente"
            [clienteNaoCadastrado]="pedido.clienteNaoCadastrado"
          />
          <div>
            <strong>Pagamento:</strong> {{ pagamento.formaPagamento }}
            {{ pagamento.bandeiraCartao ? '- ' + pagamento.bandeiraCartao : '' }} ({{
              pagamento.data | utilsFormatarData: 'dd/MMM/yy HH:mm'
            }})
          </div>
          @if (pagamento.desconto) {
            <div>
              <strong>Valor Total:</strong>
              {{ total() | utilsFormatarValor: 'valor' : ' R$ ' }}
            </div>
            <div class="ion-color-secondary">
              <strong>Desconto:</strong>
              {{ pagamento.desconto | utilsFormatarValor: 'valor' : ' R$ ' }}
            </div>
          }
          <div class="ion-color-primary">
            <strong>Valor Pago:</strong>
            {{ pagamento.valor | utilsFormatarValor: 'valor' : ' R$ ' }}
          </div>
        </div>
        <div>
          @for (pago of itens(); track pago.item.id) {
            <app-item-pedido simplificado [itemPedido]="pago.item" [valorPagamento]="pago.valor" />
          }
        </div>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 8px var(--espaco);
      font-size: 0.9375rem;
      line-height: 1.4;
    }
    :host > div {
      flex: 1 1 240px;
      min-width: 0;
      overflow-wrap: anywhere;
    }
    .ion-color-primary,
    .ion-color-secondary {
      color: oklch(from var(--ion-color-base) min(l, 0.5) c h);
    }
  `,
})
export class RegistroPagamentoPedidoComponent {
  /** One of a list; or `id`, of a payment that is read and followed. */
  readonly pagamento = input<PagamentoRealizado | null>();
  readonly id = input<string | null>();

  private readonly pedidos = inject(PedidosService);
  /**
   * A new id drops the stream of the former one. The stream also runs when only pagamento is
   * bound, so obterPagamentoPedido is then called with undefined. Until the first answer the
   * signal itself is undefined.
   */
  private readonly lido = toSignal(
    toObservable(this.id).pipe(switchMap((id) => this.pedidos.obterPagamentoPedido(id))),
  );
  /**
   * A payment handed in wins over one read by id; null or undefined there falls through to the
   * read one.
   */
  protected readonly registro = computed(() => this.pagamento() ?? this.lido());
  /**
   * The inner computed narrows the payment to its order id, so a changed payment of the same order
   * does not make the order be read again. There is no take(1), so later values of the order reach
   * the view too.
   */
  protected readonly pedido = toSignal(
    toObservable(computed(() => this.registro()?.pedido)).pipe(
      switchMap((id) => this.pedidos.obterPedido(id)),
    ),
  );

  /**
   * The price before the discount, as valor holds what was really paid: 45 paid with a discount of
   * 5 gives 50.
   */
  protected readonly total = computed(() =>
    somarReais([this.registro()?.valor, this.registro()?.desconto]),
  );
  /** Those that the order still has, each with what this payment paid of it. */
  protected readonly itens = computed(() =>
    Object.entries(this.registro()?.itens ?? {}).flatMap(([id, valor]) => {
      // The payment's itens map item ids to amounts. With { a: 10, b: 5 } and an order that holds
      // only a, the result is one entry for a with 10, as flatMap swallows the empty array for b.
      // While the order is not loaded, the list is empty. The item is copied before valorPago is
      // set to null, so the order's own item keeps its value; this payment's amount travels beside
      // it as valor.
      const item = this.pedido()?.itens?.[id];
      return item ? { item: { ...item, valorPago: null }, valor } : [];
    }),
  );
}
