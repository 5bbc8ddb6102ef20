/*
 * Tells a CDK viewport which rows to render when their heights differ. Scrolling, a new row count
 * and newly measured heights all lead to one recalculation, which walks the list of heights and
 * sets total size, range and offset. Rendering in turn feeds real heights back into that list.
 */
import type { CdkVirtualScrollViewport, VirtualScrollStrategy } from '@angular/cdk/scrolling';
import { distinctUntilChanged, Subject } from 'rxjs';

/** Rows are kept ready this far beyond the visible part. */
const FOLGA = 400;

/** Virtual scrolling for rows of different heights: each counts with an estimate until it was on screen once. */
export class MeasuredHeights implements VirtualScrollStrategy {
  private readonly indice = new Subject<number>();
  /**
   * This is the first rendered row, which may lie above the visible part.
   */
  readonly scrolledIndexChange = this.indice.pipe(distinctUntilChanged());

  private viewport?: CdkVirtualScrollViewport;
  private alturas: number[] = [];

  constructor(private readonly estimativa: number) {}

  attach(viewport: CdkVirtualScrollViewport): void {
    this.viewport = viewport;
    this.onDataLengthChanged();
  }

  detach(): void {
    this.viewport = undefined;
    this.indice.complete();
  }

  onContentScrolled(): void {
    this.atualizar();
  }

  onDataLengthChanged(): void {
    const linhas = this.viewport?.getDataLength() ?? 0;
    if (linhas !== this.alturas.length) {
      // Heights are held by row index, so a new count discards the measured ones.
      this.alturas = Array<number>(linhas).fill(this.estimativa);
    }
    this.atualizar();
  }

  onContentRendered(): void {
    if (!this.viewport) return;
    const { start } = this.viewport.getRenderedRange();
    const linhas = this.viewport._contentWrapper.nativeElement.children;
    let mudou = false;
    for (let i = 0; i < linhas.length; i++) {
      const altura = (linhas[i] as HTMLElement).offsetHeight;
      // A row without layout reports 0 and keeps its former height. Recalculating only after a
      // change lets the cycle of rendering and measuring come to rest.
      if (altura && altura !== this.alturas[start + i]) {
        this.alturas[start + i] = altura;
        mudou = true;
      }
    }
    if (mudou) this.atualizar();
  }

  onRenderedOffsetChanged(): void {
    // The offset is set here only.
  }

  scrollToIndex(indice: number, behavior: ScrollBehavior): void {
    this.viewport?.scrollToOffset(somar(this.alturas.slice(0, indice)), behavior);
  }

  /**
   * With rows of 50, scroll offset 1000 and viewport 600, rows wholly above 600 are skipped: start
   * is 11, at offset 550. Rows are then added up to 2000, so end is 40, exclusive.
   */
  private atualizar(): void {
    const { viewport, alturas } = this;
    if (!viewport) return;
    const topo = viewport.measureScrollOffset();
    const fim = topo + viewport.getViewportSize() + FOLGA;

    let linha = 0;
    let y = 0;
    while (linha < alturas.length && y + alturas[linha] < topo - FOLGA) y += alturas[linha++];
    const start = linha;
    const deslocamento = y;
    while (linha < alturas.length && y < fim) y += alturas[linha++];

    viewport.setTotalContentSize(somar(alturas));
    viewport.setRenderedRange({ start, end: linha });
    viewport.setRenderedContentOffset(deslocamento);
    this.indice.next(start);
  }
}

const somar = (alturas: number[]): number => alturas.reduce((soma, altura) => soma + altura, 0);
