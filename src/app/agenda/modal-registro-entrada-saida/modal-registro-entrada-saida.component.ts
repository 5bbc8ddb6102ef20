import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { RegistroEntradaSaidaComponent } from '../widgets/registro-entrada-saida/registro-entrada-saida.component';

@Component({
  selector: 'app-modal-registro-entrada-saida',
  imports: [NavModalComponent, RegistroEntradaSaidaComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal
      [titulo]="lancamentos().length > 1 ? 'Lançamentos' : 'Lançamento'"
      (sair)="fechar()({ role: 'fechar' })"
    >
      @for (lancamento of lancamentos(); track lancamento) {
        <app-registro-entrada-saida mostrarData [lancamento]="lancamento" />
      }
    </nav-modal>
  `,
  styles: `
    app-registro-entrada-saida + app-registro-entrada-saida {
      border-top: 1px solid var(--ion-border-color);
    }
  `,
})
export class ModalRegistroEntradaSaidaComponent {
  /** Ids. */
  readonly lancamentos = input.required<string[]>();
  readonly fechar = input.required<FecharModal<never>>();
}
