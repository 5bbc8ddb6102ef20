import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  inject,
  input,
  type TemplateRef,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormatoFidelizacao } from '../../../core/enums/fidelizacao';
import { FidelizacaoService } from '../../fidelizacao.service';
import { verFidelizacao, type ValorFidelizacao } from './info-fidelizacao.rules';

/** One line with the points or the cashback of a booking, an item or an order. */
@Component({
  selector: 'app-info-fidelizacao',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (config() !== undefined && (mostrarSempre() || visao().pontos)) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { info: visao() }" />
      } @else {
        <p>
          <strong>{{ visao().label }}:</strong> {{ visao().pontos }}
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
export class InfoFidelizacaoComponent {
  readonly info = input<ValorFidelizacao | null>();
  /** Also without an amount. */
  readonly mostrarSempre = input(false, { transform: booleanAttribute });

  protected readonly tplInfo = contentChild<TemplateRef<unknown>>('tplInfo');

  /** Undefined until it is known whether they are points or money. */
  protected readonly config = toSignal(inject(FidelizacaoService).obterConfigFidelizacao());
  protected readonly visao = computed(() =>
    verFidelizacao(this.info(), this.config()?.formato === FormatoFidelizacao.Cashback),
  );
}
