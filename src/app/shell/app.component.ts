import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonApp } from '@ionic/angular/ion-app';
import { IonMenu } from '@ionic/angular/ion-menu';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonSplitPane } from '@ionic/angular/ion-split-pane';
import { Store } from '@ngxs/store';
import { map } from 'rxjs';
import { NavegacaoState } from '../core/navigation/navegacao.state';
import { primeiraNavegacao } from './primeira-navegacao';
import { MenuComponent } from './menu/menu.component';
import { menuAoLado } from './menu/menu.rules';

/** The frame of every screen, there for the whole life of the app. */
@Component({
  selector: 'app-root',
  imports: [IonApp, IonMenu, IonRouterOutlet, IonSplitPane, MenuComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './app.component.html',
  styleUrl: './app.component.css',
})
export class AppComponent {
  private readonly store = inject(Store);

  /** When the menu stays open beside the screen: a width, or never. */
  protected readonly sideMenu = toSignal(
    this.store
      .select(NavegacaoState.telaAtual)
      .pipe(map((tela) => (menuAoLado(tela) ? '(min-width: 1000px)' : false))),
    { initialValue: false },
  );

  constructor() {
    void primeiraNavegacao();
  }
}
