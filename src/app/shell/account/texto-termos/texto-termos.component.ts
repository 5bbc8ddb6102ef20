/*
 * Renders the HTML of the terms in a scrolling box. The host is a labelled region with `tabindex`
 * 0, so that the keyboard can reach the box and scroll it, and screen readers can announce it.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ConteudoVisualizarComponent } from '../../../media/content/conteudo-visualizar/conteudo-visualizar.component';
import type { TermosUso } from '../../../platform/termos-uso.model';

/** The platform's terms, in a box that scrolls. */
@Component({
  selector: 'app-texto-termos',
  imports: [ConteudoVisualizarComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { role: 'region', tabindex: '0', 'aria-label': 'Termos de uso' },
  template: `<conteudo-visualizar [html]="termos().texto" />`,
  styles: `
    :host {
      display: block;
      overflow: auto;
      padding: 0 14px;
      /* Phones show no scroll bar: a shadow at the lower edge until the end of the text covers it. */
      background:
        linear-gradient(var(--ion-item-background) 0 0) bottom / 100% 32px no-repeat local,
        linear-gradient(transparent, rgb(0 0 0 / 16%)) bottom / 100% 32px no-repeat,
        var(--ion-item-background);
      border: 1px solid var(--ion-border-color);
      border-radius: var(--raio);
      font-size: 0.9375rem;
    }
  `,
})
export class TextoTermosComponent {
  /**
   * Required, since the template reads `texto` from it without a check for null; whoever uses the
   * component must have the terms loaded first.
   */
  readonly termos = input.required<TermosUso>();
}
