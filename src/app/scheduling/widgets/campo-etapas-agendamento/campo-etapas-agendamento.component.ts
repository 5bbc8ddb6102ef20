/*
 * Shows the stages of a booking as a list of buttons and lets the user correct one at a time. It
 * is a form control whose value is the whole list: a press opens the dialog with one stage, and a
 * saved answer is put into a new, sorted list that is reported to the form. A cancelled dialog
 * leaves the value alone.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { AgendasService } from '../../../core/establishment/agendas.service';
import { ValueControl } from '../../../forms/value-control';
import type { EtapaAgendamento } from '../../agendamento.model';
import { ehEtapa, trocarEtapa } from '../../etapas.rules';

/** Who does what when in a booking. The staff corrects one stage at a time, in a dialog. */
@Component({
  selector: 'app-campo-etapas-agendamento',
  imports: [AsyncPipe, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (etapa of valor(); track identificar($index, etapa)) {
      <button
        type="button"
        [disabled]="desabilitado() || etapa.editavel === false"
        (click)="abrirModal($index, etapa)"
      >
        <span>
          <em>{{ etapa.nomeServico }}</em>
          <span class="horario"> ({{ etapa.inicio }} - {{ etapa.termino }}) </span>
          @if (ehEtapa(etapa)) {
            <strong>{{ etapa.nome }}</strong>
          }
          {{ (agendas.obterAgenda(etapa.agenda) | async)?.nome }}
        </span>
        @if (etapa.editavel !== false) {
          <ion-icon name="create-outline" aria-label="Alterar" />
        }
      </button>
    }
  `,
  styleUrl: './campo-etapas-agendamento.component.css',
})
export class CampoEtapasAgendamentoComponent extends ValueControl<EtapaAgendamento[]> {
  protected readonly agendas = inject(AgendasService);
  private readonly modais = inject(ModaisService);

  protected readonly ehEtapa = ehEtapa;

  constructor() {
    super();
    // The template asks for the icon by name, which works only after it has been registered.
    addIcons({ createOutline });
  }

  async abrirModal(indice: number, etapa: EtapaAgendamento): Promise<void> {
    if (etapa.editavel === false || this.desabilitado()) return;
    const { role, data } = await this.modais.abrirModal<EtapaAgendamento>(
      () =>
        import('./modal-campo-etapas-agendamento.component').then(
          (m) => m.ModalCampoEtapasAgendamentoComponent,
        ),
      { etapa },
    );
    // The position dates from when the dialog was opened, but the list is read after it closes;
    // the two belong together as long as the order has not changed meanwhile.
    if (role === 'salvar' && data) this.mudar(trocarEtapa(this.valor() ?? [], indice, data));
  }

  protected identificar(indice: number, etapa: EtapaAgendamento | null): string | number {
    // For example "lavar,ana,09:00,00:30". The id alone would not do, since one stage may occupy
    // several agendas. An empty entry falls back to its position.
    return etapa ? [etapa.id, etapa.agenda, etapa.inicio, etapa.duracao].join() : indice;
  }
}
