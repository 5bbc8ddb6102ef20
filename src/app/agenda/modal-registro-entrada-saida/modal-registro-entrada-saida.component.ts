/*
 * Lists cash book entries in a dialog, one row component for each id, below an optional note. The
 * title turns plural from two ids on, and leaving by the bar closes with role "fechar" and no
 * data. Rows are tracked by the id itself, so an id should occur once in the list.
 */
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
      @if (aviso(); as texto) {
        <p role="note">{{ texto }}</p>
      }
      @for (lancamento of lancamentos(); track lancamento) {
        <app-registro-entrada-saida mostrarData [lancamento]="lancamento" />
      }
    </nav-modal>
  `,
  styles: `
    p {
      margin: 0;
      padding: 12px 16px;
      font-weight: 600;
    }

    app-registro-entrada-saida + app-registro-entrada-saida {
      border-top: 1px solid var(--ion-border-color);
    }
  `,
})
export class ModalRegistroEntradaSaidaComponent {
  /** Ids. */
  readonly lancamentos = input.required<string[]>();
  /** Why they are shown to somebody who wanted something else. */
  readonly aviso = input<string>();
  /**
   * The template first reads the input and then calls the function it holds, hence the double
   * parentheses.
   */
  readonly fechar = input.required<FecharModal<never>>();
}
