/*
 * Draws a toolbar button only while the navigation state reports that there is a screen to go back
 * to. A click merely dispatches an action, so the component never touches the router or the
 * history itself.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { BotaoIconeDirective } from '../display/botao-icone.directive';
import { arrowBack } from '../display/first-icons';
import { UtilsClickDirective } from '../display/utils-click.directive';
import { VoltarParaTelaAnterior } from './navegacao.actions';
import { NavegacaoState } from './navegacao.state';

/** Back to the previous screen; there only while there is one. */
@Component({
  selector: 'nav-botao-voltar',
  imports: [BotaoIconeDirective, IonButton, UtilsClickDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (podeVoltar()) {
      <ion-button icone="arrow-back" nome="Voltar" (utilsClick)="voltar()" />
    }
  `,
  styles: `
    ion-button {
      --color: var(--ion-toolbar-color, var(--ion-text-color));
      --padding-start: 8px;
      --padding-end: 8px;
      width: 48px;
      height: 48px;
      margin: 0;
    }
  `,
})
export class NavBotaoVoltarComponent {
  private readonly store = inject(Store);
  /**
   * Being a signal read in the template, it refreshes this OnPush view by itself when the history
   * changes.
   */
  protected readonly podeVoltar = this.store.selectSignal(NavegacaoState.podeVoltar);

  constructor() {
    // Icons must be registered before they are drawn by name; ionicons files this key under
    // arrow-back too, the name the template uses.
    addIcons({ arrowBack });
  }

  protected voltar(): void {
    this.store.dispatch(new VoltarParaTelaAnterior());
  }
}
