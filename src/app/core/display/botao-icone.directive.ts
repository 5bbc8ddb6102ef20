import { Directive, ElementRef, inject, input, type OnChanges } from '@angular/core';

/**
 * A button that shows only an icon. Its name is what screen readers say and its tooltip. It has no frame unless `fill`
 * gives it one.
 *
 *     <ion-button icone="trash-outline" nome="Remover" color="danger" (utilsClick)="remover()" />
 *
 * Rows of long lists take the lighter `<button class="acao ion-color-medium" ...></button>` with `acoes.css`. The icon
 * is registered with `addIcons` where it is used, or is the address of a file.
 */
@Directive({
  selector: 'ion-button[icone], button[icone]',
  host: { type: 'button', fill: 'clear', '[attr.aria-label]': 'nome()', '[title]': 'nome()' },
})
export class BotaoIconeDirective implements OnChanges {
  readonly icone = input.required<string | undefined>();
  readonly nome = input.required<string>();

  private readonly desenho = document.createElement('ion-icon');

  constructor() {
    this.desenho.slot = 'icon-only';
    this.desenho.ariaHidden = 'true';
    inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.append(this.desenho);
  }

  ngOnChanges(): void {
    this.desenho.icon = this.icone();
  }
}
