/*
 * Shows a financial entry, looked up by its id, as one line with type, description and date.
 * `InfoCard` supplies `registro`, which joins the id input and the lookup into `dados`, and
 * `tplInfo`, which replaces the line when there is one.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { FinanceiroService } from '../financeiro.service';

@Component({
  selector: 'app-info-lancamento',
  imports: [NgTemplateOutlet, UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as lancamento) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { lancamento }" />
      } @else {
        <strong>{{ lancamento.tipo }}:</strong> {{ lancamento.descricao }} ({{
          lancamento.dataLancamento | utilsFormatarData: 'dd/MMM/yy HH:mm'
        }})
      }
    }
  `,
})
export class InfoLancamentoComponent extends InfoCard {
  readonly lancamento = input<string | null>();

  /**
   * Declared before `dados`, so that it is already set should `registro` run the lookup during
   * construction.
   */
  private readonly financeiro = inject(FinanceiroService);
  protected readonly dados = this.registro(this.lancamento, (id) =>
    this.financeiro.obterLancamento(id),
  );
}
