import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';

/** What can be done with one record of a list, as an icon at the end of its row. */
@Component({
  selector: 'app-botao-linha',
  imports: [BotaoIconeDirective, IonButton, NavLinkDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<ion-button [icone]="icone()" [nome]="nome()" [navLink]="caminho()" />`,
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
