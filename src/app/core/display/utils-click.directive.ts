import { Directive, input, numberAttribute, output } from '@angular/core';

/** A click that cannot run its action twice from a double tap: only the first one of a window is passed on. */
@Directive({
  selector: '[utilsClick]',
  host: { role: 'button', '[style.cursor]': '"pointer"', '(click)': 'clicar($event)' },
})
export class UtilsClickDirective {
  /** Length of the window in milliseconds. */
  readonly delay = input(2000, { transform: numberAttribute });
  readonly utilsClick = output<Event>();

  private fimDaJanela = 0;
  private ficouAqui = false;

  protected clicar(evento: Event): void {
    const agora = performance.now();
    if (agora >= this.fimDaJanela) {
      this.fimDaJanela = agora + this.delay();
      this.utilsClick.emit(evento);
      this.ficouAqui = evento.cancelBubble;
    } else if (this.ficouAqui) {
      // The first click was kept from the row around this button; the second tap must not open that row either.
      evento.stopPropagation();
    }
  }
}
