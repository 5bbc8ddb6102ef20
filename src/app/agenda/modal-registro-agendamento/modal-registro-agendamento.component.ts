/*
 * Shows one booking in a dialog with a title bar. The id goes straight to the row component, and
 * leaving by the bar closes the dialog with role "fechar".
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { RegistroAgendamentoComponent } from '../widgets/registro-agendamento/registro-agendamento.component';

@Component({
  selector: 'app-modal-registro-agendamento',
  imports: [NavModalComponent, RegistroAgendamentoComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Agendamento" (sair)="fechar()({ role: 'fechar' })">
      <app-registro-agendamento [agendamento]="agendamento()" />
    </nav-modal>
  `,
})
export class ModalRegistroAgendamentoComponent {
  /** The booking's id. */
  readonly agendamento = input.required<string>();
  /**
   * Typed `never` because closing hands back no data, just the role.
   */
  readonly fechar = input.required<FecharModal<never>>();
}
