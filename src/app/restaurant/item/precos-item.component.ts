/*
 * Lists the price of a unit, of the combo and the total, always in that order, and adds nothing up
 * itself. A figure that is null or undefined leaves its line out, while 0 is shown. The style
 * enlarges whichever line comes last, so the total has to be given for it to stand out.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';

/** What an item costs, beside the button that takes it. The last figure is the one to pay. */
@Component({
  selector: 'app-precos-item',
  imports: [UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (
      linha of [
        ['Valor', valor()],
        ['Combo', combo()],
        ['Total', total()],
      ];
      track linha[0]
    ) {
      @if (linha[1] !== null && linha[1] !== undefined) {
        <div>
          <span class="rotulo">{{ linha[0] }}</span>
          <span class="preco">{{ linha[1] | utilsFormatarValor: 'valor' : 'R$ ' }}</span>
        </div>
      }
    }
  `,
  host: { role: 'group', 'aria-label': 'Preço' },
  styles: `
    :host {
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
    }
    div {
      display: flex;
      justify-content: space-between;
      gap: 8px;
      font-size: 0.8125rem;
    }
    .rotulo {
      color: var(--ion-color-medium);
    }
    div:last-child {
      display: block;
    }
    div:last-child .preco {
      display: block;
      font-size: 1.25rem;
      font-weight: 700;
    }
  `,
})
export class PrecosItemComponent {
  /** Of one unit. */
  readonly valor = input<number | null>();
  /**
   * Null when the combo costs nothing, to leave its line out; a 0 would be shown as a price.
   */
  readonly combo = input<number | null>();
  readonly total = input<number | null>();
}
