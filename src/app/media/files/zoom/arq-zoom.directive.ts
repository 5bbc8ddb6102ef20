import { Directive, ElementRef, inject } from '@angular/core';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { abrirZoom } from './abrir-zoom';

/** A picture that opens on the whole screen when tapped: `<img arqZoom [src]="..." />`. */
@Directive({
  selector: 'img[arqZoom]',
  host: {
    role: 'button',
    tabindex: '0',
    // Not as its text, which would stand in the place of a picture that is missing.
    '[attr.aria-label]': 'img.alt ? null : "Ampliar a foto"',
    '[style.cursor]': '"zoom-in"',
    '(click)': 'onClick()',
    '(keydown.enter)': 'onClick()',
    '(keydown.space)': '$event.preventDefault(); onClick()',
  },
})
export class ArqZoomDirective {
  protected readonly img = inject<ElementRef<HTMLImageElement>>(ElementRef).nativeElement;
  private readonly modais = inject(ModaisService);

  protected onClick(): void {
    void abrirZoom(this.modais, this.img);
  }
}
