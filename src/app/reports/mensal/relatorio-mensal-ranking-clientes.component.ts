/*
 * Shows the client ranking as a grid that exports under a fixed CSV name. The required filter
 * drives the query, which goes to the grid whole, so the grid deals with its answer itself. Three
 * permission signals choose the columns. The query reads none of them, so a permission that
 * arrives late changes the columns without a new query.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { consultar } from '../../core/data/consultar';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { ConsultasFinanceirasService } from '../../finance/consultas-financeiras.service';
import type { RelatorioMensal } from '../relatorios.model';
import { colunasRanking } from './colunas-ranking';
import { RelatorioGradeComponent } from './relatorio-grade.component';

/** The clients by what they bring. */
@Component({
  selector: 'app-relatorio-mensal-ranking-clientes',
  imports: [RelatorioGradeComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-relatorio-grade
      arquivo="Ranking de Clientes.csv"
      [colunas]="colunas()"
      [consulta]="consulta"
    />
  `,
  styles: ':host { display: contents; }',
})
export class RelatorioMensalRankingClientesComponent {
  private readonly consultas = inject(ConsultasFinanceirasService);
  private readonly permissoes = inject(PermissoesService);

  readonly filtro = input.required<RelatorioMensal>();

  protected readonly consulta = consultar(this.filtro, (filtro) =>
    this.consultas.consultarRankingClientes(filtro),
  );
  /**
   * Undefined until the permission stream first emits, as are the two below, and colunasRanking is
   * handed that undefined as it is.
   */
  private readonly agendamentos = this.habilitada(Funcionalidades.agendamentos);
  private readonly pacotes = this.habilitada(Funcionalidades.financeiroPacotesCliente);
  private readonly pedidos = this.habilitada(Funcionalidades.restaurantes);
  protected readonly colunas = computed(() =>
    colunasRanking({
      agendamentos: this.agendamentos(),
      pacotes: this.pacotes(),
      pedidos: this.pedidos(),
    }),
  );

  /**
   * toSignal needs an injection context, so call this from field initialisers or the constructor
   * only, and after `permissoes` is set.
   */
  private habilitada(funcionalidade: Funcionalidades) {
    return toSignal(this.permissoes.funcionalidadeHabilitada(funcionalidade));
  }
}
