/*
 * Puts a heading and a frame around whatever its parent places inside it. The content is moved up
 * by one pixel and the frame cuts off what sticks out, so these two styles belong together.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A part of the dashboard: links to settings, then lists, all in one frame. */
@Component({
  selector: 'app-secao-painel',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <h2>{{ titulo() }}</h2>
    <div class="moldura">
      <div><ng-content /></div>
    </div>
  `,
  styles: `
    :host {
      display: block;
      margin-top: 8px;
    }
    h2 {
      margin: 0 0 8px;
      font-size: 1.125rem;
      font-weight: 600;
    }
    .moldura {
      overflow: hidden;
      background: var(--ion-item-background);
      border: 1px solid var(--ion-border-color);
      border-radius: var(--raio);
    }
    /* Each row has a line above it; that of the first one is the frame itself. */
    .moldura > div {
      margin-top: -1px;
    }
  `,
})
export class SecaoPainelComponent {
  /**
   * Required, so the heading is never left without a binding.
   */
  readonly titulo = input.required<string>();
}
