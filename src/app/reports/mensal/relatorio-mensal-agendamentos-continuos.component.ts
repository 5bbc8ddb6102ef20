/*
 * Loads the bookings for the filter and hands the query, the columns and a way to open a record to
 * the shared grid. The grid shows waiting, failure and rows, and refreshes the query after a
 * record was opened.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { abrirRegistroAgendamento } from '../../agenda/modals';
import { consultar } from '../../core/data/consultar';
import { ModaisService } from '../../core/dialogs/modais.service';
import { ConsultasAgendamentosService } from '../../scheduling/consultas-agendamentos.service';
import type { RelatorioMensal } from '../relatorios.model';
import { COLUNAS_CONTINUOS } from './colunas-agendamentos';
import { RelatorioGradeComponent } from './relatorio-grade.component';

/** Bookings of series that go on by themselves. */
@Component({
  selector: 'app-relatorio-mensal-agendamentos-continuos',
  imports: [RelatorioGradeComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-relatorio-grade
      arquivo="Agendamentos.csv"
      [colunas]="colunas"
      [consulta]="consulta"
      [abrir]="visualizarRegistro"
    />
  `,
  styles: ':host { display: contents; }',
})
export class RelatorioMensalAgendamentosContinuosComponent {
  private readonly consultas = inject(ConsultasAgendamentosService);
  private readonly modais = inject(ModaisService);

  readonly filtro = input.required<RelatorioMensal>();

  /**
   * The signal is passed, not its value: a required input throws if it is read while the fields
   * are being set up.
   */
  protected readonly consulta = consultar(this.filtro, (filtro) =>
    this.consultas.obterAgendamentosContinuos(filtro),
  );
  protected readonly colunas = COLUNAS_CONTINUOS;

  /**
   * An arrow function keeps `this` when the grid calls it with the id of a row.
   */
  protected readonly visualizarRegistro = (agendamento: string) =>
    abrirRegistroAgendamento(this.modais, agendamento);
}
