/*
 * Draws the money of a group as a table, and below it the ordered items in an accordion. The table
 * comes ready from `tabelaTotais`, with column names, rows and a mark on total rows, so the
 * template only formats the values. Each part appears only if it has something to show: the table
 * needs at least one row, the accordion at least one item. The item list scrolls within a limited
 * height.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import { ConteudoAccordionComponent } from '../../../media/collapsible-list/conteudo-accordion.component';
import type { ItemVendido, TotalAgenda } from '../../relatorios.model';
import { tabelaTotais } from './totais-financeiro.rules';

/** What each agenda brought, and the ordered items. */
@Component({
  selector: 'app-totais-financeiro',
  imports: [ConteudoAccordionComponent, UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let tabela = this.tabela();
    @if (tabela.linhas.length) {
      <table>
        <thead>
          <tr>
            <td></td>
            @for (coluna of tabela.colunas; track coluna) {
              <th scope="col">{{ coluna }}</th>
            }
          </tr>
        </thead>
        <tbody>
          @for (linha of tabela.linhas; track $index) {
            <tr [class.total]="linha.total">
              <th scope="row">{{ linha.nome }}</th>
              @for (valor of linha.valores; track $index) {
                <td>{{ valor | utilsFormatarValor }}</td>
              }
            </tr>
          }
        </tbody>
      </table>
    }
    @if (grupo().totaisItensPedidos?.length) {
      <conteudo-accordion
        virtualScroll
        corFechado="dark"
        corAberto="medium"
        [itens]="grupo().totaisItensPedidos"
      >
        <ng-template #accCabecalho><strong>Totais Itens Pedidos</strong></ng-template>
        <ng-template #accItem let-item="item">
          <div class="item">
            <strong>{{ item.quantidade | utilsFormatarValor: 'inteiro' }}</strong>
            <span>{{ item.nome }}</span>
            <strong>{{ item.total | utilsFormatarValor }}</strong>
          </div>
        </ng-template>
      </conteudo-accordion>
    }
  `,
  styles: `
    :host {
      display: block;
      font-size: 0.875rem;
      font-variant-numeric: tabular-nums;
    }
    table {
      width: 100%;
      max-width: 480px;
      margin-bottom: 8px;
      border-collapse: collapse;
    }
    th,
    td {
      padding: 4px;
      text-align: end;
    }
    @media (max-width: 599px) {
      th,
      td {
        padding-inline: 2px;
      }
    }
    tbody th {
      font-style: italic;
      font-weight: 400;
    }
    .total td {
      font-weight: 600;
      border-top: 1px solid var(--ion-text-color);
    }
    conteudo-accordion {
      --conteudo-max-height: 300px;
    }
    .item {
      display: flex;
      gap: 12px;
    }
    .item :first-child {
      min-width: 40px;
      text-align: end;
    }
    .item span {
      flex: 1;
    }
  `,
})
export class TotaisFinanceiroComponent {
  /**
   * Asks only for the two fields it reads, so a whole group and a single day both fit.
   */
  readonly grupo = input.required<{
    /**
     * Null is allowed and goes on to `tabelaTotais` as it is; the template relies on getting a
     * table back even then, since it reads `linhas.length` without a check.
     */
    totais: TotalAgenda[] | null;
    /**
     * A missing list and an empty one look the same: no accordion.
     */
    totaisItensPedidos?: ItemVendido[];
  }>();
  /** By the day of the money. */
  readonly caixa = input.required<boolean>();

  /**
   * Worked out again when the group changes or `caixa` is switched. The template reads it once
   * into a local `tabela`, so head and body come from the same result. Values are matched to
   * columns by position alone, so the `valores` of a row have to follow the order of `colunas`.
   */
  protected readonly tabela = computed(() => tabelaTotais(this.grupo().totais, this.caixa()));
}
