/*
 * Turns an id into its record and renders nothing until there is one. A template supplied as
 * tplInfo replaces the default display. Otherwise the record's own id is passed on as that of the
 * booking, so the two must be the same, and the description follows with the value of the booking
 * left out.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import { ExibirTextoLinksComponent } from '../../media/content/exibir-texto-links/exibir-texto-links.component';
import { InfoAgendamentosComponent } from '../../scheduling/widgets/info-agendamentos.component';
import { ProntuariosService } from '../prontuarios.service';

/** What was done at an appointment, below the appointment itself. */
@Component({
  selector: 'app-info-prontuario-atendimento',
  imports: [ExibirTextoLinksComponent, InfoAgendamentosComponent, NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as prontuario) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { prontuario }" />
      } @else {
        <app-info-agendamentos label="" [agendamentos]="[prontuario.id]" [mostrarValor]="false" />
        <app-exibir-texto-links [texto]="prontuario.descricao" />
      }
    }
  `,
  styles: `
    :host {
      display: block;
      break-inside: avoid;
    }
  `,
})
export class InfoProntuarioAtendimentoComponent extends InfoCard {
  readonly prontuario = input<string | null>();

  private readonly prontuarios = inject(ProntuariosService);
  /**
   * Hands over the signal itself, because an input has not been set yet while the fields are
   * initialised.
   */
  protected readonly dados = this.registro(this.prontuario, (id) =>
    this.prontuarios.obterProntuario(id),
  );
}
