/*
 * Shows what a chat message refers to, as a small block with a coloured line at its start. The
 * type 'pedido' picks the order widget and any other value falls through to the booking one;
 * either gets just the id.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { InfoPedidoComponent } from '../../restaurant/widgets/info-pedido.component';
import { InfoAgendamentoComponent } from '../../scheduling/widgets/info-agendamento.component';
import type { ReferenciaMensagem } from '../mensagem.model';

/** The booking or order that is talked about. */
@Component({
  selector: 'app-referencia',
  imports: [InfoAgendamentoComponent, InfoPedidoComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <strong>Ref.</strong>&ngsp;
    @if (ref().tipo === 'pedido') {
      <app-info-pedido [pedido]="ref().id" />
    } @else {
      <app-info-agendamento [agendamento]="ref().id" />
    }
  `,
  styles: `
    :host {
      display: block;
      padding-inline-start: 8px;
      border-inline-start: 3px solid var(--ion-color-secondary);
      font-size: 0.875rem;
    }
  `,
})
export class ReferenciaComponent {
  /**
   * Required: the message template creates this component only when the message has a reference.
   */
  readonly ref = input.required<ReferenciaMensagem>();
}
