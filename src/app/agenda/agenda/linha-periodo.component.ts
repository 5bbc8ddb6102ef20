/*
 * Draws one row with its times on the left, a text beside them and whatever the parent nests
 * inside it at the end. It holds no state and emits nothing: the values come in as signals, and
 * what the nested buttons do stays with the parent.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** Time of an agenda that is no booking: free, opened or blocked. Its buttons go in as they are. */
@Component({
  selector: 'app-linha-periodo',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="quando">
      <strong>{{ inicio() }}</strong>
      <span>{{ termino() }}</span>
    </div>
    <div class="registro ion-color-medium">
      <span class="texto">{{ texto() }}</span>
      <div class="acoes"><ng-content /></div>
    </div>
  `,
  styleUrl: '../widgets/linhas.css',
  styles: `
    :host {
      align-items: center;
      padding-block: 4px;
    }
    .registro {
      flex: 1;
      column-gap: 0;
      min-width: 0;
      min-height: 44px;
      border-color: var(--ion-border-color);
    }
    .texto {
      flex: 1 0 auto;
      color: var(--ion-color-medium);
    }
    /* Below the text where there is no room beside it. */
    .acoes {
      display: flex;
      flex-wrap: wrap;
      justify-content: flex-end;
      margin-inline: auto -8px;
    }
  `,
})
export class LinhaPeriodoComponent {
  /** "HH:mm" */
  readonly inicio = input.required<string>();
  /**
   * May be left out: the second line of the times is then empty.
   */
  readonly termino = input<string>();
  readonly texto = input.required<string>();
}
