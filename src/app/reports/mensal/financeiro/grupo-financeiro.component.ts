/*
 * Nests two accordions: the outer one opens a group into its days, the inner one a day into its
 * records. Both levels use the same header and the same totals component, as a day carries the
 * fields these need just like the group does. Records are drawn by their own component, with ten
 * to a page set on the inner accordion. The component works nothing out itself; it hands its
 * inputs down.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { ConteudoAccordionComponent } from '../../../media/collapsible-list/conteudo-accordion.component';
import type { GrupoFinanceiro } from '../../relatorios.model';
import { RegistroDoDiaComponent } from './registro-do-dia.component';
import { TotaisFinanceiroComponent } from './totais-financeiro.component';
import { ValorGrupoComponent } from './valor-grupo.component';

/** A week or a client, with its days and their records. */
@Component({
  selector: 'app-grupo-financeiro',
  imports: [
    ConteudoAccordionComponent,
    RegistroDoDiaComponent,
    TotaisFinanceiroComponent,
    UtilsFormatarDataPipe,
    ValorGrupoComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <conteudo-accordion
      iconeApenas
      corFechado="primary"
      corAberto="secondary"
      [itens]="grupo().dias"
    >
      <ng-template #accCabecalho>
        <app-valor-grupo [titulo]="titulo()" [grupo]="grupo()" />
      </ng-template>
      <ng-template #accExtraStart>
        <app-totais-financeiro [grupo]="grupo()" [caixa]="caixa()" />
      </ng-template>
      <ng-template #accItem let-dia="item">
        <conteudo-accordion
          class="em-moldura"
          iconeApenas
          corFechado="primary"
          corAberto="facebook"
          paginacao="10"
          [itens]="dia.registros"
        >
          <ng-template #accCabecalho>
            <app-valor-grupo
              [titulo]="dia.data | utilsFormatarData: 'dd / MMM - EEE'"
              [grupo]="dia"
            />
          </ng-template>
          <ng-template #accExtraStart>
            <app-totais-financeiro [grupo]="dia" [caixa]="caixa()" />
          </ng-template>
          <ng-template #accItem let-registro="item">
            <app-registro-do-dia [registro]="registro" [caixa]="caixa()" />
          </ng-template>
        </conteudo-accordion>
      </ng-template>
    </conteudo-accordion>
  `,
  styles: `
    conteudo-accordion {
      --conteudo-linha-padding: 0;
    }
  `,
})
export class GrupoFinanceiroComponent {
  /**
   * Comes from outside because a group may be a week or a client; the days below write their own
   * title from their date.
   */
  readonly titulo = input.required<string>();
  /**
   * Its `dias` feed the outer accordion and the `registros` of each day the inner one.
   */
  readonly grupo = input.required<GrupoFinanceiro>();
  /**
   * Handed unchanged to the totals of the group, to those of each day and to each record, so that
   * all levels follow the same choice.
   */
  readonly caixa = input.required<boolean>();
}
