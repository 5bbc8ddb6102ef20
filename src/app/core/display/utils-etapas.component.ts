/*
 * Turns two optional numbers into a list of icons, one for each step, which the template draws in
 * a row. The list is recomputed when either input changes.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { radioButtonOff, radioButtonOn } from 'ionicons/icons';

/** One dot for each step, filled for those that are done. */
@Component({
  selector: 'utils-etapas',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (icone of icones(); track $index) {
      <ion-icon [icon]="icone" aria-hidden="true" />
    }
  `,
  styles: `
    :host {
      display: flex;
      justify-content: center;
      gap: 4px;
      padding: 8px;
      background: var(--ion-color-light);
      color: var(--ion-color-light-contrast);
    }
  `,
})
export class UtilsEtapasComponent {
  readonly etapas = input<number | null>();
  readonly etapa = input<number | null>();

  /**
   * A total of null or 0 becomes 1, so there is at least one dot. For the steps done, 0 is kept
   * and only null or undefined means all: 4 and 1 give one filled dot and three empty ones.
   */
  protected readonly icones = computed(() => {
    const total = this.etapas() || 1;
    const feitas = this.etapa() ?? total;
    return Array.from({ length: total }, (_, i) => (i < feitas ? radioButtonOn : radioButtonOff));
  });
}
