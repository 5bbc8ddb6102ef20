import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { ReceitaAgendamento } from '../../agenda/receita-agendamento.model';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';

@Component({
  selector: 'app-modal-gerar-agendamentos',
  imports: [NavModalComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Em construção" (sair)="fechar()({ role: 'fechar' })">
      <p class="ion-padding">Esta parte do aplicativo ainda está em construção.</p>
    </nav-modal>
  `,
})
export class ModalGerarAgendamentosComponent {
  readonly padrao = input.required<ReceitaAgendamento>();
  readonly fechar = input.required<FecharModal<never>>();
}
