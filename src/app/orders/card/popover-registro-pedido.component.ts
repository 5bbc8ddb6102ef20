/*
 * Lists what the caller offers for an order and reports the pressed row. The rows come ready made
 * in `opcoes`; the template reads their label and the extras `icone`, `cor` and `previsao`, and
 * copes with each of these extras missing. A press calls `fechar` with the row's `valor`, so
 * acting on the choice is left to whoever opened the popover.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonListHeader } from '@ionic/angular/ion-list-header';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import type { Opcao } from '../../core/utils/opcao.model';
import type { Pedido } from '../../restaurant/pedido.model';
import type { EscolhaSituacao } from './situacao-pedido.rules';

/** What can be done with an order's situation and its tickets, beside the button that was pressed. */
@Component({
  selector: 'app-popover-registro-pedido',
  imports: [IonIcon, IonItem, IonLabel, IonList, IonListHeader, UtilsMascaraPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-list lines="full">
      <!-- The rows below may have moved since, and on a phone they are covered. -->
      <ion-list-header>Pedido {{ numero() | utilsMascara: 'pedido' }}</ion-list-header>
      @for (opcao of opcoes(); track $index) {
        <ion-item
          button
          [detail]="false"
          (click)="fechar()({ role: 'situacao', data: opcao.valor })"
        >
          @if (opcao.extras?.['icone']; as icone) {
            <ion-icon
              slot="start"
              aria-hidden="true"
              [src]="icone"
              [color]="opcao.extras?.['cor']"
            />
          }
          <ion-label class="ion-text-wrap" [color]="opcao.extras?.['cor']">
            <strong>{{ opcao.label }}</strong>
            @if (opcao.extras?.['previsao']; as previsao) {
              ({{ previsao }})
            }
          </ion-label>
        </ion-item>
      }
    </ion-list>
  `,
  styles: `
    ion-list {
      padding: 0;
    }
    ion-list-header {
      min-height: 36px;
      color: var(--ion-color-medium);
      font-size: 0.875rem;
      font-weight: 600;
      letter-spacing: 0;
      text-transform: none;
    }
    ion-item {
      --min-height: 44px;
      font-size: 0.9375rem;
    }
    ion-icon {
      margin-inline-end: 12px;
    }
  `,
})
export class PopoverRegistroPedidoComponent {
  static readonly classeModal = 'popover-registro-pedido';

  /**
   * Optional: without a number the popover still opens, and the pipe in the heading gets
   * undefined.
   */
  readonly numero = input<Pedido['numero']>();
  /**
   * Shown in the order given. Rows are tracked by their index, so they need no unique key: the
   * same `escolha` may stand in several rows that differ in `previsao`, such as 15 and 30 minutes.
   */
  readonly opcoes = input.required<readonly Opcao<EscolhaSituacao>[]>();
  /**
   * The role 'situacao' marks a choice, and its data is the whole `valor`, so the minutes travel
   * along with the situation.
   */
  readonly fechar = input.required<FecharModal<EscolhaSituacao>>();
}
