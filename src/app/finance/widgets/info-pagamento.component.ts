import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { Timestamp } from 'firebase/firestore';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { SituacoesPagamento } from '../../core/enums/financeiro';

/** A record that somebody pays: a booking, an entry of the cash book. */
interface RegistroPago {
  valor?: number | null;
  /** "Pendente" when absent. */
  situacaoPagamento?: string | null;
  dataSituacaoPagamento?: Timestamp;
}

/** Whether a record is paid, how, and since when. */
@Component({
  selector: 'app-info-pagamento',
  imports: [UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (info()?.valor) {
      <strong>Pagamento:</strong> {{ situacao() }}
      @if (situacao() !== pendente) {
        ({{ info()?.dataSituacaoPagamento | utilsFormatarData: 'dd/MM/yy HH:mm' }})
      }
    }
  `,
})
export class InfoPagamentoComponent {
  readonly info = input<RegistroPago | null>();

  protected readonly pendente = SituacoesPagamento.Pendente;
  protected readonly situacao = computed(() => this.info()?.situacaoPagamento || this.pendente);
}
