import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** What an agenda, or all of them, brings in on a day. */
@Component({
  selector: 'app-agenda-totalizador-diario',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: ` <p class="ion-padding">Esta parte do aplicativo ainda está em construção.</p> `,
})
export class AgendaTotalizadorDiarioComponent {
  /** "yyyy-MM-dd" */
  readonly data = input.required<string>();
  /** True for all. */
  readonly agenda = input.required<string | true>();
  readonly mostrarOutrosTotalizadores = input(false);
}
