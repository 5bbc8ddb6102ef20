/*
 * Shows a list of labelled amounts as a responsive grid of boxes. The parent supplies the totals
 * already worked out; the template only formats each amount and turns its colour name into a theme
 * variable for the box's edge.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';

export interface CaixaTotal {
  /**
   * Also the key by which the loop tracks boxes, so it must be unique within one list.
   */
  titulo: string;
  /**
   * A plain number: the pipe in the template adds the "R$ " prefix.
   */
  valor: number;
  /** A colour of the theme. */
  cor: string;
}

/** Totals of a table in boxes side by side. */
@Component({
  selector: 'app-caixas-totais',
  imports: [UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <dl>
      @for (total of totais(); track total.titulo) {
        <div [style.--cor]="'var(--ion-color-' + total.cor + ')'">
          <dt>{{ total.titulo }}</dt>
          <dd>{{ total.valor | utilsFormatarValor: 'valor' : 'R$ ' }}</dd>
        </div>
      }
    </dl>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(150px, 1fr));
      gap: 8px;
      margin: 0;
    }
    dl div {
      padding: 8px 12px;
      background: var(--ion-card-background);
      border: 1px solid var(--ion-border-color);
      border-inline-start: 4px solid var(--cor);
      border-radius: var(--raio);
    }
    dt {
      font-size: 0.8125rem;
      font-weight: 600;
    }
    dd {
      margin: 0;
      font-size: 1.125rem;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class CaixasTotaisComponent {
  /**
   * With `OnPush`, pass a new array when totals change; pushing into the old one does not notify
   * the input.
   */
  readonly totais = input.required<CaixaTotal[]>();
}
