/*
 * Draws a long list through the virtual scrolling of the CDK, with each row filled from the
 * template that the parent hands in. Every instance gets a scroll strategy of its own, which
 * starts from one assumed row height. The same height gives the viewport its size, so a short list
 * takes up no more room than its rows are expected to need.
 */
import { ScrollingModule, VIRTUAL_SCROLL_STRATEGY } from '@angular/cdk/scrolling';
import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  input,
  type TemplateRef,
  type TrackByFunction,
} from '@angular/core';
import { MeasuredHeights } from '../../forms/form-busca-opcoes/measured-heights';

/**
 * In pixels. Three rows give a viewport of 198; 5000 rows would give 330000, so
 * --conteudo-max-height, or else the window height, sets the limit.
 */
const ALTURA_LINHA = 66;

/** The rows of a long list: only those on screen exist. */
@Component({
  selector: 'conteudo-linhas-virtuais',
  imports: [NgTemplateOutlet, ScrollingModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  providers: [
    { provide: VIRTUAL_SCROLL_STRATEGY, useFactory: () => new MeasuredHeights(ALTURA_LINHA) },
  ],
  template: `
    <cdk-virtual-scroll-viewport
      tabindex="0"
      [style.--altura-total.px]="itens().length * alturaLinha"
    >
      <div class="linha" *cdkVirtualFor="let item of itens(); trackBy: trackBy()">
        @if (tplItem(); as tplItem) {
          <ng-container [ngTemplateOutlet]="tplItem" [ngTemplateOutletContext]="{ item }" />
        }
      </div>
    </cdk-virtual-scroll-viewport>
  `,
  styles: `
    cdk-virtual-scroll-viewport {
      height: min(var(--conteudo-max-height, 100vh), var(--altura-total));
    }
    .linha {
      padding: var(--conteudo-linha-padding);
      border-bottom: 1px solid var(--ion-border-color);
    }
  `,
})
export class LinhasVirtuaisComponent {
  readonly itens = input.required<readonly unknown[]>();
  readonly trackBy = input.required<TrackByFunction<unknown>>();
  readonly tplItem = input<TemplateRef<unknown>>();

  protected readonly alturaLinha = ALTURA_LINHA;
}
