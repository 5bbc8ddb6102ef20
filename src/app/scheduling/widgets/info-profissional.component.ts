/*
 * Looks up one professional by id and shows the name, or hands the record to the template from
 * `tplInfo` when there is one; nothing is drawn while `dados` is empty.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';

@Component({
  selector: 'app-info-profissional',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as profissional) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { profissional }" />
      } @else {
        <strong>{{ profissional.nome }}</strong>
      }
    }
  `,
})
export class InfoProfissionalComponent extends InfoCard {
  /** The id of the member's own profile. */
  readonly profissional = input<string | null>();

  private readonly profissionais = inject(ProfissionaisService);
  /**
   * Takes the input signal itself, not its value: the parent has not set it yet when the fields
   * are initialised.
   */
  protected readonly dados = this.registro(this.profissional, (id) =>
    this.profissionais.obterProfissional(id),
  );
}
