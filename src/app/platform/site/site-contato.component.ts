import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';

/** Contacts are answered outside the app: there is nothing to show of one yet. */
@Component({
  selector: 'app-contatos',
  imports: [IonContent, NavCabecalhoComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho titulo="Contato" />
    <ion-content />
  `,
})
export class SiteContatoComponent {}
