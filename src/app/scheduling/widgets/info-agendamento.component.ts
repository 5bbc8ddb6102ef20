/*
 * Shows one booking as its start and its services, or hands it to a template given from outside.
 * The booking comes in as an id or as the record itself, and both end up in the one signal that
 * the template reads. Nothing is drawn while that signal is empty.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard, noEstabelecimentoAtual } from '../../core/display/info-card';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import type { Agendamento } from '../agendamento.model';
import { inicioVisita } from '../agendamentos.rules';
import { AgendamentosService } from '../agendamentos.service';
import { InfoServicosComponent } from './info-servicos.component';

@Component({
  selector: 'app-info-agendamento',
  imports: [InfoServicosComponent, NgTemplateOutlet, UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as agendamento) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { agendamento }" />
      } @else {
        <strong>Horário:</strong>
        {{ inicio(agendamento) | utilsFormatarData: 'EEE dd/MMM/yy HH:mm' }}
        (<app-info-servicos label="" [servicos]="agendamento.servicos" />)
      }
    }
  `,
})
export class InfoAgendamentoComponent extends InfoCard {
  readonly agendamento = input<Agendamento | string | null>();

  private readonly agendamentos = inject(AgendamentosService);
  /**
   * The lookup needs the establishment's id besides the booking's own, so the wrapper supplies the
   * first argument.
   */
  protected readonly dados = this.registro(
    this.agendamento,
    noEstabelecimentoAtual((e, id) => this.agendamentos.obterAgendamento(e, id)),
  );
  /**
   * A template reaches only members of its class, so the imported function is held in a field.
   */
  protected readonly inicio = inicioVisita;
}
