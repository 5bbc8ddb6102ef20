import { inject, Injectable } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { ToastController } from '@ionic/angular/toast-controller';

/** The framework's dialogs, in a file of their own so that the first screen does not wait for them. */
@Injectable({ providedIn: 'root' })
export class Controladores {
  readonly alerta = inject(AlertController);
  readonly opcoes = inject(ActionSheetController);
  readonly loading = inject(LoadingController);
  readonly toast = inject(ToastController);
  // These two are provided only by the framework's whole set-up, which would put them into the first load.
  readonly modal = new ModalController();
  readonly popover = new PopoverController();
}
