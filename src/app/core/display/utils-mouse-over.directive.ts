/*
 * Joins the enter and leave events of an element into one output that reports a state once it has
 * lasted 500 ms.
 */
import { Directive, inject } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { debounceTime, EMPTY, startWith, Subject } from 'rxjs';

const PAUSA = 500;

/** Tells, on desktops only, whether the pointer rests on the element. */
@Directive({
  selector: '[utilsMouseOver]',
  host: { '(mouseenter)': 'sobre.next(true)', '(mouseleave)': 'sobre.next(false)' },
})
export class UtilsMouseOverDirective {
  protected readonly sobre = new Subject<boolean>();

  /**
   * Entering and leaving within 200 ms reports just the final false. Elsewhere than on desktops
   * nothing is emitted.
   */
  readonly mouseOver = outputFromObservable(
    inject(Platform).is('desktop') ? this.sobre.pipe(startWith(false), debounceTime(PAUSA)) : EMPTY,
  );
}
