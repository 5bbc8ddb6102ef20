/*
 * Shows one tab live in a dialog and lets the staff edit or close it. The tab handed in supplies
 * the id for two streams, the stored tab and its records, and stands in for the stored one until
 * that arrives. Editing and closing both end by closing this dialog, closing the tab only after a
 * confirmation and a successful write.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { switchMap } from 'rxjs';
import { RegistroAgendamentoComponent } from '../../agenda/widgets/registro-agendamento/registro-agendamento.component';
import { comLoading } from '../../core/dialogs/com-loading';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { SituacoesComanda } from '../../core/enums/comanda';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { RegistroPedidoComponent } from '../../orders/widgets/registro-pedido/registro-pedido.component';
import type { Comanda } from '../comanda.model';
import { GestaoComandasService } from '../gestao-comandas.service';
import { abrirCadastroComanda } from '../modals';

/** All that is booked and ordered on a tab, with what can be done about each; here the tab is closed. */
@Component({
  selector: 'app-detalhe',
  imports: [
    IonButton,
    IonIcon,
    NavModalComponent,
    RegistroAgendamentoComponent,
    RegistroPedidoComponent,
    UtilsClickDirective,
    UtilsListaComponent,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './detalhe-comanda.component.html',
  styleUrl: './detalhe-comanda.component.css',
})
export class DetalheComponent {
  static readonly classeModal = 'modal-detalhe-comanda';

  readonly comanda = input.required<Comanda>();
  readonly fechar = input.required<FecharModal<never>>();

  private readonly comandas = inject(GestaoComandasService);
  private readonly modais = inject(ModaisService);
  private readonly comLoading = comLoading();

  /**
   * A required input cannot be read yet while the fields are set up; `toObservable` reads it
   * later, in an effect. When another tab is handed in, `switchMap` leaves the stream of the
   * former one.
   */
  private readonly guardada = toSignal(
    toObservable(this.comanda).pipe(switchMap(({ id }) => this.comandas.obterComanda(id))),
  );
  /**
   * Falls back to the tab handed in while nothing has been read, and also when the read gives
   * null, so the template has a tab to show in either case.
   */
  protected readonly atual = computed(() => this.guardada() ?? this.comanda());
  protected readonly registros = toSignal(
    toObservable(this.comanda).pipe(switchMap(({ id }) => this.comandas.obterRegistrosComanda(id))),
  );
  protected readonly podeEditar = toSignal(
    inject(ProfissionaisService).possuiPermissao(PermissoesProfissional.comandaPodeAdicionar),
  );
  protected readonly aberta = SituacoesComanda.Aberta;

  constructor() {
    addIcons({ createOutline });
  }

  protected async editar(): Promise<void> {
    // Taken before the dialog closes, so that the form starts from the stored tab as last read and
    // not from the older copy in the input.
    const comanda = this.atual();
    // The first call reads the input, the second runs the function in it. The form opens only
    // after this has resolved.
    await this.fechar()({ role: 'fechar' });
    await abrirCadastroComanda(this.modais, comanda);
  }

  protected async fecharComanda(): Promise<void> {
    const confirmado = await this.modais.confirmacao(
      'Você tem certeza que deseja Fechar esta Comanda?',
    );
    if (!confirmado) return;
    const fechada = await this.comLoading('Fechando Comanda...', () =>
      this.comandas.fecharComanda(this.comanda().id),
    );
    // Without a result the tab was not closed, for example because a colleague was faster; the
    // dialog then stays open.
    if (fechada) await this.fechar()({ role: 'fechar' });
  }
}
