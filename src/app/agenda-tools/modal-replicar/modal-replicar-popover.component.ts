/*
 * Lists the frequencies it is given and closes with the one that is clicked, leaving the repeating
 * itself to whoever opened it.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import type { FecharModal } from '../../core/dialogs/modais.service';
import type { FrequenciaAgendamento } from '../../core/enums/agendamento';
import type { Opcao } from '../../core/utils/opcao.model';

/** How often a booking is repeated. */
@Component({
  selector: 'app-modal-replicar-popover',
  imports: [IonItem, IonLabel, IonList],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-list lines="none">
      @for (opcao of opcoes(); track opcao.valor) {
        <ion-item
          button
          [detail]="false"
          (click)="fechar()({ role: 'replicar', data: opcao.valor })"
        >
          <ion-label>{{ opcao.label }}</ion-label>
        </ion-item>
      }
    </ion-list>
  `,
})
export class ModalReplicarPopoverComponent {
  static readonly classeModal = 'app-modal-replicar-popover';

  readonly opcoes = input.required<readonly Opcao<FrequenciaAgendamento>[]>();
  /**
   * An item calls it with the role 'replicar' and its own value. The opener needs that role to
   * tell a choice from a popover closed in another way, which brings no frequency.
   */
  readonly fechar = input.required<FecharModal<FrequenciaAgendamento>>();
}
