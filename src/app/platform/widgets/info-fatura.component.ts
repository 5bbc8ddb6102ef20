/*
 * Draws a date block beside the description, value and payment of an invoice, or beside projected
 * content alone when there is no invoice. The date comes from the invoice or from the fallback
 * input, and the block turns red when an open invoice lies before the moment the component was
 * created. Payment details appear only for an invoice that is not open.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { I18N } from '../../core/tokens';
import type { Fatura } from '../faturas.model';

/** One line of what an establishment owes, or has paid: its date in a block of its own, red once it is overdue. */
@Component({
  selector: 'app-info-fatura',
  imports: [UtilsFormatarDataPipe, UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <time [class.vencida]="vencida()" [attr.datetime]="data()">
      <span>{{ data() | utilsFormatarData: 'EEE' }}</span>
      <strong>{{ data() | utilsFormatarData: 'dd/MM' }}</strong>
      <span>{{ data() | utilsFormatarData: 'HH:mm' }}</span>
    </time>
    <div>
      @if (fatura(); as fatura) {
        <p><strong>Descrição:</strong> {{ fatura.descricao }}</p>
        @if (fatura.valor) {
          <p><strong>Valor:</strong> {{ fatura.valor | utilsFormatarValor: 'valor' }}</p>
        }
        @if (!fatura.aberto) {
          <p>
            <strong>Pagamento:</strong> {{ fatura.situacaoPagamento }}
            @if (fatura.dataSituacaoPagamento) {
              {{ fatura.dataSituacaoPagamento | utilsFormatarData: '(dd/MM/yy HH:mm)' }}
            }
          </p>
        }
      }
      <ng-content />
    </div>
  `,
  styles: `
    :host {
      display: flex;
      gap: 12px;
      width: 100%;
    }
    time {
      display: grid;
      flex: none;
      align-self: start;
      align-content: center;
      width: 64px;
      min-height: 64px;
      padding: 4px 0;
      text-align: center;
      font-size: 0.8125rem;
      color: var(--ion-color-primary-contrast);
      background: var(--ion-color-primary);
      border-radius: 8px;
    }
    time strong {
      font-size: 1rem;
    }
    .vencida {
      color: var(--ion-color-danger-contrast);
      background: var(--ion-color-danger);
    }
    div {
      flex: 1;
      min-width: 0;
    }
    p {
      margin: 0 0 4px;
      font-size: 0.9375rem;
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
})
export class InfoFaturaComponent {
  /**
   * Taken once, at creation: a line that stays on the screen does not turn red by itself as the
   * hours pass.
   */
  private readonly agora = inject(I18N).obterHorarioAtual().toISOString();

  readonly fatura = input<Fatura>();
  /** In place of the invoice's own, for what is no invoice. */
  readonly dataCadastro = input<string>();

  /**
   * The invoice's own date wins; `dataCadastro` counts only where there is no invoice or it has no
   * date.
   */
  protected readonly data = computed(() => this.fatura()?.dataLancamento ?? this.dataCadastro());
  /**
   * The dates are compared as texts, which follows time only while `dataLancamento` is written
   * like `agora`, in ISO form and UTC: "2030-03-09T23:00:00.000Z" sorts before
   * "2030-03-10T08:00:00.000Z". A settled invoice, one without a date and one due at this very
   * moment are not overdue.
   */
  protected readonly vencida = computed(() => {
    const fatura = this.fatura();
    return !!fatura?.aberto && !!fatura.dataLancamento && fatura.dataLancamento < this.agora;
  });
}
