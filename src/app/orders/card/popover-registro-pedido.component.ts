import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import type { FecharModal } from '../../core/dialogs/modais.service';
import type { Opcao } from '../../core/utils/opcao.model';
import type { EscolhaSituacao } from './situacao-pedido.rules';

/** What can be done with an order's situation and its tickets, beside the button that was pressed. */
@Component({
  selector: 'app-popover-registro-pedido',
  imports: [IonIcon, IonItem, IonLabel, IonList],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-list lines="full">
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

  readonly opcoes = input.required<readonly Opcao<EscolhaSituacao>[]>();
  readonly fechar = input.required<FecharModal<EscolhaSituacao>>();
}
