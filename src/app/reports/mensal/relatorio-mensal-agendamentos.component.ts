/*
 * Loads the bookings for the filter and shows them in the shared grid, with a total for those who
 * may see it. The rows reach the grid through the query itself, while the total is worked out here
 * from the same answer, so both change together when a record was opened and the grid refreshes
 * the query.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { abrirRegistroAgendamento } from '../../agenda/modals';
import { consultar } from '../../core/data/consultar';
import { ModaisService } from '../../core/dialogs/modais.service';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { ConsultasAgendamentosService } from '../../scheduling/consultas-agendamentos.service';
import type { RelatorioMensal } from '../relatorios.model';
import { COLUNAS_AGENDAMENTOS, totalAgendamentos } from './colunas-agendamentos';
import { RelatorioGradeComponent } from './relatorio-grade.component';

/**
 * Bookings of the chosen filter, each of which opens from its row.
 */
@Component({
  selector: 'app-relatorio-mensal-agendamentos',
  imports: [RelatorioGradeComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-relatorio-grade
      arquivo="Agendamentos.csv"
      [colunas]="colunas"
      [consulta]="consulta"
      [totais]="totais()"
      [abrir]="visualizarRegistro"
    />
  `,
  styles: ':host { display: contents; }',
})
export class RelatorioMensalAgendamentosComponent {
  private readonly consultas = inject(ConsultasAgendamentosService);
  private readonly modais = inject(ModaisService);

  readonly filtro = input.required<RelatorioMensal>();

  /**
   * Undefined until the permission is known, which counts as a no: the total does not flash up for
   * someone who may not see it.
   */
  private readonly mostrarTotal = toSignal(
    inject(ProfissionaisService).possuiPermissao(
      PermissoesProfissional.financeiroRelatoriosMensaisAgendamentosMostrarTotalizador,
    ),
  );
  protected readonly consulta = consultar(this.filtro, (filtro) =>
    this.consultas.obterDadosRelatorioMensal(filtro),
  );
  /**
   * Without the permission nothing is summed and the grid gets an empty list. Before the answer is
   * there, `registros` is undefined and goes to `totalAgendamentos` as such.
   */
  protected readonly totais = computed(() =>
    this.mostrarTotal() ? totalAgendamentos(this.consulta.resposta().dados?.registros) : [],
  );
  protected readonly colunas = COLUNAS_AGENDAMENTOS;

  protected readonly visualizarRegistro = (agendamento: string) =>
    abrirRegistroAgendamento(this.modais, agendamento);
}
