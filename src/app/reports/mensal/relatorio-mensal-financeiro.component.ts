/*
 * Loads the financial report for the filter and spreads it over totals, weeks and, where the
 * answer has them, clients. The same query feeds the list, which shows waiting, failure and
 * emptiness, and the groups inside it. A report without totals becomes an empty list and so shows
 * the message for no records, while a missing answer is passed on as it is. Pressing refresh marks
 * the present filter and repeats the query, which then asks with `atualizar` set.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { refresh } from 'ionicons/icons';
import { consultar } from '../../core/data/consultar';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { ConsultasFinanceirasService } from '../../finance/consultas-financeiras.service';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import type { RelatorioMensal } from '../relatorios.model';
import { GrupoFinanceiroComponent } from './financeiro/grupo-financeiro.component';
import { TotaisFinanceiroComponent } from './financeiro/totais-financeiro.component';

/** The money by agenda, week, day and record; or by client. */
@Component({
  selector: 'app-relatorio-mensal-financeiro',
  imports: [
    BotaoIconeDirective,
    ConteudoAccordionComponent,
    GrupoFinanceiroComponent,
    IonButton,
    TotaisFinanceiroComponent,
    UtilsClickDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let relatorio = consulta.resposta().dados;
    <utils-lista
      mensagemEspera="Consultando..."
      vazio="Nenhum registro encontrado para os filtros informados."
      mensagemFalha="Não foi possível carregar o relatório!"
      [itens]="relatorio && (relatorio.totais ?? [])"
      [escolha]="filtro()"
      [falhou]="consulta.resposta().falhou"
      (tentarNovamente)="consulta.repetir()"
    >
      @if (relatorio) {
        <div class="totais">
          <app-totais-financeiro [grupo]="relatorio" [caixa]="caixa()" />
          <ion-button
            icone="refresh"
            nome="Atualizar o relatório"
            fill="outline"
            (utilsClick)="atualizar()"
          />
        </div>
        @for (semana of relatorio.semanas; track semana.semana) {
          <app-grupo-financeiro [titulo]="semana.semana" [grupo]="semana" [caixa]="caixa()" />
        }
        @if (relatorio.clientes; as clientes) {
          <conteudo-accordion
            aberto
            paginacao="20"
            corFechado="facebook"
            corAberto="light"
            [itens]="clientes"
          >
            <ng-template #accCabecalho><strong>Clientes</strong></ng-template>
            <ng-template #accItem let-item="item">
              <app-grupo-financeiro [titulo]="item.nmCliente" [grupo]="item" [caixa]="false" />
            </ng-template>
          </conteudo-accordion>
        }
      }
    </utils-lista>
  `,
  styles: `
    /* Beside the figures, or below them where these need the whole width. */
    .totais {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
      align-items: flex-start;
      max-width: var(--largura);
      margin-bottom: 8px;
    }
    app-totais-financeiro {
      flex: 1 1 min-content;
    }
    ion-button {
      width: 44px;
      margin: 0 0 0 auto;
    }
  `,
})
export class RelatorioMensalFinanceiroComponent {
  private readonly consultas = inject(ConsultasFinanceirasService);

  readonly filtro = input.required<RelatorioMensal>();

  /** The filter for which somebody pressed "refresh". */
  private readonly atualizado = signal<RelatorioMensal | null>(null);
  /**
   * The mark is compared by identity, not by content. At first it is null, so the first request
   * goes out with `atualizar` false; after a refresh it is true for that very object, and another
   * filter object makes it false again without any reset. The spread leaves the filter itself
   * unchanged, which the comparison needs.
   */
  protected readonly consulta = consultar(this.filtro, (filtro) =>
    this.consultas.obterDadosRelatorioMensal({
      ...filtro,
      atualizar: this.atualizado() === filtro,
    }),
  );
  /**
   * Chooses between the two sets of columns for the totals and the weeks. Groups of clients do not
   * follow it: the template gives them a fixed false.
   */
  protected readonly caixa = computed(() => this.filtro().agrupamento === 'caixa');

  constructor() {
    // Registers the drawing under the name "refresh", by which the button in the template asks for
    // it.
    addIcons({ refresh });
  }

  /**
   * The mark has to be set before the query is repeated, since the query reads it to decide on
   * `atualizar`. It stays set, so trying again after a failure still asks for a refresh of the
   * same filter.
   */
  protected atualizar(): void {
    this.atualizado.set(this.filtro());
    this.consulta.repetir();
  }
}
