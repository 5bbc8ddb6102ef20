/*
 * Draws blocks of totals as one table, with a `tbody` for each block: its title, its column names,
 * then its rows. The texts arrive formatted, so the template only places and colours them. A
 * block's or row's `cor` becomes an Ionic colour class, from which the styles take
 * `--ion-color-base`. The last row of each block is bold through the styles alone; `total` does
 * the same for sums further up.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { NUMERO_COLUNAS, type BlocoTotais } from '../tabela-totais.rules';

/** Totals by category, by means of payment and the like, one table below the other in the same columns. */
@Component({
  selector: 'app-tabela-totais',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <table>
      @for (bloco of blocos(); track bloco.titulo) {
        <tbody [class]="bloco.cor && 'colorido ion-color-' + bloco.cor">
          <tr class="titulo">
            <th [attr.colspan]="colunas" scope="colgroup">{{ bloco.titulo }}</th>
          </tr>
          <tr class="nomes">
            @for (celula of bloco.cabecalho; track $index) {
              <th [attr.colspan]="celula.colunas" [class.numero]="celula.numero" scope="col">
                {{ celula.texto }}
              </th>
            }
          </tr>
          @for (linha of bloco.linhas; track $index) {
            <tr
              [class]="linha.cor && 'colorido ion-color-' + linha.cor"
              [class.total]="linha.total"
            >
              @for (celula of linha.celulas; track $index) {
                <td [attr.colspan]="celula.colunas" [class.numero]="celula.numero">
                  {{ celula.texto }}
                </td>
              }
            </tr>
          }
        </tbody>
      }
    </table>
  `,
  styles: `
    :host {
      display: block;
      overflow-x: auto;
      container-type: inline-size;
    }
    table {
      width: 100%;
      max-width: 960px;
      border-collapse: collapse;
      font-size: 0.8125rem;
    }
    th,
    td {
      padding: 6px 4px;
      text-align: start;
      border-bottom: 1px solid var(--ion-border-color);
      overflow-wrap: break-word;
    }
    .nomes th:first-child:not([colspan='2']) {
      width: 44px;
    }
    th:first-child,
    td:first-child {
      padding-inline-start: 8px;
    }
    th:last-child,
    td:last-child {
      padding-inline-end: 8px;
    }
    .numero {
      text-align: end;
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
    }
    .titulo th {
      padding-top: 16px;
      font-size: 0.9375rem;
    }
    .nomes th {
      color: var(--ion-color-medium);
      font-size: 0.6875rem;
      font-weight: 600;
    }
    .colorido :is(td, .titulo th) {
      color: var(--ion-color-base);
    }
    :is(.total, tr:last-child) td {
      font-weight: 600;
    }
    /* Where it is narrow each table has the columns that it needs itself, so that the totals stay in sight. */
    @container (max-width: 480px) {
      table {
        display: block;
      }
      tbody {
        display: table;
        width: 100%;
      }
      tr > :is(th, td) {
        padding-inline: 3px;
        hyphens: auto;
      }
      .nomes th {
        white-space: normal;
      }
      .nomes th:first-child:not([colspan='2']) {
        width: 1%;
      }
    }
  `,
})
export class TabelaTotaisComponent {
  /**
   * Blocks are tracked by `titulo`, so titles within one list must differ. The spans of each row
   * should add up to `NUMERO_COLUNAS`, or blocks no longer line up: the packages' rows, for
   * example, take 1 + 3 + 1 = 5.
   */
  readonly blocos = input.required<BlocoTotais[]>();

  /**
   * A template sees only members of its class, hence this copy of the constant; it lets a title
   * span the whole width.
   */
  protected readonly colunas = NUMERO_COLUNAS;
}
