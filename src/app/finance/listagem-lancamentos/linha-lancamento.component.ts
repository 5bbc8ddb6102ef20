/*
 * Works out what one row of the cash book shows: amount, remainder, colours and icon. All of them
 * are computed from the single entry passed in, so they follow when a new entry object arrives,
 * but not when a field of the old one is changed in place. The amount prefers valorPago: 20 paid
 * of 60 shows 20, and 0 paid shows 0, since only null or undefined falls back to valor.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import {
  CoresTiposLancamento,
  SituacoesPagamentoCores,
  SituacoesPagamentoIcones,
} from '../../core/enums/financeiro';
import { InfoAgendamentosComponent } from '../../scheduling/widgets/info-agendamentos.component';
import type { LancamentoComCliente } from '../financeiro.service';
import { restoAReceber } from '../registro-financeiro.rules';
import { DestinoFinanceiroComponent } from '../widgets/destino-financeiro.component';
import { InfoCategoriasLancamentoComponent } from './info-categorias-lancamento.component';

/** One entry of the cash book. */
@Component({
  selector: 'app-linha-lancamento',
  imports: [
    AsyncPipe,
    DestinoFinanceiroComponent,
    InfoAgendamentosComponent,
    InfoCategoriasLancamentoComponent,
    IonIcon,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './linha-lancamento.component.html',
  styleUrl: './linha-lancamento.component.css',
})
export class LinhaLancamentoComponent {
  readonly lancamento = input.required<LancamentoComCliente>();

  /** As the totals count it: what other entries pay of it stands there. */
  protected readonly valor = computed(() => this.lancamento().valorPago ?? this.lancamento().valor);
  protected readonly resto = computed(() => restoAReceber(this.lancamento()));
  /**
   * Gives a CSS variable of the Ionic palette; a type that the table doesn't list gets the neutral
   * 'medium'.
   */
  protected readonly cor = computed(
    () => `var(--ion-color-${CoresTiposLancamento[this.lancamento().tipo] ?? 'medium'})`,
  );
  /**
   * A situation without an entry in the table gives undefined here: unlike the two colours, the
   * icon has no fallback.
   */
  protected readonly icone = computed(
    () => SituacoesPagamentoIcones[this.lancamento().situacaoPagamento ?? ''],
  );
  protected readonly corSituacao = computed(
    () =>
      `var(--ion-color-${SituacoesPagamentoCores[this.lancamento().situacaoPagamento ?? ''] ?? 'medium'})`,
  );
}
