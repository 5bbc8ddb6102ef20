/*
 * Draws one order as a card that is a link as a whole. `emAndamento` switches between two forms: a
 * sent order shows its number, situation and payment and leads to its own page, while the one in
 * progress shows when it was last changed and a call to finish it, and leads to the cart.
 * Delivery, items and totals are the same in both and are left to child components, which get the
 * order passed on.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonItem } from '@ionic/angular/ion-item';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { SituacoesCores } from '../../core/enums/pedido';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { InfoPagamentoComponent } from '../../finance/widgets/info-pagamento.component';
import { InfoItensPedidoComponent } from '../../orders/widgets/info-itens-pedido.component';
import type { Pedido } from '../pedido.model';
import { PedidosService } from '../pedidos.service';
import { EntregaPedidoComponent } from './entrega-pedido.component';
import { TotaisPedidoComponent } from './totais-pedido.component';

/** An order among the customer's, leading to its page; the one in progress leads to the cart. */
@Component({
  selector: 'app-cartao-pedido',
  imports: [
    EntregaPedidoComponent,
    InfoItensPedidoComponent,
    InfoPagamentoComponent,
    IonItem,
    NavLinkDirective,
    TotaisPedidoComponent,
    UtilsFormatarDataPipe,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let um = pedido();
    <ion-item
      button
      lines="none"
      [detail]="false"
      [navLink]="'/e/' + e() + '/r/pedido' + (emAndamento() ? '' : '/' + um.id)"
    >
      <div>
        @if (!emAndamento()) {
          <p>
            <strong>Pedido:</strong> {{ um.numero | utilsMascara: 'pedido' }}
            {{ um.dataCadastro | utilsFormatarData: '(dd/MM/yyyy HH:mm)' }}
          </p>
          <p [class]="'situacao ion-color-' + cores[um.situacao ?? '']">
            <strong>Situação:</strong> {{ um.situacao }}
            {{ um.dataSituacao | utilsFormatarData: '(dd/MM/yyyy HH:mm)' }}
          </p>
        } @else if (um.dataCadastro) {
          <p>
            <strong>Última atualização:</strong>
            {{ um.dataCadastro | utilsFormatarData: 'dd/MM/yyyy HH:mm' }}
          </p>
        }
        <app-entrega-pedido [pedido]="um" />
        <app-info-itens-pedido simplificado [pedido]="um" />
        <app-totais-pedido [pedido]="um" />
        @if (emAndamento()) {
          <p class="situacao ion-color-warning">
            Pedido em aberto, conclua o Pedido, para que ele seja realizado!
          </p>
          <span class="acao">Editar / Concluir Pedido</span>
        } @else {
          <app-info-pagamento
            tipo="pedido"
            somenteTexto
            [info]="um"
            [btnDesfazerPagamento]="false"
          />
        }
      </div>
    </ion-item>
  `,
  styles: `
    ion-item {
      border: 1px solid var(--ion-border-color);
      border-radius: var(--raio);
      font-size: 0.9375rem;
    }
    div {
      display: flex;
      flex: 1;
      flex-direction: column;
      gap: 8px;
      min-width: 0;
      padding-block: 12px;
    }
    p {
      margin: 0;
    }
    .situacao {
      color: var(--ion-color-base);
    }
    /* The whole card is the link. */
    .acao {
      align-self: start;
      padding: 8px 16px;
      color: var(--cor-acao);
      border: 1px solid currentcolor;
      border-radius: var(--raio);
      font-size: 0.875rem;
      font-weight: 600;
    }
  `,
})
export class CartaoPedidoComponent {
  /**
   * Its `id` ends the link of a sent order: with establishment `cantina` and id `p1` the card
   * leads to `/e/cantina/r/pedido/p1`. For the one in progress the id is left off, which gives
   * `/e/cantina/r/pedido`.
   */
  readonly pedido = input.required<Pedido>();
  /**
   * Thanks to the transform the bare attribute `emAndamento` counts as true, and so does a binding
   * to true; left out, the card is that of a sent order.
   */
  readonly emAndamento = input(false, { transform: booleanAttribute });

  /**
   * The establishment's part of the link. It follows the service, so the link changes along with
   * the establishment.
   */
  protected readonly e = toSignal(inject(PedidosService).estabelecimento$);
  /**
   * Looked up by the order's situation, with an empty key where there is none, to complete the
   * class `ion-color-…`. That class sets `--ion-color-base`, from which `.situacao` takes its
   * colour; a new situation therefore needs an entry in this table.
   */
  protected readonly cores = SituacoesCores;
}
