/*
 * Labels the financial destination of an entry with the name of its agenda, looked up by
 * `app-info-agendas`, or with a fixed word when there is no agenda.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { InfoAgendasComponent } from '../../scheduling/widgets/info-agendas.component';

/** Who gets the money of an entry: an agenda, or the house. */
@Component({
  selector: 'app-destino-financeiro',
  imports: [InfoAgendasComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <strong>Destino Financeiro (R$):</strong>&ngsp;
    @if (agenda(); as agenda) {
      <app-info-agendas [agendas]="[agenda]">
        <ng-template #tplInfo let-agendas="agendas">{{ agendas[0]?.nome }}</ng-template>
      </app-info-agendas>
    } @else {
      Estabelecimento
    }
  `,
  styles: ':host { display: block; }',
})
export class DestinoFinanceiroComponent {
  /**
   * The parent must bind it, but may bind null or undefined, and either one selects the house.
   */
  readonly agenda = input.required<string | null | undefined>();
}
