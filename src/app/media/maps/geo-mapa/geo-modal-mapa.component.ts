import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  inject,
  input,
  type OnInit,
  signal,
  ViewEncapsulation,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import type { FecharModal } from '../../../core/dialogs/modais.service';
import type { Localizacao } from '../../../core/location/endereco.model';
import { GeoQuadroMapaComponent } from './geo-quadro-mapa.component';

/** The map is drawn in a dialog that already has its size. */
const ESPERA_ABERTURA = 50;

/** Shows a point on a map that fills the screen. */
@Component({
  selector: 'geo-modal-mapa',
  imports: [
    GeoQuadroMapaComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  // The dialog itself lies outside of this component.
  encapsulation: ViewEncapsulation.None,
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title>Mapa</ion-title>
        <ion-buttons slot="end">
          <ion-button (click)="fechar()({ role: 'fechar' })">
            <ion-icon slot="start" name="close" aria-hidden="true" />
            Fechar
          </ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content [scrollY]="false">
      @if (aberto()) {
        <geo-quadro-mapa [centro]="localizacao()" [marcador]="localizacao()" />
      }
    </ion-content>
  `,
  styleUrl: './modal-mapa.css',
})
export class GeoModalMapaComponent implements OnInit {
  static readonly classeModal = 'modal-mapa';

  readonly localizacao = input.required<Localizacao>();
  readonly fechar = input.required<FecharModal>();

  protected readonly aberto = signal(false);
  private readonly destroyRef = inject(DestroyRef);

  constructor() {
    addIcons({ close });
  }

  ngOnInit(): void {
    const espera = setTimeout(() => this.aberto.set(true), ESPERA_ABERTURA);
    this.destroyRef.onDestroy(() => clearTimeout(espera));
  }
}
