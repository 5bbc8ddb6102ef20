/*
 * Lists bookings by their ids, each looked up in the establishment and drawn as one row, unless a
 * template from outside takes over the whole list. Services and agendas are again only ids in a
 * booking, so the nested cards look those up themselves. The agendas card gets a template here,
 * which replaces its own label, separator and cities with bare names.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { InfoCard, noEstabelecimentoAtual } from '../../core/display/info-card';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import {
  SituacoesAgendamentoCores,
  SituacoesAgendamentoIcones,
} from '../../core/enums/agendamento';
import type { Agenda } from '../../core/establishment/agenda.model';
import { inicioVisita } from '../agendamentos.rules';
import { AgendamentosService } from '../agendamentos.service';
import { InfoAgendasComponent } from './info-agendas.component';
import { InfoServicosComponent } from './info-servicos.component';

/** A row for each booking: when and what, then how it stands, with whom and for how much. */
@Component({
  selector: 'app-info-agendamentos',
  imports: [
    InfoAgendasComponent,
    InfoServicosComponent,
    IonIcon,
    NgTemplateOutlet,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as agendamentos) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { agendamentos }" />
      } @else {
        @if (label()) {
          <strong>{{ label() }}</strong>
        }
        @for (agendamento of agendamentos; track $index) {
          @if (agendamento) {
            <div>
              <span>
                {{ inicio(agendamento) | utilsFormatarData: 'EEE dd/MMM/yy HH:mm' }}
                (<app-info-servicos label="" [servicos]="agendamento.servicos" />)
              </span>
              <span>
                <ion-icon
                  aria-hidden="true"
                  [color]="cores[agendamento.situacao]"
                  [src]="icones[agendamento.situacao]"
                />
                {{ agendamento.situacao }} -
                <app-info-agendas [agendas]="agendamento.agendas">
                  <ng-template #tplInfo let-agendas="agendas">
                    <span>{{ nomes(agendas) }}</span>
                  </ng-template>
                </app-info-agendas>
                @if (mostrarValor()) {
                  {{ agendamento.valor | utilsFormatarValor: 'valor' : ' - R$ ' }}
                }
              </span>
              @if (agendamento.replica?.automatico) {
                <strong>[Contínuo Ativo]</strong>
              }
            </div>
          }
        }
      }
    }
  `,
  styles: `
    div {
      display: flex;
      flex-wrap: wrap;
      column-gap: 8px;
    }
    strong + div,
    div + div {
      margin-top: 8px;
    }
    div > span + span,
    div > strong {
      font-size: 0.9375em;
    }
    div > span {
      font-variant-numeric: tabular-nums;
    }
    ion-icon {
      vertical-align: text-bottom;
      font-size: 1.25em;
    }
  `,
})
export class InfoAgendamentosComponent extends InfoCard {
  /**
   * Ids only: a booking that is not stored yet cannot be passed here as a record.
   */
  readonly agendamentos = input<string[] | null>();
  /**
   * Printed as it stands, so the colon is part of the text. An empty label leaves out the heading.
   */
  readonly label = input('Horários:');
  /**
   * Turned off, it hides the price of all rows. Turned on, a price of 0 still shows as ' - R$
   * 0,00', while a null price shows nothing, not even the dash.
   */
  readonly mostrarValor = input(true);

  private readonly servico = inject(AgendamentosService);
  /**
   * An entry may be empty, which is why the template tests each one before it reads its fields.
   * Rows are tracked by position, so empty or repeated entries do not clash.
   */
  protected readonly dados = this.lista(
    this.agendamentos,
    noEstabelecimentoAtual((e, id) => this.servico.obterAgendamento(e, id)),
  );

  protected readonly inicio = inicioVisita;
  /**
   * Looked up by the booking's situacao, as are the icons below; a new situacao needs an entry in
   * both.
   */
  protected readonly cores = SituacoesAgendamentoCores;
  protected readonly icones = SituacoesAgendamentoIcones;

  /**
   * Agendas without a record count as an empty name and keep their place: Ana and a null give 'Ana
   * & '. The ' & ' is fixed here, because the separador of the nested card has no effect once a
   * template is passed to it.
   */
  protected nomes(agendas: (Agenda | null)[]): string {
    return agendas.map((agenda) => agenda?.nome ?? '').join(' & ');
  }
}
