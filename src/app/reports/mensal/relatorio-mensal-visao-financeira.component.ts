/*
 * Shows the financial overview as blocks of totals. The filter starts the query, its answer is
 * turned into blocks, and the list around the table takes over waiting, empty and failed states,
 * with a retry that repeats the same query. The table is also handed an empty list while there are
 * no blocks.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { consultar } from '../../core/data/consultar';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { ConsultasFinanceirasService } from '../../finance/consultas-financeiras.service';
import type { RelatorioMensal } from '../relatorios.model';
import { blocosVisaoFinanceira } from '../tabela-totais.rules';
import { TabelaTotaisComponent } from '../widgets/tabela-totais.component';

/** All money by category, and by how it came. */
@Component({
  selector: 'app-relatorio-mensal-visao-financeira',
  imports: [TabelaTotaisComponent, UtilsListaComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <utils-lista
      mensagemEspera="Consultando..."
      vazio="Nenhum registro encontrado para os filtros informados."
      mensagemFalha="Não foi possível carregar o relatório!"
      [itens]="blocos()"
      [escolha]="filtro()"
      [falhou]="consulta.resposta().falhou"
      (tentarNovamente)="consulta.repetir()"
    >
      <app-tabela-totais [blocos]="blocos() ?? []" />
    </utils-lista>
  `,
})
export class RelatorioMensalVisaoFinanceiraComponent {
  private readonly consultas = inject(ConsultasFinanceirasService);

  readonly filtro = input.required<RelatorioMensal>();

  protected readonly consulta = consultar(this.filtro, (filtro) =>
    this.consultas.obterDadosVisaoFinanceira(filtro),
  );
  /**
   * Without data the missing value is passed on instead of an empty list, so the list component
   * can tell "no answer yet" from blocks that were worked out.
   */
  protected readonly blocos = computed(() => {
    const { dados } = this.consulta.resposta();
    return dados && blocosVisaoFinanceira(dados);
  });
}
