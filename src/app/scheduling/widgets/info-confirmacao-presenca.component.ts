/*
 * Prints one line about a booking that is passed in whole, with no lookup of its own. Without a
 * dataConfirmacaoPresenca nothing appears, not even a reason for cancelling. The reason is also
 * left out once the booking has taken place.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import type { Agendamento } from '../agendamento.model';

/** When the client answered whether to come, and why not. */
@Component({
  selector: 'app-info-confirmacao-presenca',
  imports: [UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (agendamento(); as agendamento) {
      @if (agendamento.dataConfirmacaoPresenca; as data) {
        <p>
          <strong>{{ index() ? index() + ') ' : '' }}Dt. Conf. Presença:</strong>
          {{ data | utilsFormatarData: 'dd/MMM HH:mm' }}
          @if (!agendamento.realizado && agendamento.motivoCancelamento) {
            <strong>Motivo Canc.:</strong> {{ agendamento.motivoCancelamento }}
          }
        </p>
      }
    }
  `,
  styles: `
    p {
      margin: 0;
    }
  `,
})
export class InfoConfirmacaoPresencaComponent {
  /**
   * Only the three fields read here are required, so a partial object will do. An index of 0
   * prints no number, while 2 gives '2) '.
   */
  readonly agendamento = input<Pick<
    Agendamento,
    'dataConfirmacaoPresenca' | 'motivoCancelamento' | 'realizado'
  > | null>();
  /** Its number, where several are listed. */
  readonly index = input<number | null>();
}
