/*
 * A static page without state or logic: a header, one sentence and a button that leads back to
 * "/".
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';

/**
 * NavLinkDirective has to stay among the imports: without it navLink and navNivel would be plain
 * attributes, which the template accepts without an error, and the button would lead nowhere.
 */
@Component({
  selector: 'app-em-construcao',
  imports: [IonButton, IonContent, NavCabecalhoComponent, NavLinkDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  styles: `
    div {
      max-width: var(--largura);
      margin: 0 auto;
      padding: 0 var(--espaco);
    }
  `,
  template: `
    <nav-cabecalho titulo="Em construção" />
    <ion-content>
      <div>
        <p>Esta parte do aplicativo ainda está em construção.</p>
        <ion-button navLink="/" navNivel="1">Voltar ao início</ion-button>
      </div>
    </ion-content>
  `,
})
export class EmConstrucaoComponent {}
