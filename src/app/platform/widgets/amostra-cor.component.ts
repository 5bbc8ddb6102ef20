/*
 * Draws a small swatch of fixed size that splits its width evenly among the colours it is given.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** Shows colours as they were typed, side by side. */
@Component({
  selector: 'app-amostra-cor',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (cor of cores(); track $index) {
      <span [style.background]="cor"></span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: none;
      width: 30px;
      height: 30px;
      overflow: hidden;
      border-radius: 4px;
      border: 1px solid var(--ion-border-color);
    }
    span {
      flex: 1;
    }
  `,
})
export class AmostraCorComponent {
  /**
   * A null entry keeps its share of the width but paints nothing; an empty list leaves just the
   * border.
   */
  readonly cores = input.required<(string | null)[]>();
}
