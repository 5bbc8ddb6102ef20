import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import type { ExcecaoAgenda } from '../../scheduling/agendamento.model';
import type { HorarioAgenda } from '../../scheduling/horario.model';

@Component({
  selector: 'app-modal-excecao',
  imports: [NavModalComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Horários" (sair)="fechar()({ role: 'fechar' })">
      <p>Em construção.</p>
    </nav-modal>
  `,
})
export class ModalExcecaoComponent {
  readonly e = input.required<string>();
  readonly agenda = input.required<string>();
  readonly data = input.required<string>();
  readonly disponivel = input.required<boolean>();
  readonly excecao = input<ExcecaoAgenda>();
  readonly horario = input<HorarioAgenda>();
  readonly fechar = input.required<FecharModal<never>>();
}
