/*
 * Shows a notification sent through the app: the shared details, and below them when it was
 * viewed. If the date pipe gives back nothing, "Não" takes its place. Leaving calls the close
 * function with the role "fechar" and no data.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import type { RegistroRelatorioNotificacao } from '../../core/notifications/registro-notificacao.model';
import { DetalhesNotificacaoComponent } from './detalhes-notificacao.component';

@Component({
  selector: 'app-notificacao-modal-aplicativo',
  imports: [DetalhesNotificacaoComponent, NavModalComponent, UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Notificação via Aplicativo" (sair)="fechar()({ role: 'fechar' })">
      <app-detalhes-notificacao [registro]="registro()">
        <p>
          <strong>Visualizada:</strong>
          {{ (registro().dataVisualizacao | utilsFormatarData: 'dd/MMM/yy HH:mm:ss') || 'Não' }}
        </p>
      </app-detalhes-notificacao>
    </nav-modal>
  `,
})
export class NotificacaoModalAplicativoComponent {
  static readonly classeModal = 'app-notificacao-modal-aplicativo';

  /**
   * Handed over by abrirNotificacao, which picks this dialog for the method Aplicativo only.
   */
  readonly registro = input.required<RegistroRelatorioNotificacao>();
  /**
   * Not passed by abrirNotificacao, so the one that creates the dialog must set it before it is
   * used.
   */
  readonly fechar = input.required<FecharModal<never>>();
}
