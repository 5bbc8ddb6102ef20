/*
 * Draws a pill for each entry of a list: an icon if one is mapped, the situation and its formatted
 * amount. The `situacao` string is at once the text shown, the key into the colour and icon maps
 * and the tracking key of the loop.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { SituacoesPagamentoCores, SituacoesPagamentoIcones } from '../../core/enums/financeiro';

/** An amount by payment situation, or by means of payment. */
@Component({
  selector: 'app-valores-situacao',
  imports: [IonIcon, UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (item of valores(); track item.situacao) {
      <span [class]="'ion-color-' + cores[item.situacao]">
        @if (icones[item.situacao]; as icone) {
          <ion-icon aria-hidden="true" [src]="icone" />
        }
        <strong>{{ item.situacao }}</strong>
        {{ item.valor | utilsFormatarValor }}
      </span>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    span {
      display: inline-flex;
      gap: 6px;
      align-items: center;
      min-height: 32px;
      padding: 0 10px;
      color: var(--ion-color-base);
      border: 1px solid;
      border-radius: 16px;
      font-size: 0.8125rem;
      font-variant-numeric: tabular-nums;
    }
    ion-icon {
      font-size: 1.125rem;
    }
  `,
})
export class ValoresSituacaoComponent {
  /**
   * `situacao` has to be unique within the list, because the loop tracks by it. An empty list
   * renders nothing.
   */
  readonly valores = input.required<{ situacao: string; valor: number }[]>();

  /**
   * Completes an `ion-color-` class, which supplies `--ion-color-base` for the text; the border
   * names no colour and so follows it.
   */
  protected readonly cores = SituacoesPagamentoCores;
  /**
   * A situation without an entry here is drawn without an icon.
   */
  protected readonly icones = SituacoesPagamentoIcones;
}
