import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { BarraRestauranteComponent } from '../widgets/barra-restaurante.component';

/** The front of a restaurant: its home, its menu and the customer's orders, above one bar that leads to them. */
@Component({
  selector: 'app-tabs-restaurantes',
  imports: [BarraRestauranteComponent, IonRouterOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="paginas">
      <ion-router-outlet tabs="true" />
    </div>
    <app-barra-restaurante />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    .paginas {
      position: relative;
      flex: 1;
    }
  `,
})
export class TabsRestaurantesComponent {}
