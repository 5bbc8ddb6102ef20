/*
 * Shows a notification sent by Whatsapp: the shared details, then the delivery status with its
 * date, and the client's replies if there are any. Replies keep their own line breaks. Leaving
 * calls the close function with the role "fechar" and no data.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { VexaLabelStatus } from '../../core/enums/notificacao';
import type { RegistroRelatorioNotificacao } from '../../core/notifications/registro-notificacao.model';
import { DetalhesNotificacaoComponent } from './detalhes-notificacao.component';

@Component({
  selector: 'app-notificacao-modal-whatsapp',
  imports: [DetalhesNotificacaoComponent, NavModalComponent, UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Notificação via Whatsapp" (sair)="fechar()({ role: 'fechar' })">
      <app-detalhes-notificacao [registro]="registro()">
        <p>
          <strong>Status:</strong> {{ situacoes[registro().status ?? '']
          }}{{ registro().dataStatus | utilsFormatarData: ' (dd/MMM/yy HH:mm:ss)' }}
        </p>
        @if (registro().respostas?.length) {
          <p><strong>Mensagens do Cliente:</strong></p>
          <ul>
            @for (resposta of registro().respostas; track $index) {
              <li>{{ resposta }}</li>
            }
          </ul>
        }
      </app-detalhes-notificacao>
    </nav-modal>
  `,
  styles: `
    li {
      white-space: pre-line;
    }
  `,
})
export class NotificacaoModalWhatsappComponent {
  static readonly classeModal = 'app-notificacao-modal-whatsapp';

  /**
   * abrirNotificacao picks this dialog for every method other than Aplicativo.
   */
  readonly registro = input.required<RegistroRelatorioNotificacao>();
  readonly fechar = input.required<FecharModal<never>>();

  /**
   * Templates reach only members of the class, so the imported labels are exposed here. A status
   * without a label leaves the text empty, because Angular renders undefined as nothing.
   */
  protected readonly situacoes = VexaLabelStatus;
}
