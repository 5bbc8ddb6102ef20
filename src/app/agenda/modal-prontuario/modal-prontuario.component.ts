import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';

@Component({
  selector: 'app-modal-prontuario',
  imports: [NavModalComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Prontuário / Evolução" (sair)="fechar()({ role: 'fechar' })">
      <p>Em construção.</p>
    </nav-modal>
  `,
})
export class ModalProntuarioComponent {
  readonly id = input.required<string>();
  readonly fechar = input.required<FecharModal<never>>();
}
