import { Directive, ElementRef, inject, input, type OnChanges } from '@angular/core';

type Texto = string | null | undefined;

/**
 * What templates may give to `ion-icon.ts`. Imports of `@ionic/angular/ion-icon` lead here (see tsconfig.json): Ionic's
 * own brings the element that ours replaces, which nobody would ever see.
 */
@Directive({ selector: 'ion-icon' })
export class IonIcon implements OnChanges {
  readonly name = input<Texto>();
  readonly icon = input<Texto>();
  readonly src = input<Texto>();
  readonly color = input<Texto>();

  private readonly elemento =
    inject<ElementRef<HTMLElement & { icon: Texto; color: Texto }>>(ElementRef).nativeElement;

  ngOnChanges(): void {
    this.elemento.icon = this.icon() ?? this.name() ?? this.src();
    this.elemento.color = this.color();
  }
}
