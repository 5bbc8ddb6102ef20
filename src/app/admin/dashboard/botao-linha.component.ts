import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';

/** What can be done with one record of a list, as an icon at the end of its row. */
@Component({
  selector: 'app-botao-linha',
  imports: [IonButton, IonIcon, NavLinkDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-button fill="clear" [attr.aria-label]="nome()" [title]="nome()" [navLink]="caminho()">
      <ion-icon slot="icon-only" aria-hidden="true" [name]="icone()" />
    </ion-button>
  `,
  styles: `
    ion-button {
      --padding-start: 0;
      --padding-end: 0;
      --color: var(--ion-text-color);
      width: 44px;
      margin: 0;
      font-size: 0.8125rem;
    }
  `,
})
export class BotaoLinhaComponent {
  readonly icone = input.required<string>();
  readonly nome = input.required<string>();
  readonly caminho = input.required<string>();
}
