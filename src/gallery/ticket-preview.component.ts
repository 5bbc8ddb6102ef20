/*
 * Draws a print document as lines of HTML at the scale of the paper. The document and the paper
 * width go through comporImpressao, and the template picks an element for each resulting line by
 * its tipo. Sizes are counted in printer dots and multiplied by one CSS variable, so text, images
 * and margins shrink together on a narrow screen.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { DocumentoImpressao } from '../app/media/printer/documento-impressao.model';
import { comporImpressao } from '../app/media/printer/documento-impressao.rules';

/** What a printed document looks like on paper: its real lines, drawn in the dots of a receipt printer. */
@Component({
  selector: 'app-ticket-preview',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class.largo]': 'papel() === 80' },
  template: `
    @for (linha of linhas(); track $index) {
      @switch (linha.tipo) {
        @case ('texto') {
          <p [class]="linha.fonte + ' ' + linha.alinhamento">{{ linha.texto }}</p>
        }
        @case ('imagem') {
          <img alt="" [src]="linha.imagem" [style.--pontos]="linha.largura" />
        }
        @case ('separador') {
          <hr />
        }
        @case ('vazia') {
          <p class="media">&nbsp;</p>
        }
      }
    }
  `,
  styles: `
    :host {
      /* 8 dots a millimetre, 384 or 576 in a line; both papers in one scale, the wide one on a phone's whole width. */
      --ponto: min(0.8px, (100vw - 64px) / 576);
      display: block;
      box-sizing: content-box;
      width: calc(384 * var(--ponto));
      padding: 24px 12px;
      color: #000;
      background: #fff;
      border: 1px solid var(--ion-border-color);
      font-family: 'DejaVu Sans Mono', monospace;
    }
    :host(.largo) {
      width: calc(576 * var(--ponto));
    }
    p {
      margin: 0;
      line-height: 1.2;
      white-space: pre-wrap;
      overflow-wrap: anywhere;
    }
    /* 9, 12 and 24 dots a letter, which is 0.6 of its size. */
    .pequena {
      font-size: calc(15 * var(--ponto));
    }
    .media {
      font-size: calc(20 * var(--ponto));
    }
    .grande {
      font-size: calc(40 * var(--ponto));
    }
    .centro {
      text-align: center;
    }
    img {
      display: block;
      width: calc(var(--pontos) * var(--ponto));
      margin: 0 auto;
    }
    hr {
      margin: calc(12 * var(--ponto)) 0;
      border: 0;
      border-top: 1px dashed #000;
    }
  `,
})
export class TicketPreviewComponent {
  readonly documento = input.required<DocumentoImpressao>();
  /**
   * Millimetres. Exactly 80 gives the 576-dot sheet, any other value the 384-dot one. With small
   * letters of 9 dots, 42 fit in a narrow line and 64 in a wide one.
   */
  readonly papel = input.required<number>();

  /**
   * Evaluated when the template first reads it, by which time the required inputs are set, and
   * again only after one of them changes.
   */
  protected readonly linhas = computed(() => comporImpressao(this.documento(), this.papel()));
}
