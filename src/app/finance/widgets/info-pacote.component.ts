/*
 * Shows a prepaid package, read through the entry that sold it. With a start date it prints the
 * period, adding the end only if there is one; otherwise it prints the date of the entry. A
 * `tplInfo` template replaces all of this and receives the entry under the name `pacote`.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { FinanceiroService } from '../financeiro.service';

/** What a client paid in advance, with its period. */
@Component({
  selector: 'app-info-pacote',
  imports: [NgTemplateOutlet, UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as pacote) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { pacote }" />
      } @else {
        <strong>Pacote:</strong> {{ pacote.descricao }}
        @if (pacote.pacote?.inicio; as inicio) {
          @let termino = pacote.pacote?.termino | utilsFormatarData: 'dd / MMMM / yy';
          ({{ inicio | utilsFormatarData: 'dd / MMMM / yy' }}{{ termino && ' à ' + termino }})
        } @else {
          ({{ pacote.dataLancamento | utilsFormatarData: 'dd/MMM/yy HH:mm' }})
        }
      }
    }
  `,
})
export class InfoPacoteComponent extends InfoCard {
  /** The id of the entry that sold it. */
  readonly pacote = input<string | null>();

  private readonly financeiro = inject(FinanceiroService);
  /**
   * The result is the entry and not the package itself, whose dates sit one level down; hence
   * `pacote.pacote` in the template.
   */
  protected readonly dados = this.registro(this.pacote, (id) =>
    this.financeiro.obterLancamento(id),
  );
}
