/*
 * Renders one booking as a row, with its time, person, agendas, pet, services, state and payment.
 * Two computed signals derive from the booking input: unread messages take precedence over the
 * state, both in the text and in the colour. The payment line is left out for a booking that
 * belongs to a package.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { InfoPetComponent } from '../../clients/widgets/info-pet.component';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { SituacoesAgendamentoCores } from '../../core/enums/agendamento';
import { InfoPagamentoComponent } from '../../finance/widgets/info-pagamento.component';
import type { Agendamento } from '../agendamento.model';
import { InfoAgendasComponent } from '../widgets/info-agendas.component';
import { InfoServicosComponent } from '../widgets/info-servicos.component';

/** One booking in the customer's lists. */
@Component({
  selector: 'app-linha-horario',
  imports: [
    InfoAgendasComponent,
    InfoPagamentoComponent,
    InfoPetComponent,
    InfoServicosComponent,
    UtilsFormatarDataPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let horario = agendamento();
    <div class="quando">
      <strong>{{ horario.inicio }}</strong>
      {{ horario.data | utilsFormatarData: 'EEEE' }}
      {{ horario.data | utilsFormatarData: 'dd-MM-yyyy' }}
    </div>
    @if (horario.extras?.nomePessoa; as nome) {
      <div>Para: {{ nome }}</div>
    }
    <div><app-info-agendas [agendas]="horario.agendas" /></div>
    @if (horario.pet) {
      <div><app-info-pet [pet]="horario.pet" /></div>
    }
    <div class="servicos">
      <app-info-servicos [servicos]="horario.servicos" />
      <span class="ponto" aria-hidden="true" [style.background]="cor()"></span>
      <span class="info" aria-hidden="true">INFO</span>
    </div>
    <div class="situacao" [style.color]="cor()">
      {{ mensagens() ? 'Você possui mensagens não lidas!' : horario.situacao }}
    </div>
    @if (!horario.pacote) {
      <div><app-info-pagamento [info]="horario" somenteTexto /></div>
    }
  `,
  styleUrl: './linhas.css',
})
export class LinhaHorarioComponent {
  readonly agendamento = input.required<Agendamento>();

  /** Unread ones from the establishment. */
  protected readonly mensagens = computed(() => this.agendamento().mensagens?.novasParaCliente);
  /**
   * Colours both the dot and the state text. With 2 unread messages the result is
   * var(--ion-color-warning), whatever the state; with 0 or no message data the state decides.
   */
  protected readonly cor = computed(() => {
    // A state without an entry in the colour table falls back to "medium", so the variable name is
    // never built from undefined.
    const cor = this.mensagens()
      ? 'warning'
      : (SituacoesAgendamentoCores[this.agendamento().situacao] ?? 'medium');
    // The names must be colours of the Ionic theme, which defines these variables.
    return `var(--ion-color-${cor})`;
  });
}
