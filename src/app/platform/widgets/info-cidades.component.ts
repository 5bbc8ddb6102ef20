/*
 * Shows the labels of the city options that belong to a list of given values. `entreOpcoes` brings
 * the input and the service's options together in `dados`, and the template waits until that is
 * truthy. A `tplInfo` template receives the options as `cidades`; without one, the label and the
 * names from `nomes` are drawn.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import { CidadesService, type OpcaoCidade } from '../cidades.service';

@Component({
  selector: 'app-info-cidades',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as cidades) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { cidades }" />
      } @else {
        @if (label()) {
          <strong>{{ label() }}:</strong>
        }
        {{ nomes(cidades) }}
      }
    }
  `,
})
export class InfoCidadesComponent extends InfoCard {
  readonly cidades = input<string[] | null>();
  readonly label = input('Cidades(s)');
  readonly separador = input(' & ');

  protected readonly dados = this.entreOpcoes(
    this.cidades,
    inject(CidadesService).obterTodasOpcoesCidades(),
  );

  /**
   * The separator stands between entries, so a single city shows none, and an undefined one leaves
   * an empty text between two separators.
   */
  protected nomes(cidades: (OpcaoCidade | undefined)[]): string {
    return cidades.map((cidade) => cidade?.label ?? '').join(this.separador());
  }
}
