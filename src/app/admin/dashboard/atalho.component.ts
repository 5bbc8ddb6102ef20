/*
 * Draws a row of the dashboard as one button that leads to `caminho`, with its label projected by
 * the parent. The icon at its end is drawn by name, and `DetalheEstabelecimentoComponent`
 * registers it.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';

/** Leads from the dashboard to a page of settings. */
@Component({
  selector: 'app-atalho',
  imports: [IonItem, NavLinkDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-item button detail detailIcon="create-outline" lines="none" [navLink]="caminho()">
      <ng-content />
    </ion-item>
  `,
  styles: `
    :host {
      display: block;
      border-top: 1px solid var(--ion-border-color);
    }
    ion-item {
      --color: var(--cor-acao);
      --detail-icon-color: var(--cor-acao);
      --detail-icon-opacity: 1;
      font-weight: 600;
    }
  `,
})
export class AtalhoComponent {
  /**
   * Required: leaving it out of a template is a compile error.
   */
  readonly caminho = input.required<string>();
}
