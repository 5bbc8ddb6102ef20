/*
 * Shows the totals of one day, for one agenda or for all, in a dialog. The day and the agenda go
 * straight to the totals widget; the one thing added here is whether the person may see the
 * further totals.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { AgendaTotalizadorDiarioComponent } from '../../reports/widgets/agenda-totalizador-diario.component';

/** What a day brings in. */
@Component({
  selector: 'app-modal-financeiro-dia',
  imports: [AgendaTotalizadorDiarioComponent, NavModalComponent, UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Financeiro do Dia" (sair)="fechar()({ role: 'fechar' })">
      <p><strong>Data:</strong> {{ data() | utilsFormatarData: 'EEE - dd / MMMM / yy' }}</p>
      <app-agenda-totalizador-diario
        [data]="data()"
        [agenda]="agenda()"
        [mostrarOutrosTotalizadores]="!!administrador()"
      />
    </nav-modal>
  `,
  styles: `
    p,
    app-agenda-totalizador-diario {
      margin: var(--espaco);
    }
  `,
})
export class ModalFinanceiroDiaComponent {
  /** "yyyy-MM-dd" */
  readonly data = input.required<string>();
  /** True for all. */
  readonly agenda = input.required<string | true>();
  /**
   * Not among the inputs that GridAgendasComponent passes when it opens the dialog. The never says
   * that closing hands back no data, just a role.
   */
  readonly fechar = input.required<FecharModal<never>>();

  /**
   * Undefined until the permission is known, which the template turns into false: the further
   * totals stay hidden until then.
   */
  protected readonly administrador = toSignal(
    inject(PermissoesService).possuiPermissaoEstabelecimento(true),
  );
}
