/*
 * Displays a receipt image from the address it is given and offers a button to pass that address
 * on. On a native platform the button dispatches an action with the address to the store; in a
 * browser it copies the address to the clipboard and names it in the message. Nothing is loaded or
 * stored here apart from the image.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { shareSocialOutline } from 'ionicons/icons';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { AbrirEnderecoUrl } from '../../core/navigation/navegacao.actions';

/** The receipt as the server draws it. Its address can be handed on. */
@Component({
  selector: 'app-modal-recibo-pagamento',
  imports: [IonButton, IonIcon, NavModalComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Recibo" (sair)="fechar()({ role: 'fechar' })">
      <img [src]="url()" alt="Recibo de pagamento" />
      <ion-button acao (click)="compartilhar()">
        <ion-icon slot="start" name="share-social-outline" aria-hidden="true" />
        Compartilhar
      </ion-button>
    </nav-modal>
  `,
  styles: `
    img {
      display: block;
      max-width: 100%;
      margin: 0 auto;
    }
  `,
})
export class ModalReciboPagamentoComponent {
  readonly url = input.required<string>();
  /**
   * Typed with never because closing carries no data, only the role.
   */
  readonly fechar = input.required<FecharModal<never>>();

  private readonly modais = inject(ModaisService);
  private readonly store = inject(Store);

  constructor() {
    // Ionicons finds an icon by name only after it is registered; without this the share button
    // would have no picture.
    addIcons({ shareSocialOutline });
  }

  protected compartilhar(): void {
    const url = this.url();
    // The copying is not awaited, so the click handler returns at once in both cases.
    if (Capacitor.isNativePlatform()) this.store.dispatch(new AbrirEnderecoUrl({ url }));
    else void this.modais.copiarTexto(url, `Link copiado!\n\n${url}`);
  }
}
