import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import type { AgendamentoInicial } from '../modals';

@Component({
  selector: 'app-modal-agendamento',
  imports: [NavModalComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Agendamento" (sair)="fechar()({ role: 'fechar' })">
      <p>Em construção.</p>
    </nav-modal>
  `,
})
export class ModalAgendamentoComponent {
  readonly agendamento = input.required<AgendamentoInicial>();
  readonly receita = input(false);
  readonly fechar = input.required<FecharModal<never>>();
}
