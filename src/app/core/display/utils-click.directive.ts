import { Directive, input, numberAttribute, output } from '@angular/core';
import { JanelaToques } from './janela-toques';

/** A click that cannot run its action twice from a double tap: only the first one of a window is passed on. */
@Directive({
  selector: '[utilsClick]',
  host: { role: 'button', '[style.cursor]': '"pointer"', '(click)': 'clicar($event)' },
})
export class UtilsClickDirective {
  /** Length of the window in milliseconds. */
  readonly delay = input(2000, { transform: numberAttribute });
  readonly utilsClick = output<Event>();

  private readonly janela = new JanelaToques();
  private ficouAqui = false;

  protected clicar(evento: Event): void {
    if (this.janela.primeiro(this.delay())) {
      this.utilsClick.emit(evento);
      this.ficouAqui = evento.cancelBubble;
    } else if (this.ficouAqui) {
      // The first click was kept from the row around this button; the second tap must not open that row either.
      evento.stopPropagation();
    }
  }
}
