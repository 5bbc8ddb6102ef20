/*
 * Shows the number and the registration date of an order. The inherited registro supplies it as
 * dados, and a template in tplInfo, when there is one, replaces the whole text, the fixed
 * "Pedido:" included.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import type { Pedido } from '../pedido.model';
import { PedidosService } from '../pedidos.service';

@Component({
  selector: 'app-info-pedido',
  imports: [NgTemplateOutlet, UtilsFormatarDataPipe, UtilsMascaraPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as pedido) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { pedido }" />
      } @else {
        <strong>Pedido:</strong> {{ pedido.numero | utilsMascara: 'pedido' }} ({{
          pedido.dataCadastro | utilsFormatarData: 'dd/MMM/yy HH:mm'
        }})
      }
    }
  `,
})
export class InfoPedidoComponent extends InfoCard {
  /**
   * Callers may pass an order that they already hold or just its id; the callback given to
   * registro is the way to read one by id.
   */
  readonly pedido = input<Pedido | string | null>();

  private readonly pedidos = inject(PedidosService);
  protected readonly dados = this.registro(this.pedido, (id) => this.pedidos.obterPedido(id));
}
