/*
 * Lists the records behind a figure, each with its label and formatted value. A record that has a
 * booking shows the booking row, otherwise its entry is shown if it has one, and with neither only
 * label and value remain. The records come from abrirDetalhamento, and leaving the dialog calls
 * the close function with the role "fechar" and no data.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { RegistroAgendamentoComponent } from '../../agenda/widgets/registro-agendamento/registro-agendamento.component';
import { RegistroEntradaSaidaComponent } from '../../agenda/widgets/registro-entrada-saida/registro-entrada-saida.component';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import type { ValorDetalhado } from '../totalizador-diario.rules';

/** The bookings and entries behind a figure. */
@Component({
  selector: 'app-modal-detalhamento',
  imports: [
    NavModalComponent,
    RegistroAgendamentoComponent,
    RegistroEntradaSaidaComponent,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Detalhamento Valores" (sair)="fechar()({ role: 'fechar' })">
      @for (registro of registros(); track $index) {
        <section>
          @if (registro.agendamento; as agendamento) {
            <app-registro-agendamento [agendamento]="agendamento" mostrarData />
          } @else if (registro.lancamento; as lancamento) {
            <app-registro-entrada-saida [lancamento]="lancamento" mostrarData />
          }
          <p>
            <em>{{ registro.label }}</em>
            <strong>{{ registro.valor | utilsFormatarValor }}</strong>
          </p>
        </section>
      }
    </nav-modal>
  `,
  styles: `
    section {
      border-bottom: 1px solid var(--ion-border-color);
    }
    p {
      display: flex;
      gap: 16px;
      justify-content: space-between;
      margin: 0;
      padding: 8px 16px 12px;
    }
    strong {
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
    }
  `,
})
export class ModalDetalhamentoComponent {
  /**
   * Static, so it can be read from the class before there is an instance.
   */
  static readonly classeModal = 'modal-detalhamento';

  /**
   * Without records the dialog opens with its title and no rows.
   */
  readonly registros = input<ValorDetalhado[]>([]);
  /**
   * abrirDetalhamento passes only `registros`, so whatever creates the component has to set this
   * one. A required input throws when it is read unset.
   */
  readonly fechar = input.required<FecharModal<never>>();
}
