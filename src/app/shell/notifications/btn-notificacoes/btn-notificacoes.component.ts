/*
 * Reads the count of unseen notifications from the store and derives a text label from it; a tap
 * dispatches the navigation to the inbox. The component keeps no count of its own, so the label
 * follows the store by itself.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
} from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFabButton } from '@ionic/angular/ion-fab-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { BotaoIconeDirective } from '../../../core/display/botao-icone.directive';
import { notificationsOutline } from '../../../core/display/first-icons';
import { NavegarPara } from '../../../core/navigation/navegacao.actions';
import { NotificacoesState } from '../../states/notificacoes.state';

/** The bell with the number of unseen notifications; leads to the inbox. */
@Component({
  selector: 'app-btn-notificacoes',
  imports: [BotaoIconeDirective, IonBadge, IonButton, IonFabButton, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './btn-notificacoes.component.html',
  styleUrl: './btn-notificacoes.component.css',
})
export class BtnNotificacoesComponent {
  private readonly store = inject(Store);

  /** A floating button in place of one for a toolbar. */
  readonly fab = input(false, { transform: booleanAttribute });

  protected readonly novas = this.store.selectSignal(NotificacoesState.novas);
  /**
   * Puts the count into words, with the singular for exactly one: 1 gives "Notificações: 1 não
   * vista", 3 gives "Notificações: 3 não vistas", and 0 leaves just "Notificações".
   */
  protected readonly rotulo = computed(() => {
    const novas = this.novas();
    return novas
      ? `Notificações: ${novas} não ${novas === 1 ? 'vista' : 'vistas'}`
      : 'Notificações';
  });

  constructor() {
    // ion-icon finds an icon by its name only after it has been registered.
    addIcons({ notificationsOutline });
  }

  protected abrir(): void {
    this.store.dispatch(new NavegarPara({ caminho: '/notificacoes' }));
  }
}
