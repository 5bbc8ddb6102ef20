/*
 * Draws the combos offered with an item as one card of buttons, of which the one whose `valor`
 * equals the control's value is shown pressed. No selection is kept here besides that value, which
 * comes from ValueControl. A tap calls `mudar` with the id of the tapped combo, or with null when
 * it was the pressed one, and the new value then decides what each button shows.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircle, ellipseOutline } from 'ionicons/icons';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { FormOpcaoLinhaComponent } from '../../forms/form-opcao/form-opcao-linha.component';
import { ValueControl } from '../../forms/value-control';
import type { NoCombo } from '../cardapio-publicado.model';

/** What comes with an item for less than by itself: one or none. The chosen one can be chosen again to clear it. */
@Component({
  selector: 'app-campo-combos',
  imports: [FormOpcaoLinhaComponent, IonCard, IonIcon, UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-card>
      @for (combo of combos(); track combo.valor) {
        @let escolhido = combo.valor === valor();
        <button
          type="button"
          [attr.aria-pressed]="escolhido"
          (click)="mudar(escolhido ? null : combo.valor)"
        >
          <ion-icon
            aria-hidden="true"
            [name]="escolhido ? 'checkmark-circle' : 'ellipse-outline'"
          />
          <form-opcao-linha [opcao]="combo" [comAvatar]="!!combo.avatar">
            {{ combo.extras?.valor || null | utilsFormatarValor: 'valor' : '+ R$ ' }}
          </form-opcao-linha>
        </button>
      }
    </ion-card>
  `,
  styles: `
    ion-card {
      --color: var(--ion-text-color);
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: 56px;
      padding: 6px var(--espaco) 6px 12px;
      color: inherit;
      background: none;
      font: inherit;
      font-variant-numeric: tabular-nums;
      text-align: start;
    }
    button + button {
      border-top: 1px solid var(--ion-border-color);
    }
    ion-icon {
      flex: none;
      color: var(--ion-color-medium);
      font-size: 1.5rem;
    }
    [aria-pressed='true'] {
      font-weight: 600;
    }
    [aria-pressed='true'] > ion-icon {
      color: var(--cor-acao);
    }
  `,
})
export class CampoCombosComponent extends ValueControl<string> {
  /**
   * The `valor` of each must be unique: it is the track key of the loop and also what is compared
   * with the chosen value, so two equal ones would be shown pressed together.
   */
  readonly combos = input.required<readonly NoCombo[]>();

  constructor() {
    super();
    // An ion-icon finds its drawing by name, so both are registered before the template asks for
    // 'checkmark-circle' and 'ellipse-outline'. Without this the buttons would have no mark.
    addIcons({ checkmarkCircle, ellipseOutline });
  }
}
