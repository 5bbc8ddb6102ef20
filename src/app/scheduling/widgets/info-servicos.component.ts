/*
 * Turns a list of service ids into records and shows their names on one line after a label, or
 * hands the records to the template from `tplInfo` when there is one.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard, noEstabelecimentoAtual } from '../../core/display/info-card';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import type { Servico } from '../../core/establishment/servico.model';

@Component({
  selector: 'app-info-servicos',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as servicos) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { servicos }" />
      } @else {
        @if (label()) {
          <strong>{{ label() }}</strong>&ngsp;
        }
        <span>{{ nomes(servicos) }}</span>
      }
    }
  `,
})
export class InfoServicosComponent extends InfoCard {
  readonly servicos = input<string[] | null>();
  /**
   * An empty label also removes the space that follows it.
   */
  readonly label = input('Serviço(s):');

  private readonly estabelecimentos = inject(EstabelecimentosService);
  /**
   * `noEstabelecimentoAtual` supplies the establishment `e`, since the lookup needs it beside the
   * service's id.
   */
  protected readonly dados = this.lista(
    this.servicos,
    noEstabelecimentoAtual((e, id) => this.estabelecimentos.obterServico(e, id)),
  );

  /**
   * "Corte" and "Barba" give "Corte & Barba". The full name wins over the short one, and an entry
   * may be null, which counts as an empty text.
   */
  protected nomes(servicos: (Servico | null)[]): string {
    return servicos.map((servico) => servico?.nomeCompleto || servico?.nome || '').join(' & ');
  }
}
