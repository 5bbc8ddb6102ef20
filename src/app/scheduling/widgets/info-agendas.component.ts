/*
 * Names agendas by their ids, each followed by its city in brackets when it has one. A template
 * from outside gets the resolved list instead and then decides on everything, label included. The
 * city is an id as well, resolved by a nested card that takes a list, hence the array of one.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import { AgendasService } from '../../core/establishment/agendas.service';
import { InfoCidadesComponent } from '../../platform/widgets/info-cidades.component';

@Component({
  selector: 'app-info-agendas',
  imports: [InfoCidadesComponent, NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as agendas) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { agendas }" />
      } @else {
        @if (label()) {
          <strong>{{ label() }}:</strong>&ngsp;
        }
        @for (agenda of agendas; track $index) {
          <span>{{ $first ? '' : separador() }}{{ agenda?.nome }}</span>
          @if (agenda?.cidade; as cidade) {
            <app-info-cidades [cidades]="[cidade]">
              <ng-template #tplInfo let-cidades="cidades">
                @if (cidades[0]; as cidade) {
                  <span>&ngsp;({{ cidade.label }})</span>
                }
              </ng-template>
            </app-info-cidades>
          }
        }
      }
    }
  `,
})
export class InfoAgendasComponent extends InfoCard {
  readonly agendas = input<string[] | null>();
  /**
   * The template adds the colon, so it does not belong in the text; an empty label drops both.
   */
  readonly label = input('Agenda(s)');
  /**
   * Written before each entry but the first, even if that entry has no record: 'bia' and an
   * unknown id with ', ' give 'Bia,' and a space.
   */
  readonly separador = input(' & ');

  private readonly servico = inject(AgendasService);
  protected readonly dados = this.lista(this.agendas, (id) => this.servico.obterAgenda(id));
}
