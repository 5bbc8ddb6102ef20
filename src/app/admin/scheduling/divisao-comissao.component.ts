/*
 * Shows how a commission is split: 30 leaves 100 - 30 = 70 % to the agenda.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** What the establishment's percentage leaves to the agenda. */
@Component({
  selector: 'app-divisao-comissao',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (percentual() !== null) {
      <p class="form-nota" aria-live="polite">
        Comissão p/ o Estabelecimento: <b>{{ percentual() }} %</b><br />
        Comissão p/ a Agenda / Profissional: <b>{{ 100 - percentual()! }} %</b>
      </p>
    }
  `,
})
export class DivisaoComissaoComponent {
  /**
   * Null hides the note, but 0 still shows it, with 100 % for the agenda.
   */
  readonly percentual = input.required<number | null>();
}
